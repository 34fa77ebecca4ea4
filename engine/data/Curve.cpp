/*
 * Evaluates curves and gradients from keys that the constructors sort by time, an order that the
 * searches rely on. A curve blends neighbouring keys by value and slope. A gradient looks up
 * colour and alpha in two separate lists with Between, so their keys need not share times. Times
 * outside the keys give the value at the nearer end.
 */
#include "engine/data/Curve.h"

namespace Engine {

namespace {

template <class Key>
void SortByTime(std::vector<Key>& keys) {
    std::stable_sort(keys.begin(), keys.end(), [](auto& a, auto& b) { return a.time < b.time; });
}

// The value between the two keys around that time; `value` reads a key.
template <class Key, class Value>
auto Between(const std::vector<Key>& keys, float time, bool fixed, Value value) {
    size_t next = 0;
    while (next < keys.size() && keys[next].time < time) ++next;
    if (next == keys.size()) return value(keys.back());
    if (next == 0 || fixed) return value(keys[next]);
    const Key &a = keys[next - 1], &b = keys[next];
    // Here a.time < time <= b.time, so the divisor is above zero.
    return glm::mix(value(a), value(b), (time - a.time) / (b.time - a.time));
}

}  // namespace

Curve::Curve(std::vector<Key> keys) : _keys(std::move(keys)) { SortByTime(_keys); }

Curve Curve::Linear(float fromTime, float from, float toTime, float to) {
    float slope = fromTime == toTime ? 0 : (to - from) / (toTime - fromTime);
    return Curve({{fromTime, from, slope, slope}, {toTime, to, slope, slope}});
}

float Curve::Evaluate(float time) const {
    if (_keys.empty()) return 0;
    // Finds the first key after the time. At a key's own time the last key given for it therefore
    // counts, and the length below is not zero.
    auto next = std::upper_bound(_keys.begin(), _keys.end(), time,
                                 [](float time, const Key& key) { return time < key.time; });
    if (next == _keys.begin()) return next->value;
    const Key& a = next[-1];
    if (next == _keys.end() || std::isinf(a.slopeOut) || std::isinf(next->slopeIn)) return a.value;
    float length = next->time - a.time;
    float t = (time - a.time) / length, u = 1 - t;
    // At t = 0 this is a.value and at t = 1 the next value. Slopes are per second, hence the
    // factor length.
    return u * u * ((1 + 2 * t) * a.value + t * length * a.slopeOut) +
           t * t * ((3 - 2 * t) * next->value - u * length * next->slopeIn);
}

Gradient::Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas, bool fixed)
    : _colors(std::move(colors)), _alphas(std::move(alphas)), _fixed(fixed) {
    SortByTime(_colors);
    SortByTime(_alphas);
}

glm::vec4 Gradient::Evaluate(float time) const {
    glm::vec4 result(1);
    if (!_colors.empty())
        result = glm::vec4(Between(_colors, time, _fixed, [](auto& key) { return key.color; }), 1);
    if (!_alphas.empty()) result.a = Between(_alphas, time, _fixed, [](auto& key) { return key.alpha; });
    return result;
}

}  // namespace Engine
