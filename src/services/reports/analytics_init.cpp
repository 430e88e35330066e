#include "framework/analytics/analysis_manager.h"
#include "framework/analytics/event_recorder.h"

namespace {
/// Hands the game's own events to the `AnalyticsSdk` on its object, which knows neither single values nor pages.
/// On two of the analytics templates it would send every event twice.
class AnalyticsInitControl : public Component, public ZubAnalysisBase {
public:
    void InitAnalysis() override {
        sdk = node().find<AnalyticsSdk>();
        sdk->start();
        sdk->enableAutoTrack(AnalyticsSdk::appStart | AnalyticsSdk::appEnd);
    }
    void SendEvent(const std::string& pKey, bool) override { sdk->track(pKey, std::nullopt); }
    void SendEventByDic(const std::string& pKey, const EventValues& pDic, bool) override { sdk->track(pKey, pDic); }
    void SendEventByValue(const std::string&, const std::string&, bool) override {}
    void EndAnalysis() override {}
    void PageBegin(const std::string&, bool) override {}
    void PageEnd(const std::string&, bool) override {}

private:
    Ref<AnalyticsSdk> sdk;
};
COMPONENT(AnalyticsInitControl);
}
