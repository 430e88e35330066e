/*
 * Checks at launch whether the key store and the record files are of one moment, and puts the last
 * good set back when they are not. The files are read into memory and judged as a set, and any
 * fault sends the whole set back, not just the faulty file. The checksums of what stays then fill
 * `sums`, which later record writes update and `withNote` puts into the key store's text.
 */
#include "core/store/save_check.h"
#include "core/game_data.h"
#include "core/store/player_prefs.h"
#include "engine/core/log.h"
#include "engine/data/checksum.h"
#include "engine/data/json.h"
#include "engine/data/save_folder.h"

namespace {
constexpr const char* note = "RecordSums";
constexpr const char* ownNote = ",\"KeySum\":";
constexpr const char* keyStore = ZubPlayerPrefs::FileName;
using Faults = std::map<std::string, std::string>;  // what is wrong with a file, by its name

bool isNoted(const std::string& record) {
    return record == GameData::CarRecordFile || record == GameData::MessageRecFile;
}

/// The device's settings and the like are not worth a minute of progress.
bool isProgress(const std::string& name) { return name == keyStore || name.ends_with(".rec"); }

// Other records than the cars and the messages need only parse.
bool holdsItsKind(const std::string& name, const Json& tree) {
    if (name == GameData::MessageRecFile) return tree.kind == Json::Kind::list;
    return tree.kind == Json::Kind::object || (name != GameData::CarRecordFile && name != keyStore);
}

// Takes the object without its closing brace: `{"a":1` becomes `{"a":1,"KeySum":…}`, and the sum
// covers what stands before the note.
std::string withOwnSum(const std::string& keys) { return keys + ownNote + toJson(checksum(keys)) + "}"; }

/// A single wrong byte may still read, as another key or amount.
bool isAsWritten(const std::string& keys) {
    // Rebuilding the whole text also catches a change in the sum itself or behind it. A text
    // without the note passes.
    const size_t end = keys.rfind(ownNote);
    return end == keys.npos || keys == withOwnSum(keys.substr(0, end));
}

Faults faultsIn(const FileSet& files) {
    Faults faults;
    Json keys, tree;
    for (auto& [name, bytes] : files) {
        if (!isProgress(name)) continue;
        const bool isKeyStore = name == keyStore;
        // The key store's tree stays apart, because its notes are needed after the loop, when
        // every file has been read.
        Json& into = isKeyStore ? keys : tree;
        const std::string text = isKeyStore ? ZubPlayerPrefs::scrambled(bytes) : bytes;
        if (!Json::read(text, into) || !holdsItsKind(name, into)) faults[name] = "does not read";
        else if (isKeyStore && !isAsWritten(text)) faults[name] = "is not as it was written";
    }
    const Json* sums = keys.find(note);
    for (size_t i = 0; sums && i < sums->names.size(); ++i) {
        const std::string& record = sums->names[i];
        auto file = files.find(record);
        if (file == files.end()) faults[record] = "is missing";
        else if (!faults.contains(record) && checksum(file->second) != sums->items[i].text)
            faults.insert(
                {{record, "is of another moment than the key store"}, {keyStore, "belongs to other records"}});
    }
    return faults;
}

FileSet dataFiles() {
    FileSet files;
    for (const std::string& name : savedFiles().list(""))
        if (SaveFolder::isData(name)) savedFiles().read(name, files[name]);
    return files;
}

bool goBack(const FileSet& present, const Faults& faults, const FileSet& good) {
    // Nothing is touched unless the good set has a key store and passes the same check.
    if (!good.contains(keyStore) || !faultsIn(good).empty()) return false;
    Files::Step together(savedFiles());
    // Files that the good set lacks must go too, or two moments would mix.
    for (auto& [name, content] : present) {
        if (faults.contains(name)) savedFiles().keepAside(name, "the last good state takes its place");
        else if (!good.contains(name)) savedFiles().remove(name);
    }
    for (auto& [name, content] : good) savedFiles().write(name, content);
    return true;
}
}

void SaveCheck::run() {
    FileSet present = dataFiles(), good = savedFiles().lastGood();
    Faults faults = faultsIn(present);
    // `faultsIn` knows a missing file only from the key store's notes; the last good set also
    // tells of a lost key store or an unnoted record.
    for (auto& [name, content] : good)
        if (isProgress(name) && !present.contains(name)) faults[name] = "is missing";
    for (auto& [name, what] : faults) logs::error("the save's file " + name + " " + what);
    if (!faults.empty()) {
        wentBack = goBack(present, faults, good);
        logs::error(wentBack ? "the whole save has gone back to its last good state"
                             : "there is no good state to go back to: the game goes on with what it finds");
    }
    if (wentBack) present = std::move(good);
    // Comes after the choice of set, so that the next key store write notes the files now in use.
    for (auto& [name, content] : present) noteRecord(name, content);
}

std::string SaveCheck::withNote(std::string keyStore) {
    // The closing brace turns into the comma before the notes, so the text must end with it.
    keyStore.back() = ',';
    return withOwnSum(keyStore + formatText("\"{0}\":{1}", note, toJson(*sums)));
}

bool SaveCheck::noteRecord(const std::string& name, const std::string& content) {
    if (isNoted(name)) (*sums)[name] = checksum(content);
    // Goes by the name alone: a noted record with unchanged content gives true as well.
    return isNoted(name);
}
