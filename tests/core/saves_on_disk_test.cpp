#include "engine/data/save_folder.h"
#include "fuzz/outside_texts.h"
#include "support/loaded_game.h"
#include <chrono>
#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>

namespace {
using Clock = std::chrono::steady_clock;

/// A game that saves into a real folder.
class SavesOnDisk : public testing::Test, public StoredGame {
protected:
    SavesOnDisk() { useFiles(resources(), disk); }
    ~SavesOnDisk() override { std::filesystem::remove_all(folder); }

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
    SaveFolder disk{folder};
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
        confirmed = number;
    }
}
}

// KILL_TEST_SECONDS=3600 makes an hour of it.
TEST_F(SavesOnDisk, AKillLosesAtMostTheWriteInProgressAndNeverHalfAFrame) {
    playForLong();
    void* shared = mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    volatile int& confirmed = *static_cast<int*>(shared);
    confirmed = GameData::TotalTime = GameData::SaveData->CarNum;
    const int first = confirmed;
    const char* wish = std::getenv("KILL_TEST_SECONDS");
    auto end = Clock::now() + std::chrono::seconds(wish ? std::atoi(wish) : 2);

    int kills = 0;
    for (; Clock::now() < end; ++kills) {
        int before = confirmed;
        bool inFrames = kills % 2;
        pid_t game = fork();
        ASSERT_GE(game, 0);
        if (game == 0) saveUntilKilled(confirmed, inFrames);
        while (confirmed == before) {  // a kill before the saving has begun would prove nothing
            ASSERT_EQ(waitpid(game, nullptr, WNOHANG), 0);
            usleep(200);
        }
        usleep(world.random.whole(0, 3000));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);

        SaveFolder nextLaunch(folder);
        forgetBooks();
        GameData::InitCarConfigurationGLD();
        ASSERT_TRUE(GameData::ReadCarRecord(savedFile("carrecf.rec")));
        ASSERT_EQ(GameData::SaveData->AllCarDic.size(), 30u);
        ASSERT_EQ(GameData::GetPartAmount("30399"), 399);
        for (int stored : {GameData::TotalTime.get(), GameData::SaveData->CarNum})
            ASSERT_TRUE(stored == confirmed || stored == confirmed + 1) << stored << " after " << confirmed;
        if (inFrames) ASSERT_EQ(GameData::TotalTime, GameData::SaveData->CarNum);
    }
    std::printf("%d kills during %d saves\n", kills, 2 * (confirmed - first));
    munmap(shared, sizeof(int));
}

TEST_F(SavesOnDisk, AStepThatNeverEndedIsTakenBackWhole) {
    auto contentOf = [&](const std::string& name) {
        std::string content = "absent";
        disk.read(name, content);
        return content;
    };
    disk.beginStep();
    for (auto name : {"changed", "removed", "moved"}) disk.write(name, "old");
    disk.endStep();

    disk.beginStep();
    disk.write("changed", "new");
    disk.write("changed", "newer");
    disk.write("cache/added.png", "new");
    disk.remove("removed");
    disk.rename("moved", "aside");
    EXPECT_EQ(contentOf("changed"), "newer");

    SaveFolder nextLaunch(folder);
    for (auto name : {"changed", "removed", "moved"}) EXPECT_EQ(contentOf(name), "old") << name;
    for (auto name : {"cache/added.png", "aside"}) EXPECT_EQ(contentOf(name), "absent") << name;
}

TEST_F(SavesOnDisk, AWriteThatFailsIsReportedAndLeavesTheOldFile) {
    GameData::TotalTime = 1;
    std::filesystem::create_directories(folder + "/PlayerDatas.data.new/in the way");
    logs::Capture log;
    GameData::TotalTime = 2;
    EXPECT_TRUE(log.has("PlayerDatas.data could not be written"));
    forgetBooks();
    EXPECT_EQ(GameData::TotalTime, 1);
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
        for (int frame = 0; frame < 50; ++frame) {
            disk.beginStep();
            for (int i = 0; i < 2; ++i) GameData::TotalTime += 1;
            disk.endStep();
        }
    });
    std::printf("start-up load %.1f ms, a hundred writes %.1f ms\n", load, writes);
    EXPECT_LT(load, 1000);
    EXPECT_LT(writes, 500);
}

TEST(OutsideTexts, TheFuzzersCasesDoNoHarm) {
    DiskFiles cases(programFolder() + "/fuzz-cases");
    ASSERT_FALSE(cases.list("").empty());
    logs::Level printed = std::exchange(logs::printed, logs::Level::fault);
    for (auto& name : cases.list("")) {
        std::string bundle;
        ASSERT_TRUE(cases.read(name, bundle));
        EXPECT_TRUE(survivesOutsideTexts(bundle)) << name;
    }
    logs::printed = printed;
}
