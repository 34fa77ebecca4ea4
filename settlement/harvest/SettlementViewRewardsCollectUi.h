#pragma once

#include <span>

#include "app/widgets/FactionVisuals.h"
#include "economy/cards/CardView.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "settlement/harvest/ChitUi.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class CardApi;

// Shows what a place has given, until the player takes it, and is gone then.
class SettlementViewRewardsCollectUi : public Component {
public:
    // --- One of these says what it is about.
    void SetTile(const Inventory::BuildingRewardsProto& reward);
    void SetBuilding(const Rpc::BuildPlotProto& plot, const Building::BuildingProto& building,
                     const Inventory::BuildingRewardsProto& reward);
    // Those that a tap empties, with all that it brought. Once it is taken they tell when there is more:
    // after some time, or after some dice.
    void SetTimedBuilding(const Rpc::BuildPlotProto& plot, const Building::BuildingProto& building,
                          const Inventory::BuildingRewardsProto& reward, const Inventory::RewardsProto& all);
    void SetMeterBuilding(const Rpc::BuildPlotProto& plot, const Building::BuildingProto& building,
                          const Inventory::BuildingRewardsProto& reward, const Inventory::RewardsProto& all);
    // What the robber took from a faction.
    void SetRobber(Faction::FactionColor faction, std::span<const Inventory::BuildingRewardsProto> rewards);
    // Everything that one throw has brought.
    void SetCollectAll(int diceValue, std::span<const Inventory::BuildingRewardsProto> rewards,
                       const Inventory::RewardsProto& all);

    enum Answer { Collected, AllCollected };
    // Ends with the player's answer, once the panel is out of sight.
    Task<Answer> Ask(bool showCollectAll);

    void OnCreate() override;

private:
    void UpdateResource(Resource::ResourceType type, int amount);
    void UpdateResources(const Resource::CurrencyProto& amounts);
    void Write(std::string icon, std::string text);
    void Tell(std::string icon, int amount, Resource::ResourceType type = {});
    // That of a dice game has to be seen.
    void ShowGameCard(const Inventory::RewardsProto& all);
    void ShowNextHarvest(const std::string& now, std::string then);

    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _title{this, "title"}, _type{this, "type"}, _cooldown{this, "cooldown"};
    Slot<Picture> _picture{this, "picture"};
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<ChitUi> _chit{this, "chit"};
    Slot<Row> _amounts{this, "amounts"};
    Slot<CardView> _gameCard{this, "gameCard"};
    Slot<Row> _buttons{this, "buttons"};
    Slot<Button> _collectButton{this, "collectButton"}, _collectAllButton{this, "collectAllButton"};

    Inject<BuildingMappings> _buildingMappings;
    Inject<MonumentMappings> _monuments{"MonumentIcons"};
    Inject<CardApi> _cards;
    Inject<PlatformAPI::LocalizationManager> _texts;

    std::string _nextHarvest;  // of what has to fill up again
};

}  // namespace Orvex
