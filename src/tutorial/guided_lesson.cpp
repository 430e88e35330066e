#include "tutorial/guided_lesson.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "framework/guide/hand_popups.h"

namespace {
/// Takes the back key from all that came before it.
class LessonShield : public Component, public IBackEventLister {
public:
    void onFirstFrame() override { ZubBackEventService::AddListener(this); }
    bool ProcessBackKeyEvent() override { return true; }
};
COMPONENT(LessonShield);
}

GuidedLesson::Shield::Shield() : cover(createTemplate("_Guide/Shield", nullptr)) {}

GuidedLesson::Shield::~Shield() {
    if (cover) cover->destroy();
}

void GuidedLesson::reportGuide(const std::string& place, int stepOffset) {
    Analytics::SendEvent("pelquin_game_guide",
                         {{"guideid", std::to_string(GameData::CurFtueStep + stepOffset)}, {"guidedesc", place}});
}

GuidedLesson::Speech GuidedLesson::say(std::vector<std::string> keys, const std::string& place) {
    return GameDialogPopup::say(std::move(keys), place);
}

Routine GuidedLesson::hold(Speech speech, int line) {
    if (speech) co_await speech->heldAt(line);
}

/// How far the speech card has to rise so that a spotlight does not cut through its words.
static float riseToClear(const GameDialogPopup& speech, vec2 place, float radius) {
    constexpr float gap = 24;
    float halfCard = ui::sizeOf(speech.DialogRoot).y / 2, spotAbove = place.y - ui::placeOf(speech.DialogRoot).y;
    return std::abs(spotAbove) < halfCard + radius ? spotAbove + radius + halfCard + gap : 0;
}

Routine GuidedLesson::spot(Speech speech, vec2 place, float handOffset, float radius) {
    if (!speech) co_return;
    float rise = riseToClear(*speech, place, radius);
    moveYTo(speech->BottomRoot, speech->BottomRoot->position.y + rise, 0.25f, Ease::quadOut);
    vec2 fromGuide =
        glm::abs(ui::localIn(speech->RoleRoot, place - vec2(0, rise))) - ui::sizeOf(speech->RoleRoot) / 2.0f;
    bool guideIsInTheWay = std::max(fromGuide.x, fromGuide.y) < radius / 4;
    if (guideIsInTheWay) moveXTo(speech->RoleRoot, speech->RoleHidePosX, 0.25f, Ease::quadIn);
    co_await speech->ShowHandTip(place, {handOffset, 0}, radius);
    if (speech && guideIsInTheWay && speech->DialogContents.size() > 1)
        moveXTo(speech->RoleRoot, speech->RoleShowPosX, 0.25f, Ease::quadOut);
}

Routine GuidedLesson::letGo(Speech speech) {
    if (speech) speech->WaitDialog = -1;
    co_await gone(speech);
}

Routine GuidedLesson::handOn(Ref<Node> target, float handOffset, float radius) {
    if (target) co_await gone(GameFtueHandPopup::pointAt(target, {handOffset, 0}, radius));
}

Routine GuidedLesson::pause(float time) {
    InputLock noTouches;
    Shield noBackKey;
    co_await seconds(time);
}
