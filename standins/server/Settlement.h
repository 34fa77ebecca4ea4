#pragma once

#include "rpc/gamemaster/ValueList.h"
#include "settlement/board/Hex.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {

// The three kinds of settlements. All have tiles, plots and a town hall, so a rule is written once and takes
// the kind as a parameter: `kBuild<Golden>`.
template <Quest::PoiType Type>
struct AnyKind {
    static constexpr Quest::PoiType kType = Type;
    // Whether it counts for a quest that may ask for one kind.
    static constexpr auto kCounts = [](const auto& goal) {
        return !goal.poi_type() || goal.poi_type() == Type;
    };
    // Gold for a building's next level.
    static int GoldCost(const Gmt::SettlementPropertiesProto&, int) { return 0; }
};
struct Community : AnyKind<Quest::COMMUNITY_SETTLEMENT_POI_TYPE> {  // everybody's, on the map
    static Rpc::SettlementProto* Of(Player& player, const auto& request) {
        const MapObject* place = player.World.Place(request.poi_id());
        if (!place || !place->object().static_object().has_settlement_info()) return nullptr;
        return player.World.EditPlace(request.poi_id())
            ->mutable_object()
            ->mutable_static_object()
            ->mutable_settlement_info();
    }
    static std::string Id(Player&, const auto& request) { return request.poi_id(); }
    static int Cooldown(const Gmt::GamePropertiesProto& rules) { return rules.settlement_cooldown_seconds(); }
};
struct Solo : AnyKind<Quest::SOLO_SETTLEMENT_POI_TYPE> {  // the player's first
    static Rpc::SettlementProto* Of(Player& player, const auto&) {
        auto* solo = player.Own<Rpc::SoloSettlementProto>();
        return solo ? solo->mutable_settlement() : nullptr;
    }
    // There is one of a kind, so the map and the records of harvests know it by that.
    static constexpr const char* kId = "SOLO_SETTLEMENT";
    static std::string Id(Player&, const auto&) { return kId; }
    static int Cooldown(const Gmt::GamePropertiesProto& rules) {
        return rules.solo_settlement_cooldown_seconds();
    }
};
struct Golden : AnyKind<Quest::PERSONAL_SETTLEMENT_POI_TYPE> {  // the one that stays for ever
    static Rpc::PersonalSettlementProto* Of(Player& player, const auto&) {
        return player.Own<Rpc::PersonalSettlementProto>();
    }
    static constexpr const char* kId = "PERSONAL_SETTLEMENT";
    static std::string Id(Player&, const auto&) { return kId; }
    static int Cooldown(const Gmt::GamePropertiesProto& rules) {
        return rules.personal_settlement_cooldown_seconds();
    }
    static int GoldCost(const Gmt::SettlementPropertiesProto& rules, int level) {
        return ListValue(rules.personal_plot_gold_costs(), level);
    }
};

// Adds what the board lacks: tiles up to two rings beyond the town hall's level, and plots on those that are
// bought. For a SettlementProto or a PersonalSettlementProto.
template <class Town>
void LayOutBoard(Town& town, const Gmt::SettlementPropertiesProto& rules);

// Null when there is no such plot, or no settlement.
template <class Town>
Rpc::BuildPlotProto* FindPlot(Town* town, const HexVertIndex& plot) {
    auto* entry = town ? EntryOf(*town->mutable_plots(), ToText(plot)) : nullptr;
    return entry ? entry->mutable_value() : nullptr;
}

// Cards to give for one of that resource, by the world's exchange rates or a town's; 0 for what is no
// resource.
int RateOf(const Message& rates, Resource::ResourceType type);
void SetRate(Message& rates, Resource::ResourceType type, int rate);

// What an effect of a building is worth goes to the player; the record tells the client of it.
Inventory::BuildingRewardsProto Apply(Player& player, const Building::BuildingEffect& effect, int level);
// Seconds until it can be had again.
int Cooldown(const Building::BuildingEffect& effect, int level);

// A player's own settlements and gardens, which also stand on the map.
std::vector<MapObject> OwnPlaces(const Account& account);
std::optional<MapObject> FindOwnPlace(const Account& account, std::string_view id);
Rpc::PersonalParkPlayTileEntity EntityOf(const Inventory::PersonalParkPlayTileProto& garden);

}  // namespace Orvex::StandIns
