/*
 * Keeps one game in step between this device and a shared cloud folder. Once `Login` has succeeded
 * and the yard has been seen, `onFrame` drives the work: `check` compares the cloud with this
 * device's claim, `ask` lets the player choose if they differ, and `beginPushing` opens the phase
 * in which passes carry the data files and icons follow singly. Slow work runs in errands, with at
 * most one pass and one icon under way, whose results are taken up in later frames or before
 * leaving. The decision, the marks and the icon notes lie in the device settings and outlast a
 * launch.
 */
#include "services/cloud/social_manager.h"
#include "core/cars/car_stock.h"
#include "core/game_data.h"
#include "core/scene_id.h"
#include "core/store/player_prefs.h"
#include "framework/game/game_manager.h"
#include "framework/single_instance.h"
#include "framework/widgets/tip_message.h"
#include "services/cloud/cloud_folder.h"
#include "services/cloud/record_select_popup.h"
#include "services/init_scene.h"
#include <filesystem>

COMPONENT(SocialManager);

namespace {
constexpr float pushInterval = 60, delayAfterKeepingLocal = 5, patienceAtLeaving = 2;  // seconds
constexpr const char *stateKey = "GameRecordSynced", *folderKey = "CloudFolder", *decidedKey = "CloudDecidedMark",
                     *ownKey = "CloudOwnMarks", *uploadKey = "CloudLastUpload", *iconsKey = "CloudIconsFollow",
                     *changedIconsKey = "CloudIconsChanged";

KeyStore& settings() { return ZubPlayerPrefs::deviceSettings(); }

// An empty mark means that no foreign game in the cloud is waiting to be replaced.
void decide(const std::string& mark) {
    settings().setInt(stateKey, SocialManager::decided);
    settings().setString(decidedKey, mark);
}

void keepOwnMarks(const CloudClaim::Marks& marks) {
    std::string text;
    for (const std::string& mark : marks) text += (text.empty() ? "" : " ") + mark;
    settings().setString(ownKey, text);
}

CloudClaim claim() {
    std::string own = settings().getString(ownKey, "");
    return {deviceServices().uniqueId, GameData::TotalTime, settings().getString(decidedKey, ""),
            own.empty() ? CloudClaim::Marks{} : splitText(own, ' ')};
}

/// Icons that have changed here and not yet in the cloud, each followed by a space. They outlast a kill, or the old
/// ones would stay there, and come back from there.
bool isNewerHere(const std::string& icon) {
    return settings().getString(changedIconsKey, "").find(icon + " ") != std::string::npos;
}

void noteNewerHere(const std::string& icon, bool isNewer) {
    if (isNewerHere(icon) == isNewer) return;
    std::string known = settings().getString(changedIconsKey, "");
    settings().setString(changedIconsKey, isNewer ? known + icon + " " : replaceText(known, icon + " ", ""));
}

void noteUpload() { settings().setString(uploadKey, GameData::NowTime().text()); }

/// The one that the command line names is remembered. What was decided about another folder does not hold for it.
std::string chosenFolder() {
    std::string known = settings().getString(folderKey, ""), named = deviceServices().cloudFolder;
    if (named.empty()) return known;
    std::error_code noWorkingFolder;
    // Made absolute, so that the same folder is recognised when a later launch starts elsewhere;
    // "off" turns into the empty path, for which `Login` creates no folder object.
    named = named == "off" ? "" : std::filesystem::absolute(named, noWorkingFolder).lexically_normal().string();
    if (named.size() > 1 && named.ends_with('/')) named.pop_back();
    if (named == known) return known;
    settings().setString(folderKey, named);
    settings().setInt(stateKey, SocialManager::neverChecked);
    for (const char* key : {decidedKey, ownKey, uploadKey, changedIconsKey}) settings().setString(key, "");
    return named;
}

bool yardIsOpen() {
    return GameManager::inScene(SceneId::CarsSell) && GameManager::GameEntered && !GameManager::InLoading;
}
}

SocialManager::RecordState SocialManager::UserRecordSyncState() {
    int stored = settings().getInt(stateKey, neverChecked);
    return stored == decided || stored == askAgain ? RecordState(stored) : neverChecked;
}

std::string SocialManager::LastUploadTime() { return settings().getString(uploadKey, ""); }

SocialManager::~SocialManager() {
    if (cloud) cloud->leave();
}

void SocialManager::onCreate() {
    if (!becomeInstance(this)) return;
    GameInitSceneManager::signInAc.add(this, [this] { Login(); });
    ZubEvents::SaveDataAc.add(this, &SocialManager::TrySaveData);
    ZubEvents::DeleteDataAc.add(this, &SocialManager::TryDeleteData);
    CloudSave::takenAc.add(this, &SocialManager::onRestoreEnded);
}

