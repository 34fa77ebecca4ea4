/*
 * Decides how a place on the strategy map looks, whether a filter lets it through and how far its
 * Fabled Harvest has come. LookOf, Passes and HarvestAt are static and work from the settings
 * alone, so they can be asked without a pin on the map. Show stores the settings and applies the
 * look, then ShowHarvest works out the harvest mark. From then on OnUpdate watches the clock and
 * calls ShowHarvest again when the stored state runs out.
 */
#include "progression/rankings/StrategyMapPin.h"

#include "engine/motion/Tween.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"

namespace Orvex {

using Kind = StrategyMapPin::EntityTypes;

// Needs ResourceCenterData to be set. The icon is the resource's enum name in lower case, so ORE
// gives "ore".
static std::string ResourceIcon(const StrategyMapPin::Settings& pin) {
    return ToLower(Resource::ResourceType_Name(pin.ResourceCenterData->resource_data().resource()));
}

// The faction that is ahead of both others; none at a tie.
static Faction::FactionColor LeaderOf(const Rpc::StrategySettlement& settlement) {
    int64_t best = 0;
    Faction::FactionColor leader{};
    for (const auto& [faction, points] : settlement.faction_vp_amounts()) {
        // A tie clears the leader until somebody gets higher: 10, 10, 20 gives the third, but 20,
        // 10, 20 gives none. As best starts at 0, a faction without points never leads.
        if (points == best) leader = {};
        if (points > best) best = points, leader = Faction::FactionColor(faction);
    }
    return leader;
}

StrategyMapPin::Look StrategyMapPin::LookOf(const Settings& pin) {
    static constexpr const char* kTowns[] = {"house", "house", "township", "townHall", "megacity", "crown"};
    static constexpr const char* kFactions[] = {"pin", "pin wolfPin", "pin bearPin", "pin eaglePin"};
    switch (pin.EntityType) {
        case Kind::SoloSettlement:
            return {"flag", "pin ownPin"};
        case Kind::PersonalSettlement:
            return {"house", "pin ownPin"};
        case Kind::ResourceCenter:
            return {ResourceIcon(pin), pin.Discovered ? "pin" : "pin fogPin"};
        case Kind::Settlement:
            break;
    }
    // Returns before level and leader are read, so an undiscovered settlement gives neither away.
    if (!pin.Discovered) return {"townHall", "pin fogPin"};
    // Keeps the index within the six icons: a level of 7 shows the crown, a negative one the plain
    // house.
    const size_t level = size_t(std::clamp(pin.SettlementData->town_hall_level(), 0, 5));
    // A tie yields the zero value and with it the plain "pin"; the remainder keeps other values
    // inside the table.
    return {kTowns[level], kFactions[size_t(LeaderOf(*pin.SettlementData)) % 4]};
}

bool StrategyMapPin::Passes(const Settings& pin, PinFilter filter) {
    using enum PinFilter;
    if (filter == All) return true;
    // Settlements pass whether discovered or not, but not under a resource filter.
    if (pin.EntityType == Kind::Settlement) {
        const bool isFabled = pin.SettlementData->map_data().has_fabled_harvest();
        return filter == Settlements || (filter == FabledSettlements && isFabled);
    }
    if (pin.EntityType != Kind::ResourceCenter) return true;
    if (!pin.Discovered || filter == Settlements || filter == FabledSettlements) return false;
    static constexpr std::pair<PinFilter, Resource::ResourceType> kResources[] = {
        {Ore, Resource::ORE},     {Grain, Resource::GRAIN},   {Wool, Resource::WOOL},
        {Brick, Resource::BRICK}, {Lumber, Resource::LUMBER},
    };
    // Looks for the exact pair of filter and resource: Ore with ORE is in the table and passes,
    // Ore with WOOL isn't and fails.
    return filter == ResourceCenters ||
           std::ranges::count(kResources,
                              std::pair(filter, pin.ResourceCenterData->resource_data().resource()));
}

// With a start of 1000 and a duration of 600, 999 gives NotStarted until 1000, 1000 gives Started
// until 1600, and 1600 gives Finished. Finished leaves until at 0, as nothing follows.
StrategyMapPin::Harvest StrategyMapPin::HarvestAt(const Settings& pin, int64_t now, int64_t duration) {
    if (!pin.SettlementData || !pin.SettlementData->map_data().has_fabled_harvest()) return {};
    const auto& event = pin.SettlementData->map_data().fabled_harvest();
    const int64_t start = event.start_time_s(), end = start + duration;
    if (now >= end) return {Harvest::Finished, 0, event.difficulty()};
    if (now >= start) return {Harvest::Started, end, event.difficulty()};
    return {Harvest::NotStarted, start, event.difficulty()};
}

void StrategyMapPin::Show(const Settings& pin) {
    // Stored first because ShowHarvest reads _pin.
    _pin = pin;
    const Look look = LookOf(pin);
    _face->SetStyle(look.style);
    _face->SetIcon(look.icon);
    ShowHarvest();
}

void StrategyMapPin::ShowHarvest() {
    const auto& rules = _gameMaster->FabledHarvestProperties();
    _harvest = HarvestAt(_pin, Utils::Epoch::CurrentLong(), rules.spawn_properties().harvest_duration_s());
    // In the order of Harvest::State, which is used as the index.
    static constexpr const char* kMarks[] = {"", "clock", "harvest", "check"};
    _fabled->Show(_harvest.state != Harvest::None);
    _fabled->SetIcon(kMarks[_harvest.state]);
}

void StrategyMapPin::OnUpdate() {
    // An until of 0 means that no change is ahead, so pins without a harvest or with a finished
    // one skip the clock.
    if (_harvest.until > 0 && Utils::Epoch::CurrentLong() >= _harvest.until) ShowHarvest();
}

void StrategyMapPin::SetPicked(bool picked) {
    // Stops a scaling that is still under way; otherwise quick picking and unpicking would have
    // two tweens pulling at the same size.
    KillTweensOf(&Host());
    Scale(Host(), glm::vec3(picked ? 1.35f : 1), 0.25f).SetEase(Ease::OutBack).SetTarget(&Host());
    // A picked pin is larger and has to lie above its neighbours.
    if (picked) Host().MoveToFront();
}

}  // namespace Orvex
