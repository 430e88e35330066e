/*
 * Saves through a real SaveFolder and checks what a later launch finds after kills, refused
 * writes, lost folders, damaged files and leftovers. The fixture's relaunch() closes the folder,
 * lets a test change files meanwhile and opens it again; expectCars() then loads the game and
 * compares the key file with the car record. Since buyCar() changes both in one step, unequal
 * counts mean that half a step was saved. The link() and rename() defined here stand in front of
 * the C library's, so two static variables choose which disk error the program meets.
 */
#include "core/store/save_check.h"
#include "engine/data/save_folder.h"
#include "fuzz/outside_texts.h"
#include "support/loaded_game.h"
#include "support/scratch_disk.h"
#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/fsuid.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

/// In place of the system's: the disk can be one without hard links, as most sticks are.
static bool diskKnowsLinks = true;
// The program's own definition is found before the C library's. The real work goes to linkat(), so
// this function does not call itself. EPERM is what Linux reports for a file system without hard
// links.
extern "C" int link(const char* from, const char* to) noexcept {
    if (diskKnowsLinks) return linkat(AT_FDCWD, from, AT_FDCWD, to, 0);
    errno = EPERM;
    return -1;
}

/// Or it refuses every file of one name.
static std::string refusedName;
extern "C" int rename(const char* from, const char* to) noexcept {
    // Only the last part of the target's path is compared, so a file that is first written under a
    // temporary name fails at the moment it is renamed into place.
    if (refusedName.empty() || fs::path(to).filename() != refusedName) return renameat(AT_FDCWD, from, AT_FDCWD, to);
    errno = ENOSPC;
    return -1;
}

namespace {
using Clock = std::chrono::steady_clock;

/// A game that saves into a real folder.
class SavesOnDisk : public testing::Test, public StoredGame {
protected:
    SavesOnDisk() { relaunch(); }
    ~SavesOnDisk() override {
        diskKnowsLinks = true;
        refusedName.clear();
        // The game must let go of the folder before it is closed and deleted.
        useFiles(resources(), elsewhere);
        disk.reset();
        fs::remove_all(folder);
    }

    /// Ends the game, lets `meanwhile` happen, and opens the folder again. Nothing is read yet.
    void relaunch(const std::function<void()>& meanwhile = [] {}) {
        // The old folder has to be closed first: the constructor of SaveFolder throws for a folder
        // that is still open, and meanwhile() must find the files at rest.
        disk.reset();
        meanwhile();
        useFiles(resources(), disk.emplace(folder));
        forgetBooks();
    }
    std::string onDisk(const std::string& name) const {
        std::string content = "absent";
        DiskFiles(folder).read(name, content);
        return content;
    }
    static void buyCar() {
        // Both changes belong to one step: the car goes to the car record and the number to the
        // key file.
        Files::Step frame(savedFiles());
        LoadedGame::ownCar();
        GameData::TotalTime += 1;
    }
    /// The two files count the same thing.
    static void expectCars(int count) {
        GameData::InitGame();
        EXPECT_EQ(GameData::TotalTime, count);
        EXPECT_EQ(int(GameData::SaveData->AllCarDic.size()), count);
    }

    /// About what some months of play leave behind.
    void playForLong() {
        GameData::InitGame();
        for (int i = 0; i < 400; ++i) GameData::SetPartAmount(std::to_string(30000 + i), i);
        for (int i = 0; i < 30; ++i) ZubKeys::SetCurrency("Card5StarCar", std::to_string(1001000 + i), 1);
        for (int i = 0; i < 30; ++i) LoadedGame::ownCar("1001000", 3, true);
    }

