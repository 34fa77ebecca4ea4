#include "engine/audio/Synth.h"

namespace Engine {

namespace {

// `at` counts periods.
float Oscillate(Waveform wave, float at) {
    at -= std::floor(at);
    switch (wave) {
        case Waveform::Triangle:
            return 4 * std::abs(at - 0.5f) - 1;
        case Waveform::Square:
            return at < 0.5f ? 0.6f : -0.6f;
        case Waveform::Saw:
            return 1.2f * at - 0.6f;
        default:
            return std::sin(at * 6.2831853f);
    }
}

}  // namespace

std::vector<float> Synthesize(const SoundRecipe& recipe) {
    std::vector<float> sound(std::max<size_t>(1, static_cast<size_t>(recipe.Length() * kSampleRate)));
    const float length = recipe.attack + recipe.release;
    const int count = static_cast<int>(length * kSampleRate);
    const float noise = recipe.wave == Waveform::Noise ? 1 : recipe.noise;
    uint32_t random = 1;
    for (size_t step = 0; step < recipe.notes.size(); ++step) {
        const size_t start = static_cast<size_t>(static_cast<float>(step) * recipe.step * kSampleRate);
        for (float note : recipe.notes[step]) {
            float phase = 0, hiss = 0;
            for (int i = 0; i < count; ++i) {
                float time = static_cast<float>(i) / kSampleRate;
                float pitch = 440 * std::exp2((note - 69 + recipe.slide * time / length) / 12);
                phase += pitch / kSampleRate;
                phase -= std::floor(phase);
                // Noise is the darker the lower the note.
                random = random * 1664525u + 1013904223u;
                float white = static_cast<float>(random >> 8) / float(1 << 23) - 1;
                hiss += (white - hiss) * std::min(1.0f, 4 * pitch / kSampleRate);
                float level = time < recipe.attack ? time / recipe.attack
                                                   : std::exp(-5 * (time - recipe.attack) / recipe.release) *
                                                         std::min(1.0f, static_cast<float>(count - i) / 64);
                float value = (1 - noise) * Oscillate(recipe.wave, phase) + noise * hiss;
                size_t at = start + i;
                if (recipe.loop)
                    at %= sound.size();
                else if (at >= sound.size())
                    break;
                sound[at] += value * level * recipe.volume;
            }
        }
    }
    return sound;
}

}  // namespace Engine
