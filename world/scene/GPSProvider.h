#pragma once

#include <functional>

#include "engine/core/Scoped.h"

namespace Orvex::Rpc {
class Entity;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;

// The player looks into a place: its banner comes, and whoever waits for that goes on.
struct GPSInRangeSignal {
    std::shared_ptr<const Rpc::Entity> Place;
    std::function<void()> Finished = {};
};
struct GPSOutOfRangeSignal {
    std::shared_ptr<const Rpc::Entity> Place;
};

// How far the player reaches on the map, in metres.
class GPSProvider : public Service {
public:
    void OnCreate() override;
    // Of the avatar, further with a boost, or of the totem while the player acts through it.
    float InteractionRange() const;
    // For what the player puts on the map.
    float PlacementRange() const;

private:
    static float Clamped(float range, const char* whose);

    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<InventoryManager> _inventory;
    bool _totemActivated = false;
};

}  // namespace Orvex