    /// The best of several runs, since other programs share the machine.
    static double millisecondsOf(const std::function<void()>& work) {
        double best = 1e9;
        for (int run = 0; run < 5; ++run) {
            auto start = Clock::now();
            work();
            best = std::min(best, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
        }
        return best;
    }

    const std::string folder = programFolder() + "/test-saves-" + std::to_string(getpid());
    std::optional<SaveFolder> disk;
    MemoryFiles elsewhere;
};

/// Until its end, this thread may do what an ordinary user may, to whom nothing belongs but that folder. Tests that do
/// not run as root leave folders that can only be read: that is the same hindrance.
class OrdinaryUser {
public:
    explicit OrdinaryUser(std::string folder, int allowed = 0777) : folder(std::move(folder)) {
        // The permissions come first, since the thread cannot change them any more once it acts as
        // another user.
        fs::permissions(this->folder, fs::perms(allowed));
        setfsuid(nobody);
    }
    ~OrdinaryUser() {
        // Back to the old user first, who may then open the folder and its subfolders again. An
        // ordinary user could not delete the files in them otherwise.
        setfsuid(geteuid());
        fs::permissions(folder, fs::perms::owner_all);
        for (auto& entry : fs::directory_iterator(folder))
            if (entry.is_directory()) fs::permissions(entry, fs::perms::owner_all);
    }

private:
    static constexpr uid_t nobody = 65534;
    const std::string folder;
};

/// Counts on in both files, and tells each number once both hold it.
[[noreturn]] void saveUntilKilled(volatile int& confirmed, bool inFrames) {
    for (int number = confirmed + 1;; ++number) {
        auto save = [number] {
            GameData::TotalTime = number;
            GameData::SaveData->CarNum = number;
            GameData::SaveCarRecord();
        };
        if (inFrames) {
            world().input.push_back(save);
            world().frame();
        } else save();
        // Written last: a kill just before this line leaves files that are one ahead of confirmed,
        // so the test accepts both numbers.
        confirmed = number;
    }
}
}

// KILL_TEST_SECONDS=3600 makes an hour of it.
TEST_F(SavesOnDisk, AKillLosesAtMostTheWriteInProgressAndNeverHalfAFrame) {
    playForLong();
    relaunch();  // without the thread of the good set, which a fork would not take along
    GameData::InitCarConfigurationGLD();
    ASSERT_TRUE(GameData::ReadCarRecord(savedFile("carrecf.rec")));
    // Shared memory, so the parent sees what the forked child writes. An ordinary variable would
    // be copied at the fork, and the wait below would never end.
    void* shared = mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    volatile int& confirmed = *static_cast<int*>(shared);
    confirmed = GameData::TotalTime = GameData::SaveData->CarNum;
    const int first = confirmed;
    const char* wish = std::getenv("KILL_TEST_SECONDS");
    auto end = Clock::now() + std::chrono::seconds(wish ? std::atoi(wish) : 2);

    int kills = 0;
    for (; Clock::now() < end; ++kills) {
        int before = confirmed;
        // Four kills go through each pairing: outside and inside frames with hard links, then the
        // same without them.
        bool inFrames = kills % 2;
        diskKnowsLinks = kills % 4 < 2;
        pid_t game = fork();
        ASSERT_GE(game, 0);
        if (game == 0) saveUntilKilled(confirmed, inFrames);
        while (confirmed == before) {  // a kill before the saving has begun would prove nothing
            // Zero means that the child still runs. If it had ended by itself, confirmed would
            // never change and the loop would not end.
            ASSERT_EQ(waitpid(game, nullptr, WNOHANG), 0);
            usleep(200);
        }
        usleep(world.random.whole(0, 3000));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);

        relaunch();
        GameData::InitCarConfigurationGLD();
        ASSERT_TRUE(GameData::ReadCarRecord(savedFile("carrecf.rec")));
        ASSERT_EQ(GameData::SaveData->AllCarDic.size(), 30u);
        ASSERT_EQ(GameData::GetPartAmount("30399"), 399);
        // With confirmed at 41 the child was at work on 42, so each file may hold 41 or 42.
        // Outside a frame the two may differ, inside one they may not.
        for (int stored : {GameData::TotalTime.get(), GameData::SaveData->CarNum})
            ASSERT_TRUE(stored == confirmed || stored == confirmed + 1) << stored << " after " << confirmed;
        if (inFrames) ASSERT_EQ(GameData::TotalTime, GameData::SaveData->CarNum);
    }
    std::printf("%d kills during %d saves\n", kills, 2 * (confirmed - first));
    munmap(shared, sizeof(int));
}

