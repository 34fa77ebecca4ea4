#pragma once

#include <array>
#include <cstdint>
#include <mutex>

#include "engine/audio/Synth.h"

namespace Engine {

NAMED_ENUM(AudioBus, uint8_t, Sfx, Music)

// Plays tones on the sound device, in a small room.
class Speaker {
public:
    ~Speaker();
    bool Open();  // false without a sound device
    void Pause(bool paused);

    // Seconds that were mixed so far.
    double Time();
    // At a time, which may have passed. What has one owner stops together.
    void Play(const Tone& tone, AudioBus bus, float level, double at, uint64_t owner);
    // What comes within a tenth of a second of the owner's last recording follows that without a gap.
    void Play(std::vector<float> recording, AudioBus bus, double at, uint64_t owner);
    void Stop(uint64_t owner);  // fades out
    void SetVolume(AudioBus bus, float volume);

    // The next samples; the device calls it from its own thread.
    void Mix(std::span<float> out);

private:
    struct Voice {
        uint64_t owner, begins;  // in samples
        Stroke stroke;
        AudioBus bus;
        float level, fade;
    };
    struct Recording {
        uint64_t owner, begins;
        std::vector<float> samples;
        AudioBus bus;
        uint64_t End() const { return begins + samples.size(); }
    };
    // A sound that comes back from a wall, again and again.
    struct Echo {
        explicit Echo(size_t way) : samples(way) {}
        std::vector<float> samples;  // there and back
        size_t at = 0;
        float dark = 0;
    };
    float Echoes(float dry);

    std::mutex _lock;
    std::vector<Voice> _voices;
    std::vector<Recording> _recordings;
    std::array<float, 2> _volumes{1, 1};
    std::array<Echo, 4> _room{Echo(941), Echo(1187), Echo(1367), Echo(1601)};
    uint64_t _mixed = 0;
    uint32_t _device = 0;
};

}  // namespace Engine
