/*
 * Plays music, effects and one voice through SDL_mixer. Audio passes its calls to Impl, whose
 * ready() opens the device when something is to be heard. A sound that is not decoded yet waits as
 * a Wish; a worker puts its samples into `decoded` under the mutex, and deliver() later moves them
 * into `sounds` and starts the wishes for that path. Music comes the same way as undecoded bytes,
 * marked with its track number so that a late answer for an earlier track is dropped. Wishes,
 * sounds and channels have no lock: Audio has to be called from one thread.
 */
#include "engine/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <atomic>
#include <mutex>

#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Loading.h"
#include "engine/Log.h"
#include "engine/Worker.h"

namespace engine {

namespace {

constexpr int kRate = 44100;
constexpr int kChannels = 48;              // sounds at the same time, the voice included
constexpr int kVoice = 0;                  // its channel
constexpr int kFrame = 2 * sizeof(float);  // bytes: what is mixed may be louder than the device
constexpr size_t kMostKept = 32 << 20;     // bytes of decoded sounds kept for the next time
// At 44100 frames of 8 bytes a second, these 8 MB are about 23 seconds.
constexpr size_t kLong = kMostKept / 4;    // bytes of one: its file may have been meant as music
constexpr int64_t kSameStart = 50000;      // microseconds
constexpr int64_t kBetweenTries = 1000000;

// What sounds together may be louder than the device can be. Then everything steps back at once and returns
// softly, instead of being cut off.
class Limiter {
public:
    void reset() { m_gain = 1; }
    // Both sides get the same gain, so the balance between them stays. A peak of 1.8 allows at
    // most 0.9 / 1.8 = 0.5 and takes effect in that very frame; below 0.9 the bound is 1. On the
    // way back each frame closes 1/8820 of the gap to 1, which makes the return take some tenths
    // of a second.
    void pass(float* samples, size_t frames) {
        constexpr float kLoudest = 0.9f, kReturn = 1 / (0.2f * kRate);
        for (float* end = samples + frames * 2; samples < end; samples += 2) {
            const float peak = std::max(std::abs(samples[0]), std::abs(samples[1]));
            m_gain = std::min(m_gain + (1 - m_gain) * kReturn, kLoudest / std::max(peak, kLoudest));
            samples[0] *= m_gain;
            samples[1] *= m_gain;
        }
    }

private:
    float m_gain = 1;
};

struct Sound {
    Mix_Chunk* chunk = nullptr;
    // A value of Impl::uses, not a time. It stays 0 for a sound that was decoded but never
    // started, so forget() frees such sounds first.
    uint64_t lastUse = 0;
};

// What a worker made of a file.
struct Decoded {
    std::string path;
    Mix_Chunk* chunk = nullptr;
    std::string error = {};
};

// Any thread, while the device is open.
Decoded decode(const std::string& path) {
    Decoded result{path};
    // The stream reads from these bytes without copying them, so they have to be held until it is
    // closed.
    std::shared_ptr<const std::string> file = Files::get().share(path);
    // Closed here, since the mixer forgets to for files of a few bytes.
    SDL_RWops* stream = file ? SDL_RWFromConstMem(file->data(), int(file->size())) : nullptr;
    if (stream) result.chunk = Mix_LoadWAV_RW(stream, 0);
    // SDL keeps its errors per thread, so the text has to be fetched here, where the decoding
    // failed, and travels with the result.
    if (!result.chunk) result.error = file ? Mix_GetError() : "it cannot be read";
    if (stream) SDL_RWclose(stream);
    // Less than one frame counts as a failure. resample() relies on this, since it computes with
    // the number of frames minus one.
    if (!result.chunk || result.chunk->alen >= kFrame) return result;
    Mix_FreeChunk(std::exchange(result.chunk, nullptr));
    result.error = "it is empty";
    return result;
}

// The same samples, played faster or slower.
Mix_Chunk* resample(const Mix_Chunk* chunk, float pitch) {
    size_t frames = chunk->alen / kFrame;
    // A pitch of 2 turns 44100 frames into 22050. With few frames and a high pitch this can be 0,
    // which is why the allocation below asks for one frame at least.
    size_t count = size_t(float(frames) / pitch);
    auto* samples = static_cast<float*>(SDL_malloc(std::max<size_t>(count, 1) * kFrame));
    if (!samples) return nullptr;
    const auto* source = reinterpret_cast<const float*>(chunk->abuf);
    for (size_t i = 0; i < count; ++i) {
        double at = double(i) * pitch;
        // Each new frame is blended from its two neighbours in the source. With a pitch of 1.5,
        // frame 3 lies at 4.5, halfway between frames 4 and 5. At the end both are held at the
        // last frame, so nothing is read behind the samples.
        size_t first = std::min(size_t(at), frames - 1), second = std::min(first + 1, frames - 1);
        float share = float(at - double(first));
        for (size_t side = 0; side < 2; ++side)
            samples[i * 2 + side] =
                source[first * 2 + side] * (1 - share) + source[second * 2 + side] * share;
    }
    Mix_Chunk* result = Mix_QuickLoad_RAW(reinterpret_cast<uint8_t*>(samples), uint32_t(count * kFrame));
    if (result)
        result->allocated = 1;  // the samples are freed with it
    else
        SDL_free(samples);
    return result;
}

}  // namespace

struct Audio::Impl {
    bool open = false;
    int64_t lastTry = 0;
    // Keeps the log to one line per outage; cleared when the device opens and by shutDown().
    bool hasComplained = false;
    std::atomic<bool> isLost{false};    // the device has gone
    std::atomic<bool> isSilent{false};  // nobody is there to listen
    Limiter limiter;
    float musicVolume = 1;
    float effectsVolume = 1;
    Mix_Music* music = nullptr;

