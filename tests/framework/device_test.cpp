/*
 * Covers what lies closest to the device (vibration, tilt, permissions, screenshots) plus curves,
 * language-dependent widgets and the on-screen log. Tests set the inputs directly, through
 * gyroscope(), deviceServices(), Display::capture or the platform setting, let some frames pass
 * and read what was recorded or moved. Several checks build on the steps before them, so their
 * order matters.
 */
#include "config/global_settings.h"
#include "config/platform_config.h"
#include "engine/device/display.h"
#include "engine/device/gyroscope.h"
#include "engine/space/camera.h"
#include "framework/device/gyro.h"
#include "framework/device/plugin_manager.h"
#include "framework/device/vibration.h"
#include "framework/paths/bezier_path.h"
#include "framework/widgets/screen_log.h"
#include "support/launched_game.h"
#include <filesystem>
#include <gtest/gtest.h>

TEST(Vibrations, AndroidGetsWholeStrengthsAndFollowsTheStoredChoice) {
    LoadedGame game;
    PlatformConfig::Instance().Device = DeviceType::Android;
    GameVibrationTool::ShakeContinuous(0.6f, 0.6f, 0.5f);
    GameData::EnableShake = false;
    GameVibrationTool::ShakeContinuous(1, 1, 8);
    ASSERT_EQ(deviceServices().vibrations.size(), 1u);
    // Android strengths run to 255, and 0.6 of that is 153. The call made while shaking was
    // switched off has left no second entry.
    EXPECT_FLOAT_EQ(deviceServices().vibrations[0].intensity * 255, 153);
    GameVibrationTool::StopShakeCon();
    EXPECT_FALSE(deviceServices().vibrating());
}

TEST(Vibrations, ALaunchRestoresTheChoiceUnfelt) {
    LaunchedGame game;
    // Stored before the launch, which reads the choice. The list staying empty shows two things:
    // the heavy shake was suppressed, and restoring the setting caused no shake of its own.
    keyStore().setInt("EnableShake", 0);
    game.launch();
    GameVibrationTool::ShakeHeavy();
    EXPECT_TRUE(deviceServices().vibrations.empty());
}

TEST(Vibrations, PatternsAreReadAndPlayedStepByStep) {
    LoadedGame game;
    auto form = GameVibrationTool::AHAPtoRumbleWaveForm(R"({"Pattern": [{"Event": {}},
        {"ParameterCurve": {"ParameterID": "HapticIntensityControl", "ParameterCurveControlPoints":
            [{"Time": 0.25, "ParameterValue": 1}, {"Time": 0.75, "ParameterValue": 0.5}]}},
        {"ParameterCurve": {"ParameterID": "HapticSharpnessControl", "ParameterCurveControlPoints":
            [{"Time": 1, "ParameterValue": 1}]}}]})",
                                                        1, 0.5f);
    // The pattern holds the gaps between the times 0.25, 0.75 and 1 in milliseconds. Amplitudes
    // are value times factor times 255, cut to whole numbers: intensity 0.5 x 1 gives 127, and
    // sharpness 1 x 0.5 also gives 127. The bare Event entry adds nothing.
    EXPECT_EQ(toJson(form),
              R"({"Pattern":[250,500,250],"LowFrequencyAmplitudes":[255,127],"HighFrequencyAmplitudes":[127]})");
    GameVibrationTool::PlayVibration(form);
    game.play(0.5);
    // Stops during the second step, which lasts from 0.25 to 0.75 seconds. The further second of
    // play shows that the third step never starts.
    GameVibrationTool::StopShakeCon();
    game.play(1);
    EXPECT_EQ(deviceServices().vibrations.size(), 2u);

    // Without its file there is no instance, and that answer is not remembered: once the file
    // exists the next call loads it. Of two items with the same name the first is kept.
    EXPECT_EQ(GameVibrationConfig::Instance(), nullptr);
    game.addFile("GameVibrationConfig.json",
                 R"({"AllItems": [{"Name": "a", "AHAP": "1"}, {"Name": "a", "AHAP": "2"}]})");
    EXPECT_EQ(GameVibrationConfig::Instance()->PresetItemDic.at("a").AHAP, "1");
}

