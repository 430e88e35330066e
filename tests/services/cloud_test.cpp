/*
 * Checks how a saved game travels between a device and a cloud folder. The first tests work on the
 * folder alone: they push file sets into a scratch directory, damage or swap single files there,
 * and pull the game back. The later ones launch a game on the same directory, so that the test can
 * act as another device while the game uploads, asks the player or restores. What ties both halves
 * together is the key store's snapshot: its mark tells whose game lies in the cloud, and a push
 * takes effect when that file is replaced.
 */
#include "core/activities/refuel.h"
#include "core/cars/car_stock.h"
#include "core/garage/showroom.h"
#include "core/market/market_visit.h"
#include "core/messages/order_debt.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "services/cloud/cloud_folder.h"
#include "services/cloud/record_select_popup.h"
#include "services/cloud/social_manager.h"
#include "support/launched_game.h"
#include "support/scratch_disk.h"
#include "support/screen_check.h"
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>

namespace fs = std::filesystem;
using testing::ElementsAre;

namespace {
// Names as the save folder knows them. On the cloud's disk each carries ".snapshot" behind it,
// which is why the tests add that ending when they touch the disk directly.
const std::string keys = "PlayerDatas.data", cars = "carrecf.rec", orders = "mesrecf.rec";
// Belongs to the car with the id 10001, the first one that ownCar() hands out; the icon of a
// second car of type 1005000 ends in 10002.
const std::string firstIcon = "ico_1001000_10001.png";
// A restore stops play and starts it again, whether it succeeds or not. Waiting for both changes
// keeps the steps that follow from running in the scene from before the restore.
const std::string takeCloud =
    "tap BtnSelectServer \n wait 0.5 \n tap BtnConfirmYes \n wait not playing \n wait playing";

// A plain square picture. A side of 256 passes as an icon, while 255 is refused further down.
std::string png(int side) { return Picture{side, side, std::vector(side * side, glm::u8vec4(9))}.toPng(); }

/// The game of another device, with 777 in cash and one car with its icon.
FileSet otherGame(const std::function<void()>& prepare = {}) {
    // Lives until this function returns, so the save has to be collected before that. Afterwards
    // no game is left, and a test can launch its own.
    LoadedGame game;
    GameData::CurFtueStep = TutorialStep::over;
    ZubKeys::SetCurrency("Gold", 777);
    game.ownCar();
    // Runs after the cash and the car are set, so a test can add to them: another ownCar() here
    // makes a second car.
    if (prepare) prepare();
    FileSet files = CloudSave::ofThisDevice().files;
    // Put into the set by hand, since the game above owns the car without having photographed it.
    files[firstIcon] = png(256);
    return files;
}

// Tests of the folder without a running game. A claim holds, in this order, the device, its
// seconds of play, the mark of the cloud game that its player agreed to replace, and the marks of
// its own last push.
struct CloudFiles : testing::Test {
    /// With its icons, which follow.
    CloudPush::Result push(FileSet files, CloudClaim claim = {"other"}) {
        const DateTime now = DateTime::of(2024, 2, 1);
        FileSet icons;
        // Moves the icons out of the set while erasing them: insert() reports true for a new name,
        // and names in the set are unique, so an icon that is copied is also erased. Other files
        // fail the first test and stay.
        std::erase_if(files,
                      [&](auto& file) { return CloudSave::isIconName(file.first) && icons.insert(file).second; });
        auto result = CloudPush(claim, now, files).to(cloud);
        // Icons go up under the marks that the push has just returned. With the marks of the claim
        // they would count as coming from a device that has not seen this push.
        for (auto& [name, png] : icons)
            pushIcon(cloud, {claim.device, claim.playedSeconds, "", result.own}, now, name, png);
        return result;
    }
    // Plays a player who has looked at what is in the cloud now and chosen to replace it, by
    // giving its current mark as the agreed one. A failed ASSERT_EQ leaves this helper only; the
    // calling test goes on.
    void pushOverAnything(const FileSet& files, const std::string& device = "other") {
        ASSERT_EQ(push(files, {device, 0, cloud.markOf(keys)}).outcome, CloudPush::Outcome::done);
    }
    // Needs a game in the cloud, as the result is used without a check. Files of a game that is
    // not whole are returned too, so damaged content can be compared as well. Icons that cannot be
    // pulled are left out.
    FileSet pulled() {
        FileSet files = PulledGame::from(cloud)->save.files;
        for (auto names = *cloud.list(); const std::string& name : names)
            if (auto png = CloudSave::isIconName(name) ? pullIcon(cloud, name) : std::nullopt) files[name] = *png;
        return files;
    }

