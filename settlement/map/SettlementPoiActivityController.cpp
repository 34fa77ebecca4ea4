/*
 * Looks twice a second for the latest recent construction, presents it above the settlement while
 * the dice make way, then keeps hammers working until that construction is replaced or grows old.
 * Enabling the component starts Watch; disabling it removes the hammers and brings the dice back.
 * The entity given to Show is read anew on each round, so updates need no further call.
 */
#include "settlement/map/SettlementPoiActivityController.h"

#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "settlement/scene/BoardKit.h"
#include "settlement/scene/SettlementPoiParticleSystem.h"
#include "world/WorldSignals.h"
#include "world/effects/SettlementActivityVisuals.h"

namespace Orvex {

using Faction::FactionColor;

static constexpr FactionColor kFactions[] = {Faction::RED, Faction::BLUE, Faction::YELLOW};

// Takes the first match in the order of kFactions: work shared by blue and yellow counts as blue.
// Without a match the result is unset.
static FactionColor FactionOf(const Rpc::CurrentConstructionProto& construction) {
    for (const FactionColor faction : kFactions)
        if (std::ranges::count(construction.factions(), faction)) return faction;
    return Faction::UNSET_FACTION;
}
// Has to be in the unit of SettlementActivityDuration, as the callers compare the two directly.
static int64_t AgeOf(const Rpc::CurrentConstructionProto& construction) {
    return Utils::Epoch::CurrentLong() - construction.timestamp();
}

void SettlementPoiActivityController::OnCreate() {
    constexpr float kOverRoofs = 15;
    _visuals = Host().Create<SettlementActivityVisuals>();
    _visuals->height = kOverRoofs;
    // Returns before the signals are connected, so SettlementClosed can't switch the component on
    // again.
    if (!_gmt->IsFeatureEnabled(FeatureFlags::SETTLEMENT_ACTIVITY)) return SetEnabled(false);
    // The signal isn't compared with this settlement: opening any of them pauses the activity
    // here.
    On<SettlementOpened>([this] { SetEnabled(false); });
    On<SettlementClosed>([this] { SetEnabled(true); });
}

void SettlementPoiActivityController::OnDisable() {
    if (!_visuals || !_dice) return;  // all of them end with the marker
    SetHammers(false);
    _dice->Replenish();
}

auto SettlementPoiActivityController::CurrentBuildingUnderConstruction() const -> const Construction* {
    const Construction* latest = nullptr;
    if (!_settlement) return latest;
    const auto& constructions = _settlement->static_object().settlement_info().buildings_under_construction();
    for (const FactionColor faction : kFactions) {
        const auto found = constructions.find(faction);
        if (found == constructions.end() || AgeOf(found->second) >= _gmt->SettlementActivityDuration())
            continue;
        // On equal times the earlier faction in kFactions stays. With red at 100 and both blue and
        // yellow at 140, blue's construction is the result.
        if (!latest || found->second.timestamp() > latest->timestamp()) latest = &found->second;
    }
    return latest;
}

// Needs a settlement. SetHammers(false) never gets here, because its condition stops at `on`, and
// SetHammers(true) follows only after a current construction has been found.
bool SettlementPoiActivityController::IsBuilding(FactionColor faction) const {
    const auto& constructions = _settlement->static_object().settlement_info().buildings_under_construction();
    const auto found = constructions.find(faction);
    return found != constructions.end() && !found->second.building_id().empty() &&
           AgeOf(found->second) <= _gmt->SettlementActivityDuration();
}

bool SettlementPoiActivityController::Present(const Construction& construction) {
    const FactionColor faction = FactionOf(construction);
    if (construction.type() == Construction::TILE_GROWTH) {
        _visuals->NewGrowActivity(faction, 1);
        return true;
    }
    const std::string& building = construction.building_id();
    if (construction.type() != Construction::BUILDING || !_buildings->contains(building)) return false;
    _visuals->NewBuildActivity(faction, _kit->Building(building, 1));
    return true;
}

void SettlementPoiActivityController::SetHammers(bool on) {
    for (const FactionColor faction : kFactions)
        _visuals->SetRecentActivity(faction, on && IsBuilding(faction));
}

Task<> SettlementPoiActivityController::Watch() {
    constexpr float kPause = 0.5f, kPresentation = 10;
    // What was under way when this was switched off has left its hammer.
    co_await Until([this] { return !_visuals->IsNewActivityPlaying(); });
    SetHammers(false);
    for (;;) {
        co_await Seconds(kPause);
        const Construction* current = CurrentBuildingUnderConstruction();
        if (!current || _visuals->IsNewActivityPlaying()) continue;
        // Copied, because the pointer leads into the entity, which Show may replace during the
        // waits below.
        const Construction shown = *current;
        SetHammers(false);
        if (!Present(shown)) continue;
        // Counted from the start of the presentation, not from its end. If the visuals play for 4
        // seconds, the dice return then and about 6 seconds remain before the hammers.
        const double end = Loop().clock.gameTime + kPresentation;
        _dice->Deplete();
        co_await Until([this] { return !_visuals->IsNewActivityPlaying(); });
        _dice->Replenish();
        co_await Until([this, end] { return Loop().clock.gameTime > end; });
        // Another building or another faction as the latest ends the hammers, so that the outer
        // loop can present it. So does old age, when nothing current is left.
        const auto goesOn = [&] {
            const Construction* now = CurrentBuildingUnderConstruction();
            return now && now->building_id() == shown.building_id() &&
                   std::ranges::count(now->factions(), FactionOf(shown));
        };
        while (goesOn()) {
            // Repeated on each round, so that a faction whose own work has grown old loses its
            // hammer while the others keep theirs.
            SetHammers(true);
            co_await Seconds(kPause);
        }
        SetHammers(false);
    }
}

}  // namespace Orvex
