#pragma once

#include "app/features/UnlockMappings.h"
#include "app/screens/Screen.h"
#include "protocol/Forward.h"
#include "world/effects/LevelUpBannerController.h"

namespace Orvex {

class CameraFocus;
class Deals;
class EnvironmentController;
class HarvestApi;
class LootBox;
class NewsApi;
class PlayerApi;
class PlayerAvatarMovementController;
class PlayerInventoryUpdate;
class PurchaseApi;
class QuestChainController;
class SoundManager;

// The player has reached a level: their figure from near, the level's banner, and a chest with what it
// brings. That came as a letter, and stays one until the chest is open. Chests that were put off follow, if
// they like.
class LevelUpScreenController : public ScreenFor<int> {
public:
    void OnOpen(const int& level) override { Play(level); }
    void OnReturn() override {}
    void OnBackKey() override {}
    void OnEnable() override;
    void OnDisable() override;

private:
    Task<> Play(int level);
    Task<> OpenChest(std::string letter);
    Task<bool> Agrees(std::string answer, bool canWait);
    void DropChest();
    void ShowUnlocks(int level, const std::string& lootId);

    Slot<LevelUpBannerController> _banner{this, "levelBanner"};
    Slot<Label> _text{this, "text"};
    Slot<Grid> _unlocks{this, "unlocks"};
    Slot<Button> _openButton{this, "openButton"}, _laterButton{this, "laterButton"};
    Inject<CameraFocus> _camera;
    Inject<ClientUiUnlockMappings> _interface;
    Inject<Deals> _deals;
    Inject<EnvironmentController> _light;
    Inject<FeatureUnlockMappings> _features;
    Inject<HarvestApi> _harvest;
    Inject<NewsApi> _letters;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PurchaseApi> _store;
    Inject<QuestChainController> _chain;
    Inject<SoundManager> _sound;
    Ref<LootBox> _chest;
    Ref<Node> _world;
};

}  // namespace Orvex
