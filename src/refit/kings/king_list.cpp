/*
 * Lists the king cars, each with its mark of being obtained or with what it takes to get it, and
 * leads on to the blend popup or the viewer. `ProcessStart` connects the popup to the shared
 * events, creates the items, then counts the obtained ones and scrolls to the wanted one. An item
 * redraws itself in `UpdateUIState`, which hides all changing parts before showing those of the
 * present state; `RefreshProgressAc` touches only the progress of a blend. A newly gained king
 * redraws the whole list and is stamped once nothing covers it.
 */
#include "refit/kings/king_list.h"
#include "core/analytics.h"
#include "core/cars/king_blend.h"
#include "core/cars/special_cars.h"
#include "core/market/market_levels.h"
#include "core/shop/shop.h"
#include "core/tables/car_tables.h"
#include "framework/game/game_manager.h"
#include "framework/widgets/open_at.h"
#include "refit/kings/blend_popup.h"

COMPONENT(GameCarKingItem);
COMPONENT(GameCarKingListPopup);

namespace {
// Used as indices into `BGSpirte`, whose looks must come in this order.
enum Look { lockedLook, reachableLook, obtainedLook };

/// Presents that the list does not give away.
bool isSecret(const CarKingGld& king) {
    // Once obtained, these two are listed like the others.
    return (king.CarId == SpecialCar::pickUp || king.CarId == SpecialCar::gift) && !KingCars::isObtained(king);
}

/// Only says that king cars will come.
class GameCarKingTipPopup : public ZubPopupBase {};
COMPONENT(GameCarKingTipPopup);
}

Ref<GameCarKingItem> GameCarKingItem::Create(Node* tParent, const CarKingGld& CarType) {
    auto item = create<GameCarKingItem>("_Popup/GameCarKingItem", tParent, {{"name", "King_" + CarType.Key()}});
    item->InitUI(CarType);
    return item;
}

void GameCarKingItem::InitUI(const CarKingGld& king) {
    // Points into the game's table of kings, which must stay in place for as long as the item
    // lives. Set first, because `UpdateUIState` reads it.
    SelfCarType = &king;
    CarNameTxt->text = king.GetName();
    CarIcon->sprite = king.IconPath.empty() ? "cars/ico_" + king.CarId : king.GetIcon();
    LevelIcon->sprite = GameData::AllCarConfigurationDic.at(king.CarId).GetLevelSpritePath();
    UpdateUIState(false);
    CarKingGld::RefreshProgressAc.add(this, &GameCarKingItem::UpdateProgress);
}

void GameCarKingItem::UpdateProgress(const std::string& pCarId) {
    // A change matters to the king itself and to those that need the car for their blend.
    bool concerned = pCarId == SelfCarType->CarId || std::ranges::count(SelfCarType->NeedCarList(), pCarId);
    // Without the test for a blend, a refresh would write over the key's text for a king that is
    // got in another way, such as by gems.
    if (!concerned || !isBlended(*SelfCarType)) return;
    Progress progress = blendProgress(*SelfCarType);
    ProgressText->text = formatText("{0}/{1}", progress.cars, SelfCarType->NeedCarNum);
    FixText->text = progress.ready ? "popup_carking_btn_fix_enable" : "popup_carking_btn_fix";
    FixBtn->find<Widget>()->look = progress.ready ? "key.yellow" : "key.blue";
}

void GameCarKingItem::UpdateUIState(bool Fix) {
    // Starts from nothing, so no part of an earlier state stays behind. Texts that sit in a frame
    // are hidden by their parent.
    for (auto& part :
         {LockConditionText->node().parent(), ProgressText->node().parent(), LockTip, WatchBtn, FixBtn, Obtained})
        part->hide();
    // Has to come before `showWayToGet`, since `offer` changes the tile to the royal look for a
    // king within reach.
    Tile->look = isObtained(*SelfCarType) ? "cell.royal" : "cell.night";
    if (isObtained(*SelfCarType)) showObtained(Fix);
    else showWayToGet();
}

void GameCarKingItem::showObtained(bool justNow) {
    constexpr float time = 0.2f;
    BgImage->look = BGSpirte.at(obtainedLook);
    Obtained->show();
    WatchBtn->show();
    // An ordinary redraw ends here, with the mark and the key simply shown.
    if (!justNow) return;
    // The mark comes down from three times its size like a stamp; the key grows from nothing only
    // after that, by the delay of the same 0.2 s.
    Obtained->scale = vec3(3);
    WatchBtn->scale = vec3(0);
    scaleTo(Obtained, 1, time, Ease::backOut);
    scaleTo(WatchBtn, 1, time, Ease::backOut).delay(time);
}

