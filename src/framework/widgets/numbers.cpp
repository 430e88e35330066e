/*
 * Number displays and small HUD parts. Rolls, counts and floating numbers hand their motion to
 * tweens, which go on after the call returns; the bar, the clock and the switch write their new
 * state at once. A second call may therefore meet a motion that still runs, which `TextAnim`
 * handles by cancelling its own.
 */
#include "framework/widgets/numbers.h"
#include "config/localization.h"
#include "engine/data/clock_text.h"
#include "framework/widgets/ui_layer.h"
#include <algorithm>

COMPONENT(ComNumberScroll);
COMPONENT(TextAnim);
COMPONENT(GameProgressBar);
COMPONENT(GameCountDown);
COMPONENT(ComReducingAnim);
COMPONENT(ComToggle);

namespace {
/// What the language writes between thousands: `<DigitMark/>`.
class ThousandsMark : public Component {
    void onCreate() override {
        std::string thousand = GameLocalization::number(1000);
        // "1,000" is one byte longer than "1000", so one byte is taken after the 1; without a mark
        // the text becomes empty. Counting bytes also fits marks of several bytes.
        node().find<Text>()->text = thousand.substr(1, thousand.size() - std::string_view("1000").size());
    }
};
COMPONENT(ThousandsMark);
}

void ComNumberScroll::onCreate() {
    for (auto& group : NumberGroups) {
        auto digits = group->findAll<Text>();
        for (int digit = 0; digit < 10 && digits[digit]; ++digit) digits[digit]->text = std::to_string(digit);
    }
    stackGroups();
}

void ComNumberScroll::stackGroups() {
    for (size_t i = 0; i < NumberGroups.size(); ++i) NumberGroups[i]->position.y = GroupLength * i + OffsetSpace;
}

void ComNumberScroll::InitNumber(int pNumber) {
    stackGroups();  // an earlier roll has left them far away
    GroupRoot->position.y = NumberUiLength * pNumber;
}

void ComNumberScroll::SetFinalNumber(int pNumber, float pTime) {
    TargetNumber = pNumber;
    // The goal counts from height 0, not from `start`: by default 7 ends at 700 + 3000 = 3700.
    // From there a roll to 2 would go back to 3200, so call `InitNumber` first for full turns.
    float start = GroupRoot->position.y, distance = NumberUiLength * pNumber + GroupLength * CircleAmount - start;
    tween(this, 0, 1, pTime, Ease::linear, [=, this](float share) { rollTo(start + distance * AnimCurve.at(share)); });
}

void ComNumberScroll::rollTo(float height) {
    GroupRoot->position.y = height;
    for (auto& group : NumberGroups) {
        float& own = group->position.y;
        // A column more than 1.5 lengths from the window jumps by the height of both columns, to
        // the other side of its twin: by default, 1550 becomes -450. Without the check for a
        // positive length the loop would never end.
        while (GroupLength > 0 && std::abs(height + own) > 1.5f * GroupLength)
            own -= std::copysign(2 * GroupLength, height + own);
    }
}

void TextAnim::PlayTextAnim(float to, float time, const std::string& format) {
    // A target this close to the last one is ignored, so a count to 0 does nothing at first or
    // after `SetText`.
    if (std::abs(to - m_LastTo) < 0.05f) return;
    auto text = node().find<Text>();
    std::string pattern = format.empty() ? "{0}" : format;
    if (m_Ltd && m_Ltd->running()) {
        m_Ltd->cancel();
        // `m_LastTo` still holds the interrupted goal here; the text jumps to it because the next
        // count starts there.
        text->text = formatText(pattern, m_LastTo);
    }
    m_Ltd = countTo(text, std::exchange(m_LastTo, to), to, pattern, time);
}

void TextAnim::SetText(const std::string& text) {
    if (m_Ltd) m_Ltd->cancel();  // or the count would write over it
    node().find<Text>()->text = text;
    m_LastTo = 0;
}

void GameProgressBar::SetProgress(float pValue) {
    // Comparing this way round turns NaN into 0 as well.
    FillPercent = pValue > 0 ? std::min(pValue, 1.f) : 0;
    if (ProgressText) ProgressText->text = formatText("{0:F0}%", FillPercent * 100);
    if (ProgressFillImage) ProgressFillImage->fill = FillPercent;
}

void GameCountDown::SetCountDown(float pCountDown) {
    int64_t whole = pCountDown > 0 ? int64_t(pCountDown) : 0;
    // 3725 seconds leave 125, shown as two minutes and five seconds.
    CountDownText->text = minuteClock(whole % hours);
}

Ref<ComReducingAnim> ComReducingAnim::Create(Node* parent, const std::string& path) {
    auto number = create<ComReducingAnim>(path, parent);
    if (number) number->Init();
    return number;
}

void ComReducingAnim::Init() {
    // Nothing else here destroys the object: one made without `Create` needs its own call of
    // `Init`, or it stays on after fading.
    after(life, [this] { node().destroy(); });
}

void ComReducingAnim::startAt(vec2 place) {
    constexpr float margin = 16;
    const ScreenSize& screen = ui::screen();
    // Places count from the screen's centre: a label 200 wide on a screen of 1000 may go 384 to
    // either side. The label's size enters here, so its text must be set before.
    vec2 most = (screen.size - ui::sizeOf(&PriceTxt->node())) / 2.f - margin;
    vec2 highest{most.x, most.y - screen.safe.top - topBarsHeight - std::max(rise, 0.f)};
    ui::setPlace(&node(), glm::clamp(place, -most, highest));
}

void ComReducingAnim::onCreate() {
    constexpr float fadeShare = 0.4f;
    // The label moves inside its node, so `startAt` can place the node without disturbing the
    // motion.
    moveYTo(&PriceTxt->node(), rise, life, rise < 0 ? Ease::quadIn : Ease::cubicOut);
    // With a life of 1 the number stays opaque for 0.6 seconds and fades during the last 0.4.
    fadeTo(PriceTxt, 0, fadeShare * life, Ease::quadIn).delay((1 - fadeShare) * life);
}

void ComToggle::SetOnOff(bool pValue) {
    IsOn = pValue;
    if (OnUi) OnUi->show(IsOn);
    if (OffUi) OffUi->show(!IsOn);
    if (auto toggle = SelfToggle()) toggle->set(IsOn);
}
