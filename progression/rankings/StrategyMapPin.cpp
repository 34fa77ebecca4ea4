#include "progression/rankings/StrategyMapPin.h"

#include "engine/motion/Tween.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/StrategyMap.pb.h"

namespace Orvex {

using Kind = StrategyMapPin::EntityTypes;

static std::string ResourceIcon(const StrategyMapPin::Settings& pin) {
    return ToLower(Resource::ResourceType_Name(pin.ResourceCenterData->resource_data().resource()));
}

// The faction that is ahead of both others; none at a tie.
static Faction::FactionColor LeaderOf(const Rpc::StrategySettlement& settlement) {
    int64_t best = 0;
    Faction::FactionColor leader{};
    for (const auto& [faction, points] : settlement.faction_vp_amounts()) {
        if (points == best) leader = {};
        if (points > best) best = points, leader = Faction::FactionColor(faction);
    }
    return leader;
}

StrategyMapPin::Look StrategyMapPin::LookOf(const Settings& pin) {
    static constexpr const char* kTowns[] = {"house", "house", "townHall", "townHall", "townHall", "crown"};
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
    if (!pin.Discovered) return {"townHall", "pin fogPin"};
    const size_t level = size_t(std::clamp(pin.SettlementData->town_hall_level(), 0, 5));
    return {kTowns[level], kFactions[size_t(LeaderOf(*pin.SettlementData)) % 4]};
}

void StrategyMapPin::Show(const Settings& pin) {
    const Look look = LookOf(pin);
    _face->SetStyle(look.style);
    _face->SetIcon(look.icon);
    _fabled->Show(pin.SettlementData && pin.SettlementData->map_data().has_fabled_harvest());
}

void StrategyMapPin::SetPicked(bool picked) {
    KillTweensOf(&Host());
    Scale(Host(), glm::vec3(picked ? 1.35f : 1), 0.25f).SetEase(Ease::OutBack).SetTarget(&Host());
    if (picked) Host().MoveToFront();
}

}  // namespace Orvex
