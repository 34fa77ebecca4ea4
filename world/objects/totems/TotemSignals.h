#pragma once

namespace Orvex {

// The player acts through the totem from now on, and no longer does.
struct TotemModeActivated {};
struct TotemModeDeactivated {};

}  // namespace Orvex
