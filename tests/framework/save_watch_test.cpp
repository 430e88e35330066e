/*
 * Checks how the player learns that saving fails or works again, and what closing the window does
 * meanwhile. The fixture sends the game's saves to a folder on a scratch disk; `begins` blocks
 * that folder and `ends` frees it. Between the two, scripted lines tap, wait and look for popups
 * and tips, while the device's flags tell whether the game would quit. Tests must call `launch`
 * before `begins`, since that is where the folder comes into use.
 */
#include "core/events.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "core/store/save_check.h"
#include "engine/data/save_folder.h"
#include "engine/device/services.h"
#include "engine/test/play_script.h"
#include "framework/popups/dialog_manager.h"
#include "racing/scene/race_manager.h"
#include "support/launched_game.h"
#include "support/scratch_disk.h"
#include "support/screen_check.h"
#include <fstream>
#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {
/// What the game saves from now on goes to a folder on the disk, which something may stand in the way of.
class SaveTrouble : public testing::Test {
protected:
    void launch(SceneId scene = SceneId::CarsSell, const std::function<void()>& before = [] {}) {
        game.launch(scene, LaunchedGame::tutorialOver, before);
        // Comes after the game's launch, so the folder receives what is saved from here on.
        useFiles(resources(), saves.emplace(folder));
    }
    // Runs before the members die. `saves` goes first, being declared last, so the resources must
    // already point at `elsewhere`, which outlives both it and `game`.
    ~SaveTrouble() override { useFiles(resources(), elsewhere); }

    // Puts a plain file where the folder should be, so no file can be written below that path.
    // Earlier saves are deleted with the folder, so a save found later must have been written
    // after `ends`.
    void begins() const {
        fs::remove_all(folder);
        std::ofstream(folder) << "a file in its place";
    }
    void ends() const { fs::remove(folder); }
    std::string play(const std::string& lines) { return playScript(game, lines); }

    ScratchDisk disk;
    const std::string folder = disk / "saves";
    MemoryFiles elsewhere;
    LaunchedGame game;
    std::optional<SaveFolder> saves;
};
}

TEST(SaveWentBack, IsToldAtTheTitle) {
    {
        // The inner block ends this game before `flawsOf` is called for the same popup.
        LaunchedGame game;
        SaveCheck::wentBack = true;
        world().openScene("_Scene/Init");
        EXPECT_EQ(playScript(game, "boot \n wait popup SaveWentBackPopup \n tap OkBtn \n launch"), "");
    }
    EXPECT_EQ(flawsOf("_Popup/SaveWentBackPopup"), "");
}

TEST_F(SaveTrouble, IsToldUntilThePlayerHasReadItAndAtEachReturnToTheYard) {
    launch();
    begins();
    ASSERT_EQ(play("wait popup SaveFailsPopup \n expect text FolderText has \"saves\""), "");
    // Neither these two events nor the back key that follows may dismiss the notice; it has to
    // stay until OkBtn is tapped. After that it keeps away in CarsPort and returns on entering
    // CarsSell.
    ZubEvents::uiButtonClickEvent("BaseClosePop");
    ZubEvents::removeClosedEvent();
    EXPECT_EQ(play(R"(back
                      wait 1
                      expect popup SaveFailsPopup
                      tap OkBtn
                      wait 5
                      expect gone SaveFailsPopup
                      enter CarsPort
                      wait 3
                      expect gone SaveFailsPopup
                      enter CarsSell
                      wait popup SaveFailsPopup
                      tap OkBtn)"),
              "");
    // Removes just the blocking file, so the folder has to be made anew before the data can be
    // found in it.
    ends();
    EXPECT_EQ(play("wait text \"Saving works again\" \n wait not text \"Saving works again\""), "");
    EXPECT_TRUE(saves->has("PlayerDatas.data"));
}

