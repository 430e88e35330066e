/*
 * Provides the steps from which lessons are put together: a speech, a wait for one of its lines, a
 * spotlight, a hand and a pause. Lessons await them one after the other. A step whose popup or
 * target is already gone ends at once, so a lesson runs on and has to test its own references.
 */
#include "tutorial/guided_lesson.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "framework/guide/hand_popups.h"

GuidedLesson::Shield::Shield() : cover(createTemplate("_Guide/Shield", nullptr)) {}

// The cover may have been destroyed before the shield, hence the test.
GuidedLesson::Shield::~Shield() {
    if (cover) cover->destroy();
}

void GuidedLesson::reportGuide(const std::string& place, int stepOffset) {
    Analytics::SendEvent("pelquin_game_guide",
                         {{"guideid", std::to_string(GameData::CurFtueStep + stepOffset)}, {"guidedesc", place}});
}

GuidedLesson::Speech GuidedLesson::say(std::vector<std::string> keys, const std::string& place, Stand stand) {
    auto speech = GameDialogPopup::say(std::move(keys), place);
    standAt(speech, stand);
    return speech;
}

void GuidedLesson::standAt(Speech speech, Stand stand) {
    constexpr float fromBelow = 143, fromAbove = 322;  // under the currencies and the tabs or sums below them
    if (!speech || stand == Stand::middle) return;
    // Heights count from the middle of the screen. On one 1280 units high the edge is 640, so low
    // gives 143 - 640 = -497 and high 640 - 322 = 318.
    speech->standAt([stand] {
        const float edge = ui::screen().size.y / 2;
        return stand == Stand::low ? fromBelow - edge : edge - fromAbove;
    });
}

Routine GuidedLesson::hold(Speech speech, int line) {
    if (speech) co_await speech->heldAt(line);
}

Routine GuidedLesson::spot(Speech speech, GuideTarget target, float handOffset, float radius) {
    if (speech) co_await speech->spotlight(target, handOffset, radius);
}

Routine GuidedLesson::letGo(Speech speech) {
    // Ends the hold on the current line; without it, a held speech would stay and the wait below
    // with it.
    if (speech) speech->WaitDialog = -1;
    co_await gone(speech);
}

Routine GuidedLesson::handOn(Ref<Node> target, float handOffset, float radius) {
    if (target) co_await gone(GameFtueHandPopup::pointAt(target, {handOffset, 0}, radius));
}

Routine GuidedLesson::pause(float time) {
    // Both locks live as long as this routine and are lifted when it ends.
    InputLock noTouches;
    Shield noBackKey;
    co_await seconds(time);
}
