// What the shop does on the main screen: it offers packs at calm moments, and marks the free cash.
#include "core/analytics.h"
#include "core/events.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/shop/shop.h"
#include "core/zub_keys.h"
#include "framework/currency/sale_cheer.h"
#include "framework/game/game_manager.h"
#include "services/store/store_controller.h"
#include "shop/previews/reward_preview.h"
#include "shop/rules/quota.h"

namespace {
constexpr int levelThatEndsOffers = 2;

/// The key of an offer with a time limit. No level shows it: the second one ends the offer.
struct TimedOfferKey {
    float m_TimeCount = 0;
    int64_t m_ResetTime = 0;  ///< seconds between two checks

    void check(const Saved<DateTime>& end, Node* key) {
        bool reached = SellYard::CurLevel >= levelThatEndsOffers;
        if (reached && end > GameData::NowTime()) Shop::endOffer(end);
        key->hide();
        m_TimeCount = 0;
        m_ResetTime = reached ? hours : minutes;
    }
    bool fallsDue() { return (m_TimeCount += world().clocks.frame) > float(m_ResetTime); }
};

/// No load, no lesson, no cheer and no queued popup has the word, and the store could sell what is offered.
bool mayOffer() {
    return ZubStoreController::isReady() && GameManager::EnableAutoPop && !GameManager::InLoading &&
           !SellYard::InNewFtue && !isCheering() && SellYard::m_PopQue.empty() && world().inputLocks == 0;
}

bool isInPreview() {
    return std::ranges::any_of(ZubDialogManager::existPopupList(), [](auto& popup) {
        return bool(popup->node().template find<GameStoreRewardPreviewPopup>());
    });
}

void offer(const std::string& pack) {
    if (pack.empty() || Shop::SinglePurchaseFinished(pack)) return;
    constexpr float aboveBuyCars = 150;  // units: it comes unasked, as a hand may just reach for that key
    auto preview = GameStoreRewardPreviewPopup::Show(pack);
    if (preview) preview->node().findNode("PriceKeys")->find<Widget>()->in.y = aboveBuyCars;
}

class GameStoreControl : public Component {
public:
    BIND(Node, GuideGiftBtn, NoInterstitialBtn);

    void ClickGuideGift() {
        Analytics::SendEvent("Store_Starterpack_Button_Click");
        openPopup(GameData::Abtest_GP_ABCTest == 1 ? "_Popup/GameGuideGiftPopup_B" : "_Popup/GameGuideGiftPopup");
    }
    ACTIONS(ClickGuideGift);

    void onCreate() override {
        Shop::CheckNoAdBtnState.add(this, &GameStoreControl::CheckNoAdBtnState);
        Shop::CheckGiftBtn.add(this, &GameStoreControl::CheckGiftBtn);
        Shop::CheckKingCarGiftPopup.add(this, [this] { CheckKingCarGiftPopup(); });
        Shop::showPreviewAc.add(this, [](const std::string& pack) { GameStoreRewardPreviewPopup::Show(pack); });
    }

    void onFirstFrame() override { CheckNoAdBtnState(); }

    void onFrame() override {
        CheckCarGiftPopup();
        if (noAdsKey.fallsDue()) CheckNoAdBtnState();
        if (ShowGuideGift && starterKey.fallsDue()) CheckGiftBtn();
    }

private:
    void CheckNoAdBtnState() { noAdsKey.check(Shop::GuideNoAllADTimer, NoInterstitialBtn); }

    void CheckGiftBtn() {
        ShowGuideGift = true;
        starterKey.check(Shop::GuideGiftTimer, GuideGiftBtn);
    }

    /// After a whole second of calm in the yard: a lesson takes a frame or two to begin.
    void CheckCarGiftPopup() {
        bool calm = mayOffer() && GameManager::sceneStands(SceneId::CarsSell) && !ZubDialogManager::hasPopup();
        m_CheckTime = calm ? m_CheckTime + world().clocks.frame : 0;
        if (m_CheckTime <= 1) return;
        m_CheckTime = 0;
        offer(Shop::takeCarGift());
    }

    /// The blend's popup may have closed for a change of scene, which begins later in the same frame.
    Routine CheckKingCarGiftPopup() {
        co_await nextFrame();
        if (mayOffer() && !isInPreview()) offer(Shop::takeKingCarGift());
    }

    TimedOfferKey noAdsKey, starterKey;
    bool ShowGuideGift = false;  ///< the starter pack's key is being checked
    float m_CheckTime = 0;
};
COMPONENT(GameStoreControl);

/// On a red point: free cash waits in the shop. A look at its tab puts it out for half an hour.
class GameRedPoint_StoreFreeCash : public Component {
public:
    SETTING(bool, IsRvBtn);  ///< it sits on the pack itself, and stays

    void onCreate() override {
        ZubEvents::HideStoreFreeGiftRefreshAc.add(this, [this] { CheckTimer = 0; });
        ZubEvents::ShowRewardEvent.add(this, [this](auto&, auto&) { CheckTimer = 0; });
        check();
    }

    void onFrame() override {
        if (CheckTimer <= world().clocks.game) check();
    }

private:
    void check() {
        CheckTimer = world().clocks.game + 1;
        const GameStoreGLD* StoreGLD = GameData::AllGameStoreGLDDic.find(ZubKeys::StoreKey_giftpack_005);
        bool waits = StoreGLD && PackQuota(*StoreGLD).isOnOffer();
        node().find<Widget>()->alpha = waits && (IsRvBtn || *ZubEvents::HideStoreFreeGiftTime < GameData::NowTime());
    }

    double CheckTimer = 0;
};
COMPONENT(GameRedPoint_StoreFreeCash);
}
