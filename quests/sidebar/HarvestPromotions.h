#pragma once

#include "protocol/Forward.h"
#include "world/hud/SidebarPromotion.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class InventoryManager;
class MapObjects;
class PingApi;
class PlayerInventoryUpdate;
class PushNotificationGetter;
class ScreenHistoryManager;

// Leads from the map to a Fabled Harvest: to which a friend invites, that goes on, or whose rewards wait.
class HarvestPromotions : public SidebarPromotion {
public:
    void OnCreate() override;

private:
    enum class Game { None, Running, Over };
    bool IsOnMap() const;
    std::string JoinedGame() const;  // the latest whose rewards aren't taken; empty without any
    Task<> FollowInvitations();
    Task<> Accept(std::string placeId, std::string senderId);
    Task<> FollowGame();
    Task<> OfferGame(Game state, const char* id, const char* text);

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapObjects> _map;
    Inject<PingApi> _ping;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PushNotificationGetter> _push;
    Inject<ScreenHistoryManager> _history;
    std::string _joined;
    Game _game = Game::None;
};

}  // namespace Orvex
