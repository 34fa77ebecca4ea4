#include "engine/audio/Speaker.h"

#include <SDL.h>

#include "engine/audio/Synth.h"
#include "engine/core/Log.h"

namespace Engine {

static constexpr size_t kMostVoices = 48;

Speaker::~Speaker() {
    if (!_device) return;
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
        static_cast<Speaker*>(self)->Mix({reinterpret_cast<float*>(out), size / sizeof(float)});
    };
    _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!_device) {
        Log::Info(std::string("No sound: ") + SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    SDL_PauseAudioDevice(_device, 0);
    return true;
}

void Speaker::Pause(bool paused) { SDL_PauseAudioDevice(_device, paused); }

uint64_t Speaker::Play(Samples samples, AudioBus bus, bool loop) {
    std::scoped_lock hold(_lock);
    if (_voices.size() >= kMostVoices) {
        auto oldest = std::find_if(_voices.begin(), _voices.end(), [](const Voice& v) { return !v.loop; });
        if (oldest == _voices.end()) return 0;
        _voices.erase(oldest);
    }
    _voices.push_back({++_last, std::move(samples), 0, bus, loop, false, 1});
    return _last;
}

void Speaker::Stop(uint64_t sound) {
    std::scoped_lock hold(_lock);
    for (Voice& voice : _voices)
        if (voice.id == sound) voice.ending = true;
}

void Speaker::SetVolume(AudioBus bus, float volume) {
    std::scoped_lock hold(_lock);
    _volumes[static_cast<size_t>(bus)] = std::clamp(volume, 0.0f, 1.0f);
}

void Speaker::Mix(std::span<float> out) {
    static constexpr float kFade = 1.0f / (0.15f * kSampleRate);
    std::fill(out.begin(), out.end(), 0.0f);
    std::scoped_lock hold(_lock);
    for (Voice& voice : _voices) {
        const float volume = _volumes[static_cast<size_t>(voice.bus)];
        for (float& sample : out) {
            if (voice.at == voice.samples->size()) {
                if (!voice.loop) voice.level = 0;
                voice.at = 0;
            }
            if (voice.ending) voice.level = std::max(0.0f, voice.level - kFade);
            if (voice.level == 0) break;
            sample += (*voice.samples)[voice.at++] * volume * voice.level;
        }
    }
    std::erase_if(_voices, [](const Voice& voice) { return voice.level == 0; });
    for (float& sample : out) sample = std::clamp(sample, -1.0f, 1.0f);
}

}  // namespace Engine
