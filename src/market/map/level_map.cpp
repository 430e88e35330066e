/*
 * Runs the road of market stops: it gives each stop its card, shows as much of the land as the
 * progress allows, and enters an open market for a point of stamina. Stops count from 0 and
 * markets from 1, so stop 0 stands for market 1. The choice is kept in lastSelectLevel, which
 * markSelected turns into a button and its marker. After an unlock SetScrollViewSizeAc fires, and
 * the popup moves the marker, shows a further stop and lets the land grow.
 */
#include "market/map/level_map.h"
#include "config/global_settings.h"
#include "core/market/market.h"
#include "core/market/stamina.h"
#include "framework/game/game_manager.h"
#include "framework/widgets/tip_message.h"
#include "market/map/market_card.h"
#include <algorithm>

COMPONENT(GameCurLevelBtn);
COMPONENT(GameCurLevelPopup);

void GameCurLevelBtn::InitUI(int curlevel) {
    CurLevelText->text = "ui_map_level";
    CurLevelText->with = std::to_string(curlevel);
    CurLevelText->node().hide();
}

void GameCurLevelPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    Instance = this;
}

void GameCurLevelPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    SetScrollViewSizeAc.add(this, &GameCurLevelPopup::SetScrollViewSize);
    // Measured before the land is cut down below, because lengthInSight falls back on the full
    // height near the end of the road.
    MaxVec = ui::sizeOf(&scrollView->node());
    levelButtons = scrollView->node().findAll<GameCurLevelBtn>();
    for (int index = 0; index < int(levelButtons.size()); ++index) {
        GameCurLevelBtn& button = *levelButtons[index];
        button.InitUI(index + 1);
        button.OnClickAc.add(this, [this, index] { ClickBtn(index); });
        if (auto* market = GameData::AllCarMarketGLDDic.find(index + 1))
            GameCurStateItem::Create(button.CardRoot, *market);
    }
    scrollView->h = lengthInSight();
    showStopsInSight();
    InputField->node().parent()->show(GlobalSettingData::Instance().isDebugMode);
    InitUI();
}

/// Up to the stop behind the one that may be unlocked next, and never less than fills the screen.
float GameCurLevelPopup::lengthInSight() const {
    constexpr float beyondStop = 230;  // the clouds
    // With 3 markets open, index 3 is the one to unlock next and index 4 the stop behind it, which
    // is the last in sight.
    int last = GameUnLockCurLevel() + 1;
    if (last >= int(levelButtons.size()) - 1) return MaxVec.y;
    Node* land = &scrollView->node();
    // The position is taken from the middle of the land, and half its height turns it into a
    // distance from the foot: -1200 on a land of 4000 gives 800.
    float stop = ui::localIn(land, ui::placeOf(&levelButtons[last]->node())).y + ui::sizeOf(land).y / 2;
    return std::max(stop + ui::sizeOf(&levelButtons[last]->node()).y / 2 + beyondStop,
                    ui::sizeOf(&scrollRect->node()).y);
}

void GameCurLevelPopup::showStopsInSight() {
    for (int index = 0; index < int(levelButtons.size()); ++index)
        levelButtons[index]->node().show(index <= GameUnLockCurLevel() + 1);
}

void GameCurLevelPopup::SetScrollViewSize() {
    constexpr float growTime = 0.5f;
    markSelected();
    showStopsInSight();
    // A second unlock during the growth starts from the height reached so far.
    cancelTweens(&scrollView->node());
    float from = scrollView->h.units, fromTop = scrollRect->scrolled;
    // The list counts from its top, so the view would jump with every unit that is added there.
    tween(scrollView, from, lengthInSight(), growTime, Ease::quadOut, [=, this](float length) {
        scrollView->h = length;
        // Scrolls by as much as was added: grown from 2000 to 2150, a list that stood at 300 goes
        // to 450.
        scrollRect->scrollTo(fromTop + length - from);
    }).then([this] { scrollRect->reveal(&cuuentbutton->node(), true); });
}

void GameCurLevelPopup::InitUI() {
    if (lastSelectLevel < 0) lastSelectLevel = 0;
    markSelected();
    scrollRect->reveal(&cuuentbutton->node());
}

void GameCurLevelPopup::markSelected() {
    // The choice may lie beyond the last stop: with 10 stops, a stored 14 marks index 9.
    cuuentbutton = levelButtons.at(std::min(lastSelectLevel.get(), int(levelButtons.size()) - 1));
    for (auto& button : levelButtons) button->Marker->show(button == cuuentbutton);
}

void GameCurLevelPopup::SelectCur() {
    std::optional<int> number = parseInt(InputField->value);
    if (!number) return;
    // A typed 7 becomes index 6; 0 and negative numbers select the first market.
    lastSelectLevel = std::max(*number, 1) - 1;
    InitUI();
}

void GameCurLevelPopup::ClickBtn(int index) {
    if (index >= GameUnLockCurLevel() || GameManager::InLoading) return;
    // Comes after the other checks, so a tap on a locked stop or during loading costs no stamina.
    if (!MarketStamina::spendPoint()) return ZubTipMessage::Show("ui_map_no_stamina");
    lastSelectLevel = index;
    GameManager::EnterScene(RoomVisit::market(Market::CurLevel, Deposit::none));
    ClosePopup();
    // Must follow ClosePopup, which can set the flag back to false.
    OpenMap = true;
}

void GameCurLevelPopup::ClickChildBtn(std::string name) {
    if (name == "RefitLotteryBtn") openPopup("_Popup/GameLotteryPopup");
    if (name == "PictorialBtn") openPopup("_Popup/GamePictorialPopup");
}

void GameCurLevelPopup::ClosePopup() {
    if (handleBackEvent) OpenMap = false;
    ZubPopupBase::ClosePopup();
}
