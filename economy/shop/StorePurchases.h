#pragma once

#include "economy/EconomySignals.h"
#include "engine/core/Scoped.h"
#include "protocol/Forward.h"
#include "services/inventory/IStore.h"

namespace Engine {
class StoredSettings;
}
namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class Deals;
class GameMasterTemplateUpdate;
class PurchaseApi;
class SoundManager;

// Buys items of the store. How it goes everybody hears from ItemPurchasedSignal.
class StorePurchases : public Service, public IStore {
public:
    // `npcId`: whose goods these are, if they are somebody's.
    Task<BasePlatformApiResponse> Buy(Npc::StoreItemProto item, std::string npcId);
    Task<BasePlatformApiResponse> BuyGeneralItem(const std::string& itemId) override;
    // Why it could not be bought, in words for the player.
    std::string Refusal(const BasePlatformApiResponse& reply) const;

private:
    Task<BasePlatformApiResponse> Send(const Npc::StoreItemProto& item, const std::string& npcId);
    // Who has just bought what a quest asks for needs no reminder of it.
    void SnoozeQuestNotification(const std::string& itemId);

    Inject<Deals> _deals;
    Inject<Engine::StoredSettings> _settings;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PurchaseApi> _store;
    Inject<SoundManager> _sound;
};

}  // namespace Orvex