    std::map<std::string, Sound> sounds;  // by full path
    std::set<std::string> reported;       // files that the log has named
    uint64_t uses = 0;
    struct Channel {
        int id = 0;
        float gain = 1;
        Mix_Chunk* own = nullptr;  // made for this one playing
    };
    // The index is the channel number of the mixer. An entry stays after its effect has ended, so
    // an id found here counts only together with Mix_Playing().
    Channel channels[kChannels];
    int lastId = 0;
    struct Start {
        int id = 0;
        int64_t time = 0;
    };
    // By the name the caller gave, not by the full path.
    std::map<std::string, Start> starts;  // the last one of each file

    // Sounds that are played as soon as they are decoded.
    struct Wish {
        int id = 0;  // 0: the voice
        std::string file;
        std::string path = {};
        bool loop = false;
        float pitch = 1, pan = 0, gain = 1;
        bool isPaused = false;
    };
    // Several may wait for the same path. They share one job of the reader and start together in
    // take().
    std::vector<Wish> wishes;

    // The music that is wanted. It lies in memory while it plays.
    struct Track {
        // Raised by stopMusic(), so that bytes read for an earlier track no longer match. It is at
        // least 1 when a file is read, which leaves 0 to mean that nothing has arrived.
        int number = 0;
        std::string file = {};
        bool loop = false;
        bool isComing = false;
        bool isPaused = false;
    } track;
    // The stream and the music read from these bytes, so they are released last.
    std::shared_ptr<const std::string> musicFile;
    SDL_RWops* musicStream = nullptr;

    Worker ahead, reader;  // for what may be needed, and for what is needed now
    // Set while close() waits for the workers: decoding jobs that have not begun return at once.
    std::atomic<bool> isStopping{false};
    std::mutex mutex;
    // By the workers, under the mutex.
    std::vector<Decoded> decoded;
    std::shared_ptr<const std::string> musicRead;
    int musicNumber = 0;  // of the track that was read

