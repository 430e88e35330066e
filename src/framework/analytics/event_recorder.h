#pragma once
#include "framework/analytics/analysis_manager.h"
#include <deque>

/// The back end of this device: it sends nothing anywhere. It keeps the latest events of all channels, and writes them
/// to "analytics.log" among the saved files when the game is paused or closed.
class AnalyticsRecorder : public Component, public ZubAnalysisBase {
public:
    static inline Ref<AnalyticsRecorder> Instance;
    static constexpr const char* fileName = "analytics.log";
    SETTING(int, keeps, 2000);  ///< events

    const std::deque<AnalyticsEvent>& events() const { return recorded; }  ///< the oldest first
    int count(const std::string& name) const;                              ///< on any channel but the crash reporter's
    const AnalyticsEvent* last(const std::string& name) const;
    void writeFile() const;

    void InitAnalysis() override;
    void SendEvent(const std::string& pKey, bool pLog) override;
    void SendEventByValue(const std::string& pKey, const std::string& pValue, bool pLog) override;
    void SendEventByDic(const std::string& pKey, const EventValues& pDic, bool pLog) override;
    void EndAnalysis() override { writeFile(); }
    void PageBegin(const std::string& pKey, bool pLog) override;
    void PageEnd(const std::string& pKey, bool pLog) override;

private:
    void record(const AnalyticsEvent& event, bool log);
    std::deque<AnalyticsEvent> recorded;
};
