/*
 * Runs the popup where a race is chosen: a scrolling map of levels with a car picker over it. A
 * tapped level sets m_LevelItem, which decides the class of the cars, the prizes, the texts and
 * how much room the map leaves below; it is null for a free race. The cars come from Ladder, those
 * that fit first, into cells that are kept and refilled, and the chosen cell in m_SelectCarItem is
 * what StartClick sends to the race. CancelClick clears both pointers together, when a prize is
 * claimed or the kind of race changes.
 */
#include "racing/lobby/lobby.h"
#include "core/activities/activities.h"
#include "core/analytics.h"
#include "core/cars/car_data.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/market/market_levels.h"
#include "core/racing/races.h"
#include "core/selling/sell_yard.h"
#include "core/tables/market_tables.h"
#include "core/tables/task_tables.h"
#include "core/zub_keys.h"
#include "framework/game/game_manager.h"
#include "framework/game/lesson.h"
#include "racing/screens/star_slots.h"

COMPONENT(GameDriveCarSelectItem);
COMPONENT(GameDriveCarSelectPopup);

/// The map has units of its own, which its container scales to the screen. Its `y` is the way from its top to the lower
/// edge of its window.
namespace {
constexpr float leftColumn = 270, rightColumn = 810, firstRow = 230;
constexpr float leastY = 480, mostY = 10075;
// Room kept free below the window, in the map's units: more while the car picker is up than with
// the banner alone.
constexpr float aboveBanner = 480, aboveCars = 730;
constexpr int orderInYard = 10;

void showScore(Widget* bar, TextAnim* number, CarData* car, const std::string& score) {
    cancelTweens(&bar->node());
    if (!car) {
        bar->fill = 0;
        return number->SetText("???");
    }
    float value = float(car->GetScoreByType(score));
    // A score above its full mark in ScorePerDic fills the bar and no more, while the number shows
    // it uncapped.
    fillTo(bar, std::min(value / ZubKeys::ScorePerDic.at(score), 1.0f), 0.5f, Ease::quadOut);
    number->PlayTextAnim(value, 0.5f, "{0:F0}");
}
}

void GameDriveCarSelectItem::Init(int pIndex, CarPtr pCar) {
    SelfCar = std::move(pCar);
    RootCanvasGroup->show(SelfCar != nullptr);
    showSelected(false);
    if (!SelfCar) return;
    IndexText->text = std::to_string(pIndex + 1);
    showCar(SelfCar);
}

void GameDriveCarSelectItem::showSelected(bool selected) {
    // Looks: 0 plain, 1 selected, 2 for a cell without a car, whatever `selected` says.
    BGImage->look = BgSprites.at(!SelfCar ? 2 : selected);
    BGImage->node().scale = vec3(selected ? 1.1f : 1);
    Arrow->show(selected);
}

void GameDriveCarSelectItem::OnClick() {
    if (canRace()) OnClickCallback(this);
}

void GameDriveCarSelectPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    ZubEvents::refreshStoreItemEvent.add(this, [this](auto&&...) {
        for (auto& item : AllLevelListItems) item->Refresh(GameData::GetLevelId(), false);
    });
    // The shop, opened above, sells cars that may race.
    ZubEvents::GetNewCarAc.add(this, [this](const ZubEvents::Car&) { renewCars(); });
    Analytics::SendEvent("Race_Popup_Show");
    DateText->text = Activities::dateLine(Activities::race);
    // Has to come before the map is filled, because it can move the reached level on, which the
    // nodes draw.
    Ladder::passWonLevel();
    buildMap();
    RefreshLevelItemList();
    MessageToggle->onChange.add(this, &GameDriveCarSelectPopup::OnChangeMessageToggle);
    CompetitionToggle->onChange.add(this, [](bool on) {
        if (on) Analytics::SendEvent("Race_Challenge_Click");
    });
    // The wish is cleared as it is read, even if the lesson isn't over and it goes unheeded.
    bool forFun = std::exchange(*Races::lobbyOpensOnFun, false);
    if (forFun && GameData::Ftue_CarRace >= Races::lessonOver) RaceKinds->choose(MessageToggle);
}

void GameDriveCarSelectPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    if (auto lesson = node().find<Lesson>()) lesson->StartFtue();
}