Routine SocialManager::Login() {
    // `signInFailed` lies below `signedOut`, so a failed sign-in may be tried again, while a
    // second call after success does nothing.
    if (ShouldSyncState > signedOut) co_return;
    std::string folder = chosenFolder();
    if (!cloud && !folder.empty()) cloud = std::make_shared<CloudFolder>(folder, timeLimit);
    if (!cloud) {
        ShouldSyncState = signInFailed;
        co_return;
    }
    // The errand gets a shared pointer of its own, so the folder stays alive even if this
    // component goes first.
    Errand<bool> signIn([cloud = cloud] { return cloud->signIn(); });
    co_await until([signIn] { return signIn.isOver(); });
    ShouldSyncState = signIn.result() ? checkPending : signInFailed;
    if (ShouldSyncState == signInFailed)
        logs::warning("the cloud folder " + folder + " is missing or cannot be written: this launch saves only here");
}

void SocialManager::onFrame() {
    if (!sawYard && yardIsOpen()) {
        // `sawYard` never goes back to false, so the handlers for leaving are added once, although
        // a restore switches `EnableCheckState` off and on.
        sawYard = EnableCheckState = true;
        // Only now, so that the game has stored its own last words before.
        world().appQuit.add(this, &SocialManager::pushBeforeLeaving);
        world().appPaused.add(this, [this](bool paused) {
            if (paused) pushBeforeLeaving();
        });
    }
    // Finished errands come first: `endPass` may fall back to `checkPending`, and the branches
    // below must see that state.
    if (pass && pass->errand.isOver()) endPass();
    if (icon && icon->errand.isOver()) endIcon();
    if (ShouldSyncState == pushing && m_SaveTimer < world().clocks.game) {
        m_SaveTimer = world().clocks.game + pushInterval;
        pushAtFrameEnd();
    } else if (ShouldSyncState == pushing) {
        sendIcon();
    } else if (ShouldSyncState == checkPending && EnableCheckState && !m_InProcessData) {
        check();
    }
}

void SocialManager::TrySaveData(const std::string& pFileName, const std::string&, const Picture* pTexture2D) {
    // Noted even when nothing is queued below: `beginPushing` reads these notes to find icons that
    // changed before the check.
    if (pTexture2D && cloud) noteNewerHere(pFileName, true);
    if (!EnableCheckState || ShouldSyncState == signInFailed) return;
    // Saved again, so a removal still waiting must not take it from the cloud.
    removals.erase(pFileName);
    if (pTexture2D) savedFiles().read(pFileName, m_WaitDic[pFileName]);  // it has just been packed for the disk
    else changed.insert(pFileName);
}

/// While the question is open, an icon of that name in the cloud shows another game's car.
void SocialManager::TryDeleteData(const std::string& pFileName) {
    if (cloud) noteNewerHere(pFileName, true);
    m_WaitDic.erase(pFileName);
    // An upload that has set off is not called back; the flag keeps `endIcon` from queueing it
    // again or clearing the note.
    if (icon && icon->name == pFileName) icon->isWanted = false;
    // Before pushing starts the note is enough, for `beginPushing` turns it into a removal.
    if (ShouldSyncState == pushing && CloudSave::isIconName(pFileName)) removals.insert(pFileName);
}

// The check and the question

Routine SocialManager::check() {
    m_InProcessData = true;
    co_await until(yardIsOpen);
    Errand<std::optional<CloudView>> listing([cloud = cloud] { return CloudView::of(*cloud); });
    co_await until([listing] { return listing.isOver(); });
    auto view = listing.result();
    if (!view) {
        logs::warning("the cloud cannot be listed: this launch saves only here");
    } else if (!view->holdsGame()) {
        decide("");
        beginPushing({}, 0);
    } else if (UserRecordSyncState() != neverChecked && view->belongsTo(claim())) {
        settings().setInt(stateKey, decided);
        beginPushing(view->names, 0);
    } else {
        if (UserRecordSyncState() == decided) settings().setInt(stateKey, askAgain);
        ask(*view);
    }
}