    // Plays what has become ready.
    void deliver() {
        std::vector<Decoded> ready;
        std::shared_ptr<const std::string> file;
        int number = 0;
        {
            // The results are only swapped out under the mutex. Starting sounds happens after it
            // is released, so the workers are not held up.
            std::lock_guard<std::mutex> guard(mutex);
            ready.swap(decoded);
            file.swap(musicRead);
            std::swap(number, musicNumber);
        }
        for (const Decoded& each : ready)
            take(each);
        if (number && number == track.number) startMusic(file);
    }

    // Takes over the chunk of `result`: it goes into `sounds` or is freed. Entries of `sounds`
    // therefore always have a chunk, which forget() and start() rely on.
    void take(const Decoded& result) {
        if (result.chunk && result.chunk->alen > kLong && reported.insert(result.path).second)
            log("%s: a sound of %u s takes %u MB; music is read while it plays", result.path.c_str(),
                result.chunk->alen / (kRate * kFrame), result.chunk->alen >> 20);
        const bool isKnown = sounds.count(result.path) > 0;
        // Both workers may have decoded the same file. The first chunk stays, since it may be
        // playing, and the second is freed.
        if (isKnown && result.chunk) Mix_FreeChunk(result.chunk);
        if (!isKnown && result.chunk) sounds[result.path].chunk = result.chunk;
        std::vector<Wish> later, now;
        for (Wish& wish : wishes)
            (wish.path == result.path ? now : later).push_back(std::move(wish));
        wishes = std::move(later);
        for (const Wish& wish : now) {
            // Asks the map, not the result: a failed second decoding does no harm when the sound
            // is already there.
            if (sounds.count(wish.path))
                start(wish);
            else
                report(wish.file, result.error.c_str());
        }
    }

    // The device is opened at the first sound. Without one everything goes on in silence, and later sounds
    // try again: then the music that should play begins as well.
    bool ready() {
        // The loss is only noted by noteLoss(), which may run on any thread. The closing is done
        // here, on the thread that owns the sounds.
        if (isLost) close();
        if (open) return true;
        const int64_t now = Clock::microseconds();
        // One try a second at most. The distance counts in both directions, so a clock that was
        // set far back does not block further tries.
        if (std::abs(now - lastTry) < kBetweenTries) return false;
        lastTry = now;
        isLost = false;
        const bool hasSystem = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
        // The 0 at the end forbids any change of the format. kFrame, the limiter and resample()
        // all count on stereo floats at kRate.
        open = hasSystem && Mix_OpenAudioDevice(kRate, AUDIO_F32SYS, 2, 1024, nullptr, 0) == 0;
        if (!open) {
            if (!std::exchange(hasComplained, true)) log("No sound: %s", SDL_GetError());
            if (hasSystem) SDL_QuitSubSystem(SDL_INIT_AUDIO);
            return false;
        }
        hasComplained = false;
        Mix_Init(MIX_INIT_OGG | MIX_INIT_MP3);
        // The library chooses its conversions at the first one: two workers at once could find none.
        SDL_AudioCVT conversion;
        SDL_BuildAudioCVT(&conversion, AUDIO_S16SYS, 1, kRate, AUDIO_F32SYS, 2, kRate);
        Mix_AllocateChannels(kChannels);
        // Keeps channel 0 out of the choice when start() asks for any free channel, so effects
        // cannot take the place of the voice.
        Mix_ReserveChannels(1);
        limiter.reset();
        // From here on the playing thread uses the limiter, so it is reset before.
        Mix_SetPostMix(finishMix, this);
        SDL_AddEventWatch(noteLoss, this);
        // Also brings back the music after a lost device, since close() leaves `track` as it is.
        // playMusic() has to know this, or the file would be read twice.
        if (!track.file.empty()) readMusic();
        return true;
    }

