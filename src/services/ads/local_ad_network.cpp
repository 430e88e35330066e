/*
 * Plays an ad network with timers and a popup. load answers after a delay and notes the format as
 * loaded; play uses that up, opens a TestAdCard and passes the card's events on as the network's
 * callbacks.
 */
#include "services/ads/local_ad_network.h"
#include "framework/popups/popup.h"

COMPONENT(LocalAdNetwork);

namespace {
/// Counts down, and can be closed at any time.
class TestAdCard : public ZubPopupBase {
public:
    Event<> watchedAc, clickedAc;
    BIND(Text, CountText);
    BIND(Widget, CountBar);
    BIND(Node, WatchedMark);
    SETTING(int, length, 5);  ///< seconds

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        countDown();
    }
    void ClosePopup() override {
        if (handleBackEvent) stopRoutines();  // the seconds of its fading do not count
        ZubPopupBase::ClosePopup();
    }
    void ClickChildBtn(std::string) override { clickedAc(); }

private:
    Routine countDown() {
        // Closing early stops this loop, so watchedAc is raised only after the full count.
        for (int left = length; left > 0; --left) {
            CountText->text = std::to_string(left);
            // Each second fills one more share: with a length of 5 the bar goes to 1/5 in the
            // first and is full at the end of the last.
            fillTo(CountBar, float(length - left + 1) / float(length), 1, Ease::linear).realTime();
            co_await realSeconds(1);
        }
        CountText->node().hide();
        WatchedMark->show();
        watchedAc();
    }
};
COMPONENT(TestAdCard);
}

void LocalAdNetwork::initialise(const std::string&) {
    after(delay, [this] { initialised(); });
}

void LocalAdNetwork::load(Format format, const std::string&) {
    after(delay, [this, format] {
        if (noFill) return callbacksOf(format).loadFailed({"NoFill", "there is no ad to show"});
        loaded.insert(format);
        callbacksOf(format).loaded();
    });
}

// Takes the ad unit by value, since the routine outlives the call that passed it.
Routine LocalAdNetwork::play(Format format, std::string adUnit) {
    // Erased before the first wait, so one load serves one showing, even one that fails.
    bool wasLoaded = loaded.erase(format) > 0;
    co_await nextFrame();
    if (!wasLoaded || failsToShow) {
        callbacksOf(format).displayFailed({"AdDisplayFailed", wasLoaded ? "it was set to fail" : "no ad is loaded"});
        co_return;
    }
    auto card = ZubDialogManager::CreatePopup<TestAdCard>("_Popup/TestAdCard");
    card->clickedAc.set(this, [this, format] { callbacksOf(format).clicked(); });
    if (format == Format::rewarded)
        card->watchedAc.set(this, [this, adUnit] { rewarded.rewardReceived({platformName(), adUnit, "REWARDED"}); });
    callbacksOf(format).displayed();
    // Whether watched or closed early, the card's end raises hidden; a reward has come before
    // that.
    co_await gone(card);
    callbacksOf(format).hidden();
}
