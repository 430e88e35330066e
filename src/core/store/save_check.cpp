#include "core/store/save_check.h"
#include "core/game_data.h"
#include "core/store/player_prefs.h"
#include "engine/core/log.h"
#include "engine/data/json.h"
#include "engine/data/save_folder.h"
#include <algorithm>

namespace {
/// The device's settings and the like are not worth a minute of progress.
bool isProgress(const std::string& name) { return name == ZubPlayerPrefs::FileName || name.ends_with(".rec"); }

bool isDamaged(const FileSet::value_type& file) {
    auto& [name, bytes] = file;
    if (!isProgress(name)) return false;
    Json tree;
    if (!Json::read(name == ZubPlayerPrefs::FileName ? ZubPlayerPrefs::scrambled(bytes) : bytes, tree)) return true;
    if (name == GameData::MessageRecFile) return tree.kind != Json::Kind::list;
    if (name == GameData::CarRecordFile || name == ZubPlayerPrefs::FileName) return tree.kind != Json::Kind::object;
    return false;
}
}

void SaveCheck::run() {
    Files& files = savedFiles();
    FileSet present;
    for (const std::string& name : files.list(""))
        if (SaveFolder::isData(name)) files.read(name, present[name]);
    if (std::ranges::none_of(present, isDamaged)) return;
    FileSet good = files.lastGood();
    if (!good.contains(ZubPlayerPrefs::FileName) || std::ranges::any_of(good, isDamaged)) return;

    Files::Step together(files);
    for (auto& file : present) {
        if (isDamaged(file)) files.keepAside(file.first, "the whole save goes back to its last good state");
        else if (!good.contains(file.first)) files.remove(file.first);
    }
    for (auto& [name, content] : good) files.write(name, content);
    wentBack = true;
}
