/*
 * Previews a pack with contents, either as rows of cells or as a box that drops in, and plays the
 * grant when it comes. `Show` passes the id through a class-wide slot to `ProcessAwake`, which
 * finds the pack, and `ProcessStart` lays it out. Two flags steer the rest: `held` keeps other
 * steps away while a box or a grant plays, and `closing` marks that the popup is on its way out.
 * Granted lines wait in `unshown` until they are played, so an early close still shows them.
 */
#include "shop/previews/reward_preview.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/sound/sound_manager.h"
#include "rewards/gift/gift_box.h"
#include "rewards/reward_sequence.h"
#include "shop/entries/gift_cells.h"
#include "shop/entries/gift_entry.h"
#include "shop/rules/purchasing.h"

COMPONENT(GameStoreRewardPreviewPopup);

using enum GameStoreCommodityType;

namespace {
// The third piece of the id numbers the pack, with 1 when it is missing or no number. Number 2
// gives place 1 for a car pack and 3 for a king pack. A car pack numbered 0 wraps to a huge place,
// which the bounds check in `InitUI` rejects.
size_t placeOfIcon(const GameStoreGLD& pack) {
    std::vector<std::string> pieces = splitText(pack.Id, '_');
    int number = pieces.size() > 2 ? parseInt(pieces[2]).value_or(1) : 1;
    switch (pack.CommodityType) {
    case CarGiftCommodity: return number - 1;
    case KingCarGiftCommodity: return number + 1;
    case RefitGiftCommodity: return 5;
    case VipCommodity: return 6;
    case RaceCommodity: return 7;
    default: return 1;
    }
}

const char* boxOf(const std::string& pack) {
    if (pack.ends_with("_001")) return "_Popup/GameGiftBoxPrefab_001";
    return pack.ends_with("_002") ? "_Popup/GameGiftBoxPrefab_002" : "_Popup/GameGiftBoxPrefab";
}
}

Ref<GameStoreRewardPreviewPopup> GameStoreRewardPreviewPopup::Show(const std::string& pStoreId) {
    // Only group 0 has this preview. Callers get an empty reference and must check it.
    if (GameData::Abtest_GP_ABCTest != 0) return {};
    StoreGldId = pStoreId;
    return ZubDialogManager::CreatePopup<GameStoreRewardPreviewPopup>(
        pStoreId.starts_with("boxpack") ? "_Popup/GameStoreBoxPreviewPopup" : "_Popup/GameStoreRewardPreviewPopup");
}

void GameStoreRewardPreviewPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    GiftPreviewItem = node().findBelow<GameStoreGiftItem>();
    // Raised before the entry starts, or it would list the contents too and the row would hold
    // them twice.
    GiftPreviewItem->CanInitGiftList = true;
    // Opened by its path alone, it shows the pack that its template names.
    if (!StoreGldId->empty()) GiftPreviewItem->StoreGldId = std::exchange(*StoreGldId, "");
    // Looked up now, because `ProcessStart` blanks the entry's id.
    StoreGLD = GameData::AllGameStoreGLDDic.find(GiftPreviewItem->StoreGldId);
    ZubEvents::purchaseResultEvent.add(this, [this](auto&, auto&, auto&) { closeAtAnyRate(); });
    ZubEvents::ShowPopup.add(this, &GameStoreRewardPreviewPopup::ShowPopup);
}

void GameStoreRewardPreviewPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    GiftPreviewItem->StoreGldId = "";
    if (!StoreGLD) return;
    reportShowing();
    if (BoxImage) InitBoxUI();
    else InitUI();
}

void GameStoreRewardPreviewPopup::ProcessShowFinished() {
    // While a box drops, this does nothing; `InitBoxUI` calls it again once `held` is off.
    if (!held && !closing) ZubPopupBase::ProcessShowFinished();
}

void GameStoreRewardPreviewPopup::reportShowing() const {
    if (StoreGLD->CommodityType == KingCarGiftCommodity) {
        GameData::ShowKingCarGiftNum += 1;
        Analytics::SendEventByDic("Store_Plomekpack_Popup_show", {{"Plomekpack_id", StoreGLD->Id}});
    } else if (StoreGLD->CommodityType == CarGiftCommodity) {
        GameData::ShowCarGiftNum += 1;
        Analytics::SendEventByDic("Store_Usedcarpack_Popup_show", {{"Usedcarpack_id", StoreGLD->Id}});
    }
}

void GameStoreRewardPreviewPopup::InitUI() {
    if (size_t place = placeOfIcon(*StoreGLD); place < IconSprites.size())
        GiftPreviewItem->IconImage->sprite = IconSprites[place];
    if (StoreGLD->CommodityType == RaceCommodity) createTemplate("_Popup/GameStoreRacePackDes", PanelRoot);
    else if (StoreGLD->CommodityType == VipCommodity) InitVipGiftItem();
    else listGift(GiftPreviewItem->RewardRoot, *StoreGLD);
    // Rows without a child are hidden, so this has to follow the filling above. The description
    // then shows only if the panel stayed empty.
    for (auto& row : {PanelRoot, CarRewardRoot, CardRewardRoot, GiftPreviewItem->RewardRoot}) row->show(row->child(0));
    GiftPreviewItem->DesText->node().show(!PanelRoot->shown());
}

