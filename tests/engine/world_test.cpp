/*
 * Plays small games frame by frame and checks the engine's rules on callback order, scene changes,
 * command lines, mailboxes, locks, logs and frame pacing. Stepper and Keeper turn callbacks into
 * words, so that comparing one string checks both their order and their number. A test changes the
 * world directly and then calls frames(), since scene changes and posted calls take effect there.
 * A TestGame lives for one test or one block, and some tests end it early to see what its
 * leftovers do to the next game.
 */
#include "engine/app/application.h"
#include "engine/app/frame_pacer.h"
#include "engine/app/options.h"
#include "engine/test/driver.h"
#include <gtest/gtest.h>
#include <thread>

namespace {
class Stepper : public Component {
public:
    std::string steps;
    void onPhysicsStep() override { steps += "before "; }
    void onFrame() override { steps += world().keys.pressed(KeyCode::back) ? "back " : "frame "; }
    // The path is taken by value because the coroutine still needs it after the caller's temporary
    // string is gone.
    Routine opens(std::string path) {
        co_await world().openScene(path);
        // Replaces all that was recorded before; disabling the component then keeps later frames
        // from adding to it.
        steps = "in " + world().sceneName();
        enabled = false;
    }
};

/// Tells when it stores something.
class Keeper : public Component {
public:
    void onCreate() override { savedFiles().write("new ", ""); }
    void onDestroy() override { savedFiles().write("old ", ""); }
};
COMPONENT(Keeper);

TEST(Frame, PhysicsComesBeforeTheStepsAndRestsInAPauseAndAKeyCountsOnce) {
    TestGame game;
    auto stepper = game.world.root().add<Stepper>();
    game.world.physics = [&] { stepper->steps += "physics "; };
    game.frames();
    game.world.clocks.scale = 0;
    game.world.keys.press(KeyCode::back);
    game.frames(2);
    // The first frame gives "before physics frame ". At scale 0 the next two give just "back " and
    // "frame ": the press counts for one of them, though the key is still held.
    EXPECT_EQ(stepper->steps, "before physics frame back frame ");
    EXPECT_TRUE(game.world.keys.held(KeyCode::back));
}

TEST(Scenes, TheOldOneStandsUntilTheNewOneIsLoadedAndAllWhoAskedGoOn) {
    TestGame game;
    game.addFile("_Scene/Yard.xml", "<node/>");
    float loaded = 0.4f;
    game.world.preloadScene = [&](const std::string&) { return loaded; };
    Ref<Node> old = game.world.scene().addChild("old");
    // Both sit at the root, not in the scene, and so outlive the change they wait for.
    auto first = game.world.root().add<Stepper>(), second = game.world.root().add<Stepper>();
    first->opens("_Scene/Other");
    second->opens("_Scene/Yard");
    game.frames(5);
    EXPECT_TRUE(old);
    EXPECT_EQ(game.world.sceneProgress(), 0.4f);
    loaded = 1;
    game.frames(2);
    EXPECT_FALSE(old);
    // The later request wins: first asked for Other, yet goes on in Yard together with second.
    EXPECT_EQ(first->steps, "in Yard");
    EXPECT_EQ(second->steps, "in Yard");
}

TEST(Scenes, WhatOneStoresAsItGoesAndTheNextAsItComesHoldsTogether) {
    // Brackets mark the steps, so "(old new )" means that both stores fell into a single one. The
    // disk is declared before the game and so outlives it, as a Keeper may still store while the
    // game ends.
    struct Disk : MemoryFiles {
        std::string heard;
        void beginStep() override { heard += "("; }
        void endStep() override { heard += ")"; }
        bool write(const std::string& name, const std::string&) override { return heard += name, true; }
    } disk;
    TestGame game;
    useFiles(resources(), disk);
    game.addFile("_Scene/Yard.xml", R"(<node><node code="Keeper"/></node>)");
    game.world.scene().add<Keeper>();
    // Drops what the first Keeper stored on its creation, so that the scene change alone is heard.
    disk.heard.clear();
    game.world.openScene("_Scene/Yard");
    game.frames();
    EXPECT_EQ(disk.heard, "(old new )");
}

TEST(CommandLine, TakesOnlyLanguagesThatTheGameSpeaks) {
    const Application game{.languages = {"en", "zh"}};
    // "zh_TW" passes by its language zh, while "e" is refused although "en" starts with it.
    for (auto [code, result] : {std::pair("en", 0), {"zh_TW", 0}, {"klingon", 2}, {"e", 2}}) {
        std::string words[] = {"game", "--lang", code, "--help"};
        char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data()};
        EXPECT_EQ(game.run(4, arguments), result) << code;
    }
}

