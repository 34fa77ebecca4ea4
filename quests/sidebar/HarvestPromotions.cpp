/*
 * Runs endless coroutines that offer ways into a Fabled Harvest beside the map and act when an
 * offer is taken. One waits for invitations and leads an accepted one to the join screen. Another
 * asks the server about the joined game and writes the answer into _game. The two OfferGame loops
 * just watch that field and the current screen, so the polling is what makes their offers come and
 * go. _joined carries the game's id from the poll to the lobby signal.
 */
#include "quests/sidebar/HarvestPromotions.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "quests/journal/PushNotificationGetter.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/minigames/FabledHarvest.h"
#include "world/WorldSignals.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

using Utils::Epoch;

void HarvestPromotions::OnCreate() {
    // Invitations have a flag of their own and are followed even where the game's flag is off, so
    // this stands before the early return.
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_INVITE_FRIENDS)) FollowInvitations();
    if (!_gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_HARVEST)) return;
    FollowGame();
    OfferGame(Game::Running, "fabledharvestrejoin", "Rejoin");
    OfferGame(Game::Over, "fabledharvestrewards", "Claim your reward!");
}

bool HarvestPromotions::IsOnMap() const {
    const std::string& screen = _history->CurrentScreenId();
    return screen == kWorldView || screen == kTotemWorld;
}

// --- Invitations

// Until it begins. Who comes from a push message needs no tap.
Task<> HarvestPromotions::FollowInvitations() {
    auto& latest = _push->LatestFabledHarvestInviteData;
    while (true) {
        co_await Until([&] { return latest.IsReady; });
        // A copy, since a newer invitation may overwrite the shared data while this one is still
        // on offer.
        const FabledHarvestInviteData invitation = latest;
        // Used up before anything is awaited: a newer invitation can then raise IsReady again,
        // which ends this one through isDue.
        latest.IsReady = latest.ForceOpenFromPushNotification = false;
        if (!_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS)) continue;
        const auto isDue = [&] { return !latest.IsReady && Epoch::CurrentLong() < invitation.StartTime; };
        if (invitation.ForceOpenFromPushNotification && isDue())
            co_await Accept(invitation.POI_ID, invitation.SENDER_ID);
        // An invitation that was accepted is offered again as long as it is due, so whoever comes
        // back to the map before the start can still join.
        while (isDue()) {
            PromotionData promotion{.id = "fabledharvestinvite",
                                    .flyout = "Invitation received",
                                    .expiration = invitation.StartTime,
                                    .expirationAccuracy = 2};
            if (co_await Offer(std::move(promotion), isDue))
                co_await Accept(invitation.POI_ID, invitation.SENDER_ID);
        }
    }
}

Task<> HarvestPromotions::Accept(std::string placeId, std::string senderId) {
    PlaceEntity place = _map->GetMapEntity(placeId);
    if (!place) {
        // A place that the map doesn't hold is fetched by its id. If that fails, nothing is fired
        // and the caller goes on offering while the invitation is due.
        const auto reply = co_await _ping->GetMapObjectById(placeId);
        if (!reply.Success()) co_return;
        Rpc::Entity entity;
        entity.set_id(placeId);
        *entity.mutable_static_object() = reply->static_map_entity();
        place = std::make_shared<const Rpc::Entity>(std::move(entity));
    }
    Fire(kFabledHarvestJoin.With(place));
    Fire(InvitedToFabledHarvest{senderId});
    // Holds the caller's loop until the player is on the map, where a new offer makes sense.
    co_await Until([this] { return IsOnMap(); });
}

// --- The game that the player has joined

std::string HarvestPromotions::JoinedGame() const {
    // Of the games not yet redeemed the greatest join_time wins: with an open game joined at 100
    // and a redeemed one at 200, the first is returned.
    const Inventory::JoinedFabledHarvestGameProto* latest = nullptr;
    for (const auto& game : _inventory->Held().All<Inventory::JoinedFabledHarvestGameProto>())
        if (!FabledHarvest::HasRedeemed(game) && (!latest || game.join_time() > latest->join_time()))
            latest = &game;
    return latest ? latest->game_id() : "";
}

Task<> HarvestPromotions::FollowGame() {
    while (true) {
        co_await Seconds(2);
        // Away from the map the id is emptied, which also spares the request below.
        _joined = IsOnMap() ? JoinedGame() : "";
        if (_joined.empty()) {
            _game = Game::None;
            continue;
        }
        const auto reply = co_await _harvest->GetOrUpdateFabledHarvest(_joined, {}, false, false);
        const auto& settings = _gameMaster->FabledHarvestProperties();
        const int64_t now = Epoch::CurrentLong();
        const bool isOver = reply.Success() && FabledHarvest::IsGameOver(*reply, settings, now),
                   isReady = reply.Success() && FabledHarvest::ReadyToRedeemRewards(*reply, settings, now);
        // Redeemable rewards come first. A game that is over without them being ready offers
        // nothing, and neither does a failed reply.
        _game = isReady ? Game::Over : reply.Success() && !isOver ? Game::Running : Game::None;
    }
}

Task<> HarvestPromotions::OfferGame(Game state, const char* id, const char* text) {
    const auto isDue = [this, state] { return _game == state && IsOnMap(); };
    while (true) {
        co_await Until(isDue);
        PromotionData promotion{.id = id, .flyout = text};
        if (!co_await Offer(std::move(promotion), isDue)) continue;
        // Cleared at once, or the loop would offer the same game again right away; the next poll
        // sets the state afresh.
        _game = Game::None;
        Fire(kFabledHarvestLobby.With(_joined));
    }
}

}  // namespace Orvex
