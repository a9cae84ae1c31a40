#include "engine/Audio.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <chrono>
#include <thread>

#include "engine/Clock.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Loading.h"
#include "tests/TestPaths.h"
#include "tests/engine/LogLines.h"
#include "tests/engine/Tone.h"

using namespace engine;

namespace {

const std::string kFolder = std::string(testpaths::kOutput) + "/audio/";

struct AudioTest : testing::Test {
    Audio& audio = Audio::get();

    void SetUp() override {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        Files::makeFolder(kFolder);
        Files::get().alsoReadFrom(kFolder);
        writeTone(kFolder + "short.wav", 60);
        writeTone(kFolder + "long.wav", 2000);
        Files::write(kFolder + "broken.ogg", "OggS and nothing more");
    }
    void TearDown() override {
        audio.shutDown();
        audio.setMusicVolume(1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
    }
};

// Keeps in a file what would be heard.
struct Heard {
    const std::string file = kFolder + "heard";

    Heard() {
        Files::write(file, "");
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    }
    ~Heard() { unsetenv("SDL_DISKAUDIOFILE"); }

    // Of the last moments, 0 in silence.
    float loudest(size_t frames = 2048) const {
        const std::string all = Files::get().read(file).value_or("");
        std::vector<float> samples(all.size() / sizeof(float));
        if (samples.empty()) return 0;  // the device has only just been opened
        std::memcpy(samples.data(), all.data(), samples.size() * sizeof(float));
        float result = 0;
        for (size_t i = samples.size() - std::min(samples.size(), frames * 2); i < samples.size(); ++i)
            result = std::max(result, std::abs(samples[i]));
        return result;
    }
};

bool soon(const std::function<bool()>& condition) {
    for (int i = 0; i < 200 && !condition(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return condition();
}

}  // namespace

TEST_F(AudioTest, MusicKeepsItsVolumeAndEnds) {
    audio.setMusicVolume(0.25f);
    audio.playMusic(kFolder + "long.wav", true);
    EXPECT_TRUE(audio.isMusicPlaying());
    audio.pauseMusic();
    EXPECT_FALSE(audio.isMusicPlaying());
    audio.resumeMusic();
    EXPECT_TRUE(audio.isMusicPlaying());
    audio.stopMusic();
    EXPECT_FALSE(audio.isMusicPlaying());
    // Tunes keep their names when they are stored in another way.
    writeTone(kFolder + "tune.mp3", 60);
    audio.playMusic(kFolder + "tune.mp3", false);
    EXPECT_EQ(audio.getMusicVolume(), 0.25f);
    EXPECT_TRUE(audio.isMusicPlaying());
    EXPECT_TRUE(soon([&] { return !audio.isMusicPlaying(); }));
}

TEST_F(AudioTest, EffectsHaveIdsWhetherTheyPlayOrNot) {
    LogLines log;
    int sound = audio.playEffect(kFolder + "long.wav", true, 1.5f, -0.5f, 0.5f);
    int missing = audio.playEffect(kFolder + "none.wav");
    int broken = audio.playEffect(kFolder + "broken.ogg");
    EXPECT_TRUE(sound > 0 && missing > 0 && broken > 0);
    EXPECT_TRUE(sound != missing && missing != broken);
    for (int i = 0; i < 100; ++i)  // more than there are channels
        audio.playEffect(kFolder + (i % 2 ? "none.wav" : "short.wav"), false, i % 4 ? 1 : 2);
    audio.playVoice(kFolder + "short.wav");
    audio.playVoice(kFolder + "broken.ogg");
    ASSERT_EQ(log.lines.size(), 2u);  // one for each file, however often it is asked for
    EXPECT_TRUE(log.contain("none.wav") && log.contain("broken.ogg"));
    for (int id : {sound, missing, 12345678}) {
        audio.pauseEffect(id);
        audio.resumeEffect(id);
        audio.stopEffect(id);
    }
    audio.pauseAllEffects();
    audio.resumeAllEffects();
    audio.stopAllEffects();
    audio.stopVoice();
}

// Whoever plays a sound does not care how far the worker is, and neither does the end of the game.
TEST_F(AudioTest, SoundsAreDecodedAhead) {
    LogLines log;
    const std::vector<std::string> all = {kFolder + "short.wav", kFolder + "none.wav", kFolder + "broken.ogg",
                                          kFolder + "long.wav"};
    for (int milliseconds : {0, 0, 1, 3, 10, 100}) {
        audio.decodeAhead(all);
        audio.playEffect(all[0]);
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
        int sound = audio.playEffect(kFolder + "long.wav");
        EXPECT_TRUE(audio.isEffectPlaying(sound));
        audio.decodeAhead(all);
        audio.shutDown();
    }
    EXPECT_EQ(log.lines.size(), 0u);

    // Music in the place of a click plays, and the log names it.
    writeTone(kFolder + "song.wav", 30000);
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(audio.isEffectPlaying(audio.playEffect(kFolder + "song.wav")));
    EXPECT_EQ(log.count("song.wav: a sound of 30 s takes 10 MB"), 1);
    EXPECT_EQ(log.lines.size(), 1u);
}

// While a player watches, a worker reads what is to be heard. Until then it counts as playing, and can be
// paused and stopped.
TEST_F(AudioTest, SoundsFollowWhenAPlayerWatches) {
    Files::write(kFolder + "damaged.ogg", "OggS");
    letPicturesFollow();
    LogLines log;
    audio.playMusic(kFolder + "damaged.ogg", true);
    audio.playMusic(kFolder + "long.wav", true);
    audio.pauseMusic();
    EXPECT_FALSE(audio.isMusicPlaying());
    int sound = audio.playEffect(kFolder + "long.wav", true),
        paused = audio.playEffect(kFolder + "long.wav", true);
    int stopped = audio.playEffect(kFolder + "long.wav", true),
        broken = audio.playEffect(kFolder + "damaged.ogg");
    EXPECT_TRUE(audio.isEffectPlaying(sound) && audio.isEffectPlaying(stopped));
    audio.pauseEffect(paused);
    audio.stopEffect(stopped);
    // The last one that was asked for; what can't be played is silent.
    EXPECT_TRUE(soon([&] {
        audio.deliver();
        return !audio.isEffectPlaying(broken);
    }));
    EXPECT_TRUE(audio.isEffectPlaying(sound));
    EXPECT_FALSE(audio.isEffectPlaying(paused) || audio.isEffectPlaying(stopped) ||
                 audio.isEffectPlaying(broken));
    EXPECT_FALSE(audio.isMusicPlaying());
    audio.resumeEffect(paused);
    audio.resumeMusic();
    EXPECT_TRUE(audio.isEffectPlaying(paused) && audio.isMusicPlaying());
    EXPECT_EQ(log.lines.size(), 1u);  // the broken effect; the broken music was no longer wanted
    audio.playMusic(kFolder + "damaged.ogg", true);
    audio.playEffect(kFolder + "short.wav");
    audio.shutDown();  // in the middle of it
    letPicturesFollow(false);
}

TEST_F(AudioTest, WithoutADeviceEverythingGoesOn) {
    audio.shutDown();
    setenv("SDL_AUDIODRIVER", "no such driver", 1);
    LogLines log;
    audio.playMusic(kFolder + "long.wav", true);
    EXPECT_FALSE(audio.isMusicPlaying());
    EXPECT_GT(audio.playEffect(kFolder + "short.wav"), 0);
    audio.setEffectsVolume(0.5f);
    audio.playVoice(kFolder + "short.wav");
    audio.stopAllEffects();
    EXPECT_EQ(log.lines.size(), 1u);
    // It is there now.
    const Driver player;
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    audio.playEffect(kFolder + "short.wav");
    EXPECT_TRUE(audio.isMusicPlaying());
}

TEST_F(AudioTest, ManySoundsAreNotCutOff) {
    const Heard heard;
    std::vector<std::string> files;
    for (int i = 0; i < 12; ++i)  // a quarter of what the device can do, each
        writeTone(files.emplace_back(kFolder + "tone" + std::to_string(i) + ".wav"), 300);
    for (int round = 0; round < 2;
         ++round) {  // the first one reads them, the second one starts them together
        audio.stopAllEffects();
        for (const std::string& file : files)
            audio.playEffect(file);
    }
    EXPECT_TRUE(soon([&] { return heard.loudest() > 0.5f; }));
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    audio.shutDown();
    EXPECT_LT(heard.loudest(44100), 0.91f);
}

TEST_F(AudioTest, ADeviceThatGoesIsReplacedWithTheNextSound) {
    const Driver player;  // its clock stands still
    const Heard heard;
    setenv("SDL_DISKAUDIOFILE", "/dev/full", 1);  // takes nothing
    audio.playMusic(kFolder + "long.wav", true);
    setenv("SDL_DISKAUDIOFILE", heard.file.c_str(), 1);
    EXPECT_TRUE(soon([&] {
        Clock::advance(2);
        audio.playEffect(kFolder + "none.wav");
        return heard.loudest() > 0.1f;
    }));
    EXPECT_TRUE(audio.isMusicPlaying());
}

TEST_F(AudioTest, AHiddenWindowIsSilent) {
    Driver player;
    ASSERT_TRUE(Director::get().openView("test"));
    const Heard heard;
    audio.playMusic(kFolder + "long.wav", true);
    player.frames();
    EXPECT_TRUE(soon([&] { return heard.loudest() > 0.1f; }));
    SDL_HideWindow(SDL_GL_GetCurrentWindow());
    player.frames();
    EXPECT_TRUE(soon([&] { return heard.loudest() == 0; }));
    SDL_ShowWindow(SDL_GL_GetCurrentWindow());
    player.frames();
    EXPECT_TRUE(soon([&] { return heard.loudest() > 0.1f; }));
}