void GameDriveCarSelectPopup::buildMap() {
    int count = int(GameData::AllRaceLevelDic.size());
    ContentHeight = float(ContentChildHeight * count + 100);
    LevelContentTransform->h = ContentHeight;
    // Init looks the level up with at(), so the ids have to run from 0 without a gap.
    for (int id = 0; id < count; ++id) {
        auto item = create<GameDriveCarLevelItem>("GameDriveCarLevelItem", LevelNodes);
        item->node().name = formatText("GameDriveCarLevelItem_{0}", id);
        item->Init(id);
        item->OnClickCallback.set(this, &GameDriveCarSelectPopup::OnLevelClickBack);
        // The road leaves the node for a shared parent, so it no longer follows the node and is
        // given the same place by itself.
        item->Line->setParent(Lines);
        vec2 place{id % 2 ? rightColumn : leftColumn, firstRow + float(ContentChildHeight * id)};
        Widget::of(item->node())->in = Widget::of(*item->Line)->in = place;
        AllLevelListItems.push_back(item);
    }
    placeMap(ContentHeight, aboveBanner);
}

void GameDriveCarSelectPopup::RefreshLevelItemList() {
    int reached = GameData::GetLevelId();
    for (auto& item : AllLevelListItems) item->Refresh(reached, GameData::NewUnlockLevel == 1);
    if (reached > 1) scrollToReachedLevel();
    GameData::NewRaceNum = 0;
}

void GameDriveCarSelectPopup::scrollToReachedLevel() {
    // Each level further takes ContentChildHeight off y, towards the top of the map; the clamp
    // holds the window within its limits.
    float y = ContentHeight - float(GameData::GetLevelId() * ContentChildHeight) + 220;
    cancelTweens(&ScrollerTransform->node());
    placeMap(std::clamp(y, leastY, mostY), m_LevelItem ? aboveCars : aboveBanner);
}

float GameDriveCarSelectPopup::mapScale() const {
    const Widget& container = *LevelContentTransform->above();
    // At least 1, because contentY divides by the result, which a width of 0 would make zero.
    return std::max(container.extent.x, 1.0f) / container.art;
}

float GameDriveCarSelectPopup::contentY() const {
    // The reverse of placeMap. At scale 0.5 with a window 600 high, y 1000 and offset 480 scroll
    // to 740 - 600 = 140; from there (140 + 600) / 0.5 - 480 is 1000 again.
    return (LevelScroll->scrolled + ui::sizeOf(&ScrollerTransform->node()).y) / mapScale() - mapOffset;
}

void GameDriveCarSelectPopup::placeMap(float y, float lowerOffset) {
    mapOffset = lowerOffset;
    ScrollerTransform->pad.bottom = lowerOffset * mapScale();
    LevelScroll->scrollTo((y + lowerOffset) * mapScale() - ui::sizeOf(&ScrollerTransform->node()).y);
}

void GameDriveCarSelectPopup::glideMap(float y, float lowerOffset, float seconds) {
    cancelTweens(&ScrollerTransform->node());
    // y and offset glide together, from where the map stands now, so that it doesn't jump when the
    // picker comes or goes.
    tween(ScrollerTransform, vec2(contentY(), mapOffset), vec2(y, lowerOffset), seconds, Ease::quadOut,
          [this](vec2 now) { placeMap(now.x, now.y); });
}

void GameDriveCarSelectPopup::OnLevelClickBack(GameDriveCarLevelItem* pLevelItem) {
    const RaceLevel& level = *pLevelItem->m_RaceLevel;
    if (Ladder::isReward(level)) {
        RefreshLevelItemList();
        // The position is read anew, since the refresh may have scrolled the map. m_LevelItem must
        // still be set here, so CancelClick comes after.
        if (m_LevelItem) glideMap(contentY(), aboveBanner, 0.5f);
        CancelClick();
        return;
    }
    // Both compare with the former level, so they are taken before m_LevelItem changes.
    const bool first = !m_LevelItem, again = m_LevelItem == pLevelItem;
    // Tapping the same level again keeps the rewards already rolled.
    if (!again) GameData::RaceRewards = Races::rollStarRewards(level);
    m_LevelItem = pLevelItem;
    glideMap(std::clamp(ContentHeight - float(ContentChildHeight * level.LevelId) + 100, leastY, mostY), aboveCars,
             0.55f);
    if (again) renewCars();
    else RefreshSelectItemList(first, level.SpecifyLevel);
}

