/*
 * Tests sound, web requests and device services, with files, pipes and local sockets in the place
 * of sound cards and servers. A source's voices go either to a Mixer, whose samples are compared
 * with the unpacked clip, or to a Speaker, which opens the SDL driver and card named in the
 * environment, so these must be set before it first plays. The request tests send, let the
 * listening socket answer, and then run frames until the callback has the response.
 */
#include "engine/device/http.h"
#include "engine/device/mixer.h"
#include "engine/device/services.h"
#include "engine/device/speaker.h"
#include "engine/device/vorbis_reader.h"
#include "engine/test/driver.h"
#include "support/sdl.h"
#include <arpa/inet.h>
#include <csignal>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

/// In place of the library's: it holds the sound thread up just before each wait, as a busy machine may.
extern "C" int pa_mainloop_prepare(struct pa_mainloop* loop, int timeout) {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    // RTLD_NEXT finds the library's own function behind this one; a plain call by name would come
    // back here without end.
    return reinterpret_cast<decltype(&pa_mainloop_prepare)>(dlsym(RTLD_NEXT, "pa_mainloop_prepare"))(loop, timeout);
}

namespace {
class Sound : public testing::Test {
protected:
    Sound() { source->clip = path; }
    TestGame game;
    const std::string path = "_Sounds/levelupg";
    const double length = SoundClip::load(path)->seconds;
    Ref<AudioSource> source = game.world.scene().addChild("source")->add<AudioSource>();

