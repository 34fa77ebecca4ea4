#pragma once

#include "app/widgets/ListFace.h"
#include "avatar/CustomUiAvatar.h"
#include "progression/season/StatCell.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class InventoryManager;
class PlayerApi;
class PlayerProfileManager;

// The player, and what they did in a season.
class SeasonResults : public Component {
public:
    Task<> Show(std::string seasonId);

private:
    int RewardFor(const Rank& rank) const;

    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<Label> _name{this, "name"}, _level{this, "level"}, _hint{this, "hint"};
    Slot<ListFace> _face{this, "face"};
    Slot<Column> _stats{this, "stats"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _players;
    Inject<PlayerProfileManager> _gates;
};

}  // namespace Orvex
