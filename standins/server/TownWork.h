#pragma once

#include "standins/server/Settlement.h"

// What players do for a town, whatever its kind, and what that brings.
namespace Orvex::StandIns {

// Null where nothing stands, or for what is no building's card.
const Building::BuildingProto* BuildingOn(const Player& player, const Rpc::BuildPlotProto* plot);
const Building::BuildingProto* BuildingOf(const Player& player,
                                          const std::optional<Inventory::CardItemProto>& card);

// A full plot, tile or town hall has reached its next level and begins at 0 again.
template <class Record>
bool Fill(Record& record) {
    record.set_contributed(record.contributed() + 1);
    if (record.contributed() < record.required_contributions()) return false;
    record.set_contributed(0);
    record.set_level(record.level() + 1);
    return true;
}

// Everybody sees on the map who has worked in a town.
void ShowWork(const Player& player, Rpc::SettlementProto& town, Rpc::CurrentConstructionProto::Type type,
              const std::string& buildingId = "");

// What a building does as soon as it has a level. Its points count for the town as well, and a market betters
// the prices there. For a SettlementProto or a PersonalSettlementProto.
template <class Town>
void Complete(Player& player, Town& town, const Building::BuildingProto& building, int level);

// A town hall of a higher level opens another ring of tiles.
template <class Town>
void Raise(Player& player, Town& town);
// A contribution to the town hall; false when that is as large as it gets.
template <class Town>
bool Support(Player& player, Town& town);

// Everybody who has helped with a building on the map hears that it has its next level.
void TellHelpers(Player& player, const std::string& townId, const Rpc::BuildPlotProto& plot);

int PointsFor(const Player& player, const Inventory::CardItemProto& card);
// The three who have given most to a town on the map are its council, the first of them the mayor; a card
// counts as much as one of resources. Whose seat changes gets a letter.
void Remember(Player& player, const std::string& townId, const std::string& cardId, int points, int cards);

// Whoever helps a town scores for their faction, there and in the season.
template <class Kind>
void Credit(Player& player, const auto& request, const std::string& cardId, int points, int cards = 1) {
    if constexpr (!std::is_same_v<Kind, Golden>) player.GiveVictoryPoints(points);
    if constexpr (std::is_same_v<Kind, Solo>)
        if (player.World.IsSeasonRunning())
            (*Solo::Of(player, request)->mutable_faction_vp_amounts())[player.Account.player().faction()] +=
                points;
    if constexpr (std::is_same_v<Kind, Community>) Remember(player, request.poi_id(), cardId, points, cards);
}

}  // namespace Orvex::StandIns
