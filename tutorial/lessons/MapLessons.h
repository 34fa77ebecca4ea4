/*
 * Declares a component that plays its map lessons as tasks: the const checks answer whether a step
 * is done or due, and the Show tasks play it. Apart from OnCreate, everything it adds is private,
 * and the services it draws on are injected, so its owner has nothing to hand in.
 */
#pragma once

#include "tutorial/lessons/Lessons.h"

namespace Orvex::PlatformAPI {
// Has to be declared in its own namespace, as the same line inside Orvex would name a different
// class.
class LocalizationManager;
}

namespace Orvex {

class CameraFocus;
class CameraOrbitController;
class Deals;
class GameMasterTemplateUpdate;
class InventoryApi;
class InventoryManager;
class IPlayerApi;
class MapLook;
class MapMoments;
class MapPickup;
class PersonalParkPlayHarvester;
class PlayerAvatarMovementController;
class PlayerInventoryUpdate;
class PlayerProfileManager;
class SeasonUtility;
class WorldRewards;

// What the guide shows on the map when a player comes upon something for the first time.
class MapLessons : public Lessons {
public:
    void OnCreate() override;

private:
    bool IsOld() const;
    bool IsDone(const char* step) const;

    Task<> ShowPlanting();
    Task<> ShowGarden();
    Task<> ShowTotem();
    Task<> ShowShrub(Ref<MapPickup> shrub);
    // Both are taken by value, so that they are still there when the task goes on after a wait.
    Task<> Shake(Ref<Node> bush, std::string package);
    Task<> ShowPark(Ref<Node> tile);

    // Steps go by other names for those who know the old story.
    const char* ExplorerStep() const;
    bool AreExplorerPointsDue() const;
    Task<> ShowExplorerPoints();
    const char* HometownStep() const;
    bool IsHometownDue() const;
    Task<> ShowHometown();
    bool IsLastCallDue() const;
    Task<> ShowLastCall();

    Inject<CameraFocus> _camera;
    Inject<CameraOrbitController> _orbit;
    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _prices;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<IPlayerApi> _playerApi;
    Inject<MapLook> _look;
    Inject<MapMoments> _moments;
    Inject<PersonalParkPlayHarvester> _gardens;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<SeasonUtility> _season;
    Inject<WorldRewards> _rewards;
    // Starts false with each new instance and is gone with it.
    bool _hasPlanted = false;
};

}  // namespace Orvex
