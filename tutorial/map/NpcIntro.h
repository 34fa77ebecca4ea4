#pragma once

#include "tutorial/lessons/Lessons.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class CameraOrbitController;
class Map;
class MapObjects;
class NPCSpawner;
class PlayerAvatarMovementController;
class PlayerInventoryUpdate;
class SoundManager;

// The quest has begun in which the player trades with people.
struct NpcIntroDue {};

// Wendra calls somebody over, and the player says hello.
class NpcIntro : public Lessons {
public:
    void OnCreate() override;

private:
    Task<> Introduce();
    void MarkQuestAsNew();

    Inject<CameraOrbitController> _orbit;
    Inject<Map> _map;
    Inject<MapObjects> _mapObjects;
    Inject<NPCSpawner> _people;
    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SoundManager> _sound;
    Inject<StoredSettings> _stored;
};

}  // namespace Orvex