void GameDriveCarSelectPopup::CancelClick() {
    SelectCarCanvas->node().hide();
    BannerGo->show();
    m_LevelItem = nullptr;
    m_SelectCarItem = nullptr;
}

void GameDriveCarSelectPopup::OnChangeMessageToggle(bool pValue) {
    CancelClick();
    scrollToReachedLevel();
    if (pValue) RefreshSelectItemList(false, std::nullopt);
}

void GameDriveCarSelectPopup::RefreshSelectItemList(bool playAnim, std::optional<std::string> pCarLevel,
                                                    const CarPtr& racer) {
    // No class at all means a free race, an empty one a level open to every car; they share the
    // car list but not the buttons.
    std::string carClass = pCarLevel.value_or("");
    // A listing that still waits for frames would go on filling cells with the old cars.
    listing.stop();
    listing = listCars(Ladder::eligibleCars(carClass), carClass, racer);
    // listCars has run up to its first wait by now, so the first cell is there. Cars that fit are
    // sorted to the front, so this cell speaks for the whole list.
    bool none = !AllListItems[0] || !AllListItems[0]->canRace();
    // The wanted car stays chosen if its cell can race; otherwise the first cell takes its place.
    auto wanted =
        std::ranges::find_if(AllListItems, [&](auto& item) { return item->canRace() && item->SelfCar == racer; });
    m_SelectCarItem = nullptr;
    OnSelectClickBack(none ? nullptr : wanted != AllListItems.end() ? wanted->get() : AllListItems[0].get());
    if (none) reportWithLevel("Race_no_car_available");

    Group keys = pCarLevel ? (none ? levelNoCar : levelStart) : (none ? freeNoCar : freeStart);
    for (int group = 0; group < int(BtnGroup.size()); ++group)
        BtnGroup[group]->show(group == keys || (group == levelRewards && pCarLevel));
    NoCarGo->show(none);
    NoCarText->text = carClass.empty() ? "ui_race_no_car" : formatText(texts::of("ui_race_no_car_of_class"), carClass);
    WinningPlaces->text = m_LevelItem ? Ladder::winningPlaces(*m_LevelItem->m_RaceLevel) : "";
    CarLevelText->text = carClass.empty() ? "txt_car_race_level_tips_all"
                                          : formatText(texts::of("txt_car_race_level_tips_sp"), carClass);
    if (m_LevelItem) showPrizes(*m_LevelItem->m_RaceLevel);

    SelectCarCanvas->node().show();
    BannerGo->hide();
    ItemParent->scrollTo(0);
    if (racer && m_SelectCarItem) ItemParent->reveal(&m_SelectCarItem->node());
    if (!playAnim) return;
    SelectCarCanvas->alpha = 0;
    fadeTo(SelectCarCanvas, 1, 0.25f, Ease::quadOut);
    ItemParent->node().position.x = 1000;
    moveXTo(&ItemParent->node(), 0, 0.25f, Ease::quadOut);
}

/// With the racer that the player has chosen.
void GameDriveCarSelectPopup::renewCars() {
    if (!SelectCarCanvas->node().shown()) return;
    RefreshSelectItemList(false, m_LevelItem ? std::optional(m_LevelItem->m_RaceLevel->SpecifyLevel) : std::nullopt,
                          m_SelectCarItem ? m_SelectCarItem->SelfCar : nullptr);
}

/// Each star pays once, while most levels take several wins.
void GameDriveCarSelectPopup::showPrizes(const RaceLevel& level) {
    // With 2 stars earned, slots 0 and 1 are marked as paid and slot 2 is not.
    for (int star = 0; auto& slot : StarSlot::fillAll(RewardRoot, &level))
        slot->Earned->show(star++ < GameData::GetLevelStar(level.LevelId));
}

