#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "protocol/Forward.h"

namespace Engine {
class Device;
class StoredSettings;
}  // namespace Engine

namespace Orvex {

class GameMasterTemplateUpdate;
class Governor;
class InventoryManager;
class MapLook;
class OrvexTelemetry;
class ParkHarvester;
class PlayerAvatarMovementController;
class QuestChainController;
class Sight;
class ScreenHistoryManager;
class SoundManager;
class WorldRewards;

// The player wanted what is on a tile, but there is no room for it, or they are too fast.
struct TileNotCollected {};

// A tile with something on it. Whoever walks over it turns it around and has that; later there is more.
class ParkPlayTile : public Component {
public:
    struct Settings {
        std::string id, region;
        Resource::ResourceType resource;
        bool isPersonal = false;
    };
    ParkPlayTile(Settings settings, ParkHarvester& harvester)
        : _settings(std::move(settings)), _harvester(harvester) {}

    void OnCreate() override;
    void OnUpdate() override;

private:
    void ShowFace(bool harvested);
    glm::quat Front() const;
    void Turn(bool boosted);
    Task<> ShowRainbow();
    void Collect();
    const char* Lesson() const;
    void OnTapped();

    const Settings _settings;
    ParkHarvester& _harvester;
    Inject<Device> _device;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<Governor> _governor;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapLook> _look;
    Inject<OrvexTelemetry> _telemetry;
    Inject<PlayerAvatarMovementController> _player;
    Inject<QuestChainController> _quests;
    Inject<ScreenHistoryManager> _screens;
    Inject<Sight> _sight;
    Inject<SoundManager> _sound;
    Inject<StoredSettings> _stored;
    Inject<WorldRewards> _rewards;
    Ref<Node> _face;
    Tween _turn;
    double _nextCheck = 0;
    bool _harvested = false, _hasVibrated = false;
};

}  // namespace Orvex
