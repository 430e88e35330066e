#include "services/cloud/cloud_sync.h"
#include "core/store/player_prefs.h"
#include <algorithm>

namespace {
const std::string keyStoreName = ZubPlayerPrefs::FileName;

CloudView viewOf(std::vector<std::string> names, const std::optional<Snapshot>& keyStore) {
    if (!keyStore) return {std::move(names), {}, "unreadable"};
    return {std::move(names), keyStore->header, Snapshot::checksum(keyStore->toBytes())};
}
}

std::optional<CloudView> CloudView::of(SavedGames& cloud) {
    auto names = cloud.list();
    if (!names) return {};
    return viewOf(*names, cloud.read(keyStoreName));
}

bool CloudView::holdsGame() const { return std::ranges::any_of(names, CloudSave::isDataName); }

bool CloudView::belongsTo(const CloudClaim& claim) const {
    if (!holdsGame() || mark == claim.decided) return true;
    return keyStore && keyStore->writer == claim.device && keyStore->playedSeconds <= claim.playedSeconds;
}

std::optional<PulledGame> PulledGame::from(SavedGames& cloud, bool withIcons) {
    auto names = cloud.list();
    if (!names) return {};
    auto keyStore = cloud.read(keyStoreName);
    PulledGame game{viewOf(*names, keyStore)};
    if (!keyStore) return game;

    game.save.files[keyStoreName] = keyStore->content;
    for (const std::string& name : *names) {
        bool isIcon = CloudSave::isIconName(name);
        if (name == keyStoreName || (isIcon && !withIcons)) continue;
        auto snapshot = cloud.read(name);
        if (!snapshot) continue;
        if (auto file = isIcon ? snapshot->file() : snapshot->contentThatBelongsTo(keyStore->header))
            game.save.files[name] = std::move(*file);
    }
    return game;
}

CloudPush::Outcome CloudPush::to(SavedGames& cloud) const {
    auto view = CloudView::of(cloud);
    if (!view) return Outcome::failed;
    if (!view->belongsTo(claim)) return Outcome::foreign;

    auto headerOf = [this](const std::string& name) {
        return Snapshot::Header{name, "Saved game at " + now.text(), now, claim.playedSeconds, claim.device};
    };
    std::vector<Snapshot> changed;
    Snapshot keyStore = Snapshot::ofFile(headerOf(keyStoreName), files.at(keyStoreName));
    for (auto& [name, content] : files) {
        if (name == keyStoreName) continue;
        if (CloudSave::isDataName(name)) keyStore.header.belongsWith[name] = Snapshot::checksum(content);
        Snapshot snapshot = Snapshot::ofFile(headerOf(name), content);
        auto there = cloud.read(name);
        if (there && there->content == snapshot.content) continue;
        if (there && view->keyStore) snapshot.earlier = there->contentThatBelongsTo(*view->keyStore).value_or("");
        changed.push_back(std::move(snapshot));
    }
    changed.push_back(std::move(keyStore));  // last: with it the new game takes the old one's place
    if (!cloud.commit(changed)) return Outcome::failed;
    for (const std::string& name : removals) cloud.remove(name);
    return Outcome::done;
}
