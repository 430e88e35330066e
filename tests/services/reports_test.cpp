/*
 * Checks what the launched game leaves behind when it records events, when its kits fail and when
 * it crashes. StubbornKits plays both SDK interfaces and adds each call it notes to one string, so
 * order and arguments can be compared in one go. It enters the game through node files that must
 * be added before the launch or the create that reads them. Output is read back from a scratch
 * folder, which the crash test shares with the child process that dies.
 */
#include "engine/device/services.h"
#include "framework/analytics/event_recorder.h"
#include "framework/shell_fixture.h"
#include "services/ads/ad_mediation.h"
#include "services/reports/crash_sdk.h"
#include "services/reports/social_sdk.h"
#include "support/scratch_disk.h"
#include <csignal>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <thread>

using testing::HasSubstr;

namespace {
struct ReportFiles : ShellTest {
    ScratchDisk disk;
};

/// Both kits, each of which fails unless told otherwise.
class StubbornKits : public Component, public SocialSdk, public CrashSdk {
public:
    SETTING(bool, socialIsUp);
    std::string calls;
    bool isInitialised() const override { return socialIsUp; }
    // Calls done before returning and leaves isInitialised as it was, which is how a failed start
    // looks to the caller.
    void initialise(std::function<void()> done) override { calls += "init ", done(); }
    void activateApp() override { calls += "activate "; }
    void setAdvertiserTracking(bool) override { calls += "track "; }
    // The answer arrives on a foreign thread, but the join delivers it before this returns.
    void checkDependencies(std::function<void(std::string)> done) override { std::thread(done, "Missing").join(); }
    void reportUncaughtAsFatal() override { calls += "fatal "; }
    void logEvent(const std::string& name, const EventValues& values) override { calls += name + toJson(values); }
};
COMPONENT(StubbornKits);

// Overflows the stack: each call holds at least 1000 bytes, so a stack of 8 MB ends within about
// 8000 calls. The volatile array and the addition after the call keep it from being turned into a
// loop.
int endlessDepth(int depth) {
    volatile char room[1000] = {};
    return depth < 0 ? 0 : endlessDepth(depth + 1) + room[0];
}
}

TEST_F(ReportFiles, EventsReachTheFileWithinASecondAndOneOlderFileIsKept) {
    game.launch();
    for (auto event : {"app_start", "activate_app", "Game_start"}) EXPECT_EQ(game.eventsSent(event), 1) << event;
    EXPECT_TRUE(*Analytics::crashSdkInited);

    // Lets the launch events go out before the folder changes, because the exact comparison below
    // has no room for them.
    game.play(1.1);
    deviceServices().saveFolder = disk.path;
    disk.write("analytics.log", "before\n");
    // Takes off the whole seconds already run, so that the stamps read exactly 12:00:00.
    game.now = DateTime::of(2024, 3, 5, 12) - int64_t(world().clocks.real);
    Analytics::SendEvent("plain");
    Analytics::SendEventByDic("empty", {});
    Analytics::SendEventByValue("dropped", "1");
    Analytics::SendEventDicByCrashSdk("two\nlines", {{"a", "b"}});
    game.play(1.1);
    EXPECT_EQ(disk.read("analytics.log"), R"(before
{"time":"03/05/2024 12:00:00","channel":"analysis","name":"plain","values":null}
{"time":"03/05/2024 12:00:00","channel":"analysis","name":"empty","values":{}}
{"time":"03/05/2024 12:00:00","channel":"crash-reports","name":"two\nlines","values":{"a":"b"}}
)");

    std::filesystem::remove(disk / "analytics.log");
    std::filesystem::create_directory(disk / "analytics.log");  // like a file of root, it cannot be opened to write
    AnalyticsRecorder::Instance->largestFile = 1000;
    // A filler line takes 82 bytes, so the limit of 1000 is passed by the thirteenth, at 1066,
    // which lies within the bounds for the older file.
    for (int second = 0; second < 40; ++second) {
        Analytics::SendEvent("filler");
        game.play(1);
    }
    EXPECT_LE(disk.read("analytics.log").size(), 1000u);
    EXPECT_THAT(disk.read("analytics.old.log").size(), testing::AllOf(testing::Gt(1000u), testing::Lt(1200u)));
}

TEST_F(ReportFiles, KitsThatFailCostOneLineEachAndRevenueIsStillHandedOn) {
    game.addFile("_Services/Reports.xml",
                 R"(<node code="StubbornKits GameSocialSdkInitControl GameCrashSdkInitControl"/>)");
    logs::Capture log;
    game.launch();
    EXPECT_TRUE(log.has("social SDK failed") && log.has("resolved: Missing"));
    EXPECT_FALSE(*Analytics::crashSdkInited);
    // Only "init " comes before the event: after a failed start neither activation nor tracking is
    // called, yet revenue is still passed on.
    AdMediation::Instance->interstitial.revenuePaid({"net", "unit", "INTER", 0.25});
    EXPECT_EQ(world().root().findBelow<StubbornKits>()->calls,
              R"(init ad_impression{"ad_platform":"Local","ad_source":"net","ad_unit_name":"unit",)"
              R"("ad_format":"INTER","value":"0.25","currency":"USD"})");

    // A kit that is already up is not initialised again, so "init " is missing from its calls.
    game.addFile("Started.xml", R"(<node code="StubbornKits GameSocialSdkInitControl" socialIsUp="true"/>)");
    auto started = create<StubbornKits>("Started");
    game.frames(2);
    EXPECT_EQ(started->calls, "activate track ");
}

TEST_F(ReportFiles, ARealCrashLeavesAReportAndStillEndsTheProcess) {
    const struct {
        void (*crash)();
        const char* reason;
    } cases[] = {
        {[] { endlessDepth(0); }, "SIGSEGV"},
        {[] { std::abort(); }, "SIGABRT"},
        {[] { std::thread([] { throw std::runtime_error("no wheels"); }).join(); }, "uncaught exception: no wheels"}};
    for (auto& each : cases) {
        // EXPECT_DEATH runs this in a child process, so folder and launch belong inside; the
        // parent then finds the report on the shared disk.
        auto launchAndCrash = [&] {
            rlimit noCoreFile{};
            setrlimit(RLIMIT_CORE, &noCoreFile);
            deviceServices().saveFolder = disk.path;
            game.launchToTitle();
            each.crash();
        };
        EXPECT_DEATH(launchAndCrash(), "");
        EXPECT_THAT(disk.read("crash-report.txt"),
                    HasSubstr("version: 1.0.0 (build 100)\nreason: " + std::string(each.reason) + "\nstack:\n"));
        EXPECT_THAT(disk.read("crash-report.txt"), HasSubstr("unit_tests("));
    }
}
