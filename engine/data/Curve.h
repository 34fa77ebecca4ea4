#pragma once

#include <glm/vec4.hpp>
#include <vector>

namespace Engine {

// A value over time, given by keys. Before the first key and after the last it keeps their values. Slopes are
// in value per second; an infinite one holds the left key's value until the next key.
class Curve {
public:
    struct Key {
        float time = 0, value = 0;
        float slopeIn = 0, slopeOut = 0;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys);  // in any order
    static Curve Constant(float value) { return Curve({{0, value}}); }
    static Curve Linear(float fromTime, float from, float toTime, float to);
    static Curve EaseInOut(float fromTime, float from, float toTime, float to) {
        return Curve({{fromTime, from}, {toTime, to}});
    }

    const std::vector<Key>& Keys() const { return _keys; }
    float Length() const { return _keys.empty() ? 0 : _keys.back().time; }
    float Evaluate(float time) const;                              // 0 without keys
    float operator()(float time) const { return Evaluate(time); }  // for Tween::SetEase

private:
    std::vector<Key> _keys;
};

// A colour over time from 0 to 1. A fixed gradient holds each colour up to the time of its key.
class Gradient {
public:
    struct ColorKey {
        glm::vec3 color{1};
        float time = 0;
    };
    struct AlphaKey {
        float alpha = 1, time = 0;
    };

    Gradient() = default;  // white
    Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas = {}, bool fixed = false);
    glm::vec4 Evaluate(float time) const;

private:
    std::vector<ColorKey> _colors;
    std::vector<AlphaKey> _alphas;
    bool _fixed = false;
};

}  // namespace Engine
