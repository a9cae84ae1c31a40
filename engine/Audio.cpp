#include "engine/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <atomic>
#include <mutex>
#include <thread>

#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace engine {

namespace {

constexpr int kRate = 44100;
constexpr int kChannels = 48;           // sounds at the same time, the voice included
constexpr int kVoice = 0;               // its channel
constexpr size_t kMostKept = 16 << 20;  // bytes of decoded sounds kept for the next time

struct Sound {
    Mix_Chunk* chunk = nullptr;
    uint64_t lastUse = 0;
};

// What the device plays.
struct Samples {
    std::string path;
    uint8_t* bytes = nullptr;  // SDL's
    uint32_t size = 0;
};

// A wave file; no bytes on failure. Any thread: this has nothing to do with the mixer, which has no locks.
Samples decode(const std::string& path) {
    SDL_AudioSpec spec;
    SDL_AudioCVT converter;
    Samples file;
    if (!SDL_LoadWAV(path.c_str(), &spec, &file.bytes, &file.size)) return {};
    int conversion =
        SDL_BuildAudioCVT(&converter, spec.format, spec.channels, spec.freq, AUDIO_S16SYS, 2, kRate);
    Samples result;
    if (conversion == 0) {
        std::swap(result, file);
    } else if (conversion > 0 && size_t(file.size) * size_t(converter.len_mult) < 4 * kMostKept) {
        const uint32_t frame = SDL_AUDIO_BITSIZE(spec.format) / 8 * spec.channels;
        converter.len = int(file.size - file.size % frame);
        converter.buf = static_cast<uint8_t*>(SDL_malloc(size_t(converter.len) * size_t(converter.len_mult)));
        if (converter.buf) std::memcpy(converter.buf, file.bytes, size_t(converter.len));
        if (converter.buf && SDL_ConvertAudio(&converter) == 0)
            result = {"", converter.buf, uint32_t(converter.len_cvt)};
        else
            SDL_free(converter.buf);
    }
    SDL_FreeWAV(file.bytes);
    result.path = path;
    return result;
}

// The same samples, played faster or slower.
Mix_Chunk* resample(const Mix_Chunk* chunk, float pitch) {
    size_t frames = chunk->alen / 4;  // two channels of 16 bits
    size_t count = size_t(float(frames) / pitch);
    auto* samples = static_cast<int16_t*>(SDL_malloc(std::max<size_t>(count, 1) * 4));
    if (!samples) return nullptr;
    const auto* source = reinterpret_cast<const int16_t*>(chunk->abuf);
    for (size_t i = 0; i < count; ++i) {
        double at = double(i) * pitch;
        size_t first = std::min(size_t(at), frames - 1), second = std::min(first + 1, frames - 1);
        double share = at - double(first);
        for (size_t side = 0; side < 2; ++side)
            samples[i * 2 + side] =
                int16_t(source[first * 2 + side] * (1 - share) + source[second * 2 + side] * share);
    }
    Mix_Chunk* result = Mix_QuickLoad_RAW(reinterpret_cast<uint8_t*>(samples), uint32_t(count * 4));
    if (result)
        result->allocated = 1;  // the samples are freed with it
    else
        SDL_free(samples);
    return result;
}

}  // namespace

struct Audio::Impl {
    bool open = false;
    bool tried = false;
    float musicVolume = 1;
    float effectsVolume = 1;
    Mix_Music* music = nullptr;

    std::map<std::string, Sound> sounds;  // by full path
    std::set<std::string> reported;       // files that could not be played
    uint64_t uses = 0;
    struct Channel {
        int id = 0;
        float gain = 1;
        Mix_Chunk* own = nullptr;  // made for this one playing
    };
    Channel channels[kChannels];
    int lastId = 0;

    std::thread worker;
    std::atomic<bool> isStopping{false};
    std::mutex mutex;
    std::vector<Samples> decoded;  // by the worker, under the mutex

    void decodeAll(const std::vector<std::string>& paths) {
        size_t size = 0;
        for (const std::string& path : paths) {
            if (isStopping || size > kMostKept / 2) break;
            Samples sound = decode(path);
            if (!sound.bytes) continue;
            size += sound.size;
            std::lock_guard<std::mutex> guard(mutex);
            decoded.push_back(std::move(sound));
        }
        SDL_TLSCleanup();  // its messages for this thread
    }

