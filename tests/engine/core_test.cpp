/*
 * Drives a test game frame by frame and checks what its objects did and in which order. A
 * component appends a word to one shared string at the steps of its life and its routines; the
 * fixture empties that string, runs some frames and returns what was added. Whatever is logged
 * before during() is called is wiped, and needs a check of its own. The later tests use the same
 * fixture for events, tweens, scene templates, stored values, JSON records and dates.
 */
#include "engine/data/json.h"
#include "engine/test/driver.h"
#include <gtest/gtest.h>

namespace {
std::string told;  // what happened, in order

class Teller : public Component {
public:
    SETTING(std::string, word, "teller");
    SETTING(std::vector<vec2>, places);
    void tell(const std::string& what) { told += what + " "; }
    void onCreate() override { tell("create:" + word); }
    void onFirstFrame() override { tell("first:" + word); }
    void onFrame() override {
        if (word == "steps") tell("frame");
    }
    void onLateFrame() override {
        if (word == "steps") tell("late");
    }
    void onDestroy() override { tell("destroy:" + word); }

    // The first part runs inside the call itself. With frames = 2 the loop waits twice, so "end"
    // comes in the second frame after the call; with 0 it would not wait at all.
    Routine waits(int frames) {
        tell("begin");
        while (frames--) co_await nextFrame();
        tell("end");
    }
    // The inner routine belongs to other, not to this object. When other is hidden or destroyed,
    // "end" is lost but the waiter still goes on.
    Routine asks(Ref<Teller> other) {
        tell("ask");
        co_await other->waits(2);
        tell("answered");
    }
    Routine locks() {
        // Lives in the routine's own frame, so ending the routine early must release it, long
        // before the 10 s are over.
        InputLock lock;
        co_await seconds(10);
    }
    Routine leaves() {
        co_await nextFrame();
        // Stops the routine that is running this very line: the code goes on up to its next wait
        // and does not come back from that.
        stopRoutines();
        tell("still");
        co_await nextFrame();
        tell("never");
    }
    Routine asksLeaver(Ref<Teller> other) {
        co_await other->leaves();
        tell("free");
    }
    Routine fails() {
        co_await nextFrame();
        Ref<Teller> nobody;
        nobody->tell("never");
    }
    Routine moves() {
        co_await moveTo(&node(), {1, 0, 0}, 0.1f);
        tell("moved");
    }
    Routine atEnd() {
        tell("a");
        // Called before a frame, this wakes at the end of that frame. The second wait begins at a
        // frame's end and so lasts until the end of the next one.
        co_await endOfFrame();
        tell("b");
        co_await endOfFrame();
        tell("c");
    }
    Routine openTwice(bool second) {
        if (second) co_await until([] { return true; });
        tell("same frame");
    }
};
COMPONENT(Teller);

class Core : public testing::Test {
protected:
    Core() { told.clear(); }
    TestGame game;
    Ref<Teller> teller(const std::string& word) {
        auto made = game.world.root().addChild(word)->add<Teller>();
        made->word = word;
        return made;
    }
    std::string during(int frames) {
        told.clear();
        game.frames(frames);
        return told;
    }
};
}

TEST_F(Core, AnObjectLivesFromItsCreationToTheEndOfTheFrameThatDestroysIt) {
    Ref<Teller> made = teller("steps");
    EXPECT_EQ(told, "create:teller ");  // at once, before the opener has set its fields
    EXPECT_EQ(during(1), "first:steps frame late ");
    made->node().hide();
    EXPECT_EQ(during(1), "");
    made->node().show();
    made->node().destroy();
    EXPECT_TRUE(made);
    EXPECT_EQ(during(1), "frame late destroy:steps ");
    EXPECT_FALSE(made);
    EXPECT_THROW(made->word.clear(), Gone);
}

TEST_F(Core, RoutinesRunToTheirFirstWaitAndDieWithTheirOwner) {
    Ref<Teller> host = teller("host"), other = teller("other");
    game.frames();
    told.clear();
    host->asks(other);
    EXPECT_EQ(told, "ask begin ");
    EXPECT_EQ(during(1), "");
    EXPECT_EQ(during(1), "end answered ");

    told.clear();
    host->openTwice(true);
    EXPECT_EQ(told, "same frame ");

    told.clear();
    host->atEnd();
    EXPECT_EQ(during(1), "b ");
    EXPECT_EQ(during(1), "c ");

    host->moves();
    EXPECT_EQ(during(7), "moved ");
    host->moves();
    // A cancelled tween releases the routine that awaits it, instead of leaving it hanging.
    cancelTweens(&host->node());
    EXPECT_EQ(during(1), "moved ");

    host->locks();
    EXPECT_EQ(game.world.inputLocks, 1);
    host->node().destroy();
    game.frames();
    EXPECT_EQ(game.world.inputLocks, 0);
    EXPECT_EQ(game.world.routines.count(), 0u);
}