    double secondsUntilSilent() {
        double start = game.world.clocks.real;
        game.playUntil([&] { return !source->isPlaying(); }, 20);
        return game.world.clocks.real - start;
    }
    std::vector<vec2> unpacked() const {
        VorbisReader reader(SoundClip::load(path)->bytes);
        std::vector<vec2> samples;
        while (auto sample = reader.next()) samples.push_back(*sample);
        return samples;
    }
    // Mixers in these tests run at the clip's own rate, so that heard and unpacked samples can be
    // compared one to one.
    int rate() const { return VorbisReader(SoundClip::load(path)->bytes).rate(); }
    static std::vector<vec2> mixed(Mixer& mixer, size_t count) {
        std::vector<vec2> samples(count);
        mixer.setVoices(sounds().voices());
        mixer.mix(samples);
        return samples;
    }
    /// Frame by frame, as the game does, and 5 s at the most.
    static bool playsUntil(Speaker& speaker, const std::function<bool()>& heard, int longest = 5000) {
        for (int waited = 0; waited < longest; waited += 5) {
            speaker.play(sounds().voices());
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            if (heard()) return true;
        }
        return false;
    }
};

TEST_F(Sound, PlaysAsLongAsItsClipDelayAndPitchSay) {
    source->play(0.5f);
    EXPECT_TRUE(sounds().voices().empty());
    EXPECT_NEAR(secondsUntilSilent(), 0.5 + length, 0.02);
    source->pitch = 2;
    source->play();
    EXPECT_NEAR(secondsUntilSilent(), length / 2, 0.02);
    EXPECT_EQ(sounds().timesStarted(path), 2);
}

TEST_F(Sound, APauseKeepsThePlaceAndHidingStopsALoop) {
    source->play();
    game.play(0.5);
    source->pause();
    game.play(5);
    EXPECT_FALSE(source->isPlaying());
    source->resume();
    EXPECT_NEAR(secondsUntilSilent(), length - 0.5, 0.02);

    source->loop = true;
    source->play();
    game.play(3 * length);
    EXPECT_TRUE(sounds().audible(path));
    source->node().hide();
    EXPECT_TRUE(sounds().voices().empty());
}

TEST_F(Sound, ADamagedClipIsReportedAndSilent) {
    game.addFile("Noise.ogg", "OggS, but no more");
    source->clip = "Noise";
    source->play();
    EXPECT_FALSE(source->isPlaying());
    EXPECT_TRUE(missingThings().contains("sound Noise"));
}

TEST_F(Sound, TheMixerFollowsVolumePitchAndLoop) {
    std::vector<vec2> clip = unpacked();
    Mixer mixer(rate());
    source->volume = 0.5f;
    source->pitch = 2;
    source->loop = true;
    source->play();
    // The mixer swells a new voice in. Those 512 samples are set aside, as they would not match
    // the clip.
    const size_t swell = mixed(mixer, 512).size();
    std::vector<vec2> heard = mixed(mixer, clip.size());
    // At pitch 2 output sample n takes clip sample 2n - 1, at half volume: i = 1 stands for n =
    // 513 and clip sample 1025. The heard stretch runs through the clip twice, so the remainder
    // follows the loop across its end.
    for (size_t i = 1; i < heard.size(); i += 97)
        ASSERT_NEAR(heard[i].x, clip[(2 * (swell + i) - 1) % clip.size()].x / 2, 1e-5) << i;

    source->stop();
    // Lets the given time go by, then sums up 512 samples. A stopped voice must still sound after
    // 0.05 s, fading, and be exactly 0 by about 0.55 s.
    auto levelAfter = [&](double seconds) {
        mixed(mixer, size_t(seconds * rate()));
        float sum = 0;
        for (vec2 sample : mixed(mixer, 512)) sum += std::abs(sample.x);
        return sum;
    };
    EXPECT_GT(levelAfter(0.05), 0) << "chopped off";
    levelAfter(0.5);
    EXPECT_EQ(levelAfter(0), 0);
}

TEST_F(Sound, AClipMayBeginInItsMiddle) {
    std::vector<vec2> clip = unpacked();
    Mixer mixer(rate());
    source->beginAt = 0.5f;
    source->play();
    // Half a second in, plus 1500 samples, less the one by which the output trails; by then the
    // swell is over.
    EXPECT_NEAR(mixed(mixer, 2000)[1500].x, clip[rate() / 2 + 1499].x, 1e-5);
    EXPECT_NEAR(secondsUntilSilent(), length - 0.5, 0.02);
}

TEST_F(Sound, ManyAtOnceDoNotClip) {
    for (int i = 0; i < 12; ++i) {
        auto another = source->node().add<AudioSource>();
        another->clip = path;
        another->play();
    }
    Mixer mixer(rate());
    float peak = 0;
    for (vec2 sample : mixed(mixer, 20000)) peak = std::max(peak, std::abs(sample.x));
    // Twelve equal clips in step would add up to twelve times one. The sum must stay below -1 dB,
    // a peak of about 0.89, yet above 0.8, so turning everything far down will not pass.
    EXPECT_GT(peak, 0.8f);
    EXPECT_LT(20 * std::log10(peak), -1) << "dB";
}

TEST_F(Sound, ALoopWithAFadeSwellsAndRunsOut) {
    source->clip = "_Sounds/penshui";
    source->loop = true;
    source->fade = 0.3f;
    source->play();
    Mixer mixer(rate());
    auto nextLevel = [&] {  // of a twentieth of a second
        float sum = 0;
        for (vec2 sample : mixed(mixer, size_t(rate() / 20))) sum += std::abs(sample.x);
        return sum;
    };
    // The first block is the first 0.05 s of a fade of 0.3 s; ten more reach 0.55 s, when the
    // sound is at its full level.
    float first = nextLevel(), full = 0;
    for (int block = 0; block < 10; ++block) full = nextLevel();
    EXPECT_LT(first, full / 2);
    source->stop();
    nextLevel();
    // This is 0.05 to 0.1 s after the stop, still well within the fade. The blocks after it reach
    // past 0.8 s, when nothing may be left.
    EXPECT_GT(nextLevel(), full / 5);
    for (int block = 0; block < 15; ++block) nextLevel();
    EXPECT_EQ(nextLevel(), 0);
}

TEST_F(Sound, WhatHasStoppedInAPauseIsNotHeardAfterIt) {
    source->play();
    Mixer mixer(rate());
    mixed(mixer, 2000);
    // Not silent at once: the mixer needs further blocks to run out. Stopping the source only when
    // it is still leaves a voice that must be dropped, and not faded out, once the pause ends.
    mixer.pause(true);
    while (!mixer.isStill()) mixed(mixer, 512);
    source->stop();
    mixer.pause(false);
    for (vec2 sample : mixed(mixer, 4000)) ASSERT_EQ(sample.x, 0);
}

/// Caught in a file, as the machine's sound system would get it. Each opening of the sound card begins the file anew.
TEST_F(Sound, TheLoudspeakerLetsGoOfTheSoundCardAndNeitherStopsNorStartsInTheMiddleOfAWave) {
    const std::string file = testing::TempDir() + "loudspeaker." + std::to_string(getpid());
    SDL_setenv("SDL_AUDIODRIVER", "disk", true);
    SDL_setenv("SDL_DISKAUDIOFILE", file.c_str(), true);
    source->clip = "_Sounds/Engine1";
    source->loop = true;
    source->play();
    Speaker speaker;
    for (bool again : {false, true}) {
        constexpr size_t enough = 16000 * sizeof(vec2);  // a third of a second
        ASSERT_TRUE(playsUntil(
            speaker, [&] { return std::filesystem::exists(file) && std::filesystem::file_size(file) >= enough; }));
        speaker.rest();
        std::ifstream stream(file, std::ios::binary);
        std::vector<vec2> heard;
        for (vec2 sample; stream.read(reinterpret_cast<char*>(&sample), sizeof sample);) heard.push_back(sample);
        std::filesystem::remove(file);  // an open one would go on without its name

        constexpr size_t moment = 44;  // samples: a thousandth of a second
        std::vector<float> peaks;
        for (size_t start = 0; start + moment <= heard.size(); start += moment) {
            float peak = 0;
            for (size_t i = start; i < start + moment; ++i) peak = std::max(peak, std::abs(heard[i].x));
            // Silence is left out, so front and back are the first and last thousandth with sound
            // in them. A wave cut in its middle would show there as a peak near the loudest.
            if (peak > 0) peaks.push_back(peak);
        }
        ASSERT_FALSE(peaks.empty()) << again;
        const float loudest = std::ranges::max(peaks);
        EXPECT_LT(peaks.front(), loudest / 10) << again;
        EXPECT_LT(peaks.back(), loudest / 10) << again;
    }
}

/// A sound system that isn't there does not come later. A card that another program uses is free again some time.
TEST_F(Sound, AMissingSoundSystemIsLookedForOnceAndACardInUseUntilItIsFree) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);  // earlier tests may have found one
    const std::string card = testing::TempDir() + "loudspeaker." + std::to_string(getpid());
    // SDL's disk driver makes the file when it opens the card, so a file that is there means an
    // open card. Resting and removing it lets the next call start afresh.
    auto isFound = [&](Speaker& speaker, int longest) {  // milliseconds
        const bool found = playsUntil(speaker, [&] { return std::filesystem::exists(card); }, longest);
        speaker.rest();
        std::filesystem::remove(card);
        return found;
    };
    SDL_setenv("SDL_AUDIODRIVER", "none", true);
    Speaker missing, inUse;
    EXPECT_FALSE(isFound(missing, 5));
    SDL_setenv("SDL_AUDIODRIVER", "disk", true);
    // A path below a directory that does not exist: the driver is there, but its card cannot be
    // opened.
    SDL_setenv("SDL_DISKAUDIOFILE", (card + "/in/use").c_str(), true);
    EXPECT_FALSE(isFound(inUse, 5));
    SDL_setenv("SDL_DISKAUDIOFILE", card.c_str(), true);
    EXPECT_TRUE(isFound(inUse, 5000));
    EXPECT_FALSE(isFound(missing, 100));
}

