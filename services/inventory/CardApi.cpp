/*
 * Looks up card definitions in one cached list and sends the player's card actions to the server.
 * The lookups return pointers into the reply held by _cards, or null when nothing matches, so they
 * must not be kept once that reply is replaced. Actions fill a request and go out with kOnce,
 * which turns retries off: an action whose reply got lost may already have been carried out, and a
 * repeat could take from the player twice.
 */
#include "services/inventory/CardApi.h"

#include "protocol/inventory/CardActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "runtime/math/FirstOrNull.h"
#include "runtime/math/Random.h"
#include "runtime/messages/Entries.h"

namespace Orvex {

// Whatever takes something from the player.
static const ProcessActionParams kOnce{.RetryDelayMs = RpcManager::NoRetry};

using Card::CardProto;
using Cards = google::protobuf::RepeatedPtrField<CardProto>;

// The lookups read _cards without asking for it, so this call has to be answered before they can
// find a card.
ResponseTo<Method::GET_ALL_CARDS> CardApi::GetAllCards() { return _cards.Get(*this); }

const Cards& CardApi::CardList() const { return _cards->cards(); }

const CardProto* CardApi::GetCardProtoById(std::string_view id) const { return FindById(CardList(), id); }

// One pass tests both ids, so the first card in list order wins, whether it matched by its own id
// or by its building's.
const CardProto* CardApi::FindCard(std::string_view id) const {
    return FirstOrNull(CardList(),
                       [id](const CardProto& card) { return card.id() == id || card.building_id() == id; });
}

const CardProto* CardApi::GetRandomCard() const {
    // Range has to leave out its upper bound, since the size itself is no valid index; an empty
    // list has no valid index at all.
    return CardList().empty() ? nullptr : &CardList()[OrvRandom::Range(0, CardList().size())];
}

// Keeps the order of the list and copies no card; the results point into `cards`.
static std::vector<const CardProto*> Select(const Cards& cards, auto wanted) {
    std::vector<const CardProto*> selected;
    for (const CardProto& card : cards)
        if (wanted(card)) selected.push_back(&card);
    return selected;
}

std::vector<const CardProto*> CardApi::BuildingCards() const {
    return Select(CardList(), [](const CardProto& card) {
        // A town hall card is left out even if it has a building id.
        return !card.building_id().empty() && card.type() != Card::TOWN_HALL_CARD;
    });
}

std::vector<const CardProto*> CardApi::BuildingAndTownCenterCards() const {
    return Select(CardList(), [](const CardProto& card) {
        // A town hall card gets in even without a building id, so this holds everything that
        // BuildingCards gives and the town halls besides.
        return !card.building_id().empty() || card.type() == Card::TOWN_HALL_CARD;
    });
}

// Goes without kOnce and so leaves retries to the default parameters of Call, unlike the actions
// below.
ResponseTo<Method::GET_DEV_CARD> CardApi::GetDevCard(const std::string& cardId) {
    return Call<Method::GET_DEV_CARD>([&](auto& request) { request.set_card_id(cardId); });
}

// Takes the id of a definition, as the lookups do. Revealing, salvaging and boosting with a card
// take a uid instead, which tells one held card from another of the same kind.
ResponseTo<Method::BUY_CARD> CardApi::PurchaseCard(const std::string& cardId) {
    return Call<Method::BUY_CARD>([&](auto& request) { request.set_card_id(cardId); }, kOnce);
}

ResponseTo<Method::CRAFT_CARD> CardApi::CraftCard(std::span<const std::string> cardIds) {
    return Call<Method::CRAFT_CARD>(
        [&](auto& request) { request.mutable_card_ids()->Add(cardIds.begin(), cardIds.end()); }, kOnce);
}

ResponseTo<Method::REVEAL_CARD> CardApi::RevealCard(const std::string& cardUid) {
    return Call<Method::REVEAL_CARD>([&](auto& request) { request.set_card_uid(cardUid); }, kOnce);
}

ResponseTo<Method::SALVAGE_CARD> CardApi::SalvageCards(std::span<const std::string> cardUids) {
    return Call<Method::SALVAGE_CARD>(
        [&](auto& request) { request.mutable_card_uids()->Add(cardUids.begin(), cardUids.end()); }, kOnce);
}

// Names no place, in contrast to the resource center and settlement boosts.
ResponseTo<Method::APPLY_PLAYER_BOOST> CardApi::ApplyPlayerBoost(const std::string& cardUid) {
    return Call<Method::APPLY_PLAYER_BOOST>([&](auto& request) { request.set_card_uid(cardUid); }, kOnce);
}

ResponseTo<Method::APPLY_RESOURCE_CENTER_BOOST> CardApi::ApplyResourceCenterBoost(const std::string& cardUid,
                                                                                  const std::string& poiId) {
    return Call<Method::APPLY_RESOURCE_CENTER_BOOST>(
        [&](auto& request) {
            request.set_card_uid(cardUid);
            request.set_poi_id(poiId);
        },
        kOnce);
}

ResponseTo<Method::APPLY_SETTLEMENT_BOOST> CardApi::ApplySettlementBoost(const std::string& cardUid,
                                                                         const std::string& poiId) {
    return Call<Method::APPLY_SETTLEMENT_BOOST>(
        [&](auto& request) {
            request.set_card_uid(cardUid);
            request.set_poi_id(poiId);
            // Marks the boost as meant for the settlement as a whole. ApplySettlementChitFlipper
            // uses the same RPC but names a tile and leaves this flag unset.
            request.set_global(true);
        },
        kOnce);
}

ResponseTo<Method::APPLY_SETTLEMENT_BOOST> CardApi::ApplySettlementChitFlipper(const std::string& cardUid,
                                                                               const std::string& poiId,
                                                                               const std::string& tileId) {
    return Call<Method::APPLY_SETTLEMENT_BOOST>(
        [&](auto& request) {
            request.set_card_uid(cardUid);
            request.set_poi_id(poiId);
            request.set_tile_id(tileId);
        },
        kOnce);
}

ResponseTo<Method::APPLY_CITY_COUNCIL_BOOST> CardApi::ApplySettlementChitFlipperAsMayor(
    const std::string& poiId, const std::string& tileId) {
    return Call<Method::APPLY_CITY_COUNCIL_BOOST>(
        [&](auto& request) {
            // There is no card to tell the server which boost is meant, so the modifier type does.
            // HasWildcardChit accepts this type on a tile just like CHIT_WILDCARD.
            request.set_modifier_type(Modifier::COUNCIL_CHIT_WILDCARD);
            request.set_poi_id(poiId);
            request.set_tile_id(tileId);
        },
        kOnce);
}

}  // namespace Orvex
