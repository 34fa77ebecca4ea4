#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <span>
#include <vector>

#include "engine/text/EnumNames.h"

namespace Engine {

// What sounds: a marimba's bar, a tile put on a table, a small bell, a soft hammer on a string, a wooden
// horn, or air and paper.
NAMED_ENUM(Timbre, uint8_t, Wood, Tile, Bell, Felt, Horn, Air)

struct Tone {
    Timbre of = Timbre::Wood;
    int note = 5;                      // a step of the scale
    float attack = 0, release = 0.4f;  // seconds until it is loudest, and then until nobody hears it
    float slide = 0;                   // how far it moves meanwhile; 12 is an octave
};

constexpr int kSampleRate = 32000;

// All notes are steps of one scale, five an octave, in which nothing clashes; 0 is the middle C.
float Pitch(int note);

// A tone while it sounds. Tones are equally loud to the ear, whatever they are made of.
class Stroke {
public:
    static constexpr size_t kBlock = 32;

    explicit Stroke(const Tone& tone);
    // Adds the next samples, at most a block.
    void Add(std::span<float> out, float level);
    bool Over() const { return _at >= _attack + _release; }

private:
    struct Mode {
        float pitch, level, release;  // relative to the tone
        glm::vec2 swing{0, 0};
    };
    Tone _tone;
    std::vector<Mode> _modes;
    float _at = 0, _attack, _release;  // samples
    float _breath = 1;                 // what is left of the air
    uint32_t _random = 1;
};

}  // namespace Engine