TEST_F(SaveTrouble, WaitsUntilARepairHasEnded) {
    launch();
    ASSERT_EQ(play("repair 1001000 Bubble Water"), "");
    // The trouble starts in the middle of a repair: three seconds of play must bring no notice,
    // which then appears after the change to CarsSell.
    begins();
    EXPECT_EQ(play("play tool \n wait 3 \n expect gone SaveFailsPopup \n enter CarsSell \n wait popup SaveFailsPopup"),
              "");
}

/// Which opens by itself after each race: whoever goes on racing would never read it.
TEST_F(SaveTrouble, IsToldAboveTheRaceLobbyButNotAboveWhatLiesOnThat) {
    launch(SceneId::CarsSell, [] {
        GameData::ComLoginTime = GameData::Today();
        GameData::Ftue_CarRace = Races::lessonOver;
        LoadedGame::reachLevel(4);
    });
    // Opens the store above the race lobby, so two popups lie on each other when the trouble
    // begins.
    ASSERT_EQ(play("tap GameDriveCarBtn \n wait popup GameDriveCarSelectPopup \n tap BtnMainStoreGem \n wait 1"), "");
    begins();
    // The notice holds off while the store is on top, comes once back has closed it, and leaves
    // the lobby standing after OkBtn.
    EXPECT_EQ(play(R"(wait 3
                      expect popup GameStorePopup and gone SaveFailsPopup
                      back
                      wait popup SaveFailsPopup
                      tap OkBtn
                      wait 3
                      expect popup GameDriveCarSelectPopup and gone SaveFailsPopup)"),
              "");
}

TEST_F(SaveTrouble, HoldsUpWhoClosesTheWindowOnlyOnceAndOnlyWhenSavingFailsAgain) {
    // A reference, so the checks read the live flag and the resets below clear it for the next
    // step.
    bool& quits = deviceServices().quitWanted;
    launch();
    begins();
    ASSERT_EQ(play("wait popup SaveFailsPopup"), "");
    // The first attempt to close swaps the notice for a question, and StayBtn must leave the clock
    // running at 1.
    deviceServices().closeWindow();
    ASSERT_EQ(play("wait popup QuitUnsavedPopup \n expect gone SaveFailsPopup \n tap StayBtn \n wait gone StayBtn"),
              "");
    EXPECT_EQ(world().clocks.scale, 1);
    // Having stayed, the player is asked afresh: this attempt opens the question again, and the
    // next one, made while it is open, quits.
    deviceServices().closeWindow();
    EXPECT_FALSE(quits);
    deviceServices().closeWindow();
    EXPECT_TRUE(quits);

    // Clearing the flag lets the same open question be tried with a swipe, then with a real tap on
    // LeaveBtn.
    quits = false;
    ASSERT_EQ(play("drag LeaveBtn by -90 0 LeaveBtn by 90 0 in 0.2 \n wait 1"), "");
    EXPECT_FALSE(quits) << "a swipe gives no progress away";
    ASSERT_EQ(play("tap LeaveBtn"), "");
    EXPECT_TRUE(quits);

    quits = false;
    ASSERT_EQ(play("wait 0.6 \n tap StayBtn \n wait gone StayBtn \n wait 2"), "");
    ends();
    // No frame passes between `ends` and this call, so the closing itself has to try saving again.
    // It succeeds, and the game quits without asking.
    deviceServices().closeWindow();
    EXPECT_TRUE(quits);
    EXPECT_TRUE(saves->has("PlayerDatas.data"));
}

/// A chat or a car that rolls in takes no touches for a second or two, and stands still meanwhile.
TEST_F(SaveTrouble, AsksSoThatThePlayerCanAnswerWhileTouchesAreLocked) {
    launch();
    begins();
    ASSERT_EQ(play("wait popup SaveFailsPopup \n tap OkBtn \n wait gone OkBtn"), "");
    // The question comes while this lock is held. The tween borrows `lock` by reference, and the
    // script below keeps the variable in scope while it runs.
    auto lock = std::make_shared<InputLock>();
    world().tweens.after(1, nullptr, [&] { lock.reset(); });
    deviceServices().closeWindow();
    EXPECT_EQ(play("wait 2 \n tap StayBtn \n wait gone StayBtn"), "");
}

