// The shop: three tabs of entries, which its template lays out, and the effect for a pack of a currency.
#include "core/shop/shop.h"
#include "core/zub_keys.h"
#include "framework/popups/popup.h"
#include "framework/sound/sound_manager.h"
#include "rewards/celebration.h"
#include "shop/entries/entry.h"
#include "shop/rules/purchasing.h"

namespace {
// How long the cash tab's visit keeps the free gift's red point away.
constexpr int64_t restOfRedPoint = 30 * minutes;

/// `<Shop.Effect/>`: the pack's picture pops up, then its amount. A tap ends it early.
class PackEffect : public Component {
public:
    BIND(Node, FixEffict, FiveStar);
    BIND(Celebration, CompletionEffect);
    BIND(Image, TargetIconImage);
    BIND(Text, BlendText);

    /// Not for what has popups of its own: the lines of a gift or a box.
    void ShowRewardEffect(const std::string& pStoreId, const std::vector<RewardData>& pRewardList) {
        const GameStoreGLD* pack = GameData::AllGameStoreGLDDic.find(pStoreId);
        // The test of RewardType also catches a gift whose lines were all left out, which would
        // otherwise pass as a currency.
        if (!pack || pack->RewardType == ZubKeys::GiftKey || !pRewardList.empty()) return;
        // Ends a run that is still going. Its pending hide would otherwise cut the new one short.
        finish();
        // This includes the doubling of a first payment for gems, which the pack's RewardCount
        // does not.
        int amount = GameStorePurchasing::grantedAmount;
        bool cash = pack->CommodityType == GameStoreCommodityType::GoldCommodity;
        // This pack grants no amount of anything, so its name stands where the number would be.
        if (pStoreId == ZubKeys::StoreKey_noad_interstitial) play("icon_ads", pack->GetName());
        else
            play(GameStoreChildItem::iconOf(pStoreId),
                 "+" + (cash ? ZubKeys::GetStringStr(float(amount)) : std::to_string(amount)));
    }

    // The routine is stopped first, then the two scalings it may have started, and the node is
    // hidden last. It does no harm when nothing is running, so ShowRewardEffect calls it each
    // time.
    void finish() {
        stopRoutines();
        cancelTweens(FiveStar);
        cancelTweens(&BlendText->node());
        FixEffict->hide();
    }
    ACTIONS(finish);

    void onCreate() override { ZubEvents::ShowRewardEvent.add(this, &PackEffect::ShowRewardEffect); }

private:
    Routine play(std::string icon, std::string words) {
        FixEffict->show();
        playSound("_Sounds/LevleUp_01");
        TargetIconImage->sprite = icon;
        // Both start at nothing. The text node keeps the words of the previous run until they are
        // replaced a second later, and the zero scale hides them.
        FiveStar->scale = BlendText->node().scale = vec3(0);
        scaleTo(FiveStar, 1, 0.3f, Ease::backOut);
        CompletionEffect->play();
        co_await seconds(1);
        BlendText->text = words;
        scaleTo(&BlendText->node(), 1, 0.5f, Ease::backOut);
        // The half second in which the words grow is part of this wait, so the whole effect lasts
        // 1 + 1.7 = 2.7 seconds.
        co_await seconds(1.7);
        FixEffict->hide();
    }
};
COMPONENT(PackEffect);

/// Opens on `Shop::openTab`. There is one at a time: a second only has the first select its tab.
class GameStorePopup : public ZubPopupBase {
public:
    // Set by the first popup as it awakes and cleared as it closes; while it is set, another one
    // gives way.
    static inline Ref<GameStorePopup> Instance;
    BIND(Choice, TabToggles);
    BIND_LIST(Node, PackScorll);
    BIND(Node, CarPacksRoot);  ///< the packs that can be finished

    void ProcessAwake() override {
        // The second popup hands over the requested tab and destroys itself before the base class
        // has awakened it or the car king number is touched.
        if (Instance) {
            Instance->SelectTab(Shop::openTab);
            node().hide();
            return node().destroy();
        }
        ZubPopupBase::ProcessAwake();
        Instance = this;
        ZubEvents::ShowCarKingNumAc(false);
    }

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        GameData::ShowVipLastPopup = "store";
        TabToggles->onChange.add(this, &GameStorePopup::RefreshUI);
        RefreshPacksShow();
        // The request is used up here. An opening that sets no tab finds -1, which SelectTab
        // clamps to the packs tab.
        SelectTab(std::exchange(Shop::openTab, -1));
    }

    void ClosePopup() override {
        // While back is not handled the popup stays, so Instance must not be cleared before this
        // test.
        if (!handleBackEvent) return;
        Instance = nullptr;
        ZubEvents::ShowCarKingNumAc(true);
        ZubPopupBase::ClosePopup();
    }

private:
    void SelectTab(int pIndex) {
        int tab = std::clamp<int>(pIndex, Shop::packsTab, Shop::cashTab);
        TabToggles->choose(tab);
        // Called directly as well, so the right page is shown even if choosing the tab that is
        // already chosen raises no change.
        RefreshUI(tab);
    }

    void RefreshUI(int pShowIndex) {
        for (int tab = 0; tab < std::ssize(PackScorll); ++tab) PackScorll[tab]->show(tab == pShowIndex);
        // Only the cash tab goes on, and only once the earlier pause is over. Opened at 12:00, it
        // stores 12:30; a switch back at 12:10 returns here without moving that time.
        if (pShowIndex != Shop::cashTab || *ZubEvents::HideStoreFreeGiftTime >= GameData::NowTime()) return;
        ZubEvents::HideStoreFreeGiftTime = GameData::NowTime() + restOfRedPoint;
        ZubEvents::HideStoreFreeGiftRefreshAc();
    }

    void RefreshPacksShow() {
        // With all packs finished the root is hidden too, so no empty block stays in the list.
        bool anyLeft = false;
        for (auto& entry : CarPacksRoot->findAll<GameStoreChildItem>()) {
            bool finished = Shop::SinglePurchaseFinished(entry->StoreGldId);
            entry->node().show(!finished);
            anyLeft |= !finished;
        }
        CarPacksRoot->show(anyLeft);
    }
};
COMPONENT(GameStorePopup);
}
