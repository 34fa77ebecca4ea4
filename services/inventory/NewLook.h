#pragma once

#include "protocol/Forward.h"

namespace Orvex {

// Of somebody who has chosen none yet: colours from 0 to 1, and clothes that are still to be found.
Inventory::AvatarProto NewLook(const std::function<float()>& color);

}  // namespace Orvex
