/*
 * Makes the samples of struck, blown and rustling tones from a few partials each. The constructor
 * picks the partials of the material and scales them to equal loudness; Add then turns each one as
 * a point on a circle, block after block, keeping its place between calls.
 */
#include "engine/audio/Synth.h"

namespace Engine {

static constexpr float kSilence = 6.9f;  // e to this power is 60 decibels

float Pitch(int note) {
    static constexpr int kScale[] = {0, 2, 4, 7, 9};
    // The 500 keeps the division from rounding towards zero for notes down to -500. Note -1 gives
    // octave -1 and step 4, so -12 + 9 = -3 semitones, or 220 Hz.
    const int octave = (note + 500) / 5 - 100;
    return 261.63f * std::exp2(static_cast<float>(octave * 12 + kScale[note - octave * 5]) / 12);
}

// The release is at least a millisecond, 32 samples, because the fades divide by it.
Stroke::Stroke(const Tone& tone)
    : _tone(tone),
      _attack(tone.attack * kSampleRate),
      _release(std::max(tone.release, 0.001f) * kSampleRate) {
    const float seconds = _release / kSampleRate;
    switch (tone.of) {
        case Timbre::Wood:
            _modes = {{1, 1, 1}, {3.98f, 0.3f, 0.3f}, {9.9f, 0.1f, 0.1f}};
            break;
        case Timbre::Tile:
            _modes = {
                {1, 1, 1}, {1.58f, 0.7f, 0.7f}, {2.44f, 0.6f, 0.5f}, {4.1f, 0.5f, 0.3f}, {7.3f, 0.3f, 0.2f}};
            break;
        case Timbre::Bell:
            _modes = {{1, 1, 1}, {2.76f, 0.4f, 0.5f}, {5.4f, 0.15f, 0.25f}};
            break;
        case Timbre::Felt:
            _modes = {{1, 1, 1}, {2, 0.5f, 0.7f}, {3, 0.25f, 0.5f}, {4, 0.1f, 0.4f}};
            break;
        case Timbre::Horn:
            _modes = {{1, 1, 1}, {2, 0.6f, 0.9f}, {3, 0.4f, 0.8f}, {4, 0.2f, 0.6f}, {5, 0.1f, 0.5f}};
            break;
        case Timbre::Air:
            _modes = {{1, 1, 1}};
    }
    // The ear hears the power of a tenth of a second, and little of what lies below 200 Hz.
    float power = 0;
    // Averages each partial's fading square over 0.1 seconds. With a release of 0.5, fades is 2.76
    // and about 0.34 of the starting power counts.
    for (const Mode& mode : _modes) {
        const float pitch = Pitch(tone.note) * mode.pitch, fades = 0.2f * kSilence / (seconds * mode.release);
        power += mode.level * mode.level / 2 * (1 - std::exp(-fades)) / fades / (1 + 40000 / (pitch * pitch));
    }
    for (Mode& mode : _modes) mode.level /= std::sqrt(power);
    if (tone.of != Timbre::Air)
        for (Mode& mode : _modes) mode.swing = {mode.level, 0};
}

void Stroke::Add(std::span<float> out, float level) {
    static constexpr float kTurn = 6.2831853f;
    const bool air = _tone.of == Timbre::Air, fades = _at >= _attack;
    for (Mode& mode : _modes) {
        const float moved = _tone.slide * _at / (_attack + _release);
        const float angle = kTurn * Pitch(_tone.note) * mode.pitch * std::exp2(moved / 12) / kSampleRate;
        // Leaves out partials above about 14500 Hz; beyond half the sample rate they would fold
        // back as false low tones.
        if (angle > kTurn / 2.2f) continue;
        // Air is noise that swings in a wide band; all else was struck once and fades.
        const float kept = air     ? std::exp(-angle / 4)
                           : fades ? std::exp(-kSilence / (_release * mode.release))
                                   : 1;
        const glm::vec2 turn = kept * glm::vec2(std::cos(angle), std::sin(angle));
        // Even noise from -1 to 1 has a variance of 1/3. The factor makes up for that and for what
        // the swing loses per sample, so it settles around the partial's level.
        const float noise = air ? mode.level * std::sqrt(3 * (1 - kept * kept)) : 0;
        glm::vec2 swing = mode.swing;
        for (size_t i = 0; i < out.size(); ++i) {
            swing = {swing.x * turn.x - swing.y * turn.y, swing.x * turn.y + swing.y * turn.x};
            if (air) {
                _random = _random * 1664525u + 1013904223u;
                swing.x += noise * (static_cast<float>(_random >> 8) / float(1 << 23) - 1);
            }
            // No division by zero: without fades, _at is still below _attack. The limit of 1 is
            // for a block that crosses the end of the attack.
            const float swell = fades ? 1 : std::min(1.0f, (_at + static_cast<float>(i)) / _attack);
            out[i] += swing.y * swell * _breath * level;
        }
        mode.swing = swing;
    }
    _at += static_cast<float>(out.size());
    // Noise keeps feeding the swing of air, so its fade needs a factor of its own.
    if (air && fades) _breath *= std::exp(-kSilence * static_cast<float>(out.size()) / _release);
}

}  // namespace Engine
