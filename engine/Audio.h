#pragma once

#include <string>
#include <vector>

namespace engine {

// Music, effects and one voice. A missing or damaged file is one log line; everything goes on without sound.
// A device that is missing, or goes, is looked for again with later sounds.
class Audio {
public:
    static Audio& get();

    void playMusic(const std::string& file, bool loop);
    void stopMusic();  // and forgets the file
    void pauseMusic();
    void resumeMusic();
    bool isMusicPlaying() const;
    // 0 to 1; outlives the track.
    void setMusicVolume(float volume);
    float getMusicVolume() const;

    // Answers an id for the other operations, also for a file that cannot be played; ids may come again. What
    // hits many at once is heard once: a second start within 50 ms answers the first one's id, unless it
    // loops.
    int playEffect(const std::string& file, bool loop = false, float pitch = 1, float pan = 0,
                   float gain = 1);
    void stopEffect(int id);
    void pauseEffect(int id);
    void resumeEffect(int id);
    bool isEffectPlaying(int id) const;  // false also while it is paused
    void stopAllEffects();
    void pauseAllEffects();
    void resumeAllEffects();
    void setEffectsVolume(float volume);

    // Has a worker decode effects and voices, as many as memory is kept for. The others are decoded when they
    // are played, and heard some frames later.
    void decodeAhead(const std::vector<std::string>& files);

    // One voice at a time.
    void playVoice(const std::string& file);
    void stopVoice();

    // Called by the director: plays what a worker has read meanwhile.
    void deliver();
    // And this while nobody sees the game. Music goes on from where it was.
    void setSilent(bool silent);

    void shutDown();

private:
    Audio();
    ~Audio();
    struct Impl;
    Impl* m_impl;
};

}  // namespace engine
