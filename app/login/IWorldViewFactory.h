#pragma once

namespace Orvex {

// Makes the world around a player who has signed in; it lasts until the player logs out.
class IWorldViewFactory {
public:
    virtual ~IWorldViewFactory() = default;
    virtual void Create() = 0;
};

}  // namespace Orvex