void GameCarKingItem::showWayToGet() {
    // Looks at the plain ways first and asks for `blendState` only if the king is blended. A king
    // that fits no case keeps the locked look without a reason. Only the gems and a blend with
    // nothing in its way reach `offer`.
    const CarKingGld& king = *SelfCarType;
    BgImage->look = BGSpirte.at(lockedLook);
    if (king.UnlockType == byLevel) showCondition("txt_reward_lvup");
    else if (king.UnlockType == byLogin) showCondition("txt_reward_login");
    else if (king.UnlockType == byRace) showCondition("txt_car_king_race_lock_tip");
    else if (king.UnlockType == byGems) {
        FixText->text = "txt_buy_kingcar_btn";
        offer();
    } else if (!isBlended(king)) return;
    else if (blendState(king) == Blend::needsKingCars)
        showCondition("popup_buycar_unlock_tips", formatText("{0}|{1}", king.UnlockTypeNum, king.UnlockTypeLevel));
    else if (blendState(king) == Blend::needsPopularity) {
        LockTypeTxt->with = std::to_string(GameData::CurCarTypeGldDic.at(king.CarId).CurGroupID);
        LockTip->show();
    } else {
        // Passing the king's own id makes the item count as concerned, so the texts are filled in
        // before their frame is shown.
        UpdateProgress(king.CarId);
        ProgressText->node().parent()->show();
        offer();
    }
}

void GameCarKingItem::showCondition(const std::string& text, const std::string& with) {
    LockConditionText->text = text;
    LockConditionText->with = with;
    LockConditionText->node().parent()->show();
}

void GameCarKingItem::offer() {
    BgImage->look = BGSpirte.at(reachableLook);
    Tile->look = "cell.royal";
    FixBtn->show();
}

void GameCarKingItem::ClickBtn(std::string pName) {
    // optional: the rows open the viewer themselves
    if (pName == "WatchBtn999") watchKingCar(kingCarToShow(*SelfCarType));
    else OpenCarKingFixPopup();
}

Ref<GameCarKingBlendPopup> GameCarKingItem::OpenCarKingFixPopup() {
    Analytics::SendEventByDic("PLOMEK_check", {{"PLOMEK_check", SelfCarType->CarName}});
    // `CreatePopup` is given no king, so this has to name it beforehand.
    toBlend = SelfCarType;
    return ZubDialogManager::CreatePopup<GameCarKingBlendPopup>("_Popup/GameCarKingBlendPopup");
}

void GameCarKingListPopup::ProcessStart() {
    Analytics::SendEventByDic("PLOMEK_popup_show", {{"car_number", std::to_string(obtainedCount())}});
    // These events are shared and not tied to one popup, so each handler is added with `this` as
    // its owner.
    UpLevelAc.add(this, &GameCarKingListPopup::UpdateLockNum);
    CloseAc.add(this, &GameCarKingListPopup::ClosePopup);
    UpdateUIItemAc.add(this, &GameCarKingListPopup::UpdateUiItem);
    ZubEvents::ShowCarKingNumAc.add(this, &GameCarKingListPopup::OnShowCarKingNum);
    ZubPopupBase::ProcessStart();
    // One type can have several kings, which is why the items are kept by the king's key and not
    // by the type.
    for (auto& [type, kings] : GameData::AllCarKingGldDic)
        for (const CarKingGld& king : kings) {
            if (isSecret(king)) logs::info("未解锁不显示" + type);
            else AllCarKingItem[king.Key()] = GameCarKingItem::Create(ItemParent, king);
        }
    UpdateLockNum();
    // Needs the finished items, as it searches them below `ItemParent`.
    openAtWantedKing();
    Shop::CheckKingCarGiftPopup();
}

/// The one that the player comes back from, else the first that he can blend.
void GameCarKingListPopup::openAtWantedKing() {
    // Searched in the order in which they are shown. `PopQue` is null when the popup was opened
    // without an entry to return to; then the first king with enough cars wins, and without one
    // the list stays where it is.
    auto items = ItemParent->findAll<GameCarKingItem>();
    auto wanted =
        std::ranges::find_if(items, [this](auto& item) { return PopQue && item->SelfCarType->Key() == PopQue->Info; });
    if (wanted == items.end())
        wanted = std::ranges::find_if(items, [](auto& item) { return hasCarsFor(*item->SelfCarType); });
    if (wanted != items.end()) openListAt((*wanted)->node());
}

void GameCarKingListPopup::UpdateLockNum() { LockCarKingNumText->text = std::to_string(obtainedCount()); }

/// A new king car may open the way to others.
void GameCarKingListPopup::UpdateUiItem(const CarKingGld& carKingGld) {
    UpdateLockNum();
    // The new king is drawn as obtained here already; the stamp only repeats it with movement.
    for (auto& [key, item] : AllCarKingItem) item->UpdateUIState(false);
    // A secret present has no item if it was still missing when the list was opened, and appears
    // the next time.
    if (AllCarKingItem.contains(carKingGld.Key())) stampWhenInSight(AllCarKingItem.at(carKingGld.Key()));
}

/// The blend or the shop still covers the list.
Routine GameCarKingListPopup::stampWhenInSight(Ref<GameCarKingItem> item) {
    co_await ZubDialogManager::uncovered(this);
    item->UpdateUIState(true);
}

void GameCarKingListPopup::OnShowCarKingNum(bool show) { LockCarKingNumText->node().parent()->show(show); }

void watchKingCar(CarPtr car) {
    // All popups that may show king cars are told to close first, whichever of them is open, and
    // the scene changes last.
    GameCarKingListPopup::CloseAc();
    KingCars::CloseAC();
    MarketLevels::ShouCloseAc();
    GameManager::EnterScene(RoomVisit::view(car, AfterLook::kingCars));
}
