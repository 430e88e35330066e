/*
 * Initialises the social kit if need be, then tells it that the app is active and whether
 * advertisers may track. `activate` is reached directly when the kit is already up, otherwise as
 * the callback of `initialise`. `LocalSocialSdk` turns both messages into analytics events.
 */
#include "services/reports/social_sdk.h"
#include "core/analytics.h"
#include "framework/start/start_up.h"

COMPONENT(GameSocialSdkInitControl);

void GameSocialSdkInitControl::onFirstFrame() {
    auto sdk = node().find<SocialSdk>();
    if (sdk->isInitialised()) activate();
    else sdk->initialise([this] { activate(); });
}

void GameSocialSdkInitControl::activate() {
    auto sdk = node().find<SocialSdk>();
    // Tested again because the callback also comes after a failed start.
    if (!sdk->isInitialised()) return logs::error("the social SDK failed to initialise");
    sdk->activateApp();
    sdk->setAdvertiserTracking(ZubMainController::IsIdfaEnabled());
}

namespace {
/// The kit of this device: what it is told goes into the analytics file.
class LocalSocialSdk : public Component, public SocialSdk {
public:
    bool isInitialised() const override { return started; }
    void initialise(std::function<void()> done) override {
        // Has to be set before `done` runs, or `activate` would take the start for a failure.
        started = true;
        after(0, std::move(done));
    }
    void activateApp() override { Analytics::sent({social, AnalyticsEvent::Kind::plain, "activate_app"}); }
    void setAdvertiserTracking(bool enabled) override {
        Analytics::sent({social,
                         AnalyticsEvent::Kind::withValues,
                         "advertiser_tracking",
                         {{"enabled", enabled ? "true" : "false"}}});
    }

private:
    static constexpr auto social = AnalyticsEvent::Channel::social;
    bool started = false;
};
COMPONENT(LocalSocialSdk);
}
