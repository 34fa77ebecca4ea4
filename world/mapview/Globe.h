#pragma once

#include <memory>

#include "engine/render/Mesh.h"

namespace Orvex {

// The Earth as a ball of tiles, one unit wide, as `Earth` turns it. Each land is one that gives something.
std::shared_ptr<Mesh> Globe();

}  // namespace Orvex
