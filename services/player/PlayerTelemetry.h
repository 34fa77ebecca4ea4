/*
 * Declares a service that works through the handlers its OnCreate adds. All its members are
 * private, so other code reaches it by signals and events and not by calls.
 */
#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class CardApi;
class CraftingUtility;
class InventoryApi;
class InventoryManager;
class OrvexTelemetry;
class PlayerApi;
class PlayerInventoryUpdate;
class PlayerProfileManager;
class DailyRecapUtility;
class SocialApi;
class TelemetryUtility;
struct PlayerState;

// Tells telemetry how the player is doing, as far as the services know.
class PlayerTelemetry : public Service {
    void OnCreate() override;
    Task<> AskForFriends();
    // Changes nothing but the given player, so it may be asked at any time and any number of
    // times.
    void Describe(PlayerState& player) const;
    std::string BuildableBuilding() const;

    Inject<OrvexTelemetry> _telemetry;
    // Works both ways: it asks for descriptions and takes the pushed updates.
    Inject<TelemetryUtility> _attributes;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<InventoryManager> _inventoryManager;
    Inject<InventoryApi> _inventoryApi;
    Inject<CardApi> _cardApi;
    Inject<CraftingUtility> _crafting;
    Inject<DailyRecapUtility> _recap;
    Inject<PlayerProfileManager> _profile;
    Inject<SocialApi> _social;
};

}  // namespace Orvex
