/*
 * Keeps one rewarded video and one interstitial in stock. Each slot goes from a request to loaded
 * or failed, then through a showing back to empty; the network's callbacks move its state, and
 * onFrame asks again on a timer. Nothing is requested until the network has reported itself
 * initialised. InitRvAds and InitPageAds attach the callbacks, without which a slot would stay in
 * InRequest.
 */
#include "services/ads/mediation_ad_control.h"
#include "config/global_settings.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "framework/popups/popup.h"
#include "framework/widgets/screen_log.h"
#include "services/server/sdk_manager.h"

COMPONENT(MediationAdControl);

namespace {
using Slot = MediationAdControl::Slot;
using Error = AdMediation::Error;

void tell(const Slot& slot, const std::string& what) {
    logs::info(slot.logName + what);
    if (GlobalSettingData::Instance().EnableGUIDebug) ZubScreenLog::Log(slot.logName + what);
}

std::string describe(const Error& error) { return error.code + " " + error.message; }
}

void MediationAdControl::onFirstFrame() {
    // Subscribed before initialise is called, so the answer cannot be missed.
    network().initialised.add(this, [this] {
        // Must be set before the two requests, which do nothing until it is true.
        GameData::gameIsStart = m_AdsInited = true;
        request(video);
        request(page);
    });
    network().initialise(AppKey);
}

void MediationAdControl::onFrame() {
    for (Slot* slot : {&video, &page}) {
        if (slot->timer >= world().clocks.game) continue;
        // Sets the next try by the interval as it is now. If a try at 0 s with an interval of 10
        // fails, the interval doubles but the next try still comes at 10 s, and the one after that
        // at 30 s.
        slot->timer = world().clocks.game + slot->interval;
        request(*slot);
    }
}

// Asks the network itself, not the slot's state. A slot without an ad unit is never ready.
bool MediationAdControl::isReady(const Slot& slot) const {
    return m_AdsInited && !adUnitOf(slot).empty() && network().isReady(slot.format, adUnitOf(slot));
}

void MediationAdControl::request(Slot& slot) {
    // A slot that is loading, playing a video or already stocked is left alone, so callers may ask
    // at any time.
    bool busy = slot.state == ZubAdsStatus::InRequest || slot.state == ZubAdsStatus::Loaded;
    if (!m_AdsInited || adUnitOf(slot).empty() || busy) return;
    slot.state = ZubAdsStatus::InRequest;
    tell(slot, " 调用请求");
    network().load(slot.format, adUnitOf(slot));
}

void MediationAdControl::show(const Slot& slot) {
    tell(slot, " 调用展示");
    network().show(slot.format, adUnitOf(slot));
}

// The callbacks keep a reference to the slot, so it must live as long as this component. Call it
// once for each slot, or each failure would double the interval twice.
void MediationAdControl::followLoading(Slot& slot) {
    auto& callbacks = network().callbacksOf(slot.format);
    callbacks.loaded.add(this, [&slot] {
        slot.state = ZubAdsStatus::Loaded;
        slot.interval = Slot::shortestInterval;
        tell(slot, " 加载成功");
    });
    callbacks.loadFailed.add(this, [&slot](const Error& error) {
        slot.state = ZubAdsStatus::LoadFailed;
        // Repeated failures space the tries out up to the longest interval; one success brings
        // back the shortest.
        slot.interval = std::min(2 * slot.interval, Slot::longestInterval);
        tell(slot, " 加载失败 " + describe(error));
    });
    callbacks.displayed.add(this, [&slot] { tell(slot, " 展示成功"); });
}

void MediationAdControl::InitRvAds() {
    followLoading(video);
    auto& callbacks = network().rewarded;
    callbacks.displayFailed.add(this, [this](const Error& error) {
        tell(video, "播放失败: " + describe(error));
        RvResultAc(false);  // or whoever has asked would wait for good
        endVideo(ZubAdsStatus::ShouldShow);
    });
    // A video closed early raises no result here; listeners hear only RvClosedAc.
    callbacks.hidden.add(this, [this] {
        tell(video, " 被关闭");
        endVideo(ZubAdsStatus::Closed);
    });
    callbacks.rewardReceived.add(this, [this](const AdMediation::Impression& ad) {
        tell(video, " 给予奖励");
        // The result goes out with the reward, not with the closing.
        RvResultAc(true);
        Analytics::SendEventDicByAf(
            "af_ad_end", {{"af_ad_name", GameData::CurRvPlace}, {"af_ad_rev", formatText("{0}", ad.revenue)}});
    });
    callbacks.revenuePaid.add(this, [this](const AdMediation::Impression& ad) {
        tell(video, " AdRevenuePaid");
        if (MovraGameSDKManager::Instance) MovraGameSDKManager::Instance->MovraBIEventAds(ad.revenue);
    });
}

void MediationAdControl::ShowRvAds() {
    video.state = ZubAdsStatus::InRequest;  // nothing is loaded while it plays
    show(video);
}

void MediationAdControl::endVideo(ZubAdsStatus state) {
    // The state must leave InRequest first, or the request below would take the slot for busy and
    // load nothing.
    video.state = state;
    RvClosedAc();
    request(video);
}

// Unlike a video, a finished page is not requested again at once; its slot becomes free and
// onFrame's timer refills it.
void MediationAdControl::InitPageAds() {
    followLoading(page);
    auto& callbacks = network().interstitial;
    callbacks.displayed.add(this, [] { ZubEvents::PageAdsShowedEvent(); });
    callbacks.displayFailed.add(this, [this](const Error& error) {
        // Frees the slot before listeners hear of the failure.
        page.state = ZubAdsStatus::ShouldShow;
        tell(page, " 展示失败 " + describe(error));
        ZubEvents::PageAdsFailPlayEvent();
    });
    callbacks.clicked.add(this, [this] {
        tell(page, " 被点击");
        ZubEvents::PageAdsClickdEvent();
    });
    callbacks.hidden.add(this, [this] {
        page.state = ZubAdsStatus::Closed;
        tell(page, " 被关闭");
        ZubEvents::pageAdsCloseEvent();
    });
}

namespace {
/// For developers: both slots and the consents, as they change.
class AdMediationPopup : public ZubPopupBase {
public:
    BIND(Text, SlotsText, ConsentsText);

    void onFrame() override {
        // Looked up in each frame, as the control may be absent.
        auto& control = MediationAdControl::Instance;
        SlotsText->text =
            !control ? "There is no ad network."
                     : "Rewarded video: " + stateOf(control->video) + "\nInterstitial: " + stateOf(control->page);
        auto told = [](std::optional<bool> answer) { return !answer ? "not told" : *answer ? "yes" : "no"; };
        ConsentsText->text =
            formatText("Age restricted: {0}\nDo not sell: {1}\nPersonal ads: {2}\nShare with partners: {3}",
                       told(*AdMediation::ageRestrictedUser), told(*AdMediation::doNotSell),
                       told(GameData::EnablePersonalAd.get()), told(GameData::EnableAdDataSup.get()));
    }

private:
    static std::string stateOf(const Slot& slot) {
        switch (slot.state) {
        case ZubAdsStatus::Loaded: return "loaded";
        // One state covers both, because ShowRvAds marks a playing video as InRequest.
        case ZubAdsStatus::InRequest: return "loading or playing";
        case ZubAdsStatus::LoadFailed: return formatText("failed, tried every {0:F0} s", slot.interval);
        default: return "empty";
        }
    }
};
COMPONENT(AdMediationPopup);
}
