/*
 * Collects what a building has made when a HarvestBuildingSignal names its vertex. Collect first
 * makes sure that it may, then takes one of two paths: a Golden settlement shows the rewards at
 * the building itself, any other opens a rewards view. Both paths pass SettlementActions a
 * callback and share its result through a shared_ptr, which stays valid for whichever of the two
 * lasts longer. The yields are drawn anew afterwards, even if nothing came.
 */
#include "settlement/harvest/BuildingHarvest.h"

#include "app/screens/TapLimiter.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/RewardSignals.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementActions.h"
#include "settlement/harvest/RewardsSignals.h"
#include "settlement/harvest/SettlementViewRewardsController.h"
#include "world/effects/Celebrations.h"
#include "world/hud/HudSignals.h"
#include "world/hud/LimitNotification.h"

namespace Orvex {

using Inventory::BuildingRewardsProto;
using Inventory::RewardsProto;

void BuildingHarvest::OnCreate() {
    On<HarvestBuildingSignal>([this](const auto& signal) { Collect(signal.Vertex); });
}

Task<> BuildingHarvest::Collect(HexVertIndex vertex) {
    const Ref<BoardBuilding> building = _scene->GetBuilding(vertex);
    // The order counts: a missing building or a running action doesn't use up a tap, and HasRoom
    // comes last because it may put up a notification.
    if (!building || _actions->Running() || !_taps->TakeTap() || !HasRoom(*building)) co_return;
    if (_model->Type() == SettlementType::Golden)
        co_await CollectAtHome(building);
    else
        co_await CollectInTown(building);
    _scene->ShowYields();
}

bool BuildingHarvest::HasRoom(const BoardBuilding& building) {
    const auto* plan = _buildings->GetBuildingProto(building.BuildingId());
    // A building without a plan counts as having no room, and no notification is fired for it.
    if (!plan) return false;
    // What the building will give is only estimated here, from its plan and its plot's level, so a
    // full inventory stops the harvest before any request.
    const auto loot = EstimateLoot(*plan, _model->Plot(building.index)->level(),
                                   [this](const std::string& id) { return _harvests->FindLootPackage(id); });
    if (!LimitNotification::ShouldShow(Scope(), loot)) return true;
    Fire(kLimitNotification.With(loot));
    return false;
}

Task<> BuildingHarvest::CollectAtHome(Ref<BoardBuilding> building) {
    const auto flight = std::make_shared<Task<>>();
    const TakeRewards show = [this, building, flight](const RewardsProto& rewards, const HarvestTables&) {
        // If the building has gone in the meantime, there is nowhere for tokens to fly from, and
        // the rewards are announced directly.
        if (!building) return Fire(RewardsCollectedSignal{rewards});
        Play(*_effects, JuiceVFX{.at = building->Host().Position()});
        *flight = building->PlayTokenHarvestSequence(rewards);
    };
    Fire(RewardsStarted{});
    co_await _actions->Collect(building->index, show);
    // Collect can end while the tokens still fly. If the callback didn't run, the flight is an
    // empty task and doesn't hold this up, so the finishing signal follows the starting one in
    // either case.
    co_await Until([flight] { return !flight->Running(); });
    Fire(RewardsFinsihed{});
}

Task<> BuildingHarvest::CollectInTown(Ref<BoardBuilding> building) {
    struct Answer {
        RewardsProto all;
        BuildingRewardsProto first;
        // Tells an answer with empty rewards from no answer at all.
        bool isThere = false;
    };
    const auto answer = std::make_shared<Answer>();
    const TakeRewards take = [answer](const RewardsProto& rewards, const HarvestTables& tables) {
        answer->isThere = true;
        answer->all = rewards;
        const auto& given = tables.buildings.begin()->second;
        // Without an entry `first` stays at its defaults, which have neither of the fields tested
        // below, so the timed view opens.
        if (!given.empty()) answer->first = given.front();
    };
    const Ref<SettlementViewRewardsController> shown = SettlementViewRewardsController::Create(Scope());
    // Begins before the request, so the view is already there while the answer is on its way.
    shown->StartSpecialBuilding(*building);
    co_await _actions->Collect(building->index, take);
    // The view may have been closed during the wait, and then nobody is left to show the rewards
    // to.
    if (!shown) co_return;
    const BuildingRewardsProto& first = answer->first;
    if (!building || !answer->isThere)
        shown->CancelSpecialBuilding();
    else if (first.has_grant_charged_contribution() || first.has_building_meter_update())
        shown->OpenMeterBuildingRewards(first, answer->all);
    else
        shown->OpenTimedBuildingRewards(first, answer->all);
}

}  // namespace Orvex
