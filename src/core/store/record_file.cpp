/*
 * Opens and replaces the record files, and keeps the checksums in the key store in step with them.
 */
#include "core/store/record_file.h"
#include "core/events.h"
#include "core/store/player_prefs.h"
#include "core/store/save_check.h"
#include "engine/data/files.h"

static void write(const std::string& name, const std::string& json) {
    // One step for both files: a new record beside its old checksum would count as a fault at the
    // next launch.
    Files::Step together(savedFiles());
    savedFiles().write(name, json);
    if (SaveCheck::noteRecord(name, json)) ZubPlayerPrefs::Save();
}

bool openRecordFile(const std::string& name, const std::string& emptyRecord,
                    const std::function<bool(const std::string&)>& read) {
    std::string text;
    if (savedFiles().read(name, text) && read(text)) return true;
    if (savedFiles().has(name)) savedFiles().keepAside(name);
    write(name, emptyRecord);
    return false;
}

void saveRecordFile(const std::string& name, const std::string& json) {
    // A late save would bring a deleted record back.
    if (ZubUtility::wasReset) return;
    write(name, json);
    ZubEvents::SaveDataAc(name, json, nullptr);
}
