/*
 * Shows one level of the market as a card and carries out what its keys do. A normal card has
 * prices and one of several locks, and leads by way of GotoCur() and perhaps the five-star
 * question to the popup's SpendMoneyGotoMarket(). A card of the king chapters sells nothing and
 * shows how far its king car is from being won. Unlocking is stored at once through MarketLevels,
 * while the keys change a little later for show. Events from tasks, the shop and the king cars
 * make the card draw itself again.
 */
#include "market/levels/level_card.h"
#include "core/analytics.h"
#include "core/cars/king_blend.h"
#include "core/events.h"
#include "core/garage/barn.h"
#include "core/market/market.h"
#include "core/money.h"
#include "core/popularity.h"
#include "core/rewards/rewards.h"
#include "core/shop/shop.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"
#include "market/discount_tag.h"
#include "market/levels/five_star_question.h"
#include "market/levels/level_cards.h"
#include "market/rules/offers.h"
#include "market/rules/purchase.h"
#include <algorithm>

COMPONENT(GameCurViewItem);

namespace {
constexpr int firstKingChapter = 13, lastKingChapter = 14;
constexpr int tabOfLevelRewards = 1;
// These are places in BtnState, so their order must match that of the bound nodes.
// GameCurViewPopup also counts on the go key being at 0.
enum KeyPlace { goKey, lockedKey, gemKey };

void setText(Text* text, const std::string& key, const std::string& with) {
    text->text = key;
    text->with = with;
}
}

Ref<GameCurViewItem> GameCurViewItem::Create(Node* tParent, const CurGLD& curGLDs) {
    auto card = create<GameCurViewItem>("_Popup/GameCurViewItem", tParent);
    card->node().name = formatText("GameCurViewItem_{0}_{1}", curGLDs.CurGroupID, curGLDs.CurID);
    // The card keeps its own copy of the level, and InitUI() reads from it, so this must come
    // first.
    card->SelfCur = curGLDs;
    card->InitUI();
    return card;
}

void GameCurViewItem::InitUI() {
    const CarConfiguration& car = GameData::AllCarConfigurationDic.at(SelfCur.CarTypeID);
    NameTxt->text = car.NameKey();
    BuyTxt->text = car.BuyTxtKey();
    LevelImage->sprite = car.GetLevelSpritePath();
    // Read once, when the card is made. The keys, the king's state and both click handlers rely on
    // it afterwards.
    canUnLock = Popularity::CarPopularityLevel() >= SelfCur.CurGroupID;
    Picture->grey = !canUnLock;

    CurMsg->show(!showsKing());
    FutureCar->show(showsKing());
    if (showsKing()) {
        CarKingGld::RefreshProgressAc.add(this, [this](const std::string&) { InitUISate(); });
        // A king card stops here: it has no prices to refresh, no sale to follow and no video to
        // offer.
        return InitUISate();
    }
    showPrices();
    SetBtnState();
    Tasks::saleEndedAc.add(this, &GameCurViewItem::showPrices);
    // The shop, opened above, may have sold this level or a five-star card.
    ZubEvents::ShowRewardEvent.add(this, [this](auto&, auto&) {
        showPrices();
        SetBtnState();
    });
    BtnRv->offer(formatText("curUnLock_{0}", SelfCur.LockOrder), "内容_RV立即卖车", this, [this] { unlockByVideo(); });
}

// Builds all its texts anew from the current data, so it can be called again at any time, as the
// events below InitUI() do.
void GameCurViewItem::showPrices() {
    PriceTxt->text = "$" + ZubKeys::GetStringStr(float(SelfCur.CurPrice));
    setText(EarnPriceTxt, "popup_buycar_cash_order", ZubKeys::GetStringStr(Purchase::deposit(SelfCur)));
    UnlockPriceText->text = formatText("{0}", SelfCur.LockMoney);
    showDiscount(*SaleText, Purchase::taskFactor(SelfCur.CarTypeID));
    double cards = ZubKeys::GetCurrency(ZubKeys::Card5StarCarKey, SelfCur.CarTypeID);
    CarNumText->text = formatText("x{0}", cards);
    CardBadge->show(cards > 0);
}

bool GameCurViewItem::isOpen() const { return MarketLevels::isOpen(SelfCur); }

