/*
 * Builds a complete settlement in memory, puts it on the map and opens it. A button press starts
 * Spawn, which fills the record step by step: place, rates, tiles, then buildings, since Build
 * walks over the tiles that Lay has added. The scene comes next, and the outposts wait for it
 * because they are children of its board. ShowChits stands apart and only fills a row of sample
 * labels.
 */
#include "settlement/demo/SettlementTestSpawner.h"

#include "engine/core/FrameLoop.h"
#include "engine/device/Files.h"
#include "engine/ui/Stack.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/data/Mappings.h"
#include "runtime/math/Random.h"
#include "settlement/SettlementSignals.h"
#include "settlement/board/BoardRules.h"
#include "settlement/demo/HexGridTemporaryArrayGenerator.h"
#include "settlement/harvest/SettlementHexChitUi.h"
#include "settlement/map/OutpostSettlementPOI.h"
#include "settlement/scene/SettlementScene.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/scene/Map.h"

namespace Orvex {

static const ShownBy<SettlementTestSpawner> kRow{"SettlementTestSpawner", {.behind = Behind::Screen}};

static constexpr int kLevels = 5;

// Tiles beyond `radius` are left out, so a small town can be cut from a full board. Ownership in
// the table is ignored: each tile laid counts as purchased, at level 1.
static void Lay(Rpc::SettlementProto& town, const HexTileTable& board, int radius) {
    for (const auto& [face, data] : board) {
        if (OrvexMath::CubeDistance(face, {}) > radius) continue;
        auto& entry = *town.add_tiles();
        entry.set_key(ToText(face));
        auto& tile = *entry.mutable_value();
        *tile.mutable_index() = ToProto(face);
        tile.set_resource(data.Resource);
        tile.set_chit_value(data.ChitValue);
        tile.set_faction(data.Faction);
        tile.set_earn_method(data.EarnMethod);
        tile.set_purchased(true);
        tile.set_level(1);
        tile.set_contributed(3);
    }
}

// One of each kind, for all factions in turn; not all of them are finished.
static void Build(Rpc::SettlementProto& town, const BuildingMappings& buildings) {
    // Needs at least one building in the mappings as soon as a plot is to be filled.
    auto building = buildings.begin();
    for (int i = 0; i < town.tiles_size(); ++i) {
        // Looks at one corner per tile, the L one, and the plot takes over that tile's faction.
        const HexVertIndex vertex(HexFaceIndex(town.tiles(i).value().index()), HexVertSide::L);
        if (!BoardRules::IsBuildPlot(vertex) || OrvRandom::Range(0, 3) == 0) continue;
        auto& entry = *town.add_plots();
        entry.set_key(ToText(vertex));
        auto& plot = *entry.mutable_value();
        *plot.mutable_index() = ToProto(vertex);
        plot.set_faction(town.tiles(i).value().faction());
        plot.set_building_id(building->first);
        plot.set_level(OrvRandom::Range(0, 4));
        plot.set_contributed(OrvRandom::Range(0, 3));
        plot.set_required_contributions(3);
        // Moves on only after a plot is placed, so skipped corners don't use up a kind, and starts
        // over at the end.
        if (++building == buildings.end()) building = buildings.begin();
    }
}

void SettlementTestSpawner::OnCreate() {
    // Six buttons: index 0 loads the fixed board, and 1 to 5 are levels. The host names are what
    // `press level5` refers to.
    _levels->Show<Button>(size_t(kLevels) + 1, [this](Button& button, size_t i) {
        const std::string name = i ? "level" + std::to_string(i) : "board";
        button.Host().SetName(name);
        button.SetText(i ? std::to_string(i) : "AllTiles");
        button.Clicked.Add(*this, [this, i] { Spawn(int(i)); });
    });
    _diceSpawner->Uid = kPersonalSettlement;
    ShowChits();
    OnTap(_closeButton, &SettlementTestSpawner::GoBack);
}

void SettlementTestSpawner::ShowChits() {
    static constexpr Resource::ResourceType kLands[] = {Resource::GRAIN, Resource::LUMBER, Resource::WOOL,
                                                        Resource::BRICK, Resource::ORE,    Resource::GOLD};
    _chits->Show<SettlementHexChitUi>(std::size(kLands), [](SettlementHexChitUi& chit, size_t i) {
        // Lumber, at index 1, is the one switched off, so both states can be seen; the amounts run
        // from 2 to 7.
        chit.SetOn(i != 1);
        chit.SetAmount(int(i) + 2);
        chit.SetResourceType(kLands[i]);
    });
}

Task<> SettlementTestSpawner::Spawn(int level) {
    constexpr float kApart = 40;
    const auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(kIntroTutorial);  // the server doesn't know it
    auto& place = *entity->mutable_static_object();
    place.set_title("Level " + std::to_string(level));
    // The distance grows by 40 along z with each level, so level 5 is 200 away; the fixed board
    // counts as 1 and stands as far off as level 1.
    const glm::vec3 at = _player->Host().Position() + glm::vec3(0, 0, kApart * float(std::max(level, 1)));
    const LatLng location = _map->GetLatLngFromWorld(at);
    place.mutable_point()->set_lat_degrees(location.Latitude);
    place.mutable_point()->set_lon_degrees(location.Longitude);
    auto& town = *place.mutable_settlement_info();
    town.set_initialized(true);
    town.set_level(level);
    town.mutable_town_hall()->set_level(std::max(level, 1));
    town.mutable_town_hall()->set_required_contributions(6);
    for (const int faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
        auto& rates = (*town.mutable_exchange_rates())[faction];
        for (const auto set :
             {&Rpc::SettlementExchangeRates::set_brick, &Rpc::SettlementExchangeRates::set_grain,
              &Rpc::SettlementExchangeRates::set_lumber, &Rpc::SettlementExchangeRates::set_ore,
              &Rpc::SettlementExchangeRates::set_wool})
            (rates.*set)(1);
    }
    // The radius is one more than the level, with 0 treated as 1: levels 0 and 1 reach 2, level 5
    // reaches 6.
    Lay(town,
        level ? HexGridTemporaryArrayGenerator::GenerateHexData(SharedRandom())
              : LoadHexTileDataFromJson(Scope().Get<Files>()),
        std::max(level, 1) + 1);
    Build(town, Scope().Get<BuildingMappings>());
    co_await _objects->Show(entity);
    Open(kCommunityView, entity);
    co_await Until([this] { return _scene->IsOpen(); });
    // One ring beyond the last tiles: level 3 lays tiles up to distance 4 and puts outposts at 5.
    StandOutposts(std::max(level, 1) + 2);
}

// One for each faction, in its sector; only the red one has its banner.
void SettlementTestSpawner::StandOutposts(int ring) {
    for (const FactionColor faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
        auto faces = OrvexMath::CubeRing({}, ring);
        std::erase_if(faces, [&](const auto& face) { return HexGrid::CubeIndexToFaction(face) != faction; });
        auto& outpost = _scene->Board().AddChild("outpost" + std::to_string(faction));
        auto& poi = outpost.Add<OutpostSettlementPOI>();
        // Takes the middle entry of the sector's faces, so six faces give index 3. at() throws if
        // the sector has none on this ring.
        poi.Rest(ToWorldPosition(faces.at(faces.size() / 2)));
        poi.Show();
        poi.Init(faction, faction == Faction::RED);
    }
}

}  // namespace Orvex
