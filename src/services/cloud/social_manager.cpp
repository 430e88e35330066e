#include "services/cloud/social_manager.h"
#include "core/game_data.h"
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
                     *uploadKey = "CloudLastUpload";

KeyStore& settings() { return ZubPlayerPrefs::deviceSettings(); }

void decide(const std::string& mark) {
    settings().setInt(stateKey, SocialManager::decided);
    settings().setString(decidedKey, mark);
}

CloudClaim claim() { return {deviceServices().uniqueId, GameData::TotalTime, settings().getString(decidedKey, "")}; }

/// The one that the command line names is remembered. What was decided about another folder does not hold for it.
std::string chosenFolder() {
    std::string known = settings().getString(folderKey, ""), named = deviceServices().cloudFolder;
    if (named.empty()) return known;
    std::error_code noWorkingFolder;
    named = named == "off" ? "" : std::filesystem::absolute(named, noWorkingFolder).lexically_normal().string();
    if (named.size() > 1 && named.ends_with('/')) named.pop_back();
    if (named == known) return known;
    settings().setString(folderKey, named);
    settings().setInt(stateKey, SocialManager::neverChecked);
    for (const char* key : {decidedKey, uploadKey}) settings().setString(key, "");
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

void SocialManager::onCreate() {
    if (!becomeInstance(this)) return;
    GameInitSceneManager::signInAc.add(this, [this] { Login(); });
    ZubEvents::SaveDataAc.add(this, &SocialManager::TrySaveData);
    ZubEvents::DeleteDataAc.add(this, &SocialManager::TryDeleteData);
    CloudSave::takenAc.add(this, &SocialManager::onRestoreEnded);
}

Routine SocialManager::Login() {
    if (ShouldSyncState > signedOut) co_return;
    std::string folder = chosenFolder();
    if (!cloud && !folder.empty()) cloud = std::make_shared<CloudFolder>(folder);
    if (!cloud) {
        ShouldSyncState = signInFailed;
        co_return;
    }
    Errand<bool> signIn(timeLimit, [cloud = cloud] { return cloud->signIn(); });
    co_await until([signIn] { return signIn.isOver(); });
    ShouldSyncState = signIn.resultOr(false) ? checkPending : signInFailed;
    if (ShouldSyncState == signInFailed)
        logs::warning("the cloud folder " + folder + " is missing or cannot be written: this launch saves only here");
}

void SocialManager::onFrame() {
    if (!sawYard && yardIsOpen()) {
        sawYard = EnableCheckState = true;
        // Only now, so that the game has stored its own last words before.
        world().appQuit.add(this, &SocialManager::pushBeforeLeaving);
        world().appPaused.add(this, [this](bool paused) {
            if (paused) pushBeforeLeaving();
        });
    }
    if (pass && pass->errand.isOver()) endPass();
    if (ShouldSyncState == pushing && m_SaveTimer < world().clocks.game) {
        m_SaveTimer = world().clocks.game + pushInterval;
        pushAtFrameEnd();
    } else if (ShouldSyncState == checkPending && EnableCheckState && !m_InProcessData) {
        check();
    }
}

void SocialManager::TrySaveData(const std::string& pFileName, const std::string& pContent, const Picture* pTexture2D) {
    if (!EnableCheckState || ShouldSyncState == signInFailed) return;
    removals.erase(pFileName);
    if (pTexture2D) savedFiles().read(pFileName, m_WaitDic[pFileName]);  // it has just been packed for the disk
    else m_WaitDic[pFileName] = pContent;
}

/// While the question is open, an icon of that name in the cloud shows another game's car.
void SocialManager::TryDeleteData(const std::string& pFileName) {
    m_WaitDic.erase(pFileName);
    if (pass) pass->files.erase(pFileName);
    if (ShouldSyncState == pushing && CloudSave::isIconName(pFileName)) removals.insert(pFileName);
}

// The check and the question

Routine SocialManager::check() {
    m_InProcessData = true;
    co_await until(yardIsOpen);
    Errand<std::optional<CloudView>> listing(timeLimit, [cloud = cloud] { return CloudView::of(*cloud); });
    co_await until([listing] { return listing.isOver(); });
    auto view = listing.resultOr({});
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
    Errand<std::optional<PulledGame>> pull(timeLimit, [cloud = cloud] { return PulledGame::from(*cloud, false); });
    co_await until([pull] { return pull.isOver() && yardIsOpen(); });
    PulledGame game = pull.resultOr({}).value_or(PulledGame{view});

    auto popup = ZubDialogManager::CreatePopup<SocialRecordSelectPopup>("SocialRecordSelectPopup");
    popup->inCloud = game;
    popup->SelectResAc.set(this, [this, view = game.view](int choice) {
        if (choice == SocialRecordSelectPopup::cloud) restore(view.names);
        if (choice != SocialRecordSelectPopup::local) return;
        decide(view.mark);
        beginPushing({}, delayAfterKeepingLocal);
    });
}

/// The loading screen waits for `WaitDataSync`, and then takes what has arrived.
Routine SocialManager::restore(std::vector<std::string> names) {
    EnableCheckState = false;
    m_WaitDic.clear();
    GameManager::WaitDataSync = int(CloudSave::dataNames.size());
    ZubEvents::RestartGameAc(names);

    Errand<std::optional<PulledGame>> pull(timeLimit, [cloud = cloud] { return PulledGame::from(*cloud, true); });
    co_await until([pull] { return pull.isOver(); });
    if (auto game = pull.resultOr({})) {
        restoredView = game->view;
        CloudSave::arrived = std::move(game->save);
    }
    GameManager::WaitDataSync = 0;
}

void SocialManager::onRestoreEnded(bool replaced) {
    EnableCheckState = true;
    if (replaced && restoredView) {
        decide(restoredView->mark);
        // Not at once: the player may only have wanted to look, and then the other device need not ask.
        return beginPushing(restoredView->names, pushInterval);
    }
    logs::warning("the game in the cloud could not be read whole: nothing has changed, and the next launch asks again");
    ZubTipMessage::Show("ui_cloud_unreadable");
}

// Pushing

/// What was saved before the check, or in a launch that was killed, has never been queued.
void SocialManager::beginPushing(const std::vector<std::string>& iconsInCloud, float delay) {
    m_WaitDic.merge(CloudSave::ofThisDevice().files);
    for (const std::string& name : CloudSave::ownedIconNames())
        if (std::string png; !std::ranges::count(iconsInCloud, name) && savedFiles().read(name, png))
            m_WaitDic[name] = std::move(png);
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
    bool busy = pass || (lastErrand && lastErrand->runs());
    if (ShouldSyncState != pushing || busy || ZubUtility::wasReset || (m_WaitDic.empty() && removals.empty())) return;
    CloudPush push{claim(), world().clocks.device(), CloudSave::ofThisDevice().files, removals};
    push.files.insert(m_WaitDic.begin(), m_WaitDic.end());
    lastErrand.emplace(timeLimit, [cloud = cloud, push = std::move(push)] { return push.to(*cloud); });
    pass = Pass{std::exchange(m_WaitDic, {}), std::exchange(removals, {}), *lastErrand};
}

void SocialManager::endPass() {
    Pass ended = *std::exchange(pass, std::nullopt);
    auto outcome = ended.errand.resultOr(CloudPush::Outcome::failed);
    bool failedBefore = std::exchange(failing, outcome == CloudPush::Outcome::failed);
    if (outcome == CloudPush::Outcome::done) {
        settings().setString(uploadKey, GameData::NowTime().text());
        if (!claim().decided.empty()) settings().setString(decidedKey, "");  // that game has been replaced now
        for (auto& [name, content] : ended.files) ZubEvents::UploadFileSuccessAc(name, CloudSave::isIconName(name));
        for (auto& name : ended.removals) ZubEvents::RemoveFileSuccessAc(name);
    } else if (outcome == CloudPush::Outcome::foreign) {
        settings().setInt(stateKey, askAgain);
        ShouldSyncState = checkPending;
        removals.clear();
    } else {
        if (!failedBefore) logs::warning("the cloud takes nothing; the game tries again every minute");
        m_WaitDic.merge(ended.files);  // but not over anything newer
        for (auto& name : ended.removals)
            if (!m_WaitDic.contains(name)) removals.insert(name);
    }
}

void SocialManager::pushBeforeLeaving() {
    auto deadline = Errand<CloudPush::Outcome>::in(patienceAtLeaving);
    auto finishPass = [&] {
        if (pass && pass->errand.endsBy(deadline)) endPass();
    };
    finishPass();
    startPass();
    finishPass();
}
