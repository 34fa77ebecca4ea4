/*
 * Declares the panel that fills itself through Show with one player's results for the season that
 * has ended, and the summary line that other screens can use too.
 */
#pragma once

#include "app/widgets/ListFace.h"
#include "avatar/CustomUiAvatar.h"
#include "progression/rankings/FactionScore.h"
#include "progression/rankings/RankingsBarGraph.h"
#include "progression/season/StatCell.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class InventoryManager;
class PlayerApi;
class PlayerInventoryUpdate;
class PlayerProfileManager;
class SeasonUtility;

// "Season 12, until Mar 05, 2027"
std::string SeasonSummary(const PlatformAPI::LocalizationManager& texts, const Season::SeasonProto& season);

// The player, and what they did in the season that has ended.
class SeasonResults : public Component {
public:
    // Can be called again: the retry after a failed load does just that.
    Task<> Show();

private:
    // Explorer points for a rank, or 0 while their gate is closed.
    int RewardFor(const Rank& rank) const;

    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<Label> _name{this, "name"}, _level{this, "level"}, _summary{this, "summary"}, _hint{this, "hint"};
    Slot<FactionName> _faction{this, "faction"};
    Slot<Picture> _home{this, "home"};
    Slot<ListFace> _face{this, "face"};
    Slot<Column> _stats{this, "stats"};
    Slot<RankingsBarGraph> _rankings{this, "rankings"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _playerApi;
    // Source of the level and experience; the avatar comes from _inventoryManager.
    Inject<PlayerInventoryUpdate> _inventory;
    // Asked only whether Gate::ExplorerPoints is open.
    Inject<PlayerProfileManager> _gates;
    Inject<SeasonUtility> _season;
};

}  // namespace Orvex
