/*
 * Passes the game's own events on to the analysis back ends. InitAnalysis gathers the back ends
 * and subscribes to the shared event stream, and handOn then translates each event's kind into the
 * matching call on every one of them.
 */
#include "framework/analytics/analysis_manager.h"
#include "config/global_settings.h"
#include "framework/single_instance.h"

COMPONENT(ZubAnalysisManager);

void ZubAnalysisManager::onCreate() { becomeInstance(this); }

void ZubAnalysisManager::InitService() {
    ZubBasicService::InitService();
    InitAnalysis();
}

void ZubAnalysisManager::InitAnalysis() {
    // Created first, so that the search below finds their back ends along with those already under
    // the node.
    for (auto& path : LoadPrefabs) createIfExists(path, &node());
    AnalysisBases = node().findAll<ZubAnalysisBase>();
    if (AnalysisBases.empty()) return logs::error("ZubAnalysisManager -> InitAnalysis: 未发现事件组件，注意检查预设");
    for (auto& backEnd : AnalysisBases) backEnd->InitAnalysis();
    hasBackEnds = true;
    // Subscribed last, so that no back end gets an event before its own InitAnalysis. With no back
    // ends this is never reached.
    sent.add(this, &ZubAnalysisManager::handOn);
}

void ZubAnalysisManager::handOn(const AnalyticsEvent& event) {
    // Events for the other channels travel the same stream and are not meant for these back ends.
    if (event.channel != AnalyticsEvent::Channel::analysis) return;
    bool log = GlobalSettingData::Instance().EnableAnalysisLog;
    for (auto& backEnd : AnalysisBases) {
        switch (event.kind) {
        case AnalyticsEvent::Kind::plain: backEnd->SendEvent(event.name, log); break;
        case AnalyticsEvent::Kind::withValue: backEnd->SendEventByValue(event.name, event.value, log); break;
        case AnalyticsEvent::Kind::withValues: backEnd->SendEventByDic(event.name, event.values, log); break;
        case AnalyticsEvent::Kind::pageBegin: backEnd->PageBegin(event.name, log); break;
        case AnalyticsEvent::Kind::pageEnd: backEnd->PageEnd(event.name, log); break;
        }
    }
}

void ZubAnalysisManager::EndAnalysis() {
    for (auto& backEnd : AnalysisBases) backEnd->EndAnalysis();
}
