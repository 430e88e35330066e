/*
 * Turns calls for snapshots into orders for a courier, and its answers back into snapshots. An
 * order names a task and its files; the first string of an answer tells whether it was done, and
 * the rest is what was asked for. To the caller a refusal and a missing answer look alike. To
 * read, write or remove a name that no save has is refused before any order goes out.
 */
#include "services/cloud/cloud_folder.h"
#include "core/store/cloud_save.h"
#include "core/store/player_prefs.h"
#include "services/cloud/shared_folder.h"
#include <unistd.h>

namespace {
constexpr std::string_view ending = ".snapshot";

bool isAccepted(const std::string& name) { return CloudSave::isDataName(name) || CloudSave::isIconName(name); }
std::string fileOf(const std::string& name) { return name + std::string(ending); }

/// Each device has drafts of its own, and writes over those that a kill has left. A save folder that was copied to
/// another machine makes the same device of both, so the machine's name counts, too.
std::string draftOf(const Snapshot& snapshot) {
    // One byte more than `gethostname` may fill, so the text ends even if a long name is cut off.
    char machine[256] = {};
    gethostname(machine, sizeof machine - 1);
    return "." + snapshot.header.name + "." + checksum(snapshot.header.writer + machine) + ".part";
}

bool saysYes(const std::optional<Parcel>& answer) { return answer && answer->at(0) == SharedFolder::yes; }
}

CloudFolder::CloudFolder(std::string folder, double secondsForEachFile)
    : courier(std::move(folder), secondsForEachFile) {}

bool CloudFolder::signIn() { return saysYes(courier.ask({"look"})); }

std::optional<std::vector<std::string>> CloudFolder::list() {
    auto answer = courier.ask({"list", std::string(ending)});
    if (!saysYes(answer)) return {};
    std::vector<std::string> names;
    // Starts behind the yes. `abc.snapshot` has 12 characters; without the 9 of the ending, `abc`
    // is left.
    for (auto file = answer->begin() + 1; file != answer->end(); ++file)
        if (std::string name = file->substr(0, file->size() - ending.size()); isAccepted(name)) names.push_back(name);
    return names;
}

std::optional<Snapshot> CloudFolder::read(const std::string& name) {
    if (!isAccepted(name)) return {};
    auto answer = courier.ask({"read", fileOf(name)});
    auto snapshot = saysYes(answer) ? Snapshot::fromBytes(answer->at(1)) : std::nullopt;
    // A file that somebody has renamed still holds its old name in the header, and counts as
    // damaged.
    return snapshot && snapshot->header.name == name ? snapshot : std::nullopt;
}

std::string CloudFolder::markOf(const std::string& name) {
    auto answer = courier.ask({"mark", fileOf(name)});
    return saysYes(answer) ? answer->at(1) : "";
}

bool CloudFolder::commit(const std::vector<Snapshot>& snapshots, const std::string& keyStoreMark) {
    // Three strings lead and three follow for each snapshot, as `SharedFolder::replace` reads
    // them: two snapshots make nine.
    Parcel order{"replace", fileOf(ZubPlayerPrefs::FileName), keyStoreMark};
    for (const Snapshot& snapshot : snapshots) {
        if (!isAccepted(snapshot.header.name)) return false;
        order.insert(order.end(), {draftOf(snapshot), fileOf(snapshot.header.name), snapshot.toBytes()});
    }
    return saysYes(courier.ask(std::move(order), snapshots.size()));
}

bool CloudFolder::remove(const std::string& name) {
    return isAccepted(name) && saysYes(courier.ask({"remove", fileOf(name)}));
}