Routine SocialManager::ask(CloudView view) {
    Errand<std::optional<PulledGame>> pull([cloud = cloud] { return PulledGame::from(*cloud); });
    co_await until([pull] { return pull.isOver() && yardIsOpen(); });
    PulledGame game = pull.result().value_or(PulledGame{view});

    auto popup = ZubDialogManager::CreatePopup<SocialRecordSelectPopup>("SocialRecordSelectPopup");
    popup->inCloud = game;
    popup->SelectResAc.set(this, [this, view = game.view](int choice) {
        if (choice == SocialRecordSelectPopup::cloud) restore(view.names);
        // With any choice but these two nothing is decided: the state stays `checkPending` with
        // the check marked as running, so this launch pushes nothing more.
        if (choice != SocialRecordSelectPopup::local) return;
        decide(view.mark);
        // No icons are named as being in the cloud, since those there show the other game's cars;
        // so all of ours go up.
        beginPushing({}, delayAfterKeepingLocal);
    });
}

/// The loading screen waits for `WaitDataSync`, and then takes what has arrived.
Routine SocialManager::restore(std::vector<std::string> names) {
    // Stops `TrySaveData` from queueing while the old game is replaced; what was queued before
    // belongs to that game and is dropped.
    EnableCheckState = false;
    changed.clear();
    m_WaitDic.clear();
    if (icon) icon->isWanted = false;
    GameManager::WaitDataSync = int(CloudSave::dataNames.size());
    ZubEvents::RestartGameAc(names);

    Errand<std::optional<PulledGame>> pull([cloud = cloud] { return PulledGame::from(*cloud); });
    co_await until([pull] { return pull.isOver(); });
    if (auto game = pull.result()) {
        restoredView = game->view;
        CloudSave::arrived = std::move(game->save);
    }
    // Also after a failed pull, or the loading screen would wait on; `restoredView` is then empty,
    // which `onRestoreEnded` takes as a failure.
    GameManager::WaitDataSync = 0;
}

void SocialManager::onRestoreEnded(bool replaced) {
    EnableCheckState = true;
    auto view = std::exchange(restoredView, std::nullopt);
    if (replaced && view) {
        decide("");
        keepOwnMarks({view->mark});
        noteUpload();  // both hold the same game now
        // Tells `beginPushing` to fetch icons that are only in the cloud. Being a setting, it lets
        // a fetch that was cut off go on in a later launch.
        settings().setInt(iconsKey, 1);
        settings().setString(changedIconsKey, "");
        // Not at once: the player may only have wanted to look, and then the other device need not ask.
        return beginPushing(view->names, pushInterval);
    }
    logs::warning("the game in the cloud could not be read whole: nothing has changed, and the next launch asks again");
    ZubTipMessage::Show("ui_cloud_unreadable");
}

// Pushing

/// What was saved before the check, or in a launch that was killed, has never been queued.
void SocialManager::beginPushing(const std::vector<std::string>& iconsInCloud, float delay) {
    changed.insert(CloudSave::dataNames.begin(), CloudSave::dataNames.end());
    std::vector<std::string> missing;
    for (const std::string& name : CloudSave::ownedIconNames()) {
        std::string png;
        bool isHere = savedFiles().read(name, png), isThere = std::ranges::count(iconsInCloud, name) > 0;
        bool isOld = isNewerHere(name);
        // An icon on both sides without a note is left alone; with a note, ours goes up. One that
        // is only in the cloud is fetched if it has no note; with a note it was dropped here, and
        // the loop below removes it there.
        if (isHere && (!isThere || isOld)) m_WaitDic[name] = std::move(png);
        if (isThere && !isHere && !isOld) missing.push_back(name);
    }
    for (const std::string& name : iconsInCloud)
        if (isNewerHere(name) && !m_WaitDic.contains(name)) removals.insert(name);
    std::string known;
    // The notes are rewritten from the queues, which drops names that no longer need anything
    // done.
    for (auto& [name, png] : m_WaitDic) known += name + " ";
    for (const std::string& name : removals) known += name + " ";
    settings().setString(changedIconsKey, known);
    if (settings().getInt(iconsKey, 0) != 0) fetchIcons(std::move(missing));
    ShouldSyncState = pushing;
    m_InProcessData = false;
    m_SaveTimer = world().clocks.game + delay;
}

/// In the middle of a frame, a car might be stored and its price not yet.
Routine SocialManager::pushAtFrameEnd() {
    co_await endOfFrame();
    startPass();
}

void SocialManager::startPass() {
    if (ShouldSyncState != pushing || pass || ZubUtility::wasReset || (changed.empty() && removals.empty())) return;
    // The push gets the data files of this device as a whole, not only those in `changed`; that
    // set helps decide whether a pass is due, and which names are announced.
    CloudPush push(claim(), world().clocks.device(), CloudSave::ofThisDevice().files, removals);
    // Before it sets off: after a kill the game must still know what it has pushed.
    CloudClaim::Marks marks = claim().own;
    marks.push_back(push.mark());
    keepOwnMarks(marks);
    // The queues are emptied as the pass takes them, so what is saved meanwhile collects for the
    // next one.
    pass = Pass{std::exchange(changed, {}), std::exchange(removals, {}),
                Errand<CloudPush::Result>([cloud = cloud, push = std::move(push)] { return push.to(*cloud); })};
}

