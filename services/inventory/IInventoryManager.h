#pragma once

#include "engine/text/EnumNames.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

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