TEST(Gyro, ATiltStartsLaterThanItEnds) {
    TestGame game;
    auto manager = world().scene().addChild("Gyro")->add<GyroManager>();
    game.frames(2);
    const struct {
        float change;
        EGyroType direction;
        int strength;
    } steps[] = {{0.02f, EGyroType::NoRotate, 0},
                 {0.505f, EGyroType::ToRight, 30},
                 {-0.02f, EGyroType::ToLeft, 1},
                 {0.01f, EGyroType::NoRotate, 0}};
    // The changes add up, giving 0.02, 0.525, 0.505 and 0.515. From rest a change of 0.02 is not
    // yet a turn, but right after one, -0.02 is enough to count as a turn to the left.
    for (auto& step : steps) {
        gyroscope().gravity.x += step.change;
        game.frames();
        EXPECT_EQ(manager->Landscape.direction, step.direction) << step.change;
        EXPECT_EQ(manager->Landscape.strength, step.strength) << step.change;
    }
}

TEST(Gyro, AValueRisesToItsLimitWaitsAndEasesBack) {
    TestGame game;
    auto node = world().scene().addChild("Gyro");
    node->add<GyroManager>();
    float value = 0;
    node->add<GyroBase>()->Init(2, 10, 6, false, [&](float now) { value = now; });
    game.frames(2);
    gyroscope().gravity.y = 0.9f;
    game.play(0.9);
    // The tilt is held throughout, yet the value returns by itself: it has reached 12 by 0.9
    // seconds, is on its way down at 1.2 and rests at exactly 10 by 2.2.
    EXPECT_EQ(value, 12);
    game.play(0.3);
    EXPECT_TRUE(value > 10 && value < 12) << value;
    game.play(1);
    EXPECT_EQ(value, 10);
}

TEST(Gyro, CamerasTurnWithinTheirLimitAndWidenOnTallScreens) {
    // The angle grows with height over width, measured against 768 x 1366: 41 x (2400 / 1080) /
    // (1366 / 768) is about 51.22. The squatter 1536 x 2048 keeps 41 and is not narrowed.
    for (auto [pixels, fov] : {std::pair{vec2(1080, 2400), 51.22f}, {vec2(1536, 2048), 41.0f}}) {
        TestGame game;
        ui::setScreen(pixels);
        auto node = world().scene().addChild("Camera");
        auto camera = node->add<Camera>();
        node->add<ZubCameraAdjuster>();
        node->add<GyroCamera>()->ChangeMode(4);
        gyroscope().attitude = turnOf({0, 350, 0});
        game.frames(2);
        EXPECT_NEAR(camera->fov, fov, 0.01);
        EXPECT_EQ(node->angles.y, 15);
    }
}