    void stopDecoding() {
        isStopping = true;
        if (worker.joinable()) worker.join();
        isStopping = false;
    }

    void takeDecoded() {
        std::vector<Samples> ready;
        {
            std::lock_guard<std::mutex> guard(mutex);
            ready.swap(decoded);
        }
        for (const Samples& each : ready) {
            const bool isNew = each.size >= 4 && !sounds.count(each.path);
            Mix_Chunk* chunk = isNew ? Mix_QuickLoad_RAW(each.bytes, each.size) : nullptr;
            if (chunk) {
                chunk->allocated = 1;  // the samples are freed with it
                sounds[each.path].chunk = chunk;
            } else {
                SDL_free(each.bytes);
            }
        }
    }

    // The device is opened at the first sound. Without one everything goes on in silence.
    bool ready() {
        if (tried) return open;
        tried = true;
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 ||
            Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) {
            log("No sound: %s", SDL_GetError());
            return false;
        }
        Mix_Init(MIX_INIT_OGG | MIX_INIT_MP3);
        Mix_AllocateChannels(kChannels);
        Mix_ReserveChannels(1);
        open = true;
        return true;
    }

    // Names a file that cannot be played, once.
    void report(const std::string& file, const char* cause) {
        if (reported.insert(file).second) log("%s: cannot be played, %s", file.c_str(), cause);
    }

    Mix_Chunk* load(const std::string& file) {
        std::string path = Files::get().fullPath(file);
        if (path.empty()) {
            report(file, "there is no such file");
            return nullptr;
        }
        takeDecoded();
        Sound& sound = sounds[path];
        sound.lastUse = ++uses;
        if (!sound.chunk) sound.chunk = Mix_LoadWAV(path.c_str());
        if (!sound.chunk || sound.chunk->alen < 4) {
            report(file, sound.chunk ? "it is empty" : Mix_GetError());
            if (sound.chunk) Mix_FreeChunk(sound.chunk);
            sounds.erase(path);
            return nullptr;
        }
        Mix_Chunk* chunk = sound.chunk;
        forget(path);
        return chunk;
    }

    // Frees the sounds that were not played for the longest time.
    void forget(const std::string& wanted) {
        size_t size = 0;
        for (const auto& entry : sounds)
            size += entry.second.chunk->alen;
        while (size > kMostKept) {
            auto oldest = sounds.end();
            for (auto it = sounds.begin(); it != sounds.end(); ++it) {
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
        if (!music) return;
        Mix_HaltMusic();
        Mix_FreeMusic(std::exchange(music, nullptr));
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
    if (!m_impl->ready()) return;
    m_impl->stopMusic();
    std::string path = Files::get().fullPath(file);
    if (path.empty()) return m_impl->report(file, "there is no such file");
    // By its content, whatever the file is called.
    SDL_RWops* content = SDL_RWFromFile(path.c_str(), "rb");
    m_impl->music = content ? Mix_LoadMUS_RW(content, 1) : nullptr;
    if (!m_impl->music || Mix_PlayMusic(m_impl->music, loop ? -1 : 0) != 0)
        return m_impl->report(file, Mix_GetError());
    setMusicVolume(m_impl->musicVolume);
}

void Audio::stopMusic() {
    m_impl->stopMusic();
}

void Audio::pauseMusic() {
    if (m_impl->open) Mix_PauseMusic();
}

void Audio::resumeMusic() {
    if (m_impl->open) Mix_ResumeMusic();
}

bool Audio::isMusicPlaying() const {
    return m_impl->music && Mix_PlayingMusic() && !Mix_PausedMusic();
}

void Audio::setMusicVolume(float volume) {
    m_impl->musicVolume = std::clamp(volume, 0.0f, 1.0f);
    if (m_impl->open) Mix_VolumeMusic(int(m_impl->musicVolume * MIX_MAX_VOLUME));
}

float Audio::getMusicVolume() const {
    return m_impl->musicVolume;
}

int Audio::playEffect(const std::string& file, bool loop, float pitch, float pan, float gain) {
    int id = m_impl->lastId = m_impl->lastId % 1000000 + 1;
    if (!m_impl->ready()) return id;
    Mix_Chunk* chunk = m_impl->load(file);
    if (!chunk) return id;
    Mix_Chunk* own = pitch > 0 && pitch != 1 ? resample(chunk, std::clamp(pitch, 0.1f, 10.0f)) : nullptr;
    int index = Mix_PlayChannel(-1, own ? own : chunk, loop ? -1 : 0);
    if (index < 0) {  // all channels are busy: one sound more would not be heard anyway
        if (own) Mix_FreeChunk(own);
        return id;
    }
    Impl::Channel& channel = m_impl->channels[index];
    m_impl->dropOwn(channel);
    channel = {id, std::clamp(gain, 0.0f, 1.0f), own};
    Mix_Volume(index, int(channel.gain * m_impl->effectsVolume * MIX_MAX_VOLUME));
    pan = std::clamp(pan, -1.0f, 1.0f);
    Mix_SetPanning(index, uint8_t(255 * std::min(1 - pan, 1.0f)), uint8_t(255 * std::min(1 + pan, 1.0f)));
    return id;
}

void Audio::stopEffect(int id) {
    int channel = m_impl->find(id);
    if (channel >= 0) Mix_HaltChannel(channel);
}

void Audio::pauseEffect(int id) {
    int channel = m_impl->find(id);
    if (channel >= 0) Mix_Pause(channel);
}

void Audio::resumeEffect(int id) {
    int channel = m_impl->find(id);
    if (channel >= 0) Mix_Resume(channel);
}

bool Audio::isEffectPlaying(int id) const {
    int channel = m_impl->find(id);
    return channel >= 0 && !Mix_Paused(channel);
}

void Audio::stopAllEffects() {
    for (int channel = kVoice + 1; m_impl->open && channel < kChannels; ++channel)
        Mix_HaltChannel(channel);
}

void Audio::pauseAllEffects() {
    for (int channel = kVoice + 1; m_impl->open && channel < kChannels; ++channel)
        Mix_Pause(channel);
}

void Audio::resumeAllEffects() {
    for (int channel = kVoice + 1; m_impl->open && channel < kChannels; ++channel)
        Mix_Resume(channel);
}

void Audio::setEffectsVolume(float volume) {
    m_impl->effectsVolume = std::clamp(volume, 0.0f, 1.0f);
    for (int channel = kVoice + 1; m_impl->open && channel < kChannels; ++channel)
        Mix_Volume(channel, int(m_impl->channels[channel].gain * m_impl->effectsVolume * MIX_MAX_VOLUME));
}

float Audio::getEffectsVolume() const {
    return m_impl->effectsVolume;
}

void Audio::decodeAhead(const std::vector<std::string>& files) {
    if (Clock::isScripted()) return;  // its frames take no time
    std::vector<std::string> paths;
    for (const std::string& file : files) {
        std::string path = Files::get().fullPath(file);
        if (!path.empty() && !m_impl->sounds.count(path)) paths.push_back(std::move(path));
    }
    if (paths.empty() || !m_impl->ready()) return;
    m_impl->stopDecoding();
    m_impl->worker = std::thread([this, paths = std::move(paths)] { m_impl->decodeAll(paths); });
}

void Audio::playVoice(const std::string& file) {
    if (!m_impl->ready()) return;
    Mix_HaltChannel(kVoice);
    Mix_Chunk* chunk = m_impl->load(file);
    if (chunk) Mix_PlayChannel(kVoice, chunk, 0);
}

void Audio::stopVoice() {
    if (m_impl->open) Mix_HaltChannel(kVoice);
}

// The next sound opens the device again.
void Audio::shutDown() {
    if (m_impl->open) {
        m_impl->stopDecoding();
        m_impl->takeDecoded();
        m_impl->stopMusic();
        Mix_HaltChannel(-1);
        for (auto& entry : m_impl->sounds)
            Mix_FreeChunk(entry.second.chunk);
        m_impl->sounds.clear();
        for (Impl::Channel& channel : m_impl->channels)
            m_impl->dropOwn(channel);
        Mix_CloseAudio();
        Mix_Quit();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    m_impl->open = m_impl->tried = false;
}

}  // namespace engine
