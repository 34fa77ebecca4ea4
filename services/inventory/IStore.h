#pragma once

#include "rpc/ApiResponse.h"

namespace Orvex {

// Sells items of the store on other screens than the store's own, such as clothes where they are tried on.
class IStore {
public:
    virtual ~IStore() = default;
    virtual Task<BasePlatformApiResponse> BuyGeneralItem(const std::string& itemId) = 0;
};

}  // namespace Orvex
