#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Singleton.h"

// Everything the player hears: one piece of music at a time, short effects by category, and the voices of
// stories. His two mute switches are kept on the device.
class SoundSystem : public vestra_win::Singleton<SoundSystem> {
public:
    // What an effect belongs to. One that loops keeps others of its category silent.
    enum Category { kInterface = 1, kBattle = 3, kReward = 4, kStory = 5 };

    bool Init();
    void Tick();
    void Destroy();

    // Music loops. Asking for the piece that plays already does not start it anew.
    void PlayBackgroundMusic(const std::string& file);
    void StopBackgroundMusic();
    bool IsBackgroundMusicPlaying() const;
    const std::string& GetBackgroundMusic() const { return m_music; }  // the file; empty: silence
    void SetBackgroundMusicVolume(float volume);  // 0 to 1
    float GetBackgroundMusicVolume() const;
    void MuteBackgroundMusic(bool mute);
    bool IsBackgroundMusicMute() const;
    // Ends at volume 0, where it stays until somebody sets or recovers it.
    void FadeoutBackgroundMusic(float seconds);
    void RecordBackgroundMusic() { m_recordedVolume = GetBackgroundMusicVolume(); }  // the volume
    void RecoverBackgroundMusic();

    // Answers an id for StopEffctByID, or -1 when nothing is played. An effect is cut after one to two
    // seconds, a story's after twenty, unless it loops.
    int PlayEffect(int category, const std::string& file, bool loop = false);
    void StopEffect(int category);
    void StopEffctByID(int soundId);
    void MuteEffectSound(bool mute);
    bool IsEffectSoundMute() const;
    void PauseAllEffectSound();  // those that loop; the others end
    void ResumeAllEffectSound();

    // A line of a story, by its id in the sound table; it ends the line before.
    void PlayStoryEffect(int soundId);
    void ProvideSoundFiles(std::function<std::string(int soundId)> fileOf) { m_fileOf = std::move(fileOf); }

    void OnEnterBackgroundEventHandler();
    void OnEnterForegroundEventHandler();

private:
    struct Effect {
        int category;
        std::string file;
        int soundId;          // whoever plays it knows it by this
        long long startTime;  // in seconds
        bool loop;
        int playing = soundId;  // another one once the game has been in the background
    };
    bool IsCanPlay(int category);
    void forget(const std::function<bool(const Effect&)>& isMeant);  // and stops them

    float m_releaseInterval = 1.5f;
    float m_storyReleaseInterval = 20;
    size_t m_limit = 18;
    std::string m_music;
    std::vector<Effect> m_effects;  // oldest first
    float m_recordedVolume = 1;
    float m_fadeStep = 0;  // per frame; 0: no fade
    std::function<std::string(int)> m_fileOf;
};
