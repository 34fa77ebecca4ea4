#pragma once

#include "engine/text/EnumNames.h"

namespace Orvex {

// The mirror of the player's inventory has been brought up to date.
struct InventoryApiUpdatedSignal {};

class IInventoryManager {
public:
    virtual ~IInventoryManager() = default;
    // By the name of a flag. All are open once the intro tutorial is done.
    virtual bool IsClientFeatureAvailable(std::string_view flag) const = 0;
    template <NamedEnum Flag>
    bool IsClientFeatureAvailable(Flag flag) const {
        return IsClientFeatureAvailable(EnumName(flag));
    }
};

}  // namespace Orvex