TEST_F(Core, RoutinesEndWhenTheirObjectIsHiddenOrGone) {
    Ref<Teller> host = teller("host"), other = teller("other"), brief;
    // Runs inside the first frame, before the first-frame calls. The component is removed as soon
    // as it is made, so it gets onDestroy but no onFirstFrame, and its node stays.
    game.world.input.push_back([&] {
        brief = teller("brief");
        brief->removeSelf();
    });
    EXPECT_EQ(during(2), "create:teller first:host first:other destroy:brief ");
    EXPECT_TRUE(game.world.root().findNode("brief") && !brief);

    host->asks(other);
    other->node().hide();
    EXPECT_EQ(during(1), "answered ");
    other->waits(1);
    EXPECT_EQ(during(2), "");

    Ref<Teller> third = teller("third");
    game.frames();
    host->asks(third);
    third->node().destroy();
    // third still lives through this frame, which uses up one of its two waits. Its end at the
    // close of the frame frees the asker in the next.
    EXPECT_EQ(during(1), "destroy:third ");
    EXPECT_EQ(during(1), "answered ");
}

TEST_F(Core, ARoutineStoppedFromInsideLetsItsWaiterGoOn) {
    Ref<Teller> host = teller("host"), other = teller("other");
    game.frames();
    host->asksLeaver(other);
    EXPECT_EQ(during(3), "still free ");
}

TEST_F(Core, AFaultEndsOneCallAndNotTheGame) {
    Ref<Teller> host = teller("steps");
    game.frames();
    host->fails();
    EXPECT_EQ(during(2), "frame late frame late ");
    EXPECT_EQ(game.faults(), 1);
    EXPECT_EQ(game.world.routines.count(), 0u);
}

TEST_F(Core, EventsReachThoseWhoListenedWhenTheRaiseBegan) {
    Event<std::string> event;
    Ref<Teller> one = teller("one"), two = teller("two");
    event("nobody");
    // Called first, it takes away one of the two entries below while the raise is under way. "x"
    // still reaches both, since the raise keeps to the listeners it began with; "y" reaches the
    // one left over, and is its last.
    event.add(two.get(), [&](std::string) { event.remove(one.get(), &Teller::tell); });
    event.add(one.get(), &Teller::tell);
    event.add(one.get(), &Teller::tell);
    told.clear();
    event("x");
    EXPECT_EQ(told, "x x ");
    event("y");
    EXPECT_EQ(told, "x x y ");
    event.add(one.get(), &Teller::tell);
    one->node().destroy();
    game.frames();
    told.clear();
    event("z");
    EXPECT_EQ(told, "");
}

TEST_F(Core, TweensEndExactlyAndAnglesGoTheShortWay) {
    auto door = game.world.root().addChild("door");
    door->angles = {0, 305, 0};
    turnTo(door, {0, 0, 0}, 0.5f, Ease::quadOut);
    game.play(0.25);
    // From 305 the short way to 0 is 55 degrees up through 360, not 305 down, so the angle must
    // grow. It still ends on 0, not on 360.
    EXPECT_GT(door->angles.y, 305);
    game.play(0.3);
    EXPECT_EQ(door->angles.y, 0);

    int ended = 0;
    moveTo(door, {1, 2, 3}, 1).then([&] { ++ended; });
    tween(door->add<Teller>(), 0, 1, 0.5f, Ease::linear, [](float) {}).then([&] { ++ended; });
    tweenDelay(door, 0.2f).then([&] { ++ended; });
    game.world.tweens.after(0.2f, nullptr, [&] { told = "outlived"; });
    // Also ends the tween that belongs to a component of door, and calls no then(). The timer
    // without an owner runs on.
    cancelTweens(door);
    game.play(1.1);
    EXPECT_EQ(ended, 0);
    EXPECT_EQ(told, "outlived");
}

struct Wheel {
    float radius = 0.1f;
    int worn = 0;
    MEMBERS(radius, worn);
};
struct Garage {
    static inline int made = 2;
    std::string owner = "Zoë \"Z\"\n🚗";
    double area = 1000;
    OrderedMap<int, std::shared_ptr<Wheel>> wheels;
    std::vector<DateTime> visits;
    MEMBERS(owner, area, wheels, visits, made);
};

