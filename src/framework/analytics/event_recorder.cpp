/*
 * Keeps the game's events on the device, both in memory for queries and as lines of JSON in a
 * file. Events come in through track or the shared stream and meet in record, which adds them to a
 * bounded queue and to a text buffer. flush appends that buffer to the file, once a second and
 * whenever the app leaves or returns.
 */
#include "framework/analytics/event_recorder.h"
#include "engine/data/json.h"
#include "engine/device/services.h"
#include <algorithm>
#include <fcntl.h>
#include <unistd.h>

COMPONENT(AnalyticsRecorder);

namespace {
using Channel = AnalyticsEvent::Channel;
using Kind = AnalyticsEvent::Kind;

struct Line {
    DateTime time;
    std::string channel, name;
    std::shared_ptr<EventValues> values;  ///< null for a plain event
    MEMBERS(time, channel, name, values);
};

std::string lineOf(const AnalyticsEvent& event) {
    // Indexed by the channel's number, so the names must keep the order of the enum and grow with
    // it.
    static const char* const channels[] = {"analysis", "attribution", "crash-reports", "social"};
    auto values = event.kind == Kind::withValues ? std::make_shared<EventValues>(event.values) : nullptr;
    return toJson(Line{world().clocks.device(), channels[int(event.channel)], event.name, values}) + "\n";
}

/// The crash reporter gets a copy of each attribution event: that is not a second one.
bool is(const AnalyticsEvent& event, const std::string& name) {
    return event.name == name && event.channel != Channel::crashReports;
}

void beginNewFile() {
    const std::string &folder = deviceServices().saveFolder, name = AnalyticsRecorder::fileName,
                      olderName = AnalyticsRecorder::olderFileName;
    if (folder.empty()) savedFiles().rename(name, olderName);
    else replaceFile(folder + "/" + name, folder + "/" + olderName);
}

int openToAppend(const std::string& path) {
    // O_APPEND puts each write at the end, O_NOFOLLOW refuses a symbolic link, and O_NONBLOCK
    // keeps the open from hanging on a pipe that nobody reads.
    return open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC, 0644);
}

/// The file's new length. On a disk this goes past `savedFiles()`, which only knows how to replace a whole file.
std::optional<size_t> append(const std::string& lines) {
    const std::string &folder = deviceServices().saveFolder, name = AnalyticsRecorder::fileName;
    if (folder.empty()) {
        std::string all;
        savedFiles().read(name, all);
        savedFiles().write(name, all += lines);
        return all.size();
    }
    int file = openToAppend(folder + "/" + name);
    if (file < 0) {  // a launch as root leaves a file that only root may write to
        // Renaming needs rights to the folder, not to the file, so the old file can be moved aside
        // and a new one created.
        beginNewFile();
        file = openToAppend(folder + "/" + name);
    }
    if (file < 0) return {};
    bool whole = write(file, lines.data(), lines.size()) == std::ssize(lines);
    // After an appending write the position is the end of the file, hence its length.
    off_t length = lseek(file, 0, SEEK_CUR);
    close(file);
    return whole ? std::optional(size_t(length)) : std::nullopt;
}
}

void AnalyticsRecorder::start() {
    Instance = this;
    world().appPaused.add(this, &AnalyticsRecorder::onAppMoved);
    world().appQuit.add(this, [this] { onAppMoved(true); });
    Analytics::sent.add(this, [this](const AnalyticsEvent& event) {
        if (event.channel != Channel::analysis) record(event);  // those come through `track`
    });
    flushEverySecond();
}

void AnalyticsRecorder::enableAutoTrack(int kinds) {
    // The launch is reported here: `away` starts out false, so onAppMoved reports a start only
    // after a leave.
    autoTracked = kinds;
    if (autoTracked & appStart) track("app_start", {});
}

void AnalyticsRecorder::onAppMoved(bool leaves) {
    // Only a change counts: a pause followed by a quit gives one "app_end". `away` is already set
    // when track runs, so that event is flushed at once.
    if (std::exchange(away, leaves) != leaves && autoTracked & (leaves ? appEnd : appStart))
        track(leaves ? "app_end" : "app_start", {});
    flush();
}

void AnalyticsRecorder::track(const std::string& name, const std::optional<EventValues>& properties) {
    record({Channel::analysis, properties ? Kind::withValues : Kind::plain, name, properties.value_or(EventValues())});
}

void AnalyticsRecorder::record(const AnalyticsEvent& event) {
    recorded.push_back(event);
    // With 2000 kept, the 2001st event pushes out the first. The file is not affected, as its text
    // is buffered separately.
    if (std::ssize(recorded) > keeps) recorded.pop_front();
    unwritten += lineOf(event);
    if (away) flush();  // there may be no further frame
}

Routine AnalyticsRecorder::flushEverySecond() {
    while (true) {
        co_await realSeconds(1);
        flush();
    }
}

/// What the disk refuses is dropped: these lines are not worth memory.
void AnalyticsRecorder::flush() {
    if (unwritten.empty()) return;
    auto length = append(std::exchange(unwritten, {}));
    // Warns at the first failure of a row only; a write that succeeds arms the warning again.
    if (!std::exchange(failing, !length) && failing) logs::warning(std::string(fileName) + " cannot be written");
    // An empty length compares as less than any number, so a failed write never starts a new file.
    // The check follows the write, so a file may exceed the limit by its last batch.
    if (length > size_t(largestFile)) beginNewFile();
}

int AnalyticsRecorder::count(const std::string& name) const {
    // Sees only the events still in memory, not those in the file.
    return int(std::ranges::count_if(recorded, [&](auto& event) { return is(event, name); }));
}

const AnalyticsEvent* AnalyticsRecorder::last(const std::string& name) const {
    // Searches from the newest back. The pointer stays valid until that event is dropped from the
    // queue as the oldest.
    auto found = std::find_if(recorded.rbegin(), recorded.rend(), [&](auto& event) { return is(event, name); });
    return found == recorded.rend() ? nullptr : &*found;
}