    // Has to stay above the cloud, whose initializer reads its path.
    ScratchDisk disk;
    CloudFolder cloud{disk.path};
    FileSet other = otherGame();
};

// Adds a launched game that shares the scratch directory with the cloud object of the base. Both
// see the same files, so push() acts as a second device.
struct CloudGame : CloudFiles {
    void launch(const std::function<void()>& prepare = {}) {
        game.emplace();
        // Set before the launch, because the game already looks into the cloud while it starts.
        deviceServices().cloudFolder = disk.path;
        game->launch(SceneId::CarsSell, LaunchedGame::tutorialOver, prepare);
        game->frames(5);
    }
    // Starts again from the saved files without pausing or quitting first, so whatever waited for
    // its upload has not gone up. The files must be read beforehand, since emplace() destroys the
    // old game before it builds the new one.
    void killAndLaunch() {
        FileSet saved;
        for (const std::string& name : savedFiles().list("")) savedFiles().read(name, saved[name]);
        game.emplace();
        for (auto& [name, content] : saved) savedFiles().write(name, content);
        game->launch();
        game->frames(5);
    }
    std::string play(const std::string& lines) { return playScript(*game, lines); }
    // Uses the game without asking whether there is one, so each test of this fixture has to
    // launch.
    void TearDown() override { EXPECT_EQ(game->faults(), 0); }

    std::optional<LaunchedGame> game;
};
}

TEST_F(CloudFiles, ASnapshotHoldsItsFactsAndNoDamageGoesUnseen) {
    push(other, {"other", 42});
    Snapshot icon = cloud.read(firstIcon).value();
    EXPECT_EQ(icon.header.description, "Saved game at 02/01/2024 00:00:00");
    EXPECT_EQ(icon.header.playedSeconds, 42);
    EXPECT_EQ(icon.cover, other[firstIcon]);
    EXPECT_TRUE(icon.content.starts_with("iVBORw0KGgo"));
    EXPECT_EQ(pulled(), other);

    const std::string whole = disk.read(orders + ".snapshot");
    // Tries each length short of the whole, beginning with nothing at all, and one flipped bit in
    // each byte. Neither may be read as a snapshot.
    for (size_t at = 0; at < whole.size(); ++at) {
        std::string changed = whole;
        changed[at] ^= 1;
        EXPECT_FALSE(Snapshot::fromBytes(whole.substr(0, at)) || Snapshot::fromBytes(changed)) << at;
    }
}