TEST_F(SavesOnDisk, AStepThatWasCutShortIsTakenBackWhole) {
    for (auto name : {"changed", "added"}) disk->write(name, "new");
    relaunch([&] {
        // In step.open lie the copies from before the step: a plain name is put back, and a name
        // ending in .absent says that the file did not exist, so the new one is deleted. A name
        // ending in .new is an unfinished copy and is dropped.
        DiskFiles asTheyWere(folder + "/step.open");
        for (auto name : {"changed", "removed"}) asTheyWere.write(name, "old");
        asTheyWere.write("added.absent", "");
        asTheyWere.write("unchanged.new", "half a copy");
    });
    for (auto name : {"changed", "removed"}) EXPECT_EQ(onDisk(name), "old") << name;
    for (auto name : {"added", "unchanged.new"}) EXPECT_EQ(onDisk(name), "absent") << name;
}

TEST_F(SavesOnDisk, TheGoodSetHoldsNoStepThatAKillHasCutOff) {
    disk->beginStep();  // and never ended
    disk->write("PlayerDatas.data", "new");
    disk->keepAsGood();
    relaunch();
    EXPECT_TRUE(disk->lastGood().empty());

    {
        Files::Step frame(*disk);
        disk->write("PlayerDatas.data", "new");
        disk->keepAsGood();
    }
    relaunch();
    EXPECT_EQ(disk->lastGood().size(), 1u);
}

TEST_F(SavesOnDisk, WhatTheDiskRefusesIsWrittenTogetherLaterAndToldOnce) {
    expectCars(0);
    std::string keys = onDisk("PlayerDatas.data");
    refusedName = "carrecf.rec";
    logs::Capture log;
    buyCar();
    buyCar();
    frames(200);
    EXPECT_TRUE(disk->isBehind());
    EXPECT_EQ(disk->refusal(), SaveFolder::Refusal::full);
    EXPECT_EQ(onDisk("PlayerDatas.data"), keys) << "the price went to the disk without the car";
    // Equal positions mean that the text is there once or not at all; the next line rules out the
    // latter.
    EXPECT_EQ(log.text.find("nothing can be saved"), log.text.rfind("nothing can be saved"));
    EXPECT_TRUE(log.has("nothing can be saved in " + folder));

    refusedName.clear();
    // No new purchase is needed: later frames try again by themselves and write both cars with
    // their price.
    frames(60);
    EXPECT_TRUE(log.has("saving works again"));
    relaunch();
    expectCars(2);
}

TEST_F(SavesOnDisk, APictureThatCannotBeWrittenHoldsNothingElseBack) {
    expectCars(0);
    const std::string blocked = refusedName = "ico_1001000_10001.png";
    logs::Capture log;
    {
        Files::Step frame(*disk);
        buyCar();
        // Car, price and two pictures share one step. Unlike the car record, a picture may fail
        // alone: the rest of the step is written, and the picture is tried again later.
        for (const std::string& picture : {blocked, std::string("ico_1001000_10002.png")}) disk->write(picture, "car");
    }
    frames(200);
    EXPECT_FALSE(disk->isBehind());
    EXPECT_EQ(onDisk("ico_1001000_10002.png"), "car");
    EXPECT_TRUE(log.has(blocked + " cannot be written"));
    EXPECT_EQ(log.text.find("cannot be written"), log.text.rfind("cannot be written"));

    refusedName.clear();
    frames(61);
    EXPECT_EQ(onDisk(blocked), "car");
    relaunch();
    expectCars(1);
}

TEST_F(SavesOnDisk, AFolderThatIsDeletedInPlayComesBackWholeAndLocked) {
    expectCars(0);
    buyCar();
    relaunch();
    GameData::InitCarConfigurationGLD();
    fs::remove_all(folder);
    // One changed number is the only write after the deletion. It has to bring back the car record
    // too, and the lock, without which a second SaveFolder could open the folder.
    GameData::SessionNum += 1;
    EXPECT_THROW(SaveFolder second(folder), std::runtime_error);
    relaunch();
    expectCars(1);
}