TEST(BezierPath, PassesThroughItsPointsAndClosesSmoothly) {
    const ZubBezierPath::Points ring{{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {0, 4, 0}, {0, 0, 0}};
    // First and last point are equal, so the ring is closed. The extra control point in front is
    // then the last one before the seam, which makes the curve pass it without a kink.
    EXPECT_EQ(ZubBezierPath::PathControlPointGenerator(ring).front(), ring[3]);
    EXPECT_EQ(ZubBezierPath::InterpPoint(ring, 0.5f), ring[2]);
    // Four segments share 0..1 evenly, so 0.125 is the middle of the first. A Catmull-Rom curve
    // gives (-4 + 0 + 0 - 4) / 16 = -0.5 for y there, a slight bulge outwards.
    EXPECT_EQ(ZubBezierPath::InterpPoint(ring, 0.125f), vec3(2, -0.5f, 0));
    const ZubBezierPath::Points line{{1, 0, 0}, {3, 2, 0}};
    // Values outside 0..1 are clamped to the ends of the path.
    for (auto [t, point] : {std::pair{-1.0f, line[0]}, {0.5f, vec3(2, 1, 0)}, {7.0f, line[1]}})
        EXPECT_EQ(ZubBezierPath::InterpPoint(line, t), point);
    EXPECT_EQ(ZubBezierPath::ParabolicPointsByAngle(0, 45, 3, 10), 0);
    EXPECT_NEAR(ZubBezierPath::ParabolicPointsByAngle(10, 60, 2, 10), 3.364, 0.001);
}

TEST(PluginManager, ARefusalForGoodLeadsToTheNoticeFromThenOn) {
    LoadedGame game;
    auto plugins = world().scene().addChild("Plugins")->add<ZubPluginManager>();
    deviceServices().permissions[ZubPluginManager::storagePermission] = Permission::denied;
    deviceServices().playerAnswers = Permission::deniedForGood;
    int answers = 0;
    // In the first round the player is asked and refuses for good, without a notice. In the second
    // the system would no longer ask, so the notice appears. The callback is answered both times,
    // as the caller may be waiting for it.
    for (bool noticeShown : {false, true}) {
        plugins->ProcessPickImageByAlbum([&](auto) { ++answers; });
        game.play(0.5);
        EXPECT_EQ(ui::isVisible("AndroindPermissionPopup"), noticeShown);
    }
    EXPECT_EQ(answers, 2);

    PlatformConfig::Instance().Device = DeviceType::Android;
    EXPECT_TRUE(plugins->gameUrl().ends_with("/store/apps/details?id=org.gasket.game"));
    PlatformConfig::Instance().Device = DeviceType::iOS;
    EXPECT_TRUE(plugins->gameUrl().ends_with("/app/idorg.gasket.game"));
}

TEST(PluginManager, AScreenshotIsWrittenOrItsFailureTold) {
    LoadedGame game;
    auto plugins = world().scene().addChild("Plugins")->add<ZubPluginManager>();
    plugins->cacheFolder = programFolder() + "/screenshot_test";
    auto shoot = [&] {
        std::string path = "no answer";
        // The callback writes into a local of this lambda, so the answer has to come within the
        // two frames below.
        plugins->saveScreenshotToSDCard([&](std::string written) { path = written; });
        game.frames(2);
        return path;
    };
    // Without a captured picture the answer is an empty path. That differs from "no answer", so
    // the callback did run.
    EXPECT_EQ(shoot(), "");
    Display::capture = [] { return Picture{1, 1, {glm::u8vec4(255)}}; };
    EXPECT_GT(std::filesystem::file_size(shoot()), 0u);
    std::filesystem::remove_all(plugins->cacheFolder);
}

TEST(LocalizedWidgets, DrawTheirEndingOnceAndShowByLanguage) {
    LoadedGame game("de");
    game.addFile("Words.xml", R"(<Column>
        <Text name="Month" code="GameUILocalizeView" key="txt_age_month_" PosStrs="1|2"/>
        <Text name="Listed" text="a" code="GameActiveByLocalization" ActiveByList="true" LangList="French|German"/>
        <Text name="Others" text="b" code="GameActiveByLocalization" LangList="German"/>
    </Column>)");
    auto words = createTemplate("Words");
    // Hiding and showing applies the text a second time. The ending, 1 or 2, must be put after the
    // key itself and not after the already extended one, or no month would be found.
    words->hide();
    words->show();
    game.frames(2);
    EXPECT_TRUE(game.text("Month") == "Januar" || game.text("Month") == "Februar") << game.text("Month");
    // With ActiveByList a widget shows in the listed languages; without it, it is hidden in them.
    EXPECT_TRUE(ui::isVisible("Listed"));
    EXPECT_FALSE(ui::isVisible("Others"));
}

TEST(ScreenLog, KeepsTheLatestLinesOnlyWhereItIsSwitchedOn) {
    LoadedGame game;
    logs::Capture log;
    ZubScreenLog::Log("unseen");
    EXPECT_TRUE(log.has("unseen"));
    EXPECT_FALSE(ZubScreenLog::Instance);

    GlobalSettingData::Instance().EnableGUIDebug = true;
    for (int line = 1; line <= 25; ++line) ZubScreenLog::Log(formatText("<{0}", line));
    game.frames();
    // Of 25 lines the oldest four are dropped, which leaves 21. The "<" must also come through as
    // plain text and not be taken for the start of a tag.
    EXPECT_EQ(ZubScreenLog::Instance->MessageList.front(), "<5");
    EXPECT_TRUE(game.sees("<25"));
}