TEST_F(Sound, ACardThatIsPulledOutInPlayComesBack) {
    if (isSdl3Behind()) GTEST_SKIP();
    const std::string card = testing::TempDir() + "loudspeaker." + std::to_string(getpid());
    ASSERT_EQ(mkfifo(card.c_str(), 0600), 0);
    // Opened before the speaker, as opening a pipe to write waits for a reader; O_NONBLOCK spares
    // this end the same wait for a writer.
    const int plug = open(card.c_str(), O_RDONLY | O_NONBLOCK);
    // Writing to the pipe after close(plug) would otherwise end the whole process.
    signal(SIGPIPE, SIG_IGN);
    SDL_setenv("SDL_AUDIODRIVER", "disk", true);
    SDL_setenv("SDL_DISKAUDIOFILE", card.c_str(), true);
    Speaker speaker;
    char sound;
    EXPECT_TRUE(playsUntil(speaker, [&] { return read(plug, &sound, 1) == 1; }));
    // Takes the name away before the reader goes, so a file found under it later can only come
    // from a new opening.
    std::filesystem::remove(card);
    close(plug);
    EXPECT_TRUE(playsUntil(speaker, [&] { return std::filesystem::exists(card); }));
    std::filesystem::remove(card);
}

/// On a busy machine the sound card runs dry at times. That is no error, though the sound library takes it for one. But
/// a card that does nothing else has lost its server.
TEST_F(Sound, TheTerminalHearsNothingOfAGapAndACardWithNothingElseIsOpenedAnew) {
    const std::string card = testing::TempDir() + "loudspeaker." + std::to_string(getpid());
    SDL_setenv("SDL_AUDIODRIVER", "disk", true);
    SDL_setenv("SDL_DISKAUDIOFILE", card.c_str(), true);
    Speaker speaker;
    auto isOpen = [&] { return std::filesystem::exists(card); };
    ASSERT_TRUE(playsUntil(speaker, isOpen));

    void* library = dlopen("libasound.so.2", RTLD_LAZY);
    auto openCard = reinterpret_cast<int (*)(void**, const char*, int, int)>(dlsym(library, "snd_pcm_open"));
    auto goOn = reinterpret_cast<int (*)(void*, int, int)>(dlsym(library, "snd_pcm_recover"));
    auto closeCard = reinterpret_cast<int (*)(void*)>(dlsym(library, "snd_pcm_close"));
    void* dry;
    // The library's own card that swallows everything; the two zeros ask for playback and for
    // calls that wait.
    ASSERT_EQ(openCard(&dry, "null", 0, 0), 0);
    // -EPIPE is what a card returns when it has run dry. The false asks the library not to be
    // silent about it, so a message would reach the terminal unless something holds it back.
    auto runDry = [&](int times) {
        for (int i = 0; i < times; ++i) goOn(dry, -EPIPE, false);
    };
    std::filesystem::remove(card);
    testing::internal::CaptureStderr();
    runDry(1);
    EXPECT_FALSE(playsUntil(speaker, isOpen, 1500));
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    // A thousand recoveries in each turn of 5 ms look like a card that does nothing else.
    EXPECT_TRUE(playsUntil(speaker, [&] { return runDry(1000), isOpen(); }));
    closeCard(dry);
    std::filesystem::remove(card);
}

