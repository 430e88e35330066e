// Two offers of packs against ads. Nothing in play opens them.
#include "core/events.h"
#include "core/shop/shop.h"
#include "core/zub_keys.h"
#include "rewards/celebration.h"
#include "rewards/reward_sequence.h"
#include "shop/offers/offer_popup.h"

namespace {
constexpr float stripSpeed = 100, itemWidth = 270;  // canvas units

/// One pack with a time limit, below a strip of pictures that moves on and on.
class GameStoreNoADPackPopup : public TimedOfferPopup {
public:
    BIND(Node, NoAdsItemParent, BuyBtn);
    BIND(Celebration, RewardParticle);

    void onFrame() override {
        TimedOfferPopup::onFrame();
        float& shift = NoAdsItemParent->position.x;
        shift -= stripSpeed * world().clocks.frame;
        if (shift > -itemWidth) return;
        shift += itemWidth;
        NoAdsItemParent->child(0)->setIndex(NoAdsItemParent->childList().size() - 1);
    }

    void ClosePopup() override {
        if (handleBackEvent) Shop::CheckNoAdBtnState();
        ZubPopupBase::ClosePopup();
    }

private:
    const Saved<DateTime>& offerEnd() const override { return Shop::GuideNoAllADTimer; }

    Routine ProcessRewardEffect(Lines) override {
        BuyBtn->hide();
        Shop::CheckNoAdBtnState();
        RewardParticle->play();
        co_await seconds(2);
        handleBackEvent = true;
        ClosePopup();
    }
};
COMPONENT(GameStoreNoADPackPopup);

/// Holds entries of the shop, and shows the tickets that one of them has brought.
class GameStoreRemoveAdsPopup : public ZubPopupBase {
public:
    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        ZubEvents::ShowRewardEvent.add(this, [this](const std::string& pack, const std::vector<RewardData>& lines) {
            if (pack == ZubKeys::StoreKey_noad_002 && handleBackEvent) showTickets(lines);
        });
    }

private:
    Routine showTickets(std::vector<RewardData> lines) {
        int tickets = GameData::AllGameStoreGLDDic.at(ZubKeys::StoreKey_noad_002).RewardCount;
        if (lines.empty()) lines = {{.AssetType = ZubKeys::RvTicketKey, .AssetAmount = tickets}};
        handleBackEvent = scaleParent->takesInput = false;
        co_await gone(RewardSequence::Show(lines));
        animTime = 0;
        ProcessShowFinished();
    }
};
COMPONENT(GameStoreRemoveAdsPopup);
}
