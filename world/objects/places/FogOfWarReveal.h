#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class CameraFocus;
class CameraOrbitController;
class CommonSkipButton;
class Deals;
class Effects;
class FogOfWarPoi;
class HarvestApi;
class InventoryApi;
class MapObjects;
class OrvexTelemetry;
class PlayerInventoryUpdate;
class QuestChainController;
class SoundManager;
class TotemsController;
class WorldRewards;

// How a place comes out of the fog: the pin leaves, the server uncovers it, and what was hidden drops into
// its place, with the rewards. It outlasts the marker that it begins with.
class FogOfWarReveal : public Service {
public:
    Task<> Run(MapEntity entity, Ref<FogOfWarPoi> marker);

private:
    Task<> Orbit();

    Inject<CameraFocus> _camera;
    Inject<CameraOrbitController> _orbit;
    Inject<CommonSkipButton> _skipButton;
    Inject<Deals> _deals;
    Inject<Effects> _effects;
    Inject<HarvestApi> _harvestApi;
    Inject<InventoryApi> _inventoryApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<MapObjects> _mapObjects;
    Inject<OrvexTelemetry> _telemetry;
    Inject<QuestChainController> _quests;
    Inject<SoundManager> _sound;
    Inject<TotemsController> _totems;
    Inject<WorldRewards> _rewards;
};

}  // namespace Orvex
