#pragma once

#include <map>

#include <nlohmann/json_fwd.hpp>

#include "engine/core/Names.h"
#include "engine/text/EnumNames.h"

namespace Orvex {

// What a motion can move; degrees but for Up (units), Eyes and Mouth (how far open). Names with L and R are
// pairs: a row may name both at once without the letter.
NAMED_ENUM(Dial, uint8_t, Up, Lean, Tilt, Turn, ChestLean, ChestTilt, ChestTurn, Nod, HeadTilt, HeadTurn,
           ArmSwingL, ArmSwingR, ArmSpreadL, ArmSpreadR, ArmTwistL, ArmTwistR, ElbowL, ElbowR, LegSwingL,
           LegSwingR, LegSpreadL, LegSpreadR, KneeL, KneeR, Eyes, Mouth, Tail)
inline constexpr size_t kDials = size_t(Dial::Tail) + 1;
using Dials = std::array<float, kDials>;

// The "moves" of one clip: for each dial the values that it passes smoothly, spread evenly over the clip.
// With "alternate" the right side is half a round behind.
struct Motion {
    Dials At(float time) const;  // 0 to 1

    struct Move {
        Dial dial;
        float shift;
        std::vector<float> values;
    };
    std::vector<Move> moves;
    bool loop = false;
    float length = 1;  // seconds
    float stride = 0;  // how far a round of full steps leads, for those that walk
};

class Motions {
public:
    explicit Motions(const nlohmann::json& clips);
    // One without moves when the state has none.
    const Motion& Find(const std::string& state) const;

private:
    std::map<std::string, Motion> _motions;
};

}  // namespace Orvex