void GameCurViewItem::SetBtnState() {
    // Asks for canUnLock too, so a level beyond the player's reach shows the locked key whatever
    // its LockType, and no way to pay for it.
    auto closedBy = [this](CurGLD::Lock lock) { return canUnLock && !isOpen() && SelfCur.LockType == lock; };
    BtnState[goKey]->show(isOpen());
    BtnState[lockedKey]->show(!canUnLock || closedBy(CurGLD::ByChallenge));
    BtnState[gemKey]->show(closedBy(CurGLD::ByGems));
    BtnRv->node().show(closedBy(CurGLD::ByVideo));
    IsNewState->show(isOpen() && MarketLevels::IsNew(SelfCur.LockOrder));
    setText(LockedTxt, canUnLock ? "txt_car_race_lock_tips" : "txt_com_unclok_by_reach_lv",
            std::to_string(SelfCur.CurGroupID));
}

void GameCurViewItem::SetIcon(bool shown) {
    BgImage->sprite = shown ? "_leveIBg/bg_" + SelfCur.CarTypeID + "_paper" : "";
    CarImage->sprite = shown ? "cars/ico_" + SelfCur.CarTypeID : "";
    // An image that is not laid out would hold on to its old picture.
    BgImage->shown();
    CarImage->shown();
}

bool GameCurViewItem::showsKing() const {
    return SelfCur.CurGroupID == firstKingChapter || SelfCur.CurGroupID == lastKingChapter;
}

/// The first of its type is to be won. On the last card any other may take the throne, too.
const CarKingGld& GameCurViewItem::king() const {
    // Needs at least one king for this type, since the first is the fallback. In chapter 13 the
    // search is skipped and the first is always taken.
    const auto& kings = GameData::AllCarKingGldDic.at(SelfCur.CarTypeID);
    auto owned =
        SelfCur.CurGroupID == lastKingChapter ? std::ranges::find_if(kings, KingCars::isObtained) : kings.end();
    return owned == kings.end() ? kings.front() : *owned;
}

void GameCurViewItem::InitUISate() {
    FutureBtnParent->show(canUnLock);
    LockTxt->node().show(!canUnLock);
    setText(LockTxt, "txt_com_unclok_by_reach_lv", std::to_string(SelfCur.CurGroupID));
    if (!canUnLock) return;

    bool owned = KingCars::isObtained(king());
    // With 3 cars asked for, 2 obtained keep the king locked and the third lifts this condition. A
    // king who is already owned is past both conditions.
    bool needsOthers = !owned && KingCars::obtainedCount(king().UnlockTypeLevel) < king().UnlockTypeNum;
    bool needsRace = !owned && king().UnlockType == KingCars::byRace;
    UnLockBtn->show(owned);
    LockBtn->show(needsOthers || needsRace);
    // Reads LockBtn back, so it must be set after it. Exactly one of the three keys is then shown:
    // owned, still locked, or ready to be won.
    WacthBtn->show(!owned && !LockBtn->shown());
    setText(FutureCarTip,
            needsOthers ? "popup_buycar_unlock_3000"
            : needsRace ? "txt_car_race_lock_tips"
            : owned     ? "ui_market_king_owned"
                        : "popup_buycar_des_3000",
            formatText("{0}|{1}", king().UnlockTypeNum, king().UnlockTypeLevel));
}

void GameCurViewItem::WatchCar() {
    if (KingCars::isObtained(king()) && canUnLock) {
        MarketLevels::ShouCloseAc();
        GameManager::EnterScene(RoomVisit::view(kingCarToShow(king()), AfterLook::noList));
    } else if (king().UnlockType == KingCars::byLevel) {
        Rewards::ForceOpenTab = tabOfLevelRewards;
        openPopup("_Popup/GameMixRewardPopup");
    } else {
        // Points into the table in GameData and not to a copy. It is set before the popup opens,
        // so that the popup can find its king there.
        KingCars::toBlend = &king();
        openPopup("_Popup/GameCarKingBlendPopup");
    }
}

void GameCurViewItem::LockBtnClick() {
    if (!canUnLock) return GotoCur();  // which tells what is missing
    // The key may still be in sight for a second after the unlocking, and a tap then must not pay
    // again.
    if (isOpen()) return;
    if (SelfCur.LockType == CurGLD::ByGems) unlockWithGems();
    if (SelfCur.LockType == CurGLD::ByChallenge) ZubTipMessage::Show("txt_car_race_lock_tips");
}

