#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "protocol/Forward.h"
#include "runtime/math/LatLng.h"

// What all records of things on the map have in common, whatever their kind.
namespace Orvex {

using MapEntity = std::shared_ptr<const Rpc::Entity>;

// Empty for what has no single place, such as parks.
const Coordinates::Point* PointOf(const Rpc::Entity& entity);
LatLng PlaceOf(const Coordinates::Point& point);
LatLng PlaceOf(const Rpc::Entity& entity);  // 0, 0 when it has none

// In seconds of the game's time; none for kinds that stay.
std::optional<uint64_t> VisibleUntil(const Rpc::Entity& entity);

}  // namespace Orvex
