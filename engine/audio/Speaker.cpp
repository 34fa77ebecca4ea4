/*
 * Mixes tones and recordings into one channel of floats for the sound device. Play, Stop and
 * SetVolume change lists and levels under a lock, and Mix, on the device's thread, holds the same
 * lock for its whole run. Mix adds the voices, lets the room echo them, adds the recordings dry
 * and bends the sum below 1. The count of mixed samples is the clock for all times, so time stands
 * still when nobody calls Mix.
 */
#include "engine/audio/Speaker.h"

#include <SDL.h>

#include "engine/core/Log.h"

namespace Engine {

// Bounds voices and recordings each; beyond it the one added first is cut off without a fade.
static constexpr size_t kMostVoices = 64;

Speaker::~Speaker() {
    if (!_device) return;
    // The callback holds a bare pointer to this object, so the device must close before the lists
    // and the lock are gone.
    SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool Speaker::Open() {
    if (_device) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        Log::Info(std::string("No sound: ") + SDL_GetError());
        return false;
    }
    SDL_AudioSpec wanted{};
    wanted.freq = kSampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 1;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* out, int size) {
        // SDL gives the size in bytes: 4096 bytes are 1024 samples, or 32 milliseconds.
        static_cast<Speaker*>(self)->Mix({reinterpret_cast<float*>(out), size / sizeof(float)});
    };
    _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!_device) {
        Log::Info(std::string("No sound: ") + SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    // SDL opens a device paused; without this the callback would not run.
    SDL_PauseAudioDevice(_device, 0);
    return true;
}

void Speaker::Pause(bool paused) { SDL_PauseAudioDevice(_device, paused); }

double Speaker::Time() {
    std::scoped_lock hold(_lock);
    return static_cast<double>(_mixed) / kSampleRate;
}

void Speaker::Play(const Tone& tone, AudioBus bus, float level, double at, uint64_t owner) {
    std::scoped_lock hold(_lock);
    if (_voices.size() >= kMostVoices) _voices.erase(_voices.begin());
    _voices.push_back({owner, static_cast<uint64_t>(at * kSampleRate), Stroke(tone), bus, level, 0});
}

void Speaker::Play(std::vector<float> recording, AudioBus bus, double at, uint64_t owner) {
    std::scoped_lock hold(_lock);
    if (_recordings.size() >= kMostVoices) _recordings.erase(_recordings.begin());
    // Signed, since a piece may have begun before time 0. If one ends at sample 64000 and the next
    // is due at 2.05 seconds, or 65600, the 1600 between are less than 3200, so it begins at
    // 64000.
    auto begins = static_cast<int64_t>(at * kSampleRate);
    for (const Recording& before : _recordings)
        if (before.owner == owner && std::abs(begins - int64_t(before.End())) < kSampleRate / 10)
            begins = int64_t(before.End());
    if (begins < 0)
        recording.erase(recording.begin(), recording.begin() + std::min(-begins, int64_t(recording.size())));
    _recordings.push_back({owner, uint64_t(std::max<int64_t>(begins, 0)), std::move(recording), bus});
}

void Speaker::Stop(uint64_t owner) {
    static constexpr float kSeconds = 0.4f;
    std::scoped_lock hold(_lock);
    std::erase_if(_voices, [&](const Voice& voice) { return voice.owner == owner && voice.begins > _mixed; });
    // The fade is taken off once a block: 32 / 12800 is a 400th of the level, so 400 blocks, or
    // 0.4 seconds, reach zero.
    for (Voice& voice : _voices)
        if (voice.owner == owner) voice.fade = voice.level * Stroke::kBlock / (kSeconds * kSampleRate);
    std::erase_if(_recordings, [&](const Recording& recording) {
        return recording.owner == owner && recording.begins > _mixed;
    });
    for (Recording& recording : _recordings) {
        if (recording.owner != owner) continue;
        static constexpr size_t kFade = kSampleRate / 50;
        // Cannot wrap below zero, since recordings that begin later were erased above. It may
        // exceed the size when the recording is already over; then nothing is left to fade.
        const size_t heard = _mixed - recording.begins;
        recording.samples.resize(std::min(recording.samples.size(), heard + kFade));
        for (size_t i = heard; i < recording.samples.size(); ++i)
            recording.samples[i] *= 1 - float(i - heard) / kFade;
        // Frees it from its owner, so that a new piece does not attach itself to this cut end.
        recording.owner = 0;
    }
}

void Speaker::SetVolume(AudioBus bus, float volume) {
    std::scoped_lock hold(_lock);
    _volumes[static_cast<size_t>(bus)] = std::clamp(volume, 0.0f, 1.0f);
}

// Four walls, each of which hears the others.
float Speaker::Echoes(float dry) {
    static constexpr float kKept = 0.7f, kDark = 0.5f;
    float sum = 0;
    // Reads all four walls before any is written, because each needs the sum. Taking off half the
    // sum keeps the energy: 1, 0, 0, 0 becomes 0.5, -0.5, -0.5, -0.5. Only kKept and the darkening
    // let the echo die.
    for (Echo& echo : _room) {
        echo.dark += (echo.samples[echo.at] - echo.dark) * kDark;
        sum += echo.dark;
    }
    for (Echo& echo : _room) {
        echo.samples[echo.at] = dry + kKept * (echo.dark - sum / 2);
        echo.at = (echo.at + 1) % echo.samples.size();
    }
    return sum;
}

// Below 1, and the same below 0.6.
static float Limited(float sample) {
    // The curve leaves 0.6 with slope 1, so there is no kink; a sample of 1 becomes about 0.905.
    const float over = std::abs(sample) - 0.6f;
    return over <= 0 ? sample : std::copysign(0.6f + 0.4f * std::tanh(over / 0.4f), sample);
}

void Speaker::Mix(std::span<float> out) {
    static constexpr float kRoom = 0.08f;
    std::fill(out.begin(), out.end(), 0.0f);
    std::scoped_lock hold(_lock);
    while (!out.empty()) {
        const auto block = out.first(std::min(out.size(), Stroke::kBlock));
        for (Voice& voice : _voices) {
            // Voices begin on a block's edge, up to 31 samples late. One whose time has passed
            // still plays from its start, while a late recording skips what was missed.
            if (voice.begins > _mixed) continue;
            voice.stroke.Add(block, voice.level * _volumes[static_cast<size_t>(voice.bus)]);
            voice.level -= voice.fade;
        }
        std::erase_if(_voices, [](const Voice& voice) { return voice.level <= 0 || voice.stroke.Over(); });
        for (float& sample : block) sample += kRoom * Echoes(sample);
        for (const Recording& recording : _recordings)
            for (size_t i = 0; i < block.size(); ++i)
                if (const uint64_t at = _mixed + i; at >= recording.begins && at < recording.End())
                    block[i] += recording.samples[at - recording.begins] *
                                _volumes[static_cast<size_t>(recording.bus)];
        for (float& sample : block) sample = Limited(sample);
        _mixed += block.size();
        // Ended recordings stay for a tenth of a second, so that Play can still join the next
        // piece to their end.
        std::erase_if(_recordings, [&](const Recording& recording) {
            return recording.End() + kSampleRate / 10 < _mixed;
        });
        out = out.subspan(block.size());
    }
}

}  // namespace Engine
