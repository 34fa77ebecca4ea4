#pragma once

#include "engine/render/Image.h"
#include "runtime/math/LatLng.h"

namespace Orvex {

// The whole Earth, as wide as high: the poles are left out, and directions are true everywhere.
namespace WorldPicture {

inline constexpr int kSide = 1024;
Image Draw();
// Lines over it, every 15 degrees to the east.
Image DrawGrid();

// From the picture's middle, in parts of its side; x to the east and y to the north.
glm::vec2 PlaceOf(double latitude, double longitude);
bool IsLand(const LatLng& place);

}  // namespace WorldPicture

}  // namespace Orvex