    // Ends all sounds. The music that should play is remembered.
    void close() {
        if (!open) return;
        // Decoding needs the open device, so both workers have to be done before anything is taken
        // down.
        isStopping = true;
        ahead.finish();
        reader.finish();
        isStopping = false;
        // Cleared before deliver(), which then starts no sound but still collects the last chunks
        // into `sounds`, where they are freed below.
        wishes.clear();
        deliver();
        freeMusic();
        Mix_HaltChannel(-1);
        for (auto& entry : sounds)
            Mix_FreeChunk(entry.second.chunk);
        sounds.clear();
        for (Channel& channel : channels)
            dropOwn(channel);
        SDL_DelEventWatch(noteLoss, this);
        Mix_CloseAudio();
        Mix_Quit();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        open = false;
    }

    // On the thread that plays.
    static void finishMix(void* data, uint8_t* stream, int size) {
        auto* impl = static_cast<Impl*>(data);
        // Effects and voice run on unheard in the meantime, while holdMusic() pauses the music.
        if (impl->isSilent)
            std::fill(stream, stream + size, uint8_t(0));
        else
            impl->limiter.pass(reinterpret_cast<float*>(stream), size_t(size / kFrame));
    }

    // On any thread.
    static int noteLoss(void* data, SDL_Event* event) {
        // Only sets a flag, because closing from here could happen on a foreign thread. An open
        // device never has the id 0.
        const SDL_AudioDeviceEvent& device = event->adevice;
        if (event->type == SDL_AUDIODEVICEREMOVED && !device.iscapture && device.which != 0)
            static_cast<Impl*>(data)->isLost = true;
        return 0;
    }

    // Names a file that cannot be played, once.
    void report(const std::string& file, const char* cause) {
        if (reported.insert(file).second) log("%s: cannot be played, %s", file.c_str(), cause);
    }

    // Needs the open device. Starts the sound at once if it is decoded, otherwise leaves a wish
    // for deliver().
    void play(Wish wish) {
        wish.path = Files::get().fullPath(wish.file);
        if (wish.path.empty()) return report(wish.file, "there is no such file");
        // A worker may have finished this very file since the last call; then it need not wait.
        deliver();
        if (sounds.count(wish.path)) return start(wish);
        auto isSame = [&](const Wish& other) { return other.path == wish.path; };
        // Has to be asked before the new wish is added, or it would find itself and nobody would
        // read the file.
        if (std::none_of(wishes.begin(), wishes.end(), isSame)) {
            reader.add([this, path = wish.path] {
                if (isStopping) return;
                // Decoded before the mutex is taken, so deliver() never waits for a whole file.
                Decoded sound = decode(path);
                std::lock_guard<std::mutex> guard(mutex);
                decoded.push_back(std::move(sound));
            });
        }
        wishes.push_back(std::move(wish));
        if (!mayWait()) return;
        reader.finish();
        deliver();
    }

    // The path has to be in `sounds`: the lookup would otherwise add an entry without a chunk.
    void start(const Wish& wish) {
        Sound& sound = sounds[wish.path];
        sound.lastUse = ++uses;
        Mix_Chunk* chunk = sound.chunk;
        // Room is made here, after the use was counted. The sound about to play is spared,
        // although it is on no channel yet.
        forget(wish.path);
        // Pitch, pan, gain and the volume of effects do not apply to the voice. A voice still
        // playing on this channel is replaced.
        if (wish.id == 0) {
            Mix_PlayChannel(kVoice, chunk, 0);
            return;
        }
        // A pitch of 0 or less plays the sound unchanged, as does a failed allocation in
        // resample().
        const bool isChanged = wish.pitch > 0 && wish.pitch != 1;
        Mix_Chunk* own = isChanged ? resample(chunk, std::clamp(wish.pitch, 0.1f, 10.0f)) : nullptr;
        int index = Mix_PlayChannel(-1, own ? own : chunk, wish.loop ? -1 : 0);
        if (index < 0) {  // all channels are busy: one sound more would not be heard anyway
            if (own) Mix_FreeChunk(own);
            return;
        }
        Channel& channel = channels[index];
        // The mixer gave this channel out as free, so the changed samples of its previous effect
        // are no longer heard. They were kept until now.
        dropOwn(channel);
        channel = {wish.id, std::clamp(wish.gain, 0.0f, 1.0f), own};
        Mix_Volume(index, int(channel.gain * effectsVolume * MIX_MAX_VOLUME));
        const float pan = std::clamp(wish.pan, -1.0f, 1.0f);
        // The side away from the sound gets quieter, the other stays full: a pan of 0.5 gives 127
        // on the left and 255 on the right.
        Mix_SetPanning(index, uint8_t(255 * std::min(1 - pan, 1.0f)), uint8_t(255 * std::min(1 + pan, 1.0f)));
        if (wish.isPaused) Mix_Pause(index);
    }