void GameCurViewItem::unlockWithGems() {
    constexpr const char* reason = "关卡解锁车";
    // A player short of gems is shown the gift while it can be bought. Otherwise trySpend()
    // decides, and a refusal leaves the level closed.
    if (ZubKeys::GetCurrency(ZubKeys::GemKey) < SelfCur.LockMoney && Shop::CanBuyGuideGift()) {
        ShowGuidePopup();
        return;
    }
    if (!trySpend(ZubKeys::GemKey, SelfCur.LockMoney, reason, BtnState[gemKey])) return;
    MarketLevels::SetUnLock(SelfCur.LockOrder, true);
    // The level is already open at this point; only the change of keys and the effect wait a
    // second.
    after(1, [this] {
        SetBtnState();
        shine();
    });
    Analytics::SendEventByDic("Coin_consume", {{"position", reason}, {"number", formatText("{0}", SelfCur.LockMoney)}});
}

Routine GameCurViewItem::ShowGuidePopup() {
    if (std::exchange(GuideGiftShowing, true)) co_return;
    co_await gone(openPopup("_Popup/GameGuideGiftPopup"));
    // If the gift can still be bought, the player closed the popup without taking it, so he is
    // told what he lacks.
    if (Shop::CanBuyGuideGift()) tellDeficit(ZubKeys::GemKey);
    GuideGiftShowing = false;
}

void GameCurViewItem::unlockByVideo() {
    constexpr float popTime = 0.2f;
    // The level may have been opened in some other way while the video ran.
    if (isOpen()) return;
    MarketLevels::unlockByVideo(SelfCur);
    // The key must be dead before it shrinks, or a tap on it could start another video.
    BtnRv->handleButtonClick = BtnRv->handleAudio = BtnRv->handleScale = false;
    cancelTweens(&BtnRv->node());
    scaleTo(&BtnRv->node(), 0, popTime);
    BtnState[goKey]->scale = vec3(0);
    BtnState[goKey]->show();
    // The go key waits 0.2 seconds for the video key to vanish and grows in the next 0.2.
    // SetBtnState() comes last, since it would hide the video key at once and cut its tween short.
    scaleTo(BtnState[goKey], 1, popTime, Ease::backOut).delay(popTime).then([this] {
        SetBtnState();
        shine();
    });
}

void GameCurViewItem::shine() {
    auto go = BtnState[goKey]->find<ZubCommButtonView>();  // its deposit has come up where he may still tap on
    go->handleButtonClick = false;
    after(1, [go] { go->handleButtonClick = true; });
    playSound("_Sounds/LevleUp_01");
    LevelAnim->show();
    tweenDelay(LevelAnim, 2).then([this] { LevelAnim->hide(); });
}

void GameCurViewItem::GotoCur() {
    if (!canUnLock) return ZubTipMessage::Show("txt_tip_notenough_popularity", ZubKeys::PopKey);
    if (Barn::IsBarnFull()) return ZubTipMessage::Show("popup_buycar_tip_barn_full");
    // Asks for the whole price although only the deposit is taken on departure, so nobody pays to
    // enter a market where he cannot buy.
    if (!canAfford(ZubKeys::GoldKey, SelfCur.CurPrice)) return;
    bool ownsCard = ZubKeys::GetCurrency(ZubKeys::Card5StarCarKey, SelfCur.CarTypeID) > 0;
    // Where the offers are fixed a card could change nothing, so the question is left out.
    if (!ownsCard || Offers::areFixed(SelfCur.CarTypeID)) return depart();

    using Ask = GameUsedFiveStarCardTipPopup;
    auto question = ZubDialogManager::CreatePopup<Ask>("_Popup/GameUsedFiveStarCardTipPopup");
    question->CarType = SelfCur.CarTypeID;
    float factor = Purchase::taskFactor(SelfCur.CarTypeID);
    // The factor is captured as it was when the question came up. If it was 0.7 and a sale has
    // ended since, the answer finds 1, and the player stays here and keeps his card.
    question->UsedCardAc.add(this, [this, factor](int answer) {
        bool discountEnded = Purchase::taskFactor(SelfCur.CarTypeID) != factor;  // he must see that before he pays
        bool goes = answer != Ask::cancel && !discountEnded;
        // Must be set before depart(), because Departure::pay() reads it when it opens the visit.
        Market::UsedFiveStarCard = goes && answer == Ask::useCard;
        if (Market::UsedFiveStarCard) Money::addUnbooked(ZubKeys::Card5StarCarKey, -1, SelfCur.CarTypeID);
        if (goes) depart();
        else if (answer != Ask::cancel) ZubTipMessage::Show("ui_market_discount_over");
    });
}

// Relies on the card hanging somewhere below a GameCurViewPopup, which owns the payment and the
// waiting.
void GameCurViewItem::depart() { node().findAbove<GameCurViewPopup>()->SpendMoneyGotoMarket(this); }
