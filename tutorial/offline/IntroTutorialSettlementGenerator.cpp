/*
 * Builds settlement data at random, without a server. GetSettlement draws three resources, lays
 * out two rings of tiles and uses DetermineFaction to give each tile an owner, whose own shuffled
 * stock then supplies the resource. GenerateBuildingPlots is separate: it pairs buildings with
 * given places. Both return fresh messages and keep no state between calls.
 */
#include "tutorial/offline/IntroTutorialSettlementGenerator.h"

#include "engine/text/Format.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/math/Random.h"

namespace Orvex::IntroTutorialSettlementGenerator {

using Resource::ResourceType;

// Together these are the six tiles next to the middle. With two rings, each faction owns one from
// A and one from B.
static constexpr HexFaceIndex kInitialA[] = {{1, 0, -1}, {0, -1, 1}, {-1, 1, 0}},
                              kInitialB[] = {{1, -1, 0}, {-1, 0, 1}, {0, 1, -1}};

// Each region is the overlap of the board with a circle of radius m around a point just outside
// it. For m = 2, RED's middle is {-1, 3, -2}: the face {0, 1, -1} is two steps away and is RED,
// while {0, 0, 0} is three steps from all three middles and stays UNSET_FACTION.
Faction::FactionColor DetermineFaction(const HexFaceIndex& face, int m) {
    const std::pair<HexFaceIndex, Faction::FactionColor> regions[] = {{{-1, m + 1, -m}, Faction::RED},
                                                                      {{m + 1, -m, -1}, Faction::YELLOW},
                                                                      {{-m, -1, m + 1}, Faction::BLUE}};
    for (const auto& [middle, faction] : regions)
        if (OrvexMath::IsInRange(face, middle, m)) return faction;
    return Faction::UNSET_FACTION;
}

Rpc::StaticMapEntity GetSettlement(int level) {
    constexpr int kRings = 2;
    std::vector<ResourceType> drawn = {Resource::GRAIN,    Resource::LUMBER, Resource::WOOL,
                                       Resource::BRICK,    Resource::ORE,    Resource::TOTEM,
                                       Resource::EXPLORER, Resource::FABLED, Resource::FABLED_TIMED};
    Shuffle(drawn);
    // The stock holds 54 entries, so a draw gives the first resource in about 59% of cases, the
    // second in 30% and the third in 11%.
    std::vector<ResourceType> pool(32, drawn[0]);
    pool.insert(pool.end(), 16, drawn[1]);
    pool.insert(pool.end(), 6, drawn[2]);
    std::map<Faction::FactionColor, std::vector<ResourceType>> left;
    for (const auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
        // Each faction gets its own copy in its own order, so what one draws doesn't change what
        // is left for the others.
        Shuffle(pool);
        left[faction] = pool;
    }

    Rpc::StaticMapEntity entity;
    Rpc::SettlementProto& town = *entity.mutable_settlement_info();
    town.set_initialized(true);
    town.set_level(level);
    town.mutable_town_hall()->set_level(level);
    for (const HexFaceIndex& face : OrvexMath::CubeSpiralReorder({}, kRings)) {
        auto& entry = *town.add_tiles();
        entry.set_key(Format("{0},{1},{2}", face.X, face.Y, face.Z));
        Rpc::HexTileProto& tile = *entry.mutable_value();
        *tile.mutable_index() = ToProto(face);
        tile.set_faction(DetermineFaction(face, kRings));
        tile.set_chit_value(OrvRandom::Range(2, 12));
        const bool isA = std::ranges::count(kInitialA, face), isB = std::ranges::count(kInitialB, face);
        tile.set_earn_method(isA || isB ? Rpc::STARTING_RESOURCE : Rpc::DICE_ROLL);
        if (isA || isB) {
            // Starting tiles give the two commonest resources; the third comes from the stock
            // alone.
            tile.set_resource(drawn[isA ? 0 : 1]);
        } else {
            // Drawn without putting back. at() raises for UNSET_FACTION, so a face outside the
            // three regions mustn't come this far.
            auto& own = left.at(tile.faction());
            tile.set_resource(own.front());
            own.erase(own.begin());
        }
        tile.set_purchased(true);
        tile.set_contributed(3);
        tile.set_level(1);
    }
    for (const int faction : {Faction::BLUE, Faction::RED, Faction::YELLOW}) {
        auto& rates = (*town.mutable_exchange_rates())[faction];
        rates.set_brick(1), rates.set_grain(1), rates.set_lumber(1), rates.set_ore(1), rates.set_wool(1);
    }
    return entity;
}

std::map<std::string, Rpc::BuildPlotProto> GenerateBuildingPlots(const BuildingMappings& buildings,
                                                                 std::span<const HexVertIndex> places) {
    std::map<std::string, Rpc::BuildPlotProto> plots;
    size_t next = 0;
    for (const auto& [building, looks] : buildings) {
        // Skipped before next moves on, so these two use up no place. Four buildings including
        // both of them need two places.
        if (building == "house" || building == Known::Buildings.TownCenter) continue;
        // Has to come before the access below, because indexing a span isn't checked. Places left
        // over at the end are simply not used.
        if (next == places.size()) throw std::out_of_range("More buildings than places");
        const HexVertIndex& place = places[next++];
        // Keyed by the place, so the places must differ: a repeated one would overwrite the
        // earlier plot.
        Rpc::BuildPlotProto& plot = plots[ToText(place)];
        *plot.mutable_index() = ToProto(place);
        plot.set_building_id(building);
        plot.set_contributed(OrvRandom::Range(0, 3));
        plot.set_faction(Faction::YELLOW);
        plot.set_required_contributions(3);
    }
    return plots;
}

}  // namespace Orvex::IntroTutorialSettlementGenerator
