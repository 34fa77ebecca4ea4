#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// Lies a little askew, as cards on a table do: 1 or 2 degrees to either side.
class CardTilter : public Component {
public:
    bool RotateX = false, RotateY = false, RotateZ = true;
    glm::ivec3 Degrees{0};  // 0 is drawn
    void OnStart() override;
};

}  // namespace Orvex
