/*
 * Reads clips from JSON and works out the dials of a figure at a given time. The constructor turns
 * each clip into a list of moves, one for each dial, and Motion::At sums their curves.
 */
#include "avatar/model/Motions.h"

#include <nlohmann/json.hpp>

namespace Orvex {

// Through all values, round at each of them.
static float Pass(const std::vector<float>& values, bool loop, float time) {
    // Needs at least one value. A loop has as many stretches as values, because the last leads
    // back to the first; otherwise there is one fewer.
    const int count = int(values.size());
    if (count == 1) return values[0];
    const float at =
        loop ? (time - std::floor(time)) * float(count) : std::clamp(time, 0.f, 1.f) * float(count - 1);
    // At time 1 without a loop this picks the last stretch with t = 1, which gives exactly the
    // last value.
    const int i = std::min(int(at), loop ? count - 1 : count - 2);
    auto value = [&](int k) {
        return values[size_t(loop ? (k + count) % count : std::clamp(k, 0, count - 1))];
    };
    // A Catmull-Rom curve: b at t = 0, c at t = 1, with slopes taken from the neighbours.
    const float t = at - float(i), a = value(i - 1), b = value(i), c = value(i + 1), d = value(i + 2);
    return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}

Dials Motion::At(float time) const {
    Dials dials{};
    for (const Move& move : moves) dials[size_t(move.dial)] += Pass(move.values, loop, time + move.shift);
    return dials;
}

Motions::Motions(const nlohmann::json& clips) {
    const nlohmann::json none = nlohmann::json::object();
    const nlohmann::json states = clips.is_object() ? clips.value("clips", none) : none;
    for (auto& [state, clip] : states.items()) {
        Motion& motion = _motions[state];
        motion.loop = clip.value("loop", false);
        motion.length = clip.value("length", 1.f);
        motion.stride = clip.value("stride", 0.f);
        const float behind = clip.value("alternate", false) ? 0.5f : 0;
        const nlohmann::json moves = clip.value("moves", none);
        for (auto& [name, values] : moves.items()) {
            std::vector<float> list = values.is_number() ? std::vector<float>{values.get<float>()}
                                                         : values.get<std::vector<float>>();
            // A name that is no dial itself may stand for a pair. The right dial must directly
            // follow the left one in the enum, and it runs half a cycle behind if the clip
            // alternates. Other names are passed over.
            if (auto dial = ParseEnum<Dial>(name)) {
                motion.moves.push_back({*dial, 0, list});
            } else if (auto left = ParseEnum<Dial>(name + "L")) {
                motion.moves.push_back({*left, 0, list});
                motion.moves.push_back({Dial(int(*left) + 1), behind, list});
            }
        }
    }
}

const Motion& Motions::Find(const std::string& state) const {
    static const Motion kNone;
    auto found = _motions.find(state);
    return found == _motions.end() ? kNone : found->second;
}

}  // namespace Orvex
