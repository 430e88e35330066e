/*
 * Lays the level cards out in a row and slides the chosen one into the middle. lastSelectLevel is
 * the shared state: keys, drags and outside callers change it, and InitUI() brings title, arrows,
 * input and pictures in line with it. IsMove keeps a new step out during a slide, and isGo does so
 * during a departure. SpendMoneyGotoMarket() takes the deposit, waits and then leaves, which also
 * closes the popup.
 */
#include "market/levels/level_cards.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/scene_id.h"
#include "core/zub_keys.h"
#include "framework/game/game_manager.h"
#include "market/levels/departure.h"

COMPONENT(GameCurViewPopup);

namespace {
constexpr float slideTime = 0.2f, stepTime = 0.3f;
constexpr float sideCardScale = 0.9f;
}

void GameCurViewPopup::ProcessStart() {
    SelectIndexViewAc.add(this, [this] { InitUI(stepTime); });
    ShouCloseAc.add(this, &GameCurViewPopup::ClosePopup);
    ZubPopupBase::ProcessStart();
    OpePanel->OnDragEvent.add(this, &GameCurViewPopup::OnDragEvent);
    if (GameManager::inScene(SceneId::CarsSell)) {
        ZubEvents::MoveCanvasAc(ZubKeys::AllCanvas, false, slideTime);
        ZubEvents::MoveCanvasAc("TopCenter_1", true, slideTime);
    }
    createCards();
    // Needs the cards to exist, and at least one of them, or the upper bound would be -1.
    lastMarket = std::clamp(lastSelectLevel.get(), 0, int(gameCurViewItems.size()) - 1);
    while (lastMarket > 0 && gameCurViewItems[lastMarket]->showsKing()) --lastMarket;  // the game was ended on his card
    // Whoever clears ScrollAtStart before opening gets his own choice of level kept, for this one
    // time; the flag is raised again here.
    if (std::exchange(ScrollAtStart, true)) {
        lastSelectLevel = lastMarket;
        SetNowIndexCur();
    }
    InitUI(0);
    Analytics::SendEventByDic("Enter_buy_car_level_popup",
                              {{"user_lv", std::to_string(Popularity::CarPopularityLevel())}});
}

void GameCurViewPopup::createCards() {
    for (auto& [index, level] : GameData::AllCurGLDOder) {
        if (level.CurID <= 0) continue;
        auto card = GameCurViewItem::Create(CurViewParent, level);
        // Card n stands at n times cardDistance, so a level that is skipped above leaves no gap in
        // the row.
        card->node().position.x = float(gameCurViewItems.size()) * cardDistance;
        gameCurViewItems.push_back(card);
    }
    for (auto& [chapter, levels] : GameData::AllCurGLDDic)
        if (chapter >= 1)
            curIndexParentItems.push_back(GameCurIndexParentItem::Create(&IndexScrollRect->node(), levels));
}

void GameCurViewPopup::InitUI(float AnimTime) {
    int chosen = std::clamp(lastSelectLevel.get(), 0, int(gameCurViewItems.size()) - 1);
    // A stored place beyond the end of the row is corrected, and written only if it really
    // differs.
    if (chosen != lastSelectLevel) lastSelectLevel = chosen;
    CurViewItem = gameCurViewItems[chosen];
    LeftBtn->show(chosen > 0);
    RightBtn->show(CurViewItem != gameCurViewItems.back());
    // The edge of a neighbour's key is in sight, and must not take a deposit.
    for (auto& card : gameCurViewItems) card->node().find<Widget>()->takesInput = card == CurViewItem;
    ChangeIndexUIStateAc();

    const CurGLD& level = CurViewItem->SelfCur;
    if (CurViewItem->showsKing() && CurViewItem->canUnLock) SetNew(level.LockOrder, false);  // no market does it
    std::string chapter = formatText(GameLocalization::Get("popup_buycar_x_chapter"), level.CurGroupID);
    TitleTxt->text = formatText("{0} - {1}", chapter, level.ChapterName());
    for (auto& block : curIndexParentItems)
        if (block->chapter() == level.CurGroupID) IndexScrollRect->reveal(&block->node(), AnimTime > 0);

    // The row moves against the card: card 2 stands at twice the distance, so the row goes to
    // minus twice the distance.
    float target = -CurViewItem->node().position.x;
    // Fetches the pictures of the new neighbours before the slide. The old ones are let go only
    // when it ends, as they are still in sight until then.
    showArt(false);
    if (AnimTime == 0) return placeRow(target);
    IsMove = true;
    // SelectIndexViewAc can call for a new slide during an old one, which SelectIndex() would not
    // allow.
    cancelTweens(CurViewParent);
    tween(CurViewParent, CurViewParent->position.x, target, AnimTime, Ease::quadOut, [this](float x) {
        placeRow(x);
    }).then([this] {
        IsMove = false;
        showArt(true);
    });
}