    // Of the sounds that are not decoded yet; null when there is none.
    Wish* findWish(int id) {
        for (Wish& wish : wishes)
            if (wish.id == id) return &wish;
        return nullptr;
    }

    // The decoding itself is not called off; its result is still kept in `sounds` for the next
    // time.
    void dropWishes(const std::function<bool(const Wish&)>& isMeant) {
        wishes.erase(std::remove_if(wishes.begin(), wishes.end(), isMeant), wishes.end());
    }

    // A null `file` means that reading failed. Whatever was created before an error is left for
    // freeMusic().
    void startMusic(const std::shared_ptr<const std::string>& file) {
        musicFile = file;
        track.isComing = false;
        // By its content, whatever the file is called.
        musicStream = file ? SDL_RWFromConstMem(file->data(), int(file->size())) : nullptr;
        if (musicStream) music = Mix_LoadMUS_RW(musicStream, 0);
        if (!music || Mix_PlayMusic(music, track.loop ? -1 : 0) != 0)
            return report(track.file, file ? Mix_GetError() : "it cannot be read");
        Mix_VolumeMusic(int(musicVolume * MIX_MAX_VOLUME));
        // The track may have been paused, or the game silenced, while the file was still being
        // read.
        holdMusic();
    }

    void readMusic() {
        track.isComing = true;
        // Path and number are copied into the job, since `track` may be another one when it runs.
        reader.add([this, path = Files::get().fullPath(track.file), number = track.number] {
            std::shared_ptr<const std::string> content = Files::get().share(path);
            std::lock_guard<std::mutex> guard(mutex);
            musicRead = std::move(content);
            musicNumber = number;
        });
        if (!mayWait()) return;
        reader.finish();
        deliver();
    }

    void holdMusic() {
        // Two separate reasons to pause: ending one must not start the music while the other still
        // holds.
        if (track.isPaused || isSilent)
            Mix_PauseMusic();
        else
            Mix_ResumeMusic();
    }

    // Frees the sounds that were not played for the longest time.
    void forget(const std::string& wanted) {
        size_t size = 0;
        for (const auto& entry : sounds)
            size += entry.second.chunk->alen;
        while (size > kMostKept) {
            auto oldest = sounds.end();
            for (auto it = sounds.begin(); it != sounds.end(); ++it) {
                // Freeing a chunk stops the channels that play it, so those are passed over,
                // paused ones included. If nothing else is left, the sounds stay above the limit.
                if (it->first == wanted || isPlaying(it->second.chunk)) continue;
                if (oldest == sounds.end() || it->second.lastUse < oldest->second.lastUse) oldest = it;
            }
            if (oldest == sounds.end()) return;
            size -= oldest->second.chunk->alen;
            Mix_FreeChunk(oldest->second.chunk);
            sounds.erase(oldest);
        }
    }

    static bool isPlaying(const Mix_Chunk* chunk) {
        // Mix_GetChunk() still answers the last chunk of a channel that has ended, hence the
        // question whether it plays.
        for (int channel = 0; channel < kChannels; ++channel)
            if (Mix_Playing(channel) && Mix_GetChunk(channel) == chunk) return true;
        return false;
    }