TEST_F(SavesOnDisk, ADiskThatWasAwayGetsWhatWasSavedMeanwhile) {
    expectCars(0);
    const std::string cars = onDisk("carrecf.rec");
    fs::rename(folder, folder + "-away");
    buyCar();
    // The purchase went to a new folder under the old name. That one is moved aside and the first,
    // still without the car, is put back, as when a stick returns.
    fs::rename(folder, folder + "-meanwhile");
    fs::rename(folder + "-away", folder);
    GameData::SessionNum += 1;
    relaunch();
    expectCars(1);
    EXPECT_FALSE(*SaveCheck::wentBack);
    EXPECT_EQ(onDisk("carrecf.rec.replaced"), cars);
    fs::remove_all(folder + "-meanwhile");
}

TEST_F(SavesOnDisk, WithoutOneSoundFileAllGoBackToTheLastGoodSet) {
    expectCars(0);
    buyCar();
    FileSet good;
    auto zero = [&](const std::string& name) { DiskFiles(folder).write(name, std::string(900, 0)); };
    auto remove = [&](const std::string& name) { fs::remove(folder + "/" + name); };
    auto restoreFromBackup = [&](const std::string& name) { DiskFiles(folder).write(name, good[name]); };
    auto putFolder = [&](const std::string& name) {
        remove(name);
        fs::create_directory(folder + "/" + name);
    };
    auto cutShort = [&](const std::string& name) {  // in the middle of the first checksum
        // Scrambling a second time gives the readable text with each byte in its old place, so a
        // position found there is also one in the file.
        const size_t sums = ZubPlayerPrefs::scrambled(onDisk(name)).find("\"RecordSums\"");
        fs::resize_file(folder + "/" + name, sums + 30);
    };
    auto changeLetter = [&](const std::string& name) {  // in the name of the first map, which then still reads
        std::string bytes = onDisk(name);
        bytes[3] ^= 1;
        DiskFiles(folder).write(name, bytes);
    };
    // A file marked old is whole in itself but holds one car where its partner holds two, so only
    // checking them against each other shows the trouble.
    const std::tuple<const char*, const char*, std::function<void(const std::string&)>> cases[] = {
        {"PlayerDatas.data", "a wrong letter", changeLetter},
        {"PlayerDatas.data", "cut short", cutShort},
        {"PlayerDatas.data", "zeros", zero},
        {"carrecf.rec", "zeros", zero},
        {"mesrecf.rec", "zeros", zero},
        {"PlayerDatas.data", "missing", remove},
        {"carrecf.rec", "missing", remove},
        {"mesrecf.rec", "missing", remove},
        {"PlayerDatas.data", "old", restoreFromBackup},
        {"carrecf.rec", "old", restoreFromBackup},
        {"carrecf.rec", "a folder", putFolder}};
    for (auto& [name, trouble, damage] : cases) {
        SCOPED_TRACE(formatText("{0}: {1}", name, trouble));
        relaunch([&] {
            for (auto file : {"last-good.bak", "PlayerDatas.data", "carrecf.rec"}) good[file] = onDisk(file);
        });
        expectCars(1);
        EXPECT_FALSE(*SaveCheck::wentBack);
        buyCar();
        relaunch([&] {  // before the next good set
            // Puts back the set that knows one car, while the files hold two. After the damage,
            // finding one car proves that the set was used.
            DiskFiles(folder).write("last-good.bak", good["last-good.bak"]);
            damage(name);
        });
        logs::Capture log;
        expectCars(1);
        EXPECT_FALSE(log.has("begun anew")) << log.text;
        EXPECT_TRUE(std::exchange(*SaveCheck::wentBack, false));
    }
    EXPECT_EQ(onDisk("carrecf.unreadable-1.rec"), std::string(900, 0));
}

TEST_F(SavesOnDisk, WhatAnOlderBuildHasSavedIsTakenAsItIs) {
    expectCars(0);
    relaunch([&] {
        std::string keys = ZubPlayerPrefs::scrambled(onDisk("PlayerDatas.data"));
        // The sums stand last in the key file: everything from their comma on goes, and the added
        // brace closes the object again. Without sums there is nothing to compare, so the car
        // record written below is accepted and not taken for damage.
        keys.erase(keys.find(",\"RecordSums\""));
        DiskFiles(folder).write("PlayerDatas.data", ZubPlayerPrefs::scrambled(keys + "}"));
        DiskFiles(folder).write("carrecf.rec", R"({"AllCarDic":{"10001":{"Type":"1003000"}}})");
    });
    GameData::InitGame();
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 1u);
    EXPECT_FALSE(*SaveCheck::wentBack);
}

