#include "systems/SoundSystem.h"

#include "engine/Audio.h"
#include "engine/Config.h"
#include "systems/LoggerSystem.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"

using engine::Audio;

bool SoundSystem::Init() {
    const engine::Config& config = engine::Config::get();
    m_releaseInterval = config.getFloat("EffectReleaseInterval", 1.5f);
    m_storyReleaseInterval = config.getFloat("StoryEffectReleaseInterval", 20);
    m_limit = size_t(std::max(config.getInt("MaxEffectSound", 18), 1));
    LoggerSystem::LogInfo("Init SoundSystem Success\n");
    return true;
}

void SoundSystem::Tick() {
    long long now = TimeSystem::GetCurrentSecond();
    forget([&](const Effect& effect) {
        float limit = effect.category == kStory ? m_storyReleaseInterval : m_releaseInterval;
        return !effect.loop && float(now - effect.startTime) >= limit;
    });
    if (m_fadeStep <= 0) return;
    float volume = GetBackgroundMusicVolume() - m_fadeStep;
    if (volume <= 0) m_fadeStep = 0;
    SetBackgroundMusicVolume(std::max(volume, 0.0f));
}

void SoundSystem::Destroy() {
    m_effects.clear();
    m_music.clear();
    Audio::get().shutDown();
    LoggerSystem::LogInfo("Destroy SoundSystem Success\n");
}

// Music

void SoundSystem::PlayBackgroundMusic(const std::string& file) {
    if (file == m_music) return;
    m_music = file;
    Audio::get().playMusic(file, true);
    if (IsBackgroundMusicMute()) Audio::get().pauseMusic();
}

void SoundSystem::StopBackgroundMusic() {
    m_music.clear();
    Audio::get().stopMusic();
}

bool SoundSystem::IsBackgroundMusicPlaying() const {
    return Audio::get().isMusicPlaying();
}

void SoundSystem::SetBackgroundMusicVolume(float volume) {
    Audio::get().setMusicVolume(volume);
}

float SoundSystem::GetBackgroundMusicVolume() const {
    return Audio::get().getMusicVolume();
}

void SoundSystem::MuteBackgroundMusic(bool mute) {
    if (mute)
        Audio::get().pauseMusic();
    else
        Audio::get().resumeMusic();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kMusicMute, mute);
}

bool SoundSystem::IsBackgroundMusicMute() const {
    return VariableSystem::m_pMySelf->GetVariable(SettingKey::kMusicMute);
}

void SoundSystem::FadeoutBackgroundMusic(float seconds) {
    if (IsBackgroundMusicMute()) return;
    int frames = std::max(int(seconds * float(TimeSystem::GetFPS())), 1);
    m_fadeStep = GetBackgroundMusicVolume() / float(frames);
}

void SoundSystem::RecoverBackgroundMusic() {
    if (IsBackgroundMusicMute()) return;
    m_fadeStep = 0;
    SetBackgroundMusicVolume(m_recordedVolume);
}

// Effects

bool SoundSystem::IsCanPlay(int category) {
    if (IsEffectSoundMute()) return false;
    while (m_effects.size() > m_limit) {
        Audio::get().stopEffect(m_effects.front().playing);
        m_effects.erase(m_effects.begin());
    }
    return std::none_of(m_effects.begin(), m_effects.end(),
                        [=](const Effect& effect) { return effect.loop && effect.category == category; });
}

int SoundSystem::PlayEffect(int category, const std::string& file, bool loop) {
    if (file.empty() || !IsCanPlay(category)) return -1;
    const int soundId = Audio::get().playEffect(file, loop);
    const long long now = TimeSystem::GetCurrentSecond();
    // Together with another that has just begun, it is one sound.
    auto same = std::find_if(m_effects.begin(), m_effects.end(),
                             [=](const Effect& effect) { return effect.playing == soundId; });
    if (same != m_effects.end())
        same->startTime = now;
    else
        m_effects.push_back({category, file, soundId, now, loop});
    return soundId;
}

void SoundSystem::forget(const std::function<bool(const Effect&)>& isMeant) {
    auto end = std::remove_if(m_effects.begin(), m_effects.end(), [&](const Effect& effect) {
        if (!isMeant(effect)) return false;
        Audio::get().stopEffect(effect.playing);
        return true;
    });
    m_effects.erase(end, m_effects.end());
}

void SoundSystem::StopEffect(int category) {
    forget([=](const Effect& effect) { return effect.category == category; });
}

void SoundSystem::StopEffctByID(int soundId) {
    forget([=](const Effect& effect) { return effect.soundId == soundId; });
}

void SoundSystem::PauseAllEffectSound() {
    forget([](const Effect& effect) { return !effect.loop; });
    for (const Effect& effect : m_effects)
        Audio::get().pauseEffect(effect.playing);
}

void SoundSystem::ResumeAllEffectSound() {
    for (const Effect& effect : m_effects)
        Audio::get().resumeEffect(effect.playing);
}

void SoundSystem::MuteEffectSound(bool mute) {
    if (mute)
        PauseAllEffectSound();
    else
        ResumeAllEffectSound();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kEffectMute, mute);
}

bool SoundSystem::IsEffectSoundMute() const {
    return VariableSystem::m_pMySelf->GetVariable(SettingKey::kEffectMute);
}

void SoundSystem::PlayStoryEffect(int soundId) {
    std::string file = m_fileOf ? m_fileOf(soundId) : "";
    if (!file.empty()) Audio::get().playVoice(file);
}

// The phone

void SoundSystem::OnEnterBackgroundEventHandler() {
    forget([](const Effect& effect) { return !effect.loop; });
    for (const Effect& effect : m_effects)
        Audio::get().stopEffect(effect.playing);
    Audio::get().stopVoice();
    if (!m_music.empty()) Audio::get().pauseMusic();
}

void SoundSystem::OnEnterForegroundEventHandler() {
    for (Effect& effect : m_effects) {
        effect.playing = Audio::get().playEffect(effect.file, true);
        if (IsEffectSoundMute()) Audio::get().pauseEffect(effect.playing);
    }
    if (!m_music.empty() && !IsBackgroundMusicMute()) Audio::get().resumeMusic();
}