    // The channel on which an effect still plays, or -1.
    int find(int id) const {
        for (int channel = kVoice + 1; open && channel < kChannels; ++channel)
            if (channels[channel].id == id && Mix_Playing(channel)) return channel;
        return -1;
    }

    void dropOwn(Channel& channel) {
        if (channel.own) Mix_FreeChunk(std::exchange(channel.own, nullptr));
    }

    void stopMusic() {
        // Everything but the number goes back to its defaults, the pause too.
        track = {track.number + 1};
        freeMusic();
    }

    void freeMusic() {
        // The order matters: the music reads from the stream, and the stream from the bytes of
        // `musicFile`.
        if (music) Mix_HaltMusic();
        if (music) Mix_FreeMusic(std::exchange(music, nullptr));
        if (musicStream) SDL_RWclose(std::exchange(musicStream, nullptr));
        musicFile = nullptr;
    }
};

Audio& Audio::get() {
    static auto* audio = new Audio;  // shutDown() closes the device, not the end of the program
    return *audio;
}

Audio::Audio() : m_impl(new Impl) {}
Audio::~Audio() {
    shutDown();
    delete m_impl;
}

void Audio::playMusic(const std::string& file, bool loop) {
    m_impl->stopMusic();
    if (Files::get().fullPath(file).empty()) return m_impl->report(file, "there is no such file");
    // Asked before ready(), which reads the track itself when it opens the device. If that fails,
    // the track stays set and begins with a later sound that succeeds.
    const bool wasOpen = m_impl->open && !m_impl->isLost;
    m_impl->track = {m_impl->track.number, file, loop};
    if (m_impl->ready() && wasOpen) m_impl->readMusic();
}

void Audio::stopMusic() {
    m_impl->stopMusic();
}

void Audio::pauseMusic() {
    m_impl->track.isPaused = true;
    if (m_impl->open) m_impl->holdMusic();
}

void Audio::resumeMusic() {
    m_impl->track.isPaused = false;
    if (m_impl->open) m_impl->holdMusic();
}

bool Audio::isMusicPlaying() const {
    if (!m_impl->open || m_impl->track.isPaused) return false;
    // A track that is still being read counts as playing, so a caller does not take the wait for
    // its end.
    return m_impl->track.isComing || (m_impl->music && Mix_PlayingMusic());
}

void Audio::setMusicVolume(float volume) {
    m_impl->musicVolume = std::clamp(volume, 0.0f, 1.0f);
    if (m_impl->open) Mix_VolumeMusic(int(m_impl->musicVolume * MIX_MAX_VOLUME));
}

float Audio::getMusicVolume() const {
    return m_impl->musicVolume;
}

int Audio::playEffect(const std::string& file, bool loop, float pitch, float pan, float gain) {
    const int64_t now = Clock::microseconds();
    const Impl::Start last = m_impl->starts[file];
    // Only a real start sets the time. With calls at 0, 30 and 60 ms the second answers the first
    // id, and the third starts anew. A first one that has ended or is paused does not hold back
    // the next.
    if (!loop && std::abs(now - last.time) < kSameStart && isEffectPlaying(last.id)) return last.id;
    // Runs from 1 to 1000000 and then begins at 1 again. It never gives 0, which marks the voice.
    int id = m_impl->lastId = m_impl->lastId % 1000000 + 1;
    if (!loop) m_impl->starts[file] = {id, now};
    if (m_impl->ready()) m_impl->play({id, file, "", loop, pitch, pan, gain});
    return id;
}

void Audio::stopEffect(int id) {
    // An effect is either still a wish or already on a channel, so both places are looked at; the
    // same goes for pausing and resuming.
    m_impl->dropWishes([id](const Impl::Wish& wish) { return wish.id == id; });
    int channel = m_impl->find(id);
    if (channel >= 0) Mix_HaltChannel(channel);
}

void Audio::pauseEffect(int id) {
    if (Impl::Wish* wish = m_impl->findWish(id)) wish->isPaused = true;
    int channel = m_impl->find(id);
    if (channel >= 0) Mix_Pause(channel);
}

void Audio::resumeEffect(int id) {
    if (Impl::Wish* wish = m_impl->findWish(id)) wish->isPaused = false;
    int channel = m_impl->find(id);
    if (channel >= 0) Mix_Resume(channel);
}

bool Audio::isEffectPlaying(int id) const {
    if (const Impl::Wish* wish = m_impl->findWish(id)) return !wish->isPaused;
    int channel = m_impl->find(id);
    return channel >= 0 && !Mix_Paused(channel);
}

void Audio::stopAllEffects() {
    m_impl->dropWishes([](const Impl::Wish& wish) { return wish.id != 0; });
    for (int channel = kVoice + 1; m_impl->open && channel < kChannels; ++channel)
        Mix_HaltChannel(channel);
}

void Audio::pauseAllEffects() {
    for (Impl::Wish& wish : m_impl->wishes)
        wish.isPaused = wish.id != 0;
    for (int channel = kVoice + 1; m_impl->open && channel < kChannels; ++channel)
        Mix_Pause(channel);
}

void Audio::resumeAllEffects() {
    for (Impl::Wish& wish : m_impl->wishes)
        wish.isPaused = false;
    for (int channel = kVoice + 1; m_impl->open && channel < kChannels; ++channel)
        Mix_Resume(channel);
}

void Audio::setEffectsVolume(float volume) {
    m_impl->effectsVolume = std::clamp(volume, 0.0f, 1.0f);
    // The gain of each effect was kept for this: a gain of 0.5 and a volume of 0.5 give 32 of 128.
    for (int channel = kVoice + 1; m_impl->open && channel < kChannels; ++channel)
        Mix_Volume(channel, int(m_impl->channels[channel].gain * m_impl->effectsVolume * MIX_MAX_VOLUME));
}

void Audio::decodeAhead(const std::vector<std::string>& files) {
    if (Clock::isScripted() || !m_impl->ready()) return;  // its frames take no time
    // Counts the bytes decoded for this call. The jobs share it, and it lives until the last of
    // them is gone.
    auto size = std::make_shared<size_t>(0);
    for (const std::string& file : files) {
        std::string path = Files::get().fullPath(file);
        if (path.empty() || m_impl->sounds.count(path)) continue;
        m_impl->ahead.add([impl = m_impl, path, size] {
            // Checked before a file, not after: with 15 MB done, one of 5 MB is still decoded, and
            // at 20 MB the rest is left out. Half of what may be kept remains for other sounds.
            if (impl->isStopping || *size > kMostKept / 2) return;
            Decoded sound = decode(path);
            if (sound.chunk) *size += sound.chunk->alen;
            std::lock_guard<std::mutex> guard(impl->mutex);
            impl->decoded.push_back(std::move(sound));
        });
    }
}

void Audio::playVoice(const std::string& file) {
    if (!m_impl->ready()) return;
    // Also drops a voice that is still waiting, which would otherwise start later and cut off this
    // one.
    stopVoice();
    m_impl->play({0, file});
}

void Audio::stopVoice() {
    m_impl->dropWishes([](const Impl::Wish& wish) { return wish.id == 0; });
    if (m_impl->open) Mix_HaltChannel(kVoice);
}

void Audio::deliver() {
    if (m_impl->open) m_impl->deliver();
}

void Audio::setSilent(bool silent) {
    if (m_impl->isSilent.exchange(silent) != silent && m_impl->open) m_impl->holdMusic();
}

// The next sound opens the device again.
void Audio::shutDown() {
    // Before close(), so that the track is forgotten and does not begin again when the device is
    // next opened.
    m_impl->stopMusic();
    m_impl->close();
    m_impl->lastTry = 0;
    m_impl->hasComplained = false;
}

}  // namespace engine
