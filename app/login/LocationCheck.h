#pragma once

#include "engine/core/Task.h"
#include "engine/device/Device.h"

namespace Orvex {

// Whether the device can tell where it is, well enough to play: Running or Failed. Gives it 15 seconds.
Task<LocationServiceStatus> CheckLocationService(Device& device);

}  // namespace Orvex
