/*
 * Plays two long tones through the sound system and asks the audio engine, by the id each effect
 * was given, whether it can still be heard. Time passes only through frames: wait() runs them and
 * ticks the system after each one. The tests cover how effects are cut, merged or refused by
 * category, and how music and loops come through muting, fading and a stay in the background.
 */
#include "systems/SoundSystem.h"

#include <gtest/gtest.h>

#include "engine/Audio.h"
#include "engine/Config.h"
#include "engine/Driver.h"
#include "systems/SettingKeys.h"
#include "tests/TestPaths.h"
#include "tests/engine/Tone.h"

using engine::Audio;

namespace {

struct SoundTest : testing::Test {
    std::string folder = std::string(testpaths::kOutput) + "/sound/";
    // Both paths are built from folder, which therefore has to be declared before them.
    std::string tone = folder + "tone.wav", music = folder + "music.wav";
    engine::Driver player;  // its frames move the clock
    VariableSystem settings;
    SoundSystem sounds;

    SoundTest() {
        engine::Files::makeFolder(folder);
        engine::Files::get().setWritablePath(folder);
        writeTone(tone, 20000);  // longer than any test: nothing here ends by itself
        writeTone(music, 20000);
        settings.SetVariable(SettingKey::kMusicMute, false);
        settings.SetVariable(SettingKey::kEffectMute, false);
        // The tests start from a known volume; MutedMusicWaitsUntilItIsWanted expects to read this
        // 1 again.
        Audio::get().setMusicVolume(1);
        // The same 30 frames a second that wait() reckons with.
        engine::Config::get().set("FPS", "30");
        sounds.Init();
    }
    ~SoundTest() override { sounds.Destroy(); }

    // Half a second is int(0.5 * 30) = 15 rounds of one frame and one Tick. Parts of a frame are
    // dropped, so less than a thirtieth of a second does not wait at all.
    void wait(float seconds) {
        for (int i = int(seconds * 30); i > 0; --i) {
            player.frames();
            sounds.Tick();
        }
    }
    static bool plays(int id) { return Audio::get().isEffectPlaying(id); }
};

}  // namespace

// The checks fall at 0.9, 2.1 and 20.2 seconds: the interface effect ends between the first two,
// the story effect between the last two, and the loop goes on until it is stopped by its id.
TEST_F(SoundTest, EffectsAreCutAfterTheirTime) {
    int click = sounds.PlayEffect(SoundSystem::kInterface, tone);
    int story = sounds.PlayEffect(SoundSystem::kStory, music);
    int fire = sounds.PlayEffect(SoundSystem::kBattle, tone, true);
    wait(0.9f);
    EXPECT_TRUE(plays(click));
    wait(1.2f);  // the clock counts whole seconds
    EXPECT_FALSE(plays(click));
    EXPECT_TRUE(plays(story));
    wait(18.1f);
    EXPECT_FALSE(plays(story));
    EXPECT_TRUE(plays(fire));
    sounds.StopEffctByID(fire);
    EXPECT_FALSE(plays(fire));
}

TEST_F(SoundTest, TooManyEffectsEndTheOldest) {
    std::vector<int> ids;
    for (int i = 0; i < 20; ++i) {
        ids.push_back(sounds.PlayEffect(SoundSystem::kInterface, tone));
        // Without frames in between, the same sound in the same category would be answered with
        // the id it already has, as ABlowOnManyIsOneSound shows.
        player.frames(2);
    }
    EXPECT_FALSE(plays(ids[0]));
    for (int i = 1; i < 20; ++i)
        EXPECT_TRUE(plays(ids[size_t(i)])) << i;
}

TEST_F(SoundTest, ABlowOnManyIsOneSound) {
    const int horn = sounds.PlayEffect(SoundSystem::kBattle, music);
    const int blow = sounds.PlayEffect(SoundSystem::kBattle, tone);
    // All within one frame, so each call answers the id of the blow that is already playing. The
    // 30 repeats must not count as new effects, or they would push out the horn.
    for (int i = 0; i < 30; ++i)
        EXPECT_EQ(sounds.PlayEffect(SoundSystem::kBattle, tone), blow);
    EXPECT_TRUE(plays(horn));
    // Two frames later the same sound is a new effect with an id of its own.
    player.frames(2);
    EXPECT_NE(sounds.PlayEffect(SoundSystem::kBattle, tone), blow);
}

