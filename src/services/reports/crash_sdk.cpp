/*
 * Brings up the crash reporter and passes it what ads earn. The first frame starts a check of the
 * kit's dependencies; the answer goes through the world's mailbox to `onChecked`, and only the
 * status `CrashSdk::available` turns on the reports of uncaught errors and sets
 * `Analytics::crashSdkInited`. `LocalCrashSdk`, the kit for this device, answers the check at
 * once.
 */
#include "services/reports/crash_sdk.h"
#include "config/platform_config.h"
#include "engine/device/services.h"
#include "services/ads/ad_mediation.h"
#include "services/reports/crash_file.h"

COMPONENT(GameCrashSdkInitControl);

void GameCrashSdkInitControl::onFirstFrame() {
    // The answer may come on another thread, so the mailbox is captured beforehand and nothing but
    // the post happens there. `self` is tested inside the posted task, as the component may be
    // gone when that runs.
    sdk().checkDependencies([mailbox = world().mailbox, self = Ref<GameCrashSdkInitControl>(this)](std::string status) {
        mailbox.post([self, status] {
            if (self) self->onChecked(status);
        });
    });
    Ref<AdMediation> ads = AdMediation::Instance;
    // Without ad mediation there is no revenue to listen for; the check above goes on regardless.
    if (!ads) return;
    for (auto* callbacks : {&ads->interstitial, &ads->rewarded})
        callbacks->revenuePaid.add(this, [this, ads](const AdMediation::Impression& ad) {
            sdk().logEvent("ad_impression", {{"ad_platform", ads->platformName()},
                                             {"ad_source", ad.network},
                                             {"ad_unit_name", ad.adUnit},
                                             {"ad_format", ad.format},
                                             {"value", toJson(ad.revenue)},
                                             {"currency", "USD"}});
        });
}

void GameCrashSdkInitControl::onChecked(const std::string& status) {
    if (status != CrashSdk::available)
        return logs::error("not all of the crash SDK's dependencies could be resolved: " + status);
    sdk().reportUncaughtAsFatal();
    Analytics::crashSdkInited = true;
}

void GameCrashSdkInitControl::reportError(const std::string& message) {
    sdk().logEvent("error", {{"message", message}});
}

namespace {
/// The kit of this device: a crash leaves a file beside the save, and events go into the analytics file.
class LocalCrashSdk : public Component, public CrashSdk {
public:
    void checkDependencies(std::function<void(std::string)> done) override { done(available); }
    void reportUncaughtAsFatal() override {
        const DeviceServices& device = deviceServices();
        // Without a save folder the report would have no place, so no handlers are installed.
        if (device.saveFolder.empty()) return;
        // Version 1.4 with code 37 becomes "1.4 (build 37)" in the report's first line.
        writeCrashesTo(device.saveFolder + "/crash-report.txt",
                       formatText("{0} (build {1})", device.version, PlatformConfig::Instance().VersionCode));
    }
    void logEvent(const std::string& name, const EventValues& values) override {
        Analytics::sent({AnalyticsEvent::Channel::crashReports, AnalyticsEvent::Kind::withValues, name, values});
    }
};
COMPONENT(LocalCrashSdk);
}
