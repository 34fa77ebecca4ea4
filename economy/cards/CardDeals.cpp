/*
 * Makes the player's deals with cards: a request goes as a callback into the shared Deals, and
 * once that has returned, signals spread the news before the caller gets the reply. What a signal
 * tells about held cards is copied from the inventory before the request, because the deal may use
 * them up. The gift at the end differs: it first checks whether it is still due, and fires no
 * signal of its own.
 */
#include "economy/cards/CardDeals.h"

#include "guide/TutorialSteps.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/PingApi.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Inventory::CardItemProto;

CardDeals::Done CardDeals::Research(std::string cardId, Celebrate celebrate) {
    const auto* card = _cardApi->GetCardProtoById(cardId);
    // An id without a known card is still sent to the server; only the signals that carry the card
    // are left out.
    if (card) Fire(ResearchCardSelected{*card});
    auto reply = co_await _deals->Make([&] { return _inventoryApi->ResearchCard(cardId); }, celebrate);
    using Reply = Rpc::UnlockCardResponseProto;
    // This has to stand before the signals, since both of them go by Success().
    if (reply->result() == Reply::ALREADY_UNLOCKED)
        reply = ApiResponse<Reply>(*reply);  // as good as done now
    Fire(ResearchClickedResponseSignal{reply.Success()});
    if (card && reply.Success()) Fire(CardResearched{*card});
    co_return reply;
}

CardDeals::Done CardDeals::Craft(std::string cardId, int amount, Celebrate celebrate) {
    // The amount is sent as repeated ids: 3 of a card make a list of three equal ids. It must not
    // be negative, as the cast would turn that into a huge size. CardCrafted comes once for the
    // whole batch.
    const std::vector<std::string> ids(size_t(amount), cardId);
    const auto reply = co_await _deals->Make([&] { return _cardApi->CraftCard(ids); }, celebrate);
    if (reply.Success()) Fire(CardCrafted{cardId});
    co_return reply;
}

CardDeals::Done CardDeals::Salvage(std::vector<std::string> uids) {
    // Uids that aren't held are missing from the signal but are still sent.
    std::vector<CardItemProto> cards;
    for (const std::string& uid : uids)
        if (const auto* card = _inventory->Held().Find<CardItemProto>(uid)) cards.push_back(*card);
    const auto reply = co_await _deals->Make([&] { return _cardApi->SalvageCards(uids); });
    if (reply.Success()) Fire(DevCardsSalvagedSignal{cards});
    co_return reply;
}

CardDeals::Done CardDeals::Reveal(std::string uid, Celebrate celebrate) {
    using Signal = DevCardRevealedSignal;
    Fire(Signal{uid, Signal::Start});
    const auto reply = co_await _deals->Make([&] { return _cardApi->RevealCard(uid); }, celebrate);
    // The signals keep an order: Start, then ServerSuccess or ServerFailed, and RevealComplete
    // only after a success.
    Fire(Signal{uid, reply.Success() ? Signal::ServerSuccess : Signal::ServerFailed});
    if (reply.Success()) Fire(Signal{uid, Signal::RevealComplete});
    co_return reply;
}

CardDeals::Done CardDeals::Boost(std::string uid, PlaceEntity place, Celebrate celebrate) {
    // Stays empty if the uid isn't held, and the signal then carries an empty card.
    CardItemProto card;
    if (const auto* held = _inventory->Held().Find<CardItemProto>(uid)) card = *held;
    BasePlatformApiResponse reply;
    // Without a place the boost is the player's own. A place with settlement info takes the
    // settlement request, and whatever else there is counts as a resource center.
    if (!place)
        reply = co_await _deals->Make([&] { return _cardApi->ApplyPlayerBoost(uid); }, celebrate);
    else if (place->static_object().has_settlement_info())
        reply = co_await _deals->Make([&] { return _cardApi->ApplySettlementBoost(uid, place->id()); },
                                      celebrate);
    else
        reply = co_await _deals->Make([&] { return _cardApi->ApplyResourceCenterBoost(uid, place->id()); },
                                      celebrate);
    if (place) _pingApi->GetMapObjectById(place->id(), place);  // everybody there sees it then
    if (reply.Success()) Fire(DevCardUsedSignal{card});
    co_return reply;
}

Task<> CardDeals::GiveFirstGame() {
    // Due only between two points of the tutorial: the town center is researched, but the step for
    // its upgrade card isn't completed. The collected loot is checked as well, so calling this
    // again after the gift has arrived asks for nothing.
    const auto& given = _inventory->Held().Get<Inventory::PlayerStatsProto>().tutorial_loot_collected();
    if (!_inventoryManager->IsCardResearched(Known::Cards.TownCenter) ||
        _inventoryManager->IsTutorialStepCompleted(MainTutorialSteps::UNLOCK_SETTLEMENT_UPGRADE_CARD) ||
        std::ranges::count(given, Known::Loot.FirstResearch))
        co_return;
    const auto ask = [this] { return _inventoryApi->GrantTutorialLootById(Known::Loot.FirstResearch); };
    co_await _deals->Follow(co_await UntilAnswered(*this, ask));
}

}  // namespace Orvex
