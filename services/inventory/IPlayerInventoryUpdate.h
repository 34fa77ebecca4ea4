#pragma once

namespace Orvex {

class IPlayerInventoryUpdate {
public:
    virtual ~IPlayerInventoryUpdate() = default;
    // Reads the inventory anew, or joins whoever does so already.
    virtual void RequestInventoryAndPoiCollection(bool fullRefresh) = 0;
};

}  // namespace Orvex