/// At once in the cells that there are, and as far as the racer that the player has chosen. Other cells follow.
Routine GameDriveCarSelectPopup::listCars(std::vector<CarPtr> cars, std::string carClass, CarPtr racer) {
    // The arguments are copies because the routine can go on after its caller has returned.
    // Without cars, as many empty cells show as openPortCount gives.
    const size_t count = cars.empty() ? Barn::openPortCount() : cars.size();
    // True from the start when the racer isn't in the list or there is none, as nothing has to be
    // hurried then; until it is true, no frame is waited for.
    bool racerListed = !std::ranges::count(cars, racer);
    // Runs on to the last cell, so that those left from a longer list are hidden: 3 cars in 8
    // cells hide places 3 to 7.
    for (size_t place = 0; place < std::max(count, AllListItems.size()); ++place) {
        if (place == AllListItems.size()) {
            if (racerListed && nextCellWaits(place)) co_await nextFrame();
            AllListItems.push_back(create<GameDriveCarSelectItem>("GameDriveCarSelectItem", &ItemParent->node()));
            AllListItems.back()->OnClickCallback.set(this, &GameDriveCarSelectPopup::OnSelectClickBack);
        }
        CarPtr car = place < cars.size() ? cars[place] : nullptr;
        AllListItems[place]->node().show(place < count);
        AllListItems[place]->Init(int(place), car);
        AllListItems[place]->SetGray(car && !Ladder::fitsClass(*car, carClass));
        racerListed |= car && car == racer;
    }
}

void GameDriveCarSelectPopup::OnSelectClickBack(GameDriveCarSelectItem* pSelectItem) {
    if (m_SelectCarItem) m_SelectCarItem->showSelected(false);
    m_SelectCarItem = pSelectItem;
    CarData* car = pSelectItem ? pSelectItem->SelfCar.get() : nullptr;
    showScore(AccelerationAmount, AccelerationNumText, car, "AccScore");
    showScore(MaxSpeedAmount, MaxSpeedNumText, car, "TopSpScore");
    showScore(ControlAmount, ControlNumText, car, "ControlScore");
    CarNameText->text = car ? shownName(*car) : "txt_car_race_nocar_tips";
    if (!car) return PropertyNumText->SetText("????");
    PropertyNumText->PlayTextAnim(float(car->GetTotalScore()), 0.5f, "{0:F0}");
    pSelectItem->showSelected(true);
}

std::string GameDriveCarSelectPopup::raceKind() const {
    return CompetitionToggle->on ? ZubKeys::Race_Challenge : ZubKeys::Race_Competition;
}

void GameDriveCarSelectPopup::reportWithLevel(const std::string& event) const {
    Analytics::SendEventByDic(
        event, {{"race_challenge_id", std::to_string(GameData::GetLevelId())}, {"race_type", raceKind()}});
}

void GameDriveCarSelectPopup::StartClick(int pDriveOilConsume) {
    // Without a chosen car nothing starts, nor does a second tap while the race is loading.
    if (!m_SelectCarItem || GameManager::InLoading) return;
    const RaceLevel* level = m_LevelItem ? m_LevelItem->m_RaceLevel : nullptr;
    GameManager::EnterScene(RoomVisit::race(m_SelectCarItem->SelfCar, level));
    if (level) {
        ZubPopQue comeBack(Races::lobby, orderInYard);
        comeBack.Info = "1";
        SellYard::AddPop(comeBack);
        Analytics::SendEventByDic("Race_Challenge_Start", {{"race_challenge_id", std::to_string(level->LevelId)}});
    } else {
        Analytics::SendEventByDic("Race_Normal_Start", {{"car_name", GameData::CurCar->Type}});
    }
    ClosePopup();
    GameData::SendEventByCoins(ZubKeys::DriveOilKey, "比赛消耗", float(pDriveOilConsume), "Cost");  // none is taken
}

void GameDriveCarSelectPopup::NoCarClick() {
    reportWithLevel("Race_buy_car");
    // Without a level the empty class makes marketFor go by popularity. Its result can be null,
    // and then no car is singled out.
    if (auto market = Ladder::marketFor(m_LevelItem ? m_LevelItem->m_RaceLevel->SpecifyLevel : ""))
        MarketLevels::showCar(market->CarTypeID);
    openPopup("_Popup/GameCurViewPopup");
    ClosePopup();
}

void GameDriveCarSelectPopup::OnCloseClick() {
    if (!handleBackEvent) return;
    ClosePopup();
    Analytics::SendEventByDic("Race_cancelled", {{"race_type", raceKind()}});
}