TEST_F(SaveTrouble, TakesItsQuestionBackWhenSavingWorksAgain) {
    launch();
    begins();
    ASSERT_EQ(play("wait popup SaveFailsPopup"), "");
    deviceServices().closeWindow();
    ASSERT_EQ(play("wait popup QuitUnsavedPopup"), "");
    // With the question still open, success must withdraw it and set the paused clock going again.
    ends();
    EXPECT_EQ(play("wait text \"Saving works again\" \n expect gone QuitUnsavedPopup"), "");
    EXPECT_EQ(world().clocks.scale, 1);
}

TEST_F(SaveTrouble, TakesItsNoticeBackAndTellsWhyWhenThePlayerIsBackFromTheWindowWhereHeMadeRoom) {
    launch();
    begins();
    ASSERT_EQ(play("wait popup SaveFailsPopup"), "");
    // Saving recovers while the window is out of focus: the notice goes, but the tip is held back
    // until the focus returns, then shown once.
    deviceServices().inFocus = false;
    ends();
    EXPECT_EQ(play("wait gone SaveFailsPopup \n wait 3 \n expect not text \"Saving works again\""), "");
    deviceServices().inFocus = true;
    EXPECT_EQ(play("wait text \"Saving works again\" \n wait not text \"Saving works again\" \n wait 3"), "");
    EXPECT_EQ(play("expect not text \"Saving works again\""), "") << "once is enough";
}

TEST_F(SaveTrouble, LeavesARaceWaitingForItsDriverWhateverBecomesOfTheQuestion) {
    launch(SceneId::CarRace, [] { Races::orderPlainRace(LoadedGame::newCar("1022000", 5)); });
    // The first round answers with StayBtn, the second mends saving and lets the question go by
    // itself. Both must end in the race's own pause, with ResumeBtn reachable and the clock at 0,
    // not at 1 as in the yard.
    for (bool isMended : {false, true}) {
        ASSERT_EQ(play("drive good for 3"), "");
        begins();
        GameData::SessionNum += 1;
        deviceServices().closeWindow();
        ASSERT_EQ(play("wait popup QuitUnsavedPopup"), "");
        if (isMended) ends();
        const std::string goes = isMended ? "wait gone QuitUnsavedPopup" : "tap StayBtn \n wait gone StayBtn";
        const std::string tip = "text \"Saving works again\"";
        EXPECT_EQ(play(goes), "");
        if (isMended) EXPECT_EQ(play("wait " + tip + "\n wait not " + tip), "") << "tips go on in a pause";
        EXPECT_EQ(play("wait 1 \n expect reachable ResumeBtn"), "") << isMended;
        EXPECT_EQ(world().clocks.scale, 0) << isMended;
        // Resuming lets the second round drive again and ends the last pause.
        ASSERT_EQ(play("tap ResumeBtn \n wait 1"), "");
    }
}

TEST(SaveTroublePopups, HaveRoomForTheirWordsAndForALongFolder) {
    ScratchDisk disk;
    // A long path with spaces and an umlaut, which the popups must fit in all languages.
    SaveFolder saves(disk / "alexandra/Externe Festplatte/Spielstände/Lower Gasket Motors/lower-gasket-motors-2026");
    for (std::string popup : {"_Popup/SaveFailsPopup", "_Popup/QuitUnsavedPopup"})
        EXPECT_EQ(flawsOf(
                      [&](LoadedGame&) {
                          // Done inside the callback, when the game that `flawsOf` passes in
                          // already exists.
                          useFiles(resources(), saves);
                          return openPopup(popup);
                      },
                      allLanguages),
                  "");
}
