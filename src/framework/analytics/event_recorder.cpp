#include "framework/analytics/event_recorder.h"
#include "engine/data/json.h"
#include <algorithm>

COMPONENT(AnalyticsRecorder);

namespace {
using Channel = AnalyticsEvent::Channel;
using Kind = AnalyticsEvent::Kind;

std::string describe(const AnalyticsEvent& event) {
    static const char* const channels[] = {"analysis", "attribution", "crash-reports", "social"};
    std::string line = std::string(channels[int(event.channel)]) + " " + event.name;
    switch (event.kind) {
    case Kind::plain: break;
    case Kind::withValue: return line + " " + toJson(event.value);
    case Kind::withValues: return line + " " + toJson(event.values);
    case Kind::pageBegin: return line + " (page begins)";
    case Kind::pageEnd: return line + " (page ends)";
    }
    return line;
}

/// The crash reporter gets a copy of each attribution event: that is not a second one.
bool is(const AnalyticsEvent& event, const std::string& name) {
    return event.name == name && event.channel != Channel::crashReports;
}
}

void AnalyticsRecorder::InitAnalysis() {
    Instance = this;
    world().appPaused.add(this, [this](bool paused) {
        if (paused) writeFile();
    });
    Analytics::sent.add(this, [this](const AnalyticsEvent& event) {
        if (event.channel != Channel::analysis) record(event, false);  // those come through the manager
    });
}

void AnalyticsRecorder::SendEvent(const std::string& pKey, bool pLog) {
    record({Channel::analysis, Kind::plain, pKey}, pLog);
}

void AnalyticsRecorder::SendEventByValue(const std::string& pKey, const std::string& pValue, bool pLog) {
    record({Channel::analysis, Kind::withValue, pKey, {}, pValue}, pLog);
}

void AnalyticsRecorder::SendEventByDic(const std::string& pKey, const EventValues& pDic, bool pLog) {
    record({Channel::analysis, Kind::withValues, pKey, pDic}, pLog);
}

void AnalyticsRecorder::PageBegin(const std::string& pKey, bool pLog) {
    record({Channel::analysis, Kind::pageBegin, pKey}, pLog);
}

void AnalyticsRecorder::PageEnd(const std::string& pKey, bool pLog) {
    record({Channel::analysis, Kind::pageEnd, pKey}, pLog);
}

void AnalyticsRecorder::record(const AnalyticsEvent& event, bool log) {
    if (log) logs::write(logs::Level::info, describe(event));
    recorded.push_back(event);
    if (std::ssize(recorded) > keeps) recorded.pop_front();
}

int AnalyticsRecorder::count(const std::string& name) const {
    return int(std::ranges::count_if(recorded, [&](auto& event) { return is(event, name); }));
}

const AnalyticsEvent* AnalyticsRecorder::last(const std::string& name) const {
    auto found = std::find_if(recorded.rbegin(), recorded.rend(), [&](auto& event) { return is(event, name); });
    return found == recorded.rend() ? nullptr : &*found;
}

void AnalyticsRecorder::writeFile() const {
    std::string lines;
    for (auto& event : recorded) lines += describe(event) + "\n";
    if (!savedFiles().write(fileName, lines)) logs::error(std::string(fileName) + " could not be written");
}
