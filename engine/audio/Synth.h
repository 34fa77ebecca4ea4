#pragma once

#include <cstdint>
#include <vector>

#include "engine/text/EnumNames.h"

namespace Engine {

NAMED_ENUM(Waveform, uint8_t, Sine, Triangle, Square, Saw, Noise)

// How a sound is made: notes that begin one after the other, each swelling and fading.
struct SoundRecipe {
    Waveform wave = Waveform::Sine;
    std::vector<std::vector<float>> notes{{69}};  // chords; 69 is the A of 440 Hz, 12 an octave
    float step = 0.1f;                            // seconds from one to the next
    float attack = 0.005f, release = 0.2f;
    float slide = 0;  // how far each note moves in its time
    float noise = 0;  // part of noise in it
    float volume = 0.3f;
    bool loop = false;

    // Seconds; of a loop, one round.
    float Length() const {
        float steps = static_cast<float>(notes.size()) * step;
        return loop ? steps : steps - step + attack + release;
    }
};

constexpr int kSampleRate = 32000;

// One channel. In a loop the last notes ring on into the beginning.
std::vector<float> Synthesize(const SoundRecipe& recipe);

}  // namespace Engine
