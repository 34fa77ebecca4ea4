#pragma once

#include "app/features/UnlockMappings.h"
#include "app/screens/Screen.h"
#include "app/widgets/ModelPictures.h"
#include "protocol/Forward.h"
#include "world/effects/LevelUpBannerController.h"

namespace Orvex {

class Deals;
class HarvestApi;
class NewsApi;
class PlayerApi;
class PlayerInventoryUpdate;
class SoundManager;

// The player has reached a level: its banner, and a chest with what it brings. That came as a letter, and
// stays one until the chest is open.
class LevelUpScreenController : public ScreenFor<int> {
public:
    void OnOpen(const int& level) override { Play(level); }
    void OnReturn() override {}
    void OnBackKey() override {}

private:
    Task<> Play(int level);
    void ShowUnlocks(int level, const std::string& lootId);
    const Inventory::PrivateMessageProto* FindLetter(int level) const;

    Slot<LevelUpBannerController> _banner{this, "banner"};
    Slot<TurningModel> _chest{this, "chest"};
    Slot<Label> _text{this, "text"};
    Slot<Grid> _unlocks{this, "unlocks"};
    Slot<Button> _openButton{this, "openButton"}, _laterButton{this, "laterButton"};
    Inject<ClientUiUnlockMappings> _interface;
    Inject<Deals> _deals;
    Inject<FeatureUnlockMappings> _features;
    Inject<HarvestApi> _harvest;
    Inject<NewsApi> _letters;
    Inject<PlayerApi> _players;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SoundManager> _sound;
};

}  // namespace Orvex
