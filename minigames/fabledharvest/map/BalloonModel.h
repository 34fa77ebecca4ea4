#pragma once

#include "engine/render/Mesh.h"

namespace Orvex {

// Around the place where its ropes begin; the basket hangs that far below.
Mesh BalloonModel(const Color& belt, float ropes = 0.8f);

}  // namespace Orvex