/// A pipe that nobody reads holds up who opens it, and a full one who writes. To wait for it would last until this test
/// is ended from outside. An earlier rest, from a card that answered, must not pass for one from this.
TEST_F(Sound, ADeadSoundSystemHoldsUpNeitherAPictureNorTheEnd) {
    if (isSdl3Behind()) GTEST_SKIP();
    const std::string pipe = testing::TempDir() + "loudspeaker." + std::to_string(getpid()), file = pipe + ".raw";
    SDL_setenv("SDL_AUDIODRIVER", "disk", true);
    signal(SIGPIPE, SIG_IGN);
    // With true the test holds the pipe open but does not read, so writing blocks once 4096 bytes
    // are in; with false nobody has it open, and the opening itself blocks.
    for (bool opens : {true, false}) {
        ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
        int end = opens ? open(pipe.c_str(), O_RDWR) : -1;
        if (opens) ASSERT_GT(fcntl(end, F_SETPIPE_SZ, 4096), 0) << "less than the thread writes at once";
        // One speaker lives through both turns: it plays into the file, rests, plays into the pipe
        // and is destroyed when the loop ends. That end must return although the thread is stuck.
        for (Speaker speaker; const std::string& card : {file, pipe}) {
            speaker.rest();
            SDL_setenv("SDL_DISKAUDIOFILE", card.c_str(), true);
            speaker.play(sounds().voices());
        }
        if (!opens) end = open(pipe.c_str(), O_RDONLY);
        std::filesystem::remove(pipe);
        close(end);  // wakes the sound thread: a process may not end while it holds its file
    }
    std::filesystem::remove(file);
}

