#pragma once

#include <nlohmann/json_fwd.hpp>

#include "engine/data/Curve.h"
#include "engine/render/Color.h"
#include "runtime/data/Mappings.h"

namespace Orvex {

// The colours that people can have. A place from 0 to 1 picks one along its gradient.
struct UniversalAvatarSettings {
    explicit UniversalAvatarSettings(const nlohmann::json& colors);

    Gradient SkinColors, HairColors, EyeColors;
    // Of cloth. Whoever has no faction wears that of UNSET_FACTION.
    Color FindFactionColor(Faction::FactionColor faction) const;

private:
    ByFaction<Color> _factionColors;
};

// A build to choose: weights from 0 to 100 by their place in the lists.
struct BodyShape {
    std::vector<float> upperBodyBlendShapes;  // shoulders, belly, arms
    std::vector<float> lowerBodyBlendShapes;  // hips, legs, height
};
using BodyShapeMappings = InsertionMap<std::string, BodyShape>;

}  // namespace Orvex
