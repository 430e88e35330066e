/*
 * Plays sounds in a small test world and checks which are heard, how often they start and how many
 * audio sources they take. The fixture adds the sound manager to the world; tests call its static
 * functions or `playSound`, advance the time and then look at the voices in `sounds()` or count
 * the sources below the service node.
 */
#include "engine/test/driver.h"
#include "framework/sound/sound_manager.h"
#include <gtest/gtest.h>

namespace {
class SoundLayers : public testing::Test {
protected:
    size_t sources() const { return service->findAll<AudioSource>().size(); }
    static void playMusic() { ZubSoundManager::PlaySound(music, SoundLayer::Music, true); }

    static constexpr const char *click = "_Sounds/click_001", *music = "_Sounds/bgm_001";
    TestGame game;
    // Declared after `game`, since its initializer adds the service to that game's world.
    Ref<Node> service = &game.world.root().addChild("Services")->add<ZubSoundManager>()->node();
};
}

TEST_F(SoundLayers, SourcesAreAsManyAsSoundsOverlap) {
    playSound(click, 1, 0.5f);
    playSound(click);
    playSound("_Sounds/no_such_sound");
    // Two overlapping clicks need two sources and the unknown name takes none. After three seconds
    // a source is free again, so the next click adds none.
    EXPECT_EQ(sources(), 2u);
    game.play(3);
    playSound(click);
    EXPECT_EQ(sources(), 2u);
}

TEST_F(SoundLayers, TwoAlikeInOneFrameAreOne) {
    for (int frame = 0; frame < 2; ++frame) {
        playSound(click);
        playSound(click);
        game.frames();
    }
    // Four calls over two frames give two starts, one per frame.
    EXPECT_EQ(sounds().timesStarted(click), 2);
}

TEST_F(SoundLayers, OnlyClicksVaryInPitch) {
    auto pitchOf = [&](const char* clip) {
        playSound(clip);
        float pitch = sounds().voices().back().pitch;
        // Lets the sound end, so the next one can take the same source; the count of 1 below
        // depends on it.
        game.play(3);
        return pitch;
    };
    float first = pitchOf(click), second = pitchOf(click);
    EXPECT_GT(std::abs(first - second), 0.01f);
    for (float pitch : {first, second}) EXPECT_NEAR(pitch, 1, 0.05f);
    EXPECT_EQ(pitchOf("_Sounds/levelupg"), 1) << "on the source that a click has used";
    EXPECT_EQ(sources(), 1u);
}

TEST_F(SoundLayers, AClickNeverBorrowsTheSourceOfATool) {
    auto tool = game.world.scene().addChild("Tool");
    // Playing and stopping leaves an idle source on the tool. Had the click taken it, hiding the
    // tool would silence the click.
    ZubSoundManager::PlayOnTarget(tool, "_Sounds/drill");
    ZubSoundManager::StopOnTarget(tool);
    playSound(click);
    tool->hide();
    EXPECT_TRUE(sounds().audible(click));
}

TEST_F(SoundLayers, ATappedTabClicksAlsoInAPauseAndOneChosenByCodeIsSilent) {
    game.addFile("Page.xml", "<Tabs><Tab name='Cars' text='CARS'/><Tab name='Kings' text='KINGS'/></Tabs>");
    auto tabs = create<Choice>("Page", &game.world.scene());
    game.frames();
    tabs->choose(1);
    EXPECT_EQ(sounds().timesStarted(click), 0);
    // With the volume at 0 the tapped tab must still be audible, while choosing by code before
    // started nothing.
    sounds().volume = 0;
    EXPECT_TRUE(game.tap("Cars"));
    EXPECT_EQ(tabs->chosen(), 0);
    EXPECT_EQ(sounds().timesStarted(click), 1);
    EXPECT_TRUE(sounds().audible(click));
    EXPECT_GT(sounds().voices().at(0).volume, 0);
}

TEST_F(SoundLayers, ATuneGoesOnWhereAnotherHasCutItOff) {
    const std::string calm = "_Sounds/BgMusic_001";
    auto tune = [&] { return service->find<AudioSource>(); };
    ZubSoundManager::PlayTune(music, 0.3f);
    game.play(20);
    ZubSoundManager::PlayTune(music, 0.3f);
    EXPECT_NEAR(tune()->time(), 20, 0.1) << "the same room's again";
    ZubSoundManager::PlayTune(calm, 0.3f);
    game.play(10);
    EXPECT_EQ(tune()->clip, calm);
    EXPECT_EQ(sources(), 1u);
    // The tune resumes at 20, where it was cut off. Two seconds later it stands near 21.3, not 22,
    // as part of that time passes before it runs.
    ZubSoundManager::PlayTune(music, 0.3f);
    game.play(2);
    ASSERT_EQ(sounds().voices().size(), 1u);
    EXPECT_NEAR(sounds().voices()[0].beginAt, 20, 0.1);
    EXPECT_NEAR(tune()->time(), 21.3, 0.2);
}

TEST_F(SoundLayers, MutingHoldsForItsLayerNowAndLater) {
    playMusic();
    ZubSoundManager::MuteSoundByLayer(SoundLayer::Music, true);
    EXPECT_FALSE(sounds().audible(music));
    // Stopping ends the sound but not the muting, so music started afterwards is silent too.
    ZubSoundManager::StopSoundByLayer(SoundLayer::Music);
    playMusic();
    playSound(click);
    EXPECT_FALSE(sounds().audible(music));
    EXPECT_TRUE(sounds().audible(click));

    // Silences what is sounding now; the click started next is heard.
    ZubSoundManager::MuteSoundByLayer(SoundLayer::All, true);
    EXPECT_FALSE(sounds().audible(click));
    playSound(click);
    EXPECT_TRUE(sounds().audible(click)) << "`All` changes no switch";

    EXPECT_FALSE(sounds().off) << "effects can be heard";
    ZubSoundManager::MuteSoundAll(true);
    EXPECT_TRUE(sounds().off);
    // Also lifts the muting set for the music layer at the start, as the music is audible a frame
    // later.
    ZubSoundManager::MuteSoundAll(false);
    EXPECT_FALSE(sounds().off);
    game.frames();
    EXPECT_TRUE(sounds().audible(music));
    // One source for the second music and one for each of the two clicks.
    EXPECT_EQ(sources(), 3u) << "the stopped music's source has gone";
}
