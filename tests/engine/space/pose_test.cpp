/*
 * Pins down the conventions for turning, placing and viewing: the sense and order of angles,
 * places kept under a new parent, tweens with world targets, and the way between world and screen.
 * Expected values are written out by hand or found by a second route, such as the camera matrix or
 * the way back. The orbit test at the end checks a view turned by input.
 */
#include "engine/space/space.h"
#include "engine/test/driver.h"
#include "support/near.h"

TEST(Pose, AnglesTurnTheWayOfALeftHandedWorld) {
    struct Case {
        vec3 angles, forward, up;
    };
    TestGame game;
    auto node = world().scene().addChild("node");
    // Angles act about z first, then x, then y: for (90, 90, 0) the pitch takes up to +z and the
    // yaw takes that on to +x. At a pitch of 90 yaw and roll turn about the same line, yet the
    // angles must read back unchanged.
    for (auto [angles, forward, up] :
         {Case{{0, 90, 0}, {1, 0, 0}, {0, 1, 0}}, Case{{90, 0, 0}, {0, -1, 0}, {0, 0, 1}},
          Case{{0, 0, 90}, {0, 0, 1}, {-1, 0, 0}}, Case{{90, 90, 0}, {0, -1, 0}, {1, 0, 0}},
          Case{{0, 90, 90}, {1, 0, 0}, {0, 0, 1}}}) {
        node->angles = angles;
        EXPECT_TRUE(near(forwardOf(node), forward));
        EXPECT_TRUE(near(upOf(node), up));
        EXPECT_EQ(worldAngles(node), angles);
    }
    node->angles = {-55, -15, 0};
    EXPECT_TRUE(near(worldAngles(node), {305, 345, 0}));
    EXPECT_EQ(worldAngles(node).z, 0);
}

TEST(Pose, ANodeKeepsItsPlaceInTheWorldUnderAnyParent) {
    TestGame game;
    // The scales are the same along x, y and z; uneven ones under turned parents would skew the
    // child, which angles and scale cannot express.
    game.addFile("Rig.xml", R"(<node>
        <node name="Turned" at="1 2 3" angles="20 130 40" scale="2"><node name="Child" at="0.5 0 1" angles="10 20 30"/></node>
        <node name="Other" at="-4 0 1" angles="300 10 0" scale="0.25"/></node>)");
    auto rig = createTemplate("Rig"), child = rig->findNode("Child");
    // A point away from the child's origin also shows a wrong turn or scale, which the position
    // alone would not.
    vec3 corner = toWorld(child, {1, 1, 1});
    setParentInPlace(child, rig->findNode("Other"));
    EXPECT_TRUE(near(toWorld(child, {1, 1, 1}), corner));
    EXPECT_TRUE(near(toLocal(child, corner), {1, 1, 1}));

    lookAt(child, worldPosition(child) + vec3(0, 0, -7));
    EXPECT_TRUE(near(forwardOf(child), {0, 0, -1}));
    EXPECT_TRUE(near(upOf(child), {0, 1, 0}));
}

TEST(Pose, WorldTweensArriveThoughTheParentMoves) {
    TestGame game;
    auto parent = world().scene().addChild("parent"), child = parent->addChild("child");
    turnTo(parent, {0, 120, 0}, 0.4f);
    moveTo(parent, {5, 0, 0}, 0.4f);
    moveInWorldTo(child, {1, 2, 3}, 0.5f);
    parent->angles.z = 305;
    game.play(0.6);
    EXPECT_TRUE(near(worldPosition(child), {1, 2, 3}));

    parent->angles.x = 305;
    // The short way from 305 to 0 leads up through 360, so half time is at 332.5; the end must
    // read 0, not 360.
    turnAbout(parent, Axis::x, 0, 1);
    game.play(0.5);
    EXPECT_NEAR(parent->angles.x, 332.5, 1);
    game.play(0.6);
    EXPECT_EQ(parent->angles.x, 0);
}

TEST(Camera, ScreenPointsAgreeWithWhatIsDrawn) {
    for (const char* lens : {R"(fov="40")", R"(size="9")"}) {
        TestGame game;
        game.addFile("Eye.xml", std::string(R"(<Camera at="1.7 1.8 -6.4" angles="15 -18 0" )") + lens + "/>");
        auto camera = create<Camera>("Eye");
        const vec3 point(0.4f, 0.9f, 1.2f), onScreen = camera->toScreen(point);
        const vec2 canvas = ui::screen().size;
        // Dividing by w gives -1 to 1, which is brought to 0 to 1 and then to canvas units: -1
        // becomes 0 and 0 the middle. Depth is not compared here, so onScreen.z is simply passed
        // on.
        vec4 drawn = camera->now().matrix(canvas.x / canvas.y) * vec4(point, 1);
        EXPECT_TRUE(near(vec3((vec2(drawn) / drawn.w + 1.f) / 2.f * canvas, onScreen.z), onScreen, 0.05f));
        EXPECT_TRUE(near(camera->toWorld(onScreen, onScreen.z), point));
        EXPECT_TRUE(near(*camera->rayThrough(onScreen).onPlane(point, {0, 0, 1}), point));
        EXPECT_GT(camera->toScreen(point + vec3(0, 1, 0)).y, onScreen.y);
        EXPECT_GT(camera->toScreen(point + vec3(1, 0, 0)).x, onScreen.x);
    }
}

TEST(Camera, StoredViewsAndStudiosNeverTakeTheScreen) {
    TestGame game;
    game.addFile("Room.xml", R"(<node><Camera name="Main" view="StartCamList_1"/><Camera stored="true"/>
        <Place model="models/places/repair_room"/><Studio><Camera/></Studio></node>)");
    auto room = createTemplate("Room");
    auto camera = Camera::main();
    EXPECT_EQ(camera->node().name, "Main");
    EXPECT_EQ(camera->now(), room->findNode("StartCamList_1")->find<Camera>()->now());
    EXPECT_FALSE(room->findBelow<Studio>()->photograph()) << "without a renderer there is no picture, and no wait";
    // The stored camera, the studio's and the one in StartCamList_1 are still there, but none of
    // them may step in.
    camera->enabled = false;
    EXPECT_FALSE(Camera::main());
}

TEST(Orbit, KeepsItsRangeAndComesToRest) {
    TestGame game;
    game.addFile("Pivot.xml", R"(<Orbit pitch="20" yaw="350" pitchRange="13 60"/>)");
    auto orbit = create<Orbit>("Pivot");
    game.frames(2);
    orbit->rotate({160, -4000});
    game.frames();
    EXPECT_GT(orbit->node().angles.y, 350) << "it goes on from where it was, not back the long way";
    EXPECT_TRUE(game.playUntil([&] { return orbit->resting(); }, 1));
    // Yaw went from 350 through 360 to 390, which reads as 30, and pitch stopped at the upper end
    // of its range.
    EXPECT_EQ(orbit->node().angles, vec3(60, 30, 0));
}