TEST_F(SavesOnDisk, AHalfGoodSetIsNone) {
    expectCars(0);
    // A single missing byte makes the set count as empty; it must not give back a part of its
    // files.
    relaunch([&] { fs::resize_file(folder + "/last-good.bak", fs::file_size(folder + "/last-good.bak") - 1); });
    EXPECT_TRUE(disk->lastGood().empty());
}

TEST_F(SavesOnDisk, NoLinkIsFollowed) {
    DiskFiles(folder + "/other").write("letter", "mine");
    // One link stands where the copies of a step belong, the other where a file is written before
    // it gets its final name. Following the second would overwrite the letter.
    relaunch([&] {
        fs::create_directory_symlink(folder + "/other", folder + "/step.open");
        fs::create_symlink(folder + "/other/letter", folder + "/PlayerDatas.data.new");
    });
    expectCars(0);
    EXPECT_EQ(onDisk("other/letter"), "mine");

    disk.reset();
    fs::create_symlink(folder + "/other/letter", folder + "/event.rec");
    EXPECT_THROW(SaveFolder again(folder), std::runtime_error);
}

// The game has been played as root, or somebody has put folders where files belong. What cannot be deleted stays, once.
TEST(SaveLeftovers, StopNoSavingAndDoNotPileUp) {
    // A leftover step.ended belongs to a finished step, so a.rec stays new; step.open means a step
    // cut short, so the old copy returns. Other rows put a plain file where a folder belongs, or a
    // folder in place of a save.
    const struct {
        std::vector<const char*> files;  ///< of root
        const char* first;               ///< what a.rec holds at the next launch
    } cases[] = {{{"step.ended/a.rec"}, "new"},
                 {{"step.open/a.rec", "step.open/b.rec", "step.open/c.rec.absent"}, "old"},
                 {{"step.ended/a.rec", "step.ended-2/a.rec", "step.open/a.rec"}, "old"},
                 {{"step.open"}, "new"},
                 {{"step.ended"}, "new"},
                 {{"a.rec.new/x", "b.rec.new"}, "new"},
                 {{"a.rec/x"}, "absent"},
                 {{"last-good.bak/x", "last-good.bak.new/x"}, "new"}};
    for (auto& [leftovers, first] : cases) {
        SCOPED_TRACE(leftovers[0]);
        ScratchDisk disk;
        for (auto name : {"a.rec", "b.rec", "c.rec"}) disk.write(name, "new");
        for (const fs::path name : leftovers) {
            if (disk.read(*name.begin()) == "new") fs::remove(disk / *name.begin());
            disk.write(name, "old");
            // Without write permission on their folder the files in it cannot be deleted, which
            // makes the leftover stay.
            if (name.has_parent_path()) fs::permissions(disk / name.parent_path(), fs::perms(0555));
        }
        OrdinaryUser user(disk.path);
        std::vector<std::string> afterFirst, names;
        // Each launch reads a.rec and writes one more. The words new, old and absent count as 0,
        // so the launches write 1, 2, 3 and 4, and reading the number of the launch before proves
        // that saving goes on despite the leftovers.
        for (std::string expected : {first, "1", "2", "3"}) {
            {
                SaveFolder saves(disk.path);
                std::string a = "absent";
                saves.read("a.rec", a);
                EXPECT_EQ(a, expected);
                Files::Step frame(saves);
                saves.keepAsGood();
                for (auto name : {"a.rec", "b.rec"}) saves.write(name, std::to_string(parseInt(a).value_or(0) + 1));
            }
            names = DiskFiles(disk.path).list("");
            if (afterFirst.empty()) afterFirst = names;
        }
        EXPECT_EQ(names, afterFirst);
        // In each launch keepAsGood() came before the writes of its step, yet the set holds their
        // result: it is taken when the step ends.
        EXPECT_EQ(SaveFolder(disk.path).lastGood()["b.rec"], "4");
    }
}

