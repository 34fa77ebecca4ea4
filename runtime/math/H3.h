#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "runtime/math/LatLng.h"

// The hexagonal cells of the globe that parks are made of. A cell of resolution 0 to 15 is named by a 64-bit
// index; each has seven children (six when it is one of the twelve pentagons of its resolution).
namespace Orvex {

using H3Index = uint64_t;

constexpr int kH3MaxResolution = 15;

// 0 for a resolution out of range or a place that is not finite.
H3Index geoToH3(LatLng place, int resolution);

// These two take valid cells only; what comes from outside is tested first.
LatLng h3ToGeo(H3Index cell);
std::vector<LatLng> h3ToGeoBoundary(H3Index cell);  // counter-clockwise

H3Index h3ToParent(H3Index cell, int resolution);  // 0 when the cell itself is coarser
std::vector<H3Index> h3ToChildren(H3Index cell, int resolution);

bool h3IsValid(H3Index cell);
bool h3IsPentagon(H3Index cell);
int h3GetResolution(H3Index cell);

// The cells of one resolution that cover what `cells` cover, in their order. A cell that is invalid or finer
// than `resolution` adds nothing. A coarse cell has billions of children: look at the size first.
int64_t maxUncompactSize(std::span<const H3Index> cells, int resolution);
std::vector<H3Index> uncompact(std::span<const H3Index> cells, int resolution);

}  // namespace Orvex