TEST_F(SoundTest, ALoopKeepsItsCategoryForItself) {
    int fire = sounds.PlayEffect(SoundSystem::kBattle, tone, true);
    // -1 means that nothing was started. The loop blocks its own category only: the interface
    // effect below plays, and so does a battle effect once the loop is stopped.
    EXPECT_EQ(sounds.PlayEffect(SoundSystem::kBattle, tone), -1);
    EXPECT_TRUE(plays(sounds.PlayEffect(SoundSystem::kInterface, tone)));
    sounds.StopEffect(SoundSystem::kBattle);
    EXPECT_FALSE(plays(fire));
    EXPECT_TRUE(plays(sounds.PlayEffect(SoundSystem::kBattle, tone)));
    EXPECT_EQ(sounds.PlayEffect(SoundSystem::kReward, ""), -1);
}

TEST_F(SoundTest, MutedEffectsAreNotPlayedAndLoopsWait) {
    int fire = sounds.PlayEffect(SoundSystem::kBattle, tone, true);
    int click = sounds.PlayEffect(SoundSystem::kInterface, tone);
    sounds.MuteEffectSound(true);
    EXPECT_FALSE(plays(fire) || plays(click));
    // An effect asked for while muted is refused, not kept for later. After unmuting, the loop is
    // back under its old id, but the click is not.
    EXPECT_EQ(sounds.PlayEffect(SoundSystem::kInterface, tone), -1);
    sounds.MuteEffectSound(false);
    EXPECT_TRUE(plays(fire));
    EXPECT_FALSE(plays(click));
}

TEST_F(SoundTest, MusicFadesAndComesBack) {
    sounds.PlayBackgroundMusic(music);
    sounds.SetBackgroundMusicVolume(0.9f);
    // The volume is recorded before the fade changes it; 0.9 is what the recovery has to return
    // to.
    sounds.RecordBackgroundMusic();
    sounds.FadeoutBackgroundMusic(1);
    wait(0.5f);
    // Halfway through a fade of one second, 0.9 has come down to 0.45.
    EXPECT_NEAR(sounds.GetBackgroundMusicVolume(), 0.45f, 0.001f);
    wait(1);
    EXPECT_EQ(sounds.GetBackgroundMusicVolume(), 0);
    // Faded music is silent but still playing, so it can be brought back without starting it
    // again.
    EXPECT_TRUE(sounds.IsBackgroundMusicPlaying());
    // The first round recovers from silence, the second breaks into a fade after 0.2 of its 1
    // second, at about 0.9 * 0.8 = 0.72. Both must end at exactly 0.9.
    for (bool isUnderWay : {false, true}) {
        if (isUnderWay) sounds.FadeoutBackgroundMusic(1);
        wait(0.2f);
        sounds.RecoverBackgroundMusic();
        wait(1);
        EXPECT_EQ(sounds.GetBackgroundMusicVolume(), 0.9f);
    }
}

TEST_F(SoundTest, MutedMusicWaitsUntilItIsWanted) {
    sounds.MuteBackgroundMusic(true);
    // The request is remembered although nothing is heard: unmuting below starts this music
    // without another call.
    sounds.PlayBackgroundMusic(music);
    EXPECT_FALSE(sounds.IsBackgroundMusicPlaying());
    // Coming back from the background must not start music that is muted.
    sounds.OnEnterBackgroundEventHandler();
    sounds.OnEnterForegroundEventHandler();
    EXPECT_FALSE(sounds.IsBackgroundMusicPlaying());
    // There is nothing to fade here, so the volume has to stay at 1. Otherwise the music would be
    // silent when it is unmuted.
    sounds.FadeoutBackgroundMusic(0.1f);
    wait(0.2f);
    EXPECT_EQ(sounds.GetBackgroundMusicVolume(), 1);
    sounds.MuteBackgroundMusic(false);
    EXPECT_TRUE(sounds.IsBackgroundMusicPlaying());
    sounds.StopBackgroundMusic();
    EXPECT_FALSE(sounds.IsBackgroundMusicPlaying());
    sounds.PlayBackgroundMusic(music);
    EXPECT_TRUE(sounds.IsBackgroundMusicPlaying());
}

TEST_F(SoundTest, TheBackgroundIsSilentAndLoopsComeBack) {
    sounds.PlayBackgroundMusic(music);
    int fire = sounds.PlayEffect(SoundSystem::kBattle, tone, true);
    // Of the three sounds only this one does not come back: it is neither music nor a loop.
    int click = sounds.PlayEffect(SoundSystem::kInterface, tone);
    sounds.OnEnterBackgroundEventHandler();
    EXPECT_FALSE(sounds.IsBackgroundMusicPlaying() || plays(fire) || plays(click));
    sounds.OnEnterForegroundEventHandler();
    EXPECT_TRUE(sounds.IsBackgroundMusicPlaying());
    EXPECT_FALSE(plays(click));
    EXPECT_EQ(sounds.PlayEffect(SoundSystem::kBattle, tone), -1);  // the loop is there again
    sounds.StopEffctByID(fire);  // who has started it can end it
    EXPECT_TRUE(plays(sounds.PlayEffect(SoundSystem::kBattle, tone)));
}