TEST(SaveFolder, OnAStickThatIsPulledOutIsGoneAndNotForbidden) {
    ScratchDisk disk;
    const std::string stick = disk / "stick";
    SaveFolder saves(stick + "/save");
    {
        OrdinaryUser user(stick + "/save", 0555);
        saves.write("a.rec", "1");
        EXPECT_EQ(saves.refusal(), SaveFolder::Refusal::forbidden);
    }
    fs::remove_all(stick);
    {
        OrdinaryUser user(disk.path, 0555);
        // The whole stick is missing and cannot be made again in a read-only folder, which has to
        // read as gone and not as forbidden.
        saves.write("a.rec", "2");
        EXPECT_EQ(saves.refusal(), SaveFolder::Refusal::gone);
    }
    fs::create_directories(stick + "/save");
    // OrdinaryUser has left this folder to its owner alone. Without the right to pass through it,
    // the other user could not even reach the stick.
    fs::permissions(disk.path, fs::perms(0755));
    {
        OrdinaryUser user(stick + "/save", 0555);
        saves.write("a.rec", "2");
        EXPECT_EQ(saves.refusal(), SaveFolder::Refusal::gone) << "the place for it has stayed";
    }
    // A write that succeeds takes the waiting a.rec along.
    saves.write("b.rec", "2");
    EXPECT_FALSE(saves.isBehind());
    EXPECT_EQ(disk.read("stick/save/a.rec"), "2");
}

// To begin anew would lose it, as soon as its owner lets the game write.
TEST(SaveFolder, ThatMayNotBeReadOrMendedStopsTheLaunchAndStaysAsItIs) {
    // The modes forbid everything, then listing, then entering, and last writing. The last comes
    // with a step that was cut short, since taking that back needs writing.
    for (auto [allowed, wasCutShort] : {std::pair(0000, false), {0111, false}, {0444, false}, {0555, true}}) {
        SCOPED_TRACE(allowed);
        ScratchDisk disk;
        disk.write("a.rec", "new");
        if (wasCutShort) disk.write("step.open/a.rec", "old");
        {
            OrdinaryUser user(disk.path, allowed);
            std::string complaint;
            try {
                SaveFolder saves(disk.path);
            } catch (const std::runtime_error& error) {
                complaint = error.what();
            }
            EXPECT_NE(complaint.find("Permission denied"), complaint.npos) << complaint;
        }
        // Holds for the last mode too, where the old copy could not be put back.
        EXPECT_EQ(disk.read("a.rec"), "new");
    }
}

// The budgets are 100 ms and 50 ms. The test prints both times, and fails only far beyond them: it runs beside others,
// and with sanitizers too.
TEST_F(SavesOnDisk, LoadingAndWritingAreQuick) {
    playForLong();
    double load = millisecondsOf([&] {
        forgetBooks();
        GameData::InitGame();
    });
    double writes = millisecondsOf([&] {
        // Fifty frames with two changes each make the hundred writes.
        for (int frame = 0; frame < 50; ++frame) {
            Files::Step step(*disk);
            for (int i = 0; i < 2; ++i) GameData::TotalTime += 1;
        }
    });
    std::printf("start-up load %.1f ms, a hundred writes %.1f ms\n", load, writes);
    EXPECT_LT(load, 1000);
    EXPECT_LT(writes, 500);
}

TEST(OutsideTexts, TheFuzzersCasesDoNoHarm) {
    DiskFiles cases(programFolder() + "/../tests/fuzz/cases");
    // With an empty list the loop would pass without trying a single case.
    ASSERT_FALSE(cases.list("").empty());
    logs::Level printed = std::exchange(logs::printed, logs::Level::fault);
    for (auto& name : cases.list("")) {
        std::string bundle;
        ASSERT_TRUE(cases.read(name, bundle));
        EXPECT_TRUE(survivesOutsideTexts(bundle)) << name;
    }
    logs::printed = printed;
}
