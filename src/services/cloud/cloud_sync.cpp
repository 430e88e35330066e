/*
 * Decides whether a device's game may replace the one in the cloud, and moves whole games both
 * ways. Each way begins with a `CloudView`, in which the key store stands for the entire game: its
 * mark tells whose game lies there, and its header which records go with it. A push sends the key
 * store last, on the condition that the one in the cloud still has the mark of the view.
 */
#include "services/cloud/cloud_sync.h"
#include "core/store/player_prefs.h"
#include <algorithm>

namespace {
const std::string keyStoreName = ZubPlayerPrefs::FileName;

Snapshot::Header headerOf(const std::string& name, const CloudClaim& claim, DateTime now) {
    return {name, "Saved game at " + now.text(), now, claim.playedSeconds, claim.device};
}
}

std::optional<CloudView> CloudView::of(SavedGames& cloud) {
    auto names = cloud.list();
    if (!names) return {};
    auto keyStore = cloud.read(keyStoreName);
    // A missing or damaged key store has a mark, too. An empty one means that the cloud did not
    // answer.
    std::string mark = keyStore ? keyStore->mark : cloud.markOf(keyStoreName);
    if (mark.empty()) return {};
    return CloudView{std::move(*names), std::move(keyStore), std::move(mark)};
}

bool CloudView::holdsGame() const { return std::ranges::any_of(names, CloudSave::isDataName); }

bool CloudView::belongsTo(const CloudClaim& claim) const {
    if (!holdsGame() || mark == claim.decided) return true;
    // Comes before the own marks: with 500 seconds in the claim and 620 in the cloud, the game is
    // foreign even if its mark is known.
    if (!keyStore || keyStore->header.playedSeconds > claim.playedSeconds) return false;
    if (std::ranges::count(claim.own, mark)) return true;
    bool isOfOlderBuild = claim.own.empty() && !keyStore->header.isKnownByMark;
    return isOfOlderBuild && keyStore->header.writer == claim.device;
}

std::optional<PulledGame> PulledGame::from(SavedGames& cloud) {
    auto view = CloudView::of(cloud);
    if (!view) return {};
    PulledGame game{std::move(*view)};
    const auto& keyStore = game.view.keyStore;
    if (!keyStore) return game;

    game.save.files[keyStoreName] = keyStore->content;
    for (const std::string& name : CloudSave::dataNames) {
        auto record = name == keyStoreName ? std::nullopt : cloud.read(name);
        auto content = record ? record->contentThatBelongsTo(keyStore->header) : std::nullopt;
        if (content) game.save.files[name] = std::move(*content);
    }
    game.isWhole = game.save.reads();
    return game;
}

CloudPush::CloudPush(CloudClaim given, DateTime now, FileSet givenFiles, std::set<std::string> removals)
    : claim(std::move(given)), files(std::move(givenFiles)), removals(std::move(removals)) {
    keyStore = Snapshot::ofFile(headerOf(keyStoreName, claim, now), files.at(keyStoreName));
    keyStore.header.isKnownByMark = true;
    for (auto& [name, content] : files)
        if (name != keyStoreName) keyStore.header.belongsWith[name] = checksum(content);
    // Has to come last, since the mark covers the finished key store. After a later change the
    // device would not know its own game again.
    ownMark = checksum(keyStore.toBytes());
}

CloudPush::Result CloudPush::to(SavedGames& cloud) const {
    auto view = CloudView::of(cloud);
    if (!view) return {Outcome::failed, claim.own};
    if (!view->belongsTo(claim)) return {Outcome::foreign, claim.own};
    // An order may still be carried out after its answer was given up. So the device keeps both
    // marks: of the game that lay there, and of the one it sent.
    if (!commit(cloud, *view)) return {Outcome::failed, {view->mark, ownMark}};
    for (const std::string& name : removals) cloud.remove(name);
    return {Outcome::done, {ownMark}};
}

bool CloudPush::commit(SavedGames& cloud, const CloudView& view) const {
    std::vector<Snapshot> changed;
    for (auto& [name, content] : files) {
        if (name == keyStoreName) continue;
        Snapshot snapshot = Snapshot::ofFile(headerOf(name, claim, keyStore.header.modified), content);
        auto there = cloud.read(name);
        // What already lies there is not sent again: if one of the two records beside the key
        // store has changed, two snapshots go up.
        if (there && there->content == content) continue;
        if (there && view.keyStore) snapshot.earlier = there->contentThatBelongsTo(view.keyStore->header).value_or("");
        changed.push_back(std::move(snapshot));
    }
    changed.push_back(keyStore);  // last: with it the new game takes the old one's place
    return cloud.commit(changed, view.mark);
}

bool pushIcon(SavedGames& cloud, const CloudClaim& claim, DateTime now, const std::string& name,
              const std::string& png) {
    // After a push the last mark is that of the game it sent. An icon does not change the key
    // store, so the same mark serves for the next icon.
    return !claim.own.empty() && cloud.commit({Snapshot::ofFile(headerOf(name, claim, now), png)}, claim.own.back());
}

std::optional<std::string> pullIcon(SavedGames& cloud, const std::string& name) {
    auto snapshot = cloud.read(name);
    return snapshot ? snapshot->file() : std::nullopt;
}
