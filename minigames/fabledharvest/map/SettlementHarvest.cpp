/*
 * Shows a settlement's harvest event as a balloon over its map marker and, while its board is
 * open, as a second one there. Once OnCreate has found the feature enabled, Watch looks about once
 * a second: it fetches the latest map object and, if the component is live, goes on to Look. Look
 * derives one mode from the event, the player's joined games and the clock through BalloonModeAt,
 * and gives it to the balloons, which are created only when there is something to show.
 */
#include "minigames/fabledharvest/map/SettlementHarvest.h"

#include "app/widgets/UITimer.h"
#include "economy/cards/DevCardCollection.h"
#include "engine/core/FrameLoop.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/scene/BoardKit.h"
#include "settlement/scene/SettlementScene.h"
#include "world/WorldSignals.h"
#include "world/effects/SettlementActivityVisuals.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

using namespace FabledHarvest;

// Nobody is to set out in the last moment.
static constexpr int64_t kMargin = UI::UITimer::BufferTime.count();

BalloonMode BalloonModeAt(const FabledHarvestEventProto& event, const Settings& settings, bool isCompleted,
                          int64_t now) {
    const int64_t elapsed = now - event.start_time_s();
    if (elapsed < 0)
        return elapsed > -(settings.game_start_time_display_seconds() + kMargin) ? BalloonMode::Starting
                                                                                 : BalloonMode::Inactive;
    // This comes before isCompleted, so that a finished game's balloon also goes at the end. With
    // 3600 seconds and a margin of 6, second 3593 is the last one shown.
    if (elapsed >= settings.spawn_properties().harvest_duration_s() - kMargin) return BalloonMode::Inactive;
    return isCompleted ? BalloonMode::Completed : BalloonMode::Active;
}

void SettlementHarvest::OnCreate() {
    if (!_gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_HARVEST)) return;
    // Height() gives a fallback until the place is discovered, so a balloon that already hangs
    // there has to be moved then. One made later gets its height on creation.
    On<FogOfWarPOIDiscovered>([this] {
        if (_balloon) _balloon->SetHeight(Height());
    });
    Watch();
}

Task<> SettlementHarvest::Watch() {
    constexpr float kPause = 1;
    co_await Until([this] {
        return _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS);
    });
    while (true) {
        // A null answer leaves the last known entity in place, since Look and Height read
        // _settlement without a test.
        if (const MapEntity latest = _objects->GetMapEntity(_settlement->id())) _settlement = latest;
        if (IsLive()) Look();  // what is hidden can't grow anything
        co_await Seconds(kPause);
    }
}

void SettlementHarvest::Look() {
    const auto& event = _settlement->static_object().fabled_harvest();
    if (event.poi_id().empty()) {
        // The balloons are hidden and kept, so the next event can use them again.
        for (const auto& balloon : {_balloon, _onBoard})
            if (balloon) balloon->SetMode(BalloonMode::Inactive, 0);
        return;
    }
    const auto& settings = _gameMaster->FabledHarvestProperties();
    const auto isPlayed = [&](const Inventory::JoinedFabledHarvestGameProto& game) {
        return game.game_id() == event.id() && FullyCompleted(game);
    };
    const bool isCompleted =
        std::ranges::any_of(_inventory->Held().All<Inventory::JoinedFabledHarvestGameProto>(), isPlayed);
    const BalloonMode mode = BalloonModeAt(event, settings, isCompleted, Utils::Epoch::CurrentLong());
    // Asked once for both balloons, because the exchange already stores the new id and a second
    // one would report no change.
    const bool isOther = std::exchange(_shownEvent, event.id()) != event.id();
    const auto show = [&](Ref<HarvestBalloon>& balloon, Node& place, auto prepare) {
        const bool isNew = !balloon && mode != BalloonMode::Inactive;
        if (isNew) prepare(*(balloon = place.Create<HarvestBalloon>()));
        if (!balloon) return;
        if (isNew || isOther) {
            const auto* card = _cards->FabledHarvestCard(event.difficulty());
            const bool hasModel = card && _buildings->contains(card->building_id());
            balloon->Show(hasModel ? _kit->Building(card->building_id(), 1) : nullptr, event.difficulty(),
                          place.Parent()->GetInChildren<SettlementActivityVisuals>());
        }
        // Starting counts towards the beginning, the other modes towards the end, less the margin
        // that BalloonModeAt also takes off.
        balloon->SetMode(mode, mode == BalloonMode::Starting ? event.start_time_s()
                                                             : EventEndTime(event, settings) - kMargin);
    };
    show(_balloon, Host(), [this](HarvestBalloon& balloon) { balloon.SetHeight(Height()); });
    if (_scene->IsOpen() && _board->PoiId() == _settlement->id())
        show(_onBoard, _scene->Board(), [this](HarvestBalloon& balloon) {
            constexpr float kLower = 7;
            balloon.StandInSettlement(_board->PlayerFaction());
            balloon.SetHeight(Height() - kLower);
        });
}

// Above the dice that hang over the town hall.
float SettlementHarvest::Height() const {
    constexpr float kHeights[] = {20, 24, 25, 26, 27.5f, 31}, kUnknown = 20;
    if (!_objects->HasPlayerDiscoveredPoi(*_settlement)) return kUnknown;
    // Levels above 5 share the last height: level 3 gives 26 and level 8 gives 31, and the balloon
    // on the board hangs 7 lower.
    const int level = int(_settlement->static_object().settlement_info().town_hall().level());
    return kHeights[size_t(std::clamp(level, 0, 5))];
}

}  // namespace Orvex