/// It takes the call, and never says a word. The library alone would wait for half a minute.
TEST_F(Sound, ASoundServerThatHangsHoldsUpNothing) {
    sockaddr_un address{.sun_family = AF_UNIX};
    const std::string path = testing::TempDir() + "server." + std::to_string(getpid());
    path.copy(address.sun_path, sizeof address.sun_path - 1);
    const int listener = socket(AF_UNIX, SOCK_STREAM, 0);
    ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    ASSERT_EQ(listen(listener, 1), 0);
    SDL_setenv("SDL_AUDIODRIVER", "pulseaudio", true);
    setenv("PULSE_SERVER", ("unix:" + path).c_str(), true);
    const auto start = std::chrono::steady_clock::now();
    int call;
    {
        Speaker speaker;
        speaker.play(sounds().voices());
        // Blocks until the sound thread has connected, so what follows surely meets a call that
        // has been taken.
        call = accept(listener, nullptr, nullptr);
        std::this_thread::sleep_for(std::chrono::milliseconds(200));  // by then it only waits for an answer
        speaker.rest();                                               // wakes it, and the end must do so again
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    close(call);
    close(listener);
    std::filesystem::remove(path);
}

/// A server on this machine that listens, and answers only when told to.
class Requests : public testing::Test {
protected:
    Requests() {
        // No port is given, so the system picks a free one, and getsockname tells which for the
        // url.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
        listen(listener, 1);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/login";
        // Keeps a proxy set on the machine from getting in between.
        setenv("no_proxy", "127.0.0.1", 1);
    }
    ~Requests() override { close(listener); }

    void send(HttpRequest request) {
        // Emptied first, or await() would return the answer to the request before.
        response.reset();
        http().send(request, &game.world.root(), [this](const HttpResponse& answer) { response = answer; });
    }
    // Takes one connection and reads byte by byte until the request ends in endOfRequest, which
    // must be its last bytes: anything left unread may make the close reset the connection and
    // lose the answer.
    std::string serve(const std::string& endOfRequest, const std::string& answer) {
        int connection = accept(listener, nullptr, nullptr);
        std::string request;
        for (char letter; !request.ends_with(endOfRequest) && read(connection, &letter, 1) == 1;) request += letter;
        EXPECT_EQ(write(connection, answer.data(), answer.size()), ssize_t(answer.size()));
        close(connection);
        return request;
    }
    HttpResponse await() {
        // The sleep gives the network real time, which the game's clock does not wait for. value()
        // throws if no answer has come by the limit.
        game.playUntil([&] { return usleep(1000), response.has_value(); }, 300);
        return response.value();
    }

    TestGame game;
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    std::string url;
    std::optional<HttpResponse> response;
};

TEST_F(Requests, APostArrivesWholeAndItsAnswerComesInAFrame) {
    http().online = true;
    send({.url = url, .method = "POST", .headers = {{"Game", "7"}}, .body = "{\"a\":1}"});
    std::string request = serve("1}", "HTTP/1.1 403 No\r\nContent-Length: 4\r\n\r\nnope");
    EXPECT_THAT(request, testing::AllOf(testing::StartsWith("POST /login "), testing::HasSubstr("Game: 7\r\n")));
    EXPECT_FALSE(response);
    EXPECT_EQ(await().status, 403);
    EXPECT_EQ(response->body, "nope");
    EXPECT_FALSE(response->ok());
}

TEST_F(Requests, FailuresAreToldApart) {
    send({.url = url});
    EXPECT_EQ(await().outcome, HttpResponse::Outcome::unreachable) << "tests are offline";
    http().online = true;
    // The system completes the connection on the listener's behalf, but no one answers, so the 0.1
    // s run out.
    send({.url = url, .timeLimit = 0.1f});
    EXPECT_EQ(await().outcome, HttpResponse::Outcome::timedOut);
    send({.url = "file:///etc/passwd"});
    EXPECT_EQ(await().outcome, HttpResponse::Outcome::unreachable);
}

TEST_F(Requests, ADeadOwnerHearsNothing) {
    http().server = [](const HttpRequest&) { return HttpResponse{HttpResponse::Outcome::answered, 200}; };
    auto owner = std::make_unique<Node>();
    http().send({.url = url}, owner.get(), [](const HttpResponse&) { ADD_FAILURE(); });
    // Gone before any frame could deliver the answer. The request below runs the frames in which
    // it would have come.
    owner.reset();
    send({.url = url});
    EXPECT_TRUE(await().ok());
}

TEST(Services, OpenOnlyWebPagesAndRememberARefusalForGood) {
    TestGame game;
    DeviceServices& device = deviceServices();
    device.openUrl("file:///usr/bin/anything");
    device.openUrl("https://example.org");
    EXPECT_THAT(device.openedUrls, testing::ElementsAre("https://example.org"));

    std::vector<Permission> answers;
    device.permissions["storage"] = Permission::denied;
    // The first refusal is for good, so the second request gets the same answer though the player
    // would now grant it.
    for (Permission answer : {Permission::deniedForGood, Permission::granted}) {
        device.playerAnswers = answer;
        device.requestPermission("storage", &game.world.root(), [&](Permission got) { answers.push_back(got); });
        game.frames();
    }
    EXPECT_THAT(answers, testing::ElementsAre(Permission::deniedForGood, Permission::deniedForGood));
}
}