TEST_F(CloudFiles, TakesNothingButPlainFilesOfASave) {
    push(other);
    // Takes the name on the disk and the name in the header apart, so that a test can make them
    // disagree.
    auto plant = [&](const std::string& file, const std::string& name, const std::string& content) {
        disk.write(file + ".snapshot", Snapshot::ofFile({name}, content).toBytes());
    };
    // Files that no push would write: other files of the save folder, and icon names with extra
    // text, dots for a number or one number too few.
    for (auto name :
         {"olpcmrf80.rec", "DeviceSettings.json", "ico_1_2 (conflicted copy).png", "ico_.._1.png", "ico_1.png"})
        plant(name, name, png(256));
    // From here on, one flaw at a time: a header that names another path, a wrong side, a picture
    // that is cut off after 60 bytes.
    plant("ico_1_1.png", "../ico_1_1.png", png(256));
    plant("ico_1_2.png", "ico_1_2.png", png(255));
    plant("ico_1_3.png", "ico_1_3.png", png(256).substr(0, 60));
    // A valid snapshot that lies under a foreign name. It is the link in the next line that must
    // not be followed to it.
    plant("elsewhere", "ico_1_4.png", png(256));
    fs::create_symlink(disk / "elsewhere.snapshot", disk / "ico_1_4.png.snapshot");
    // Opening a pipe for reading blocks until somebody writes to it, so a reader that did not look
    // at the file's kind first would hang here.
    mkfifo((disk / "ico_1_5.png.snapshot").c_str(), 0600);
    plant("ico_1_6.png", "ico_1_6.png", png(256) + std::string(Snapshot::largest / 2, 0));
    EXPECT_EQ(pulled(), other);
    // The two are refused when asked for by name too, and remove() leaves a file alone that is not
    // part of a cloud save.
    EXPECT_FALSE(cloud.read("ico_1_4.png") || cloud.read("ico_1_5.png") || cloud.remove("olpcmrf80.rec"));

    disk.write("victim", "mine");
    fs::remove(disk / (cars + ".snapshot"));
    // The push has to put a new file in the link's place. Writing through the link would change
    // the text in "victim".
    fs::create_symlink(disk / "victim", disk / (cars + ".snapshot"));
    pushOverAnything(other);
    EXPECT_EQ(disk.read("victim"), "mine");
    EXPECT_EQ(pulled(), other);
}

TEST_F(CloudFiles, MoneyNeverMeetsTheCarsOfAnotherMoment) {
    push(other);
    std::string oldCars = disk.read(cars + ".snapshot");
    pushOverAnything(otherGame([] { LoadedGame::ownCar(); }));
    EXPECT_TRUE(PulledGame::from(cloud)->isWhole);
    // The old cars are a sound snapshot in themselves, but the key store now belongs to the game
    // with two cars. A pull has to notice that the two were not pushed together.
    disk.write(cars + ".snapshot", oldCars);
    EXPECT_FALSE(PulledGame::from(cloud)->isWhole);
}