/// Cards shrink towards the sides, and those off the screen cost no layout.
void GameCurViewPopup::placeRow(float x) {
    CurViewParent->position.x = x;
    // Half a screen plus half a card distance: on a screen 1000 wide with cards 600 apart, a card
    // is hidden from 800 off the middle.
    float sight = (ui::screen().size.x + cardDistance) / 2;
    for (auto& card : gameCurViewItems) {
        float away = std::abs(card->node().position.x + x);
        card->node().show(away < sight);
        // Halfway to the neighbour's place a card has a scale of 0.95, and from there outwards it
        // stays at 0.9 once a full distance is reached.
        card->node().scale = vec3(glm::mix(1.f, sideCardScale, std::min(away / cardDistance, 1.f)));
    }
}

/// Only the chosen card and its neighbours keep their large pictures.
void GameCurViewPopup::showArt(bool releaseOthers) {
    for (auto& card : gameCurViewItems) {
        bool near = std::abs(card->SelfCur.index - CurViewItem->SelfCur.index) <= 1;
        if (near || releaseOthers) card->SetIcon(near);
    }
    if (releaseOthers) sprites::releaseUnused();
}

void GameCurViewPopup::OnDragEvent(int step, const Pointer& pointer) {
    if (step != GameOperationControl::dragEnds || pointer.cancelled) return;
    float leftwards = pointer.start.x - pointer.position.x;
    // A drag from 500 to 200 gives 300 leftwards and brings the next card. Slips that still count
    // as a tap do nothing.
    if (std::abs(leftwards) > Pointer::longestSlip) SelectIndex(leftwards > 0 ? 1 : -1);
}

void GameCurViewPopup::ClickChildBtn(std::string pName) {
    if (pName == "LeftBtn") SelectIndex(-1);
    if (pName == "RightBtn") SelectIndex(1);
}

void GameCurViewPopup::SelectIndex(int value) {
    int next = lastSelectLevel + value;
    if (IsMove || isGo || next < 0 || next >= int(gameCurViewItems.size())) return;
    lastSelectLevel = next;
    InitUI(stepTime);
}

Routine GameCurViewPopup::SpendMoneyGotoMarket(Ref<GameCurViewItem> card) {
    if (isGo || !handleBackEvent) co_return;  // it would close before he has left
    isGo = true;
    InputLock noTouches;
    card->BtnState[0]->find<ZubCommButtonView>()->setUsable(false);
    // A copy, because go() closes the popup and the card may not outlive that.
    CurGLD level = card->SelfCur;
    Departure::pay(level, card->BtnState[0], &node());
    co_await seconds(Departure::time);
    // Must fall before go(), since ClosePopup() refuses to close while it is set, and go() closes
    // the popup through ShouCloseAc.
    isGo = false;
    Departure::go(level);
}

void GameCurViewPopup::ClosePopup() {
    if (!handleBackEvent || isGo) return;
    ZubPopupBase::ClosePopup();
    // A king card is no market, so the choice returns to the market that was found on opening.
    if (CurViewItem->showsKing()) lastSelectLevel = lastMarket;
    if (GameManager::inScene(SceneId::CarsSell)) ZubEvents::MoveCanvasAc(ZubKeys::AllCanvas, true, slideTime);
    RedPointAc();
}
