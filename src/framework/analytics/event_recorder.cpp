#include "framework/analytics/event_recorder.h"
#include "engine/data/json.h"
#include <algorithm>

COMPONENT(AnalyticsRecorder);

namespace {
using Channel = AnalyticsEvent::Channel;
using Form = AnalyticsEvent::Form;

std::string describe(const AnalyticsEvent& event) {
    static const char* const channels[] = {"analysis", "attribution", "crash-reports", "social"};
    std::string line = std::string(channels[int(event.channel)]) + " " + event.name;
    switch (event.form) {
    case Form::plain: break;
    case Form::withValue: return line + " " + toJson(event.value);
    case Form::withValues: return line + " " + toJson(event.values);
    case Form::pageBegin: return line + " (page begins)";
    case Form::pageEnd: return line + " (page ends)";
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
    Analytics::Sent.add(this, [this](const AnalyticsEvent& event) {
        if (event.channel != Channel::analysis) record(event, false);  // those come through the manager
    });
}

void AnalyticsRecorder::SendEvent(const std::string& pKey, bool pLog) {
    record({Channel::analysis, Form::plain, pKey}, pLog);
}

void AnalyticsRecorder::SendEventByValue(const std::string& pKey, const std::string& pValue, bool pLog) {
    record({Channel::analysis, Form::withValue, pKey, {}, pValue}, pLog);
}

void AnalyticsRecorder::SendEventByDic(const std::string& pKey, const EventValues& pDic, bool pLog) {
    record({Channel::analysis, Form::withValues, pKey, pDic}, pLog);
}

void AnalyticsRecorder::PageBegin(const std::string& pKey, bool pLog) {
    record({Channel::analysis, Form::pageBegin, pKey}, pLog);
}

void AnalyticsRecorder::PageEnd(const std::string& pKey, bool pLog) {
    record({Channel::analysis, Form::pageEnd, pKey}, pLog);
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