void GameStoreRewardPreviewPopup::InitVipGiftItem() {
    GiftPreviewItem->TipText->node().parent()->show();
    if (!StoreGLD->gift()) return;
    for (const GiftData& line : StoreGLD->gift()->GiftList) {
        // Lines that unlock a car become full cells and other lines small cards, while `CarKey`
        // lines are skipped.
        if (line.AssetType == ZubKeys::CarUnlockKey) addCarCell(CarRewardRoot, line, PackOrigin::carPack);
        else if (line.AssetType != ZubKeys::CarKey)
            createTemplate("_Shop/CarCard", CardRewardRoot, {{"car", "cars/ico_" + line.AssetId}});
    }
}

Routine GameStoreRewardPreviewPopup::InitBoxUI() {
    // Until the box has landed, `held` also keeps `ShowPopup` from hiding the popup.
    held = true;
    InitBoxItem();
    RateText->text = formatText("<size=28>x</size>{0}", StoreGLD->RewardCount);
    BoxParentRefab = GiftBox::showIn(BoxImage, boxOf(StoreGLD->Id), &node());
    co_await BoxParentRefab->drop();
    co_await seconds(0.5);
    playSound("_Sounds/effect_pop");
    co_await seconds(0.3);
    held = false;
    ProcessShowFinished();
}

/// What one of its surprises may be, each with its chance.
void GameStoreRewardPreviewPopup::InitBoxItem() {
    if (!StoreGLD->gift()) return;
    // The line is copied, because the amount of cash is replaced below and the table must keep its
    // own.
    for (GiftData line : StoreGLD->gift()->GiftList) {
        if (line.AssetType == ZubKeys::GoldKey) line.AssetAmount = GameStorePurchasing::cashInBox(1);
        auto cell = addLineCell(GiftPreviewItem->RewardRoot, line, PackOrigin::none);
        cell->node().find<Widget>()->takesInput = false;
        // A rate above 100 reads as 100%.
        createTemplate("_Shop/Chance", &cell->node(), {{"text", formatText("{0}%", std::min(line.RandomRate, 100))}});
        if (line.AssetType != ZubKeys::Card5StarCarKey) continue;
        cell->IconImage->sprite = CarSprite;
        cell->ContentText->text = "ui_shop_five_star_car";
    }
}

Routine GameStoreRewardPreviewPopup::ProcessRewardEffect(Lines pRewardList) {
    // Stored before the first wait: if `closeAtAnyRate` stops this routine midway, it can still
    // show the lines.
    unshown = std::move(pRewardList);
    // A popup that is already closing skips the effect and plays the lines on their own.
    if (closing) {
        showLines();
        co_return;
    }
    held = true;
    handleBackEvent = scaleParent->takesInput = false;
    if (BoxParentRefab) {
        fadeTo(GiftPreviewItem->RewardTitle, 0, 0.3f);  // the lid and the coins fly there
        co_await BoxParentRefab->open();
        BoxParentRefab->node().hide();
    }
    scaleParent->alpha = 0;
    // The popup is invisible but lives on until the sequence is gone, and only then is it
    // destroyed.
    co_await gone(showLines());
    DestroyPopup();
}

Ref<Component> GameStoreRewardPreviewPopup::showLines() {
    // The lines are taken out as they are shown, so a second call finds none and they cannot play
    // twice.
    if (unshown.empty()) return {};
    return RewardSequence::Show(std::exchange(unshown, {}));
}

// Runs on a purchase result, whatever it says. It breaks off a box or grant still playing, starts
// the lines that wait, and closes.
void GameStoreRewardPreviewPopup::closeAtAnyRate() {
    if (closing) return;
    stopRoutines();
    showLines();
    // A grant may have turned this off, and without it `ClosePopup` would not set `closing`.
    handleBackEvent = true;
    ClosePopup();
}

void GameStoreRewardPreviewPopup::ClosePopup() {
    // Once set, `closing` stays set; a call while the back key is blocked does not set it.
    closing |= handleBackEvent;
    ZubPopupBase::ClosePopup();
}

/// It steps aside while the preview of one of its lines is open.
void GameStoreRewardPreviewPopup::ShowPopup(bool pShow) {
    if (held || closing) return;
    // Without this, a hide still pending from the last step aside could remove the popup just
    // after it came back.
    steppingAside.cancel();
    if (pShow) {
        node().show();
        ShowPopAnim();
    } else {
        HidePopAnim();
        // The node is hidden only after the longer of the two animations.
        steppingAside = tweenDelay(this, std::max(alphaTime, scaleTime)).then([this] { node().hide(); });
    }
}
