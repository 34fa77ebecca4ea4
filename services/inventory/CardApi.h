#pragma once

#include <span>

#include "protocol/Forward.h"
#include "rpc/CachedCall.h"
#include "rpc/calls/Game.h"

namespace google::protobuf {
template <typename T>
class RepeatedPtrField;
}

namespace Orvex {

// The definitions of all cards, and what can be done with those that the player holds.
class CardApi : public BasePlatformApi {
public:
    ResponseTo<Method::GET_ALL_CARDS> GetAllCards();
    // Empty until they have come.
    const google::protobuf::RepeatedPtrField<Card::CardProto>& CardList() const;
    const Card::CardProto* GetCardProtoById(std::string_view id) const;
    // By its own id, or that of its building.
    const Card::CardProto* FindCard(std::string_view cardOrBuilding) const;
    const Card::CardProto* GetRandomCard() const;
    // Cards that become buildings; those of town halls only if asked for.
    std::vector<const Card::CardProto*> BuildingCards() const;
    std::vector<const Card::CardProto*> BuildingAndTownCenterCards() const;
    ResponseTo<Method::GET_DEV_CARD> GetDevCard(const std::string& cardId);

    ResponseTo<Method::BUY_CARD> PurchaseCard(const std::string& cardId);
    ResponseTo<Method::CRAFT_CARD> CraftCard(std::span<const std::string> cardIds);
    ResponseTo<Method::REVEAL_CARD> RevealCard(const std::string& cardUid);
    ResponseTo<Method::SALVAGE_CARD> SalvageCards(std::span<const std::string> cardUids);

    ResponseTo<Method::APPLY_PLAYER_BOOST> ApplyPlayerBoost(const std::string& cardUid);
    ResponseTo<Method::APPLY_RESOURCE_CENTER_BOOST> ApplyResourceCenterBoost(const std::string& cardUid,
                                                                             const std::string& poiId);
    ResponseTo<Method::APPLY_SETTLEMENT_BOOST> ApplySettlementBoost(const std::string& cardUid,
                                                                    const std::string& poiId);
    // Makes one tile's number a wildcard: with a card, or by the mayor's right.
    ResponseTo<Method::APPLY_SETTLEMENT_BOOST> ApplySettlementChitFlipper(const std::string& cardUid,
                                                                          const std::string& poiId,
                                                                          const std::string& tileId);
    ResponseTo<Method::APPLY_CITY_COUNCIL_BOOST> ApplySettlementChitFlipperAsMayor(const std::string& poiId,
                                                                                   const std::string& tileId);

private:
    CachedCall<Method::GET_ALL_CARDS> _cards;
};

}  // namespace Orvex