TEST_F(CloudFiles, AFileBeyondAnyGameIsRefusedWhole) {
    // Still valid JSON, just far too long: three characters to start with and three for each
    // further order make 100,002 after 33,333 rounds, which is 33,334 orders.
    std::string manyOrders = "[{}", longText = other[keys];
    while (manyOrders.size() < 100'000) manyOrders += ",{}";
    // The text must contain "language_en": find() would otherwise return npos, and insert() throws
    // for a position beyond the end.
    longText.insert(longText.find("language_en"), std::string(5'000'000, '.'));
    for (auto& [name, content] : FileSet{{orders, manyOrders + "]"}, {keys, longText}}) {
        FileSet files = other;
        files[name] = content;
        // The push itself goes through, as the helper asserts. It is the reading side that has to
        // refuse such a file.
        pushOverAnything(files);
        EXPECT_FALSE(PulledGame::from(cloud)->isWhole) << name;
    }
}

TEST_F(CloudFiles, PushesThatAreKilledBeforeTheirLastFileLeaveTheOldGameWhole) {
    push(other);
    const std::string oldKeys = disk.read(keys + ".snapshot");
    for (auto type : {"1005000", "1012000"}) {
        pushOverAnything(otherGame([type] { LoadedGame::ownCar(type); }));
        // The key store is written last, so putting the old one back leaves the disk as a push
        // leaves it that was killed just before its end: new files, old key store. The second
        // round starts on top of the remains of the first.
        disk.write(keys + ".snapshot", oldKeys);
        EXPECT_EQ(pulled(), other) << type;
    }
}

TEST_F(CloudFiles, OnlyItsOwnGameIsReplacedUnasked) {
    using enum CloudPush::Outcome;
    auto [first, marks] = push(other, {"a", 100});
    EXPECT_EQ(first, done);
    // With the marks of its last push and more seconds of play, 160 after 100, a device may
    // replace its own game without asking.
    auto [second, newMarks] = push(other, {"a", 160, "", marks});
    EXPECT_EQ(second, done);
    // Taken before the refused pushes. It still fits after them, which shows that a refusal leaves
    // the key store as it was.
    const std::string decided = cloud.markOf(keys);
    EXPECT_EQ(push(other, {"a", 900, "", marks}).outcome, foreign) << "a copy of its save folder has not seen this one";
    EXPECT_EQ(push(other, {"a", 900}).outcome, foreign) << "one from before marks were kept has not, either";
    EXPECT_EQ(push(other, {"a", 5, "", newMarks}).outcome, foreign) << "its save was lost, or has gone back";
    EXPECT_EQ(push(other, {"b", 900}).outcome, foreign);
    // Five seconds are fewer than the 160 in the cloud, and the device is another one, but the
    // player's decision outweighs both.
    EXPECT_EQ(push(other, {"b", 5, decided}).outcome, done);

    // Unreadable content has a mark too, so a player can agree to replace it. That agreement
    // covers just the content he was asked about: it is void once other bytes lie there.
    disk.write(keys + ".snapshot", "half");
    const std::string torn = cloud.markOf(keys);
    disk.write(keys + ".snapshot", "another half");
    EXPECT_EQ(push(other, {"b", 900, torn}).outcome, foreign);

    CloudFolder missing(disk / "not mounted");
    EXPECT_FALSE(missing.signIn() || CloudView::of(missing));
    // A push that does not reach the folder hands back the marks it was given, so the device can
    // still prove later which game is its own.
    EXPECT_EQ(CloudPush({"a", 0, "", marks}, {}, other).to(missing).own, marks);
}

/// It goes by the writer's id, and keeps no marks.
TEST_F(CloudFiles, AGameOfAnOlderBuildIsKnownByItsWriter) {
    using enum CloudPush::Outcome;
    // Writes a game of device "a" with 100 seconds, then clears the flag in its header that says
    // it is known by its mark.
    auto pushAsOlderBuild = [&] {
        push(other, {"a", 100, cloud.markOf(keys)});
        Snapshot keyStore = *cloud.read(keys);
        keyStore.header.isKnownByMark = false;
        disk.write(keys + ".snapshot", keyStore.toBytes());
    };
    pushAsOlderBuild();
    // Fewer seconds than the 100 in the cloud are refused even for the same writer, and more do
    // not help another one. Only "a" with 160 passes, and gets marks by it.
    EXPECT_EQ(push(other, {"a", 50}).outcome, foreign);
    EXPECT_EQ(push(other, {"b", 160}).outcome, foreign);
    auto marks = push(other, {"a", 160}).own;
    pushAsOlderBuild();
    EXPECT_EQ(push(other, {"a", 160, "", marks}).outcome, foreign) << "an older build played on a copied save folder";
}

TEST_F(CloudFiles, WhatAnotherMachineHasWrittenSinceTheLookStays) {
    // Lets another machine push in the gap between the moment a push has looked at the cloud and
    // the moment it writes.
    struct Overtaken : CloudFolder {
        using CloudFolder::CloudFolder;
        bool commit(const std::vector<Snapshot>& snapshots, const std::string& mark) override {
            overtake();
            return CloudFolder::commit(snapshots, mark);
        }
        std::function<void()> overtake;
    } slow(disk.path);
    // Pushes through the fixture's own cloud object, so this override is not entered again. It has
    // to be set before the push below, as calling an empty std::function throws.
    slow.overtake = [this] { push(other); };
    auto result = CloudPush({"a"}, {}, otherGame([] { LoadedGame::ownCar(); })).to(slow);
    EXPECT_EQ(result.outcome, CloudPush::Outcome::failed);
    EXPECT_EQ(pulled(), other);
    // An icon goes by the marks as well. Those of the push that failed do not open the game that
    // overtook it.
    EXPECT_FALSE(pushIcon(cloud, {"a", 0, "", result.own}, {}, firstIcon, png(256)));
    // The files that were being prepared for the failed commit must be gone again.
    EXPECT_EQ(DiskFiles(disk.path).list(".part").size(), 0);
}

TEST_F(CloudFiles, ACourierThatHangsIsGivenUpAndReplaced) {
    // The second argument is the time in seconds that a call waits for its courier.
    CloudFolder hanging(disk.path, 1);
    // Tries up to 600 times with a tenth of a second between, so about a minute at least. It
    // serves twice: for the first start, and for the time after giving up, when calls are refused
    // for a while.
    auto signsInAtLast = [&] {  // a busy machine may need more than that second to start a courier
        for (int tries = 0; tries < 600; ++tries, usleep(100'000))
            if (hanging.signIn()) return true;
        return false;
    };
    ASSERT_TRUE(signsInAtLast());
    const int stuck = hanging.courier.process();
    // Stops the process without ending it, so it neither answers nor looks dead.
    kill(stuck, SIGSTOP);
    EXPECT_FALSE(hanging.signIn());
    EXPECT_FALSE(hanging.signIn()) << "each call of a visit would wait as long";
    EXPECT_TRUE(signsInAtLast());
    EXPECT_NE(hanging.courier.process(), stuck);
}

/// Left behind on a share that hangs, it would keep them open, and with them the lock on the save.
TEST_F(CloudFiles, ACourierTakesNoFileOfTheGameAlong) {
    // A flock belongs to the open file, and a child that inherits the descriptor shares it. The
    // lock would then outlive close() here for as long as the courier runs.
    int locked = open(disk.path.c_str(), O_RDONLY);
    ASSERT_EQ(flock(locked, LOCK_EX), 0);
    ASSERT_TRUE(cloud.signIn());
    close(locked);
    // Opened anew, because only a separate open file competes for the lock. With LOCK_NB a lock
    // that is still held shows as an error instead of a wait.
    locked = open(disk.path.c_str(), O_RDONLY);
    EXPECT_EQ(flock(locked, LOCK_EX | LOCK_NB), 0);
    close(locked);
}

TEST_F(CloudGame, AnEmptyCloudGetsTheWholeGameAndThenEachMinuteTheNewest) {
    CarPtr car;
    launch([&] {
        car = LoadedGame::ownCar();
        savedFiles().write(firstIcon, png(256));
    });
    EXPECT_THAT(*cloud.list(), ElementsAre(keys, cars, firstIcon, orders));
    EXPECT_EQ(SocialManager::UserRecordSyncState(), SocialManager::decided);

    std::vector<std::string> uploads;
    ZubEvents::UploadFileSuccessAc.add(&world().root(), [&](auto& name, bool) { uploads.push_back(name); });
    // Two cars and a deleted icon fall into the same minute, and must lead to a single upload of
    // the cars.
    LoadedGame::ownCar();
    LoadedGame::ownCar();
    CarStock::deleteIcon(*car);
    // 55 seconds are just short of the minute, and the 6 after them make 61.
    game->play(55);
    EXPECT_TRUE(uploads.empty());
    game->play(6);
    EXPECT_EQ(std::ranges::count(uploads, cars), 1);
    EXPECT_EQ(pulled()[cars], game->savedFile(cars));
    EXPECT_THAT(*cloud.list(), ElementsAre(keys, cars, orders));

    // Changed right before the pause, which has to push at once and not wait for the minute to
    // end.
    keyStore().setInt("LastWord", 1);
    world().appPaused(true);
    EXPECT_EQ(pulled()[keys], ZubPlayerPrefs::GetContentJson());
}

TEST_F(CloudGame, AnIconThatCouldNotGoUpIsTriedAgain) {
    launch();
    fs::rename(disk.path, disk.path + "-away");
    Picture picture;
    savedFiles().write(firstIcon, png(256));
    ZubEvents::SaveDataAc(firstIcon, firstIcon, &picture);
    world().appPaused(true);
    // The failed upload must not have made a new folder in the place of the one that is away.
    EXPECT_FALSE(fs::exists(disk.path));
    fs::rename(disk.path + "-away", disk.path);
    world().appQuit();
    EXPECT_TRUE(pulled().contains(firstIcon));
}

TEST_F(CloudGame, AnIconThatChangedBeforeAKillNeitherStaysThereNorComesBack) {
    const std::string secondIcon = "ico_1005000_10002.png";
    other = otherGame([] { LoadedGame::ownCar("1005000"); });
    other[secondIcon] = png(256);
    push(other);
    launch();
    // Changes the second car in the middle of the restore, when the first icon is stored and the
    // second is still on its way.
    CarStock::iconStoredAc.add(&world().root(), [&](const std::string& name) {
        if (name == firstIcon) CarStock::deleteIcon(*CarStock::find("10002"));
    });
    ASSERT_EQ(play(takeCloud + "\n wait 1"), "");
    ASSERT_EQ(game->savedFile(firstIcon), png(256));
    EXPECT_TRUE(game->savedFile(secondIcon).empty()) << "its car was changed while the first one arrived";
    // Deleted and then killed before the next upload. The new launch has to carry the deletion to
    // the cloud, and must not take the icon there for one that this device lacks.
    CarStock::deleteIcon(*CarStock::find("10001"));
    killAndLaunch();
    EXPECT_EQ(game->savedFile(firstIcon), "");
    EXPECT_FALSE(pulled().contains(firstIcon));

    // Stores a picture and announces it as the game does. The shades differ so that the two files
    // do.
    auto photograph = [](int shade) {
        Picture picture{256, 256, std::vector(256 * 256, glm::u8vec4(shade))};
        savedFiles().write(firstIcon, picture.toPng());
        ZubEvents::SaveDataAc(firstIcon, firstIcon, &picture);
    };
    photograph(1);
    world().appQuit();
    // The cloud holds shade 1 by now. A launch that forgot the waiting upload would leave it
    // there, and the comparison below would fail.
    photograph(2);
    killAndLaunch();
    world().appQuit();
    EXPECT_EQ(pulled()[firstIcon], game->savedFile(firstIcon));
}

TEST_F(CloudGame, NothingIsPushedOrDeletedUntilThePlayerHasConfirmed) {
    push(other);
    launch();
    ASSERT_EQ(play("tap BtnSelectLocal \n wait 0.2"), "");
    // Gives the game something to push and something to delete, while the player has chosen his
    // own game but not yet confirmed it.
    CarStock::deleteIcon(*LoadedGame::ownCar());
    ZubEvents::removeClosedEvent();
    game->play(61);
    world().appQuit();
    EXPECT_EQ(pulled(), other);
    EXPECT_EQ(SocialManager::UserRecordSyncState(), SocialManager::neverChecked);
}

TEST_F(CloudGame, AnotherDevicesPushBringsTheQuestionBackInTheYard) {
    launch();
    // The question belongs to the yard. Here the game has to notice the other push, stop its own,
    // and keep the question until the player is back.
    game->enter(SceneId::BuyScene);
    pushOverAnything(other);
    game->play(61);
    EXPECT_EQ(pulled(), other);
    EXPECT_EQ(SocialManager::UserRecordSyncState(), SocialManager::askAgain);
    ASSERT_EQ(play("expect gone SocialRecordSelectPopup \n enter CarsSell \n tap BtnSelectLocal \n tap BtnConfirmYes "
                   "\n wait 5.2"),
              "");
    EXPECT_EQ(cloud.read(keys)->header.writer, deviceServices().uniqueId);
    EXPECT_EQ(pulled()[cars], game->savedFile(cars));
}

TEST_F(CloudGame, TheGameOfACopiedSaveFolderIsAnothers) {
    launch();
    // Carries this device's own id but not the marks of the running game, as a second machine with
    // the same save folder would.
    pushOverAnything(other, deviceServices().uniqueId);
    game->play(61);
    EXPECT_EQ(pulled(), other);
    EXPECT_TRUE(game->popupOpen("SocialRecordSelectPopup"));
}

TEST_F(CloudGame, ARestoreGoesOnAsALaunchWould) {
    push(otherGame([] {
        LoadedGame::ownCar("1005000", 3, true)->InRepair = true;
        // Writes the repair, which was set directly on the car, into the record that is pushed.
        GameData::SaveCarRecord();
        GameData::EnableBgMusic = false;
        OrderDebt::Note({{"Gold", 20}});
        MarketVisit::begin(3, "");
    }));
    launch([] {
        // Named like the icon of the second car in the cloud, which has none there. It must go
        // with the old game, or that car would show a picture of another.
        savedFiles().write("ico_1005000_10002.png", png(256));
        ZubKeys::SetCurrency("Gold", 5);
    });
    std::string ownCars = game->savedFile(cars);
    ASSERT_EQ(play(takeCloud + "\n expect scene Repair and owned cars 2"), "");
    EXPECT_EQ(GameData::CurCar->Type, "1005000");
    // The 777 from the cloud and the 20 noted as debt make 797, and the last 3 match the amount
    // given to the market visit. The 5 of the old game must not count.
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 800);
    EXPECT_TRUE(ZubSoundManager::IsSoundMuteByLayer(SoundLayer::Music));
    EXPECT_THAT(savedFiles().list(".png"), ElementsAre(firstIcon));
    // The cars that were replaced are kept beside the new ones, which is why they are read before
    // the restore.
    EXPECT_EQ(game->savedFile(cars + ".replaced"), ownCars);
}

TEST_F(CloudGame, ARestoreLeavesNoCountOfTheOldGameOnTheMainScreen) {
    // The parameter hides the file name of the same name at the top.
    auto refuelled = [](int cars) {
        LoadedGame::reachLevel(4);
        SellYard::CurLevel = 4;
        RefuelEvent::WorkerCallNum = cars;
    };
    push(otherGame([&] { refuelled(3); }));
    launch([&] {
        refuelled(51);
        Showroom::AllCarRefitPortDic()[0].EarningsPrice = 12;
    });
    // The old game's count and earnings have to be on the screen first, or their absence after the
    // restore would prove nothing.
    ASSERT_EQ(play("wait text \"51/51\" \n expect shown EarningText"), "");
    EXPECT_EQ(play(takeCloud + "\n wait text \"3/51\" \n expect gone EarningText"), "");
}

TEST_F(CloudGame, ARestoreTakesTheFuelOfRacesThatAreStillToCome) {
    push(other);
    launch([] {
        LoadedGame::reachLevel(3);
        SellYard::CurLevel = 3;
        GameData::Ftue_CarRace = Races::lessonOver;
    });
    ASSERT_EQ(play("wait shown BtnMainDriveOil"), "");
    EXPECT_EQ(play(takeCloud + "\n wait 1 \n expect gone BtnMainDriveOil"), "");
}

TEST_F(CloudGame, ARestoreThatFailsChangesNothingOnEitherSide) {
    push(other);
    launch([] { ZubKeys::SetCurrency("Gold", 5); });
    // The popup is open, so the game has already looked at a sound cloud. Only then are the cars
    // spoilt, which leaves the restore itself to find out.
    ASSERT_TRUE(game->popupOpen("SocialRecordSelectPopup"));
    other[cars] = "{\"AllCarDic\": secret";
    pushOverAnything(other);
    logs::Capture log;
    ASSERT_EQ(play(takeCloud + "\n expect scene CarsSell and owned cars 0 \n wait 61"), "");
    world().appQuit();
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 5);
    EXPECT_EQ(pulled(), other);
    EXPECT_EQ(SocialManager::UserRecordSyncState(), SocialManager::neverChecked);
    // The reason for the failure may be logged, but not the content of the file.
    EXPECT_FALSE(log.has("secret"));
}

TEST_F(CloudGame, ATornGameIsNeitherOfferedNorTakenForAnEmptyCloud) {
    push(other);
    // Cut after 90 bytes, the key store is there but cannot be read. The player is told so, cannot
    // choose it, and may replace it with his own game.
    disk.write(keys + ".snapshot", disk.read(keys + ".snapshot").substr(0, 90));
    launch();
    ASSERT_EQ(play("wait reachable BtnSelectLocal \n expect shown UnreadableNote \n tap BtnSelectServer \n expect gone "
                   "ConformPanel \n"
                   "tap BtnSelectLocal \n wait 0.5 \n tap BtnConfirmYes \n wait 5.2"),
              "");
    EXPECT_TRUE(PulledGame::from(cloud)->isWhole);
}

TEST_F(CloudGame, AFolderThatHangsHoldsNoFrameAndTheEndForTwoSeconds) {
    struct Hanging : CloudFolder {
        using CloudFolder::CloudFolder;
        bool commit(const std::vector<Snapshot>&, const std::string&) override {
            // A promise gives out its future once and throws at a second request, so this can be
            // entered a single time: while one push hangs, the game must not begin another.
            return released.get_future().wait(), false;
        }
        std::promise<void> released;
    };
    launch();
    auto hanging = std::make_shared<Hanging>(disk.path);
    SocialManager::Instance->cloud = hanging;
    deviceServices().inRealTime = true;
    // Passes two full minutes, in which a push would be due again.
    game->play(125);

    auto began = std::chrono::steady_clock::now();
    world().appQuit();
    EXPECT_LT(std::chrono::steady_clock::now() - began, std::chrono::seconds(200));
    // Lets the blocked commit return. It has to come after the measurement, or there would be
    // nothing left to hang.
    hanging->released.set_value();
}

TEST_F(CloudGame, AResetDeletesOnlyTheSaveAndLeavesTheCloudAlone) {
    launch([] { LoadedGame::ownCar(); });
    FileSet before = pulled();
    // Two files that only resemble those of a save and three that belong to it. The reset has to
    // tell them apart by the whole name, not by the ending.
    for (auto name : {"holiday.png", "thesis.data", "ico_1_2.png", "last-good.bak", "olpcmrf80.rec"})
        savedFiles().write(name, "x");
    ZubUtility::ClearSavedRecord();
    LoadedGame::ownCar();
    // After a reset neither the new car nor the quitting may write: the cloud stays as before, and
    // no save file appears in the list.
    world().appQuit();
    EXPECT_EQ(pulled(), before);
    EXPECT_THAT(savedFiles().list(""),
                ElementsAre("DeviceSettings.json", "analytics.log", "holiday.png", "thesis.data"));
}

/// A game would be replaced unread.
TEST_F(CloudFiles, WhoTapsOnCalmlyWhereHeHasChosenAGameIsStillAsked) {
    push(other);
    for (const std::string& language : allLanguages)
        for (vec2 device : {vec2(768, 1366), vec2(768, 1664), vec2(1024, 1366)}) {
            LoadedGame game(language);
            ui::setScreen(device);
            auto popup = ZubDialogManager::CreatePopup<SocialRecordSelectPopup>("SocialRecordSelectPopup");
            // Filled in by hand, because the popup is made without the visit to the cloud that
            // otherwise leads to it.
            popup->inCloud = *PulledGame::from(cloud);
            game.play(1);
            // Two keys, two edges and two taps on three screens make 24 taps for each language.
            for (const char* name : {"BtnSelectLocal", "BtnSelectServer"})
                for (float edge : {-0.48f, 0.48f}) {
                    Node* key = popup->node().findNode(name).get();
                    // Just inside the key's border: at a height of 100 the point lies 48 from the
                    // middle. That is where a key of the panel that opens would most easily
                    // overlap.
                    const vec2 point = ui::pointAt(ui::placeOf(key, ui::sizeOf(key) * vec2(0.1f, edge)));
                    // The first tap opens the panel, and the second, 40 units off, must neither
                    // confirm nor close it.
                    for (float astray : {0, -40}) {
                        game.tapAt(point + vec2(0, astray));
                        game.play(0.7);
                        ASSERT_TRUE(popup && popup->ConformPanel->shown())
                            << language << ", " << device.y << ", " << name;
                    }
                    // Closes the panel so that the next edge starts from the choice again.
                    popup->ProcessBackKeyEvent();
                    game.play(0.7);
                }
        }
}

TEST(CloudScreens, FitInAllLanguages) {
    for (const char* key : {"", "BtnSelectLocal"})
        EXPECT_EQ(flawsOf(
                      [key](LoadedGame&) {
                          auto popup =
                              ZubDialogManager::CreatePopup<SocialRecordSelectPopup>("SocialRecordSelectPopup");
                          popup->inCloud.view.keyStore = Snapshot{{.modified = DateTime::of(2024, 12, 28)}};
                          // Captured by value, since the click comes after this function has
                          // returned.
                          popup->after(0.1f, [popup, key] { popup->ClickChildBtn(key); });
                          return Ref<Node>(&popup->node());
                      },
                      allLanguages),
                  "");
}