TEST(Mailboxes, DeliverOnTheMainThreadAndOutliveTheirWorld) {
    std::optional<Mailbox> kept;
    std::vector<std::thread::id> calledOn;
    auto post = [&] { kept->post([&] { calledOn.push_back(std::this_thread::get_id()); }); };
    {
        TestGame game;
        kept = game.world.mailbox;
        // Joining first makes sure that the call was posted, so an empty list means that it waits
        // for a frame.
        std::thread(post).join();
        EXPECT_TRUE(calledOn.empty());
        game.frames();
    }
    TestGame next;
    // This post goes to a world that has ended. It must not reach the next one, so the list keeps
    // its single entry.
    std::thread(post).join();
    next.frames();
    EXPECT_EQ(calledOn, std::vector{std::this_thread::get_id()});
}

TEST(InputLocks, OfAnEndedWorldLeaveTheNextAlone) {
    std::optional<InputLock> lock;
    {
        TestGame game;
        lock.emplace();
    }
    TestGame next;
    // Letting go this late must not count down the present world, which would leave -1.
    lock.reset();
    EXPECT_EQ(next.world.inputLocks, 0);
}

TEST(Missing, ATemplateIsToldOnceUnlessThatIsANormalAnswer) {
    TestGame game;
    logs::Capture log;
    EXPECT_FALSE(createIfExists("Optional"));
    EXPECT_FALSE(createTemplate("Needed"));
    EXPECT_FALSE(createTemplate("Needed"));
    // Three failed requests make one line: the optional one is silent and the repeated one is not
    // told again.
    EXPECT_EQ(std::ranges::count(log.text, '\n'), 1);
    EXPECT_TRUE(log.has("Needed.xml"));
    EXPECT_EQ(missingThings(), std::set<std::string>{"template Needed"});
}

TEST(Log, StaysBoundedButCountsEverything) {
    TestGame game;
    logs::fault("of this game");
    size_t before = logs::count(logs::Level::info);
    for (int line = 0; line < 20000; ++line) logs::info(std::to_string(line));
    // At most 4999 of the 20000 lines are kept, so at least 15001 are gone, yet the counts below
    // include them.
    EXPECT_LT(logs::lines().size(), 5000u);
    EXPECT_EQ(logs::lines().back().text, "19999");
    EXPECT_EQ(logs::count(logs::Level::info) - before, 20000u);
    EXPECT_EQ(game.faults(), 1);
}

TEST(Pacing, GivesSixtyFramesASecondAtAnyRateOfPicturesAndForgetsAHitch) {
    for (int rate : {10, 30, 60, 144}) {
        FramePacer pacer(0);
        int frames = 0;
        for (int picture = 0; picture <= 10 * rate; ++picture) frames += pacer.framesDue(double(picture) / rate);
        // Ten seconds hold 10 * 60 frames, plus one for the start. At 10 pictures a second each
        // brings about six; at 144 many bring none.
        EXPECT_EQ(frames, 601) << rate;
        // The 90 seconds since the last picture would owe 5400 frames. The rest is dropped, not
        // put off, as the second call at the same moment shows.
        EXPECT_LT(pacer.framesDue(100), 20);
        EXPECT_EQ(pacer.framesDue(100), 0);
    }
}

TEST(Pacing, KeepsItsSpeedUnseenWhereTheDisplayTakesOnePictureASecond) {
    FramePacer pacer(0);
    int frames = 0;
    for (int second = 1; second <= 20; ++second) frames += pacer.framesDue(second, false);
    EXPECT_EQ(frames, 1201);
    // Unseen, a gap of one second was given its 60 frames in full; seen, the same gap is cut.
    EXPECT_LT(pacer.framesDue(21), 20) << "the player is back, and sees no rush";
    EXPECT_LT(pacer.framesDue(9000, false), 200) << "the display was asleep";
}

TEST(CommandLine, IsReadOrRefused) {
    Options options = Options::read({"--size", "540x1200", "--dev", "--seed", "-4", "--script", "a.play"});
    EXPECT_EQ(options.size, glm::ivec2(540, 1200));
    EXPECT_EQ(options.seed, -4);
    EXPECT_EQ(options.script, "a.play");
    EXPECT_TRUE(options.development);
    using Words = std::vector<std::string>;
    // "--sed" after --save counts as a missing value, while "-4" above is read as a number.
    // "10x10" has the right form but lies below 64.
    const std::pair<Words, std::string> refusals[] = {
        {{"--size", "540"}, R"(--size takes width x height as in 768x1366, each from 64 to 8192, not "540")"},
        {{"--size", "10x10"}, R"(--size takes width x height as in 768x1366, each from 64 to 8192, not "10x10")"},
        {{"--fps", "120"}, R"(--fps takes a whole number from 1 to 60, not "120")"},
        {{"--seed"}, "--seed needs N"},
        {{"--save", "--sed", "5"}, "--save needs DIR"},
        {{"--save", ""}, R"(--save takes a name, not "")"},
        {{"--nonsense"}, "there is no option --nonsense"}};
    for (const auto& [words, reason] : refusals) {
        try {
            Options::read(words);
            ADD_FAILURE() << words[0] << " is taken";
        } catch (const std::invalid_argument& refusal) {
            EXPECT_EQ(refusal.what(), reason);
        }
    }
}
}