TEST_F(Core, TemplatesNestAndSayWhatDoesNotFit) {
    game.addFile("_Kit/Plate.xml", "<Teller word='inner'><Text name='Label' text='plate'/></Teller>");
    game.addFile("_Scene/Hall.xml", R"(<node name="Hall">
        <use template="_Kit/Plate" name="Plate" word="outer" places="1 2|3 4" at="1 2 3"/>
        <Image name="Lamp" fill="much" weight="red" alpha="0.5"/>
        <Lantern name="Old"/>
        <node name="Cellar" hidden="true"><Teller word="cellar"/></node>
    </node>)");
    logs::Capture log;
    Ref<Node> before = createTemplate("_Scene/Hall"), kept = game.world.root().addChild("kept");
    ASSERT_TRUE(before);
    EXPECT_EQ(told, "create:outer ");
    EXPECT_EQ(before->findNode("Plate")->position, vec3(1, 2, 3));
    EXPECT_EQ(before->findBelow<Teller>()->places, (std::vector<vec2>{{1, 2}, {3, 4}}));
    EXPECT_EQ(before->findNode("Lamp")->find<Widget>()->alpha, 0.5f);
    EXPECT_EQ(log.text, "_Scene/Hall.xml:3: Image cannot take fill=\"much\"; left out\n"
                        "_Scene/Hall.xml:3: Image cannot take weight=\"red\"; left out\n"
                        "_Scene/Hall.xml:4: Lantern is no component, and _Kit/Lantern.xml is missing or broken; "
                        "an empty node is used\n");
    EXPECT_FALSE(createTemplate("_Scene/Nowhere"));

    game.world.openScene("_Scene/Hall");
    // openScene only asks for the change. The next frame destroys the old scene, builds the new
    // one and gives it its first frame; kept hangs on the root, outside the scene, and stays.
    EXPECT_EQ(during(1), "destroy:outer create:outer first:outer ") << "no picture may show it before its first steps";
    EXPECT_FALSE(before);
    EXPECT_TRUE(kept);
    told.clear();
    game.world.root().findNode("Cellar")->show();
    EXPECT_EQ(told, "create:cellar ");
}

TEST_F(Core, ASavedPropertyStoresItsWorkedOutValueWhenFirstRead) {
    Saved<int> level{"Level", 1};
    // Reading a fixed default does not store it, but reading one worked out by a function does, so
    // later reads find the same value.
    Saved<DateTime> end{"End", [] { return DateTime::of(2020, 1, 1); }};
    EXPECT_EQ(level, 1);
    EXPECT_FALSE(keyStore().hasKey("Level"));
    level += 4;
    EXPECT_EQ(keyStore().getInt("Level", 0), 5);
    EXPECT_EQ(end.get().text(), "01/01/2020 00:00:00");
    EXPECT_TRUE(keyStore().hasKey("End"));
}

TEST_F(Core, ASavedNumberStopsAtTheEndsOfItsRange) {
    Saved<int> count{"Count", INT_MAX - 1};
    EXPECT_EQ(count += 5, INT_MAX);
    EXPECT_EQ(count -= INT_MIN, INT_MAX);
    count = -2;
    // -2 - INT_MAX would be one below INT_MIN, so it stops there, and the next line counts on from
    // that end.
    EXPECT_EQ(count -= INT_MAX, INT_MIN);
    EXPECT_EQ(count += 7, INT_MIN + 7);
}

TEST_F(Core, RecordsWriteExactBytesAndReadThemBack) {
    Garage garage;
    garage.wheels[10002] = std::make_shared<Wheel>();
    garage.wheels[10001] = nullptr;
    garage.visits = {DateTime::of(2024, 2, 29, 23, 59, 8)};
    std::string text = toJson(garage);
    // 0.1f is widened to a double and written with 15 digits, 1000 keeps a decimal part, and
    // letters beyond ASCII become upper-case escapes, two for those above U+FFFF.
    EXPECT_EQ(
        text,
        R"({"owner":"Zo\u00EB \"Z\"\n\uD83D\uDE97","area":1000.0,"wheels":{"10002":{"radius":0.100000001490116,"worn":0},"10001":null},"visits":["02/29/2024 23:59:08"],"made":2})");
    Garage again;
    again.owner.clear();
    ASSERT_TRUE(fromJson(text, again));
    EXPECT_EQ(toJson(again), text);
    // Unknown members are skipped with all they hold, and members the text does not name keep
    // their values, so visits still has its one entry.
    EXPECT_TRUE(fromJson(R"({"unknown":[{"a":1}],"area":5E-05})", again));
    EXPECT_EQ(again.area, 5e-5);
    EXPECT_EQ(again.visits.size(), 1u);
    EXPECT_FALSE(fromJson("{\"area\":", again));
}

TEST_F(Core, DatesReadInTheFormsThatFilesHold) {
    struct {
        const char* text;
        const char* same;
    } const cases[] = {
        {"05/01/2022 10:20:30", "05/01/2022 10:20:30"}, {"2022/05/01 00:00:00", "05/01/2022 00:00:00"},
        {"1990-01-01T00:00:00", "01/01/1990 00:00:00"}, {"01/01/0001 00:00:00", "01/01/0001 00:00:00"},
        {"12/31/2024", "12/31/2024 00:00:00"},
    };
    for (auto& [text, same] : cases) {
        DateTime time;
        EXPECT_TRUE(DateTime::read(text, time)) << text;
        EXPECT_EQ(time.text(), same);
    }
    DateTime time;
    EXPECT_FALSE(DateTime::read("soon", time));
}
