/*
 * Asks for a birth date on three wheels and lets the player on only if the age limit is passed.
 * Each wheel fills its own list and reports through one shared event when it comes to rest, on
 * which the popup pulls the day back into the chosen month. `checkAge` then either stores the date
 * and closes the popup, or shows the refusal page and stores nothing.
 */
#include "services/consent/age_gate.h"
#include "config/localization.h"
#include "core/store/player_prefs.h"
#include <algorithm>

COMPONENT(GameAgeScroll);
COMPONENT(GameAgeItem);
COMPONENT(GameAgePopup);

namespace {
constexpr int firstYear = 1500;

// Adding the age limit leaves this date in the future, so `checkAge` refuses it; it also stands
// for a birth date not yet given.
DateTime neverOldEnough() { return world().clocks.device().plusYears(100); }
}

void GameAgeScroll::onFirstFrame() {
    fill();
    for (auto& data : DataList) create<GameAgeItem>(CellPrefab, &TargeScroller->node())->ValueText->text = data.AgeText;
    TargeScroller->scrollToPage(CurIndex);
    TargeScroller->onSnap.add(this, [this](int index) { CurIndex = index; });
}

void GameAgeScroll::fill() {
    int thisYear = world().clocks.device().calendar().year;
    int first = AgeType == year ? firstYear : 1;
    int last = AgeType == day ? 31 : AgeType == month ? 12 : thisYear + 1;
    const char* form = AgeType == day ? "{0:D2}" : AgeType == month ? "txt_age_month_{0}" : "{0}";
    for (int value = first; value <= last; ++value) {
        DataDic[value] = value - first;
        DataList.push_back({value - first, value, GameLocalization::Get(formatText(form, value))});
    }
    // Places count from `firstYear`: in 2024 the year wheel starts at 2024 - 16 - 1500 = 508,
    // which is the year 2008.
    CurIndex = AgeType == year ? thisYear - GameAgePopup::AgeLimit - firstYear : 0;
}

void GameAgeScroll::onFrame() {
    bool turns = TargeScroller->held() || std::abs(TargeScroller->scrolled - TargeScroller->stopOf(CurIndex)) > 0.5f;
    // Only the change from turning to rest is reported, so a wheel that stands still sends
    // nothing.
    if (std::exchange(turning, turns) && !turns) ChangeAc(this);
}

void GameAgeScroll::turnTo(int value) {
    CurIndex = DataDic.at(value);
    TargeScroller->scrollToPage(CurIndex, true);
}

void GameAgeScroll::step(int by) {
    int count = int(DataList.size());
    // `count` is added so that a step back from the first place does not go negative: with 12
    // months, (0 - 1 + 12) % 12 is 11, December.
    turnTo(DataList[(CurIndex + by + count) % count].AgeValue);
}

void GameAgeItem::onLateFrame() {
    constexpr float reach = 100, farScale = 0.75f;
    const vec4 black{0, 0, 0, 1}, pale{0.627451f, 0.6431373f, 0.6862745f, 1};
    const Widget* cell = Widget::of(node());
    float away = std::min(std::abs(cell->corner.y + (cell->extent.y - cell->above()->extent.y) / 2) / reach, 1.0f);
    ValueText->tint = Colour::of(glm::mix(black, pale, away));
    node().scale = vec3(glm::mix(1.0f, farScale, away));
}

const Saved<DateTime> GameAgePopup::birthDate = Saved<DateTime>::with("GameAgeSaveTime", {.fallback = neverOldEnough});

Ref<GameAgePopup> GameAgePopup::Create() {
    bool asks = GameLocalization::gameLanguage == GameLanguage::English && passed != 1;
    return asks ? create<GameAgePopup>("GameAgePopup") : nullptr;
}

void GameAgePopup::onFirstFrame() {
    AgeTitleDes->text = formatText(GameLocalization::Get("txt_age_pop_error_des"), AgeLimit);
    showRefusal(false);
    GameAgeScroll::ChangeAc.add(this, &GameAgePopup::OnScrollChanged);
}

int GameAgePopup::daysOfMonth() const {
    int year = YearScroll->GetCurValue(), month = MonthScroll->GetCurValue();
    // Counts the days between two firsts of a month, so leap years come right: 29 for February
    // 2024. December is set apart because there is no month 13.
    return month == 12 ? 31 : int((DateTime::of(year, month + 1, 1) - DateTime::of(year, month, 1)) / days);
}

void GameAgePopup::OnScrollChanged(GameAgeScroll*) {
    if (DayScroll->GetCurValue() > daysOfMonth()) DayScroll->turnTo(daysOfMonth());
}

void GameAgePopup::ClickChildBtn(std::string pName) {
    if (pName == "1_Continue") checkAge();
    else if (pName == "1_Close" || pName == "2_Exit") ZubUtility::ForceQuitGame();
    else if (pName == "2_Close" || pName == "2_Back") showRefusal(false);
}

void GameAgePopup::checkAge() {
    int day = DayScroll->GetCurValue();
    // The day is corrected only once a wheel rests, so 31 February can still come here; it counts
    // as too young.
    DateTime birth = day > daysOfMonth() ? neverOldEnough()
                                         : DateTime::of(YearScroll->GetCurValue(), MonthScroll->GetCurValue(), day);
    if (world().clocks.device() <= birth.plusYears(AgeLimit)) return showRefusal(true);
    birthDate = birth;
    passed = 1;
    node().destroy();
}

void GameAgePopup::showRefusal(bool refused) {
    PageRoot_1->show(!refused);
    PageRoot_2->show(refused);
}