void SocialManager::endPass() {
    Pass ended = *std::exchange(pass, std::nullopt);
    auto [outcome, ownMarks] = ended.errand.result();
    keepOwnMarks(ownMarks);
    bool failedBefore = std::exchange(failing, outcome == CloudPush::Outcome::failed);
    iconsMayGo = outcome == CloudPush::Outcome::done;
    if (iconsMayGo) {
        noteUpload();
        if (!claim().decided.empty()) settings().setString(decidedKey, "");  // that game has been replaced now
        for (auto& name : ended.files) ZubEvents::UploadFileSuccessAc(name, false);
        for (auto& name : ended.removals) {
            // If the icon has been made anew during the pass, its note must last until that
            // upload.
            if (!m_WaitDic.contains(name)) noteNewerHere(name, false);
            ZubEvents::RemoveFileSuccessAc(name);
        }
    } else if (outcome == CloudPush::Outcome::foreign) {
        settings().setInt(stateKey, askAgain);
        // The check starts again in this very launch, since `beginPushing` has cleared
        // `m_InProcessData`. The names queued for this pass may go: `beginPushing` fills the
        // queues again from the save and the notes.
        ShouldSyncState = checkPending;
        removals.clear();
    } else {
        if (!failedBefore) logs::warning("the cloud takes nothing; the game tries again every minute");
        changed.merge(ended.files);
        for (auto& name : ended.removals)
            if (!m_WaitDic.contains(name)) removals.insert(name);
    }
}

// Icons, which follow their game one by one: a large garage on a slow share takes minutes, and nothing waits for it

/// False when none sets off. Between passes that have succeeded, the cloud holds this game.
bool SocialManager::sendIcon() {
    if (icon || pass || !iconsMayGo || m_WaitDic.empty()) return false;
    // Taken out of the queue, so a newer picture of the same car can wait there meanwhile; the
    // copy in `icon` allows a retry.
    auto next = m_WaitDic.extract(m_WaitDic.begin());
    icon = Icon{next.key(), next.mapped(), true,
                Errand<bool>([cloud = cloud, claim = claim(), now = world().clocks.device(), name = next.key(),
                              png = next.mapped()] { return pushIcon(*cloud, claim, now, name, png); })};
    return true;
}

void SocialManager::endIcon() {
    Icon ended = *std::exchange(icon, std::nullopt);
    if (ended.errand.result()) {
        // The note goes only if the picture sent is still the right one: not when the car is gone,
        // nor when a newer picture waits.
        if (ended.isWanted && !m_WaitDic.contains(ended.name)) noteNewerHere(ended.name, false);
        return ZubEvents::UploadFileSuccessAc(ended.name, true);
    }
    // Holds the other icons back until a pass succeeds again.
    iconsMayGo = false;
    if (ended.isWanted) m_WaitDic.emplace(ended.name, ended.png);  // but not over a newer one
}

Routine SocialManager::fetchIcons(std::vector<std::string> names) {
    // The wish to fetch is dropped only when nothing was missing at the start. After a fetch it
    // stays, so the next `beginPushing` looks again.
    if (names.empty()) settings().setInt(iconsKey, 0);
    for (const std::string& name : names) {
        Errand<std::optional<std::string>> errand([cloud = cloud, name] { return pullIcon(*cloud, name); });
        co_await until([errand] { return errand.isOver(); });
        // The car may have been sold or changed meanwhile, or photographed anew.
        auto png = errand.result();
        std::string newer;
        if (png && std::ranges::count(CloudSave::ownedIconNames(), name) && !isNewerHere(name) &&
            !savedFiles().read(name, newer) && savedFiles().write(name, *png))
            CarStock::iconStoredAc(name);
    }
}

void SocialManager::pushBeforeLeaving() {
    // One deadline shared by every wait below: the pass and the icons together get two seconds,
    // not two each.
    auto deadline = Errand<bool>::in(patienceAtLeaving);
    auto finish = [&] {
        if (pass && pass->errand.endsBy(deadline)) endPass();
        if (icon && icon->errand.endsBy(deadline)) endIcon();
        // False when the time ran out first; that errand stays in its place, and after a mere
        // pause `onFrame` takes up its result.
        return !pass && !icon;
    };
    finish();
    startPass();
    while (finish() && sendIcon()) continue;
}
