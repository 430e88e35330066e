#pragma once
#include "core/analytics.h"
#include "engine/engine.h"
#include <deque>

/// An analytics service as `AnalyticsInitControl` sees it: a component on the same object.
class AnalyticsSdk {
public:
    enum AutoTrack { appStart = 1, appEnd = 2 };

    virtual ~AnalyticsSdk() = default;
    virtual void start() = 0;
    virtual void enableAutoTrack(int kinds) = 0;
    virtual void track(const std::string& name, const std::optional<EventValues>& properties) = 0;
};

/// The analytics of this device: it sends nothing anywhere. Each event of any channel becomes a line of JSON in
/// "analytics.log" beside the save, within a second. A full file becomes "analytics.old.log".
class AnalyticsRecorder : public Component, public AnalyticsSdk {
public:
    static inline Ref<AnalyticsRecorder> Instance;
    static constexpr const char *fileName = "analytics.log", *olderFileName = "analytics.old.log";
    SETTING(int, keeps, 2000);           ///< events in memory
    SETTING(int, largestFile, 1 << 20);  ///< bytes

    const std::deque<AnalyticsEvent>& events() const { return recorded; }  ///< the oldest first
    int count(const std::string& name) const;                              ///< on any channel but the crash reporter's
    const AnalyticsEvent* last(const std::string& name) const;
    void flush();

    void start() override;
    void enableAutoTrack(int kinds) override;
    void track(const std::string& name, const std::optional<EventValues>& properties) override;

private:
    Routine flushEverySecond();
    void onAppMoved(bool leaves);
    void record(const AnalyticsEvent& event);

    std::deque<AnalyticsEvent> recorded;
    std::string unwritten;
    int autoTracked = 0;
    bool away = false, failing = false;
};
