#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/text/EnumNames.h"

namespace Engine {

NAMED_ENUM(AudioBus, uint8_t, Sfx, Music)

// Mixes the running sounds for the sound device.
class Speaker {
public:
    using Samples = std::shared_ptr<const std::vector<float>>;

    ~Speaker();
    bool Open();  // false without a sound device
    void Pause(bool paused);

    uint64_t Play(Samples samples, AudioBus bus, bool loop);
    void Stop(uint64_t sound);  // fades out
    void SetVolume(AudioBus bus, float volume);

    // The next samples; the device calls it from its own thread.
    void Mix(std::span<float> out);

private:
    struct Voice {
        uint64_t id;
        Samples samples;
        size_t at;
        AudioBus bus;
        bool loop, ending;
        float level;
    };
    std::mutex _lock;
    std::vector<Voice> _voices;
    std::array<float, 2> _volumes{1, 1};
    uint64_t _last = 0;
    uint32_t _device = 0;
};

}  // namespace Engine
