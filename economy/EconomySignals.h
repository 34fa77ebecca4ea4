#pragma once

#include <string>

namespace Orvex::Card {
class CardProto;
}
namespace Orvex::Inventory {
class CardItemProto;
}

namespace Orvex {

// What the player does with a card that is held.
enum class CardUse { Build, Play, Boost, Place, Open };

// A held card is to be played, placed or opened. Whoever hears it takes over; while nobody does, the player
// is not offered that: `void OnPlay(const DevCardTappedSignal<CardUse::Play>& signal);`
template <CardUse>
struct DevCardTappedSignal {
    const Inventory::CardItemProto& TappedCardProto;
};

struct CardCrafted {
    std::string CardId;
};
struct CardResearched {
    const Card::CardProto& Card;
};

// A purchase in the shop goes on.
struct ItemPurchasedSignal {
    enum State { Purchasing, Cancelled, Success, Fail };
    State CurrState;
    std::string ItemId;
};
struct IAPScreenOpenedSignal {};
struct IAPScreenClosedSignal {};
// Back from the shop, or from one of its offers.
struct BackFromIAPScreenSignal {};

struct GetResourcesScreenOpenedSignal {};
struct GetResourcesScreenClosedSignal {};

}  // namespace Orvex
