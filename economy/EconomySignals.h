#pragma once

#include <memory>
#include <string>

#include "app/screens/ScreenSignals.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Engine {
class Node;
}

namespace Orvex {

using PlaceEntity = std::shared_ptr<const Rpc::Entity>;

// --- Screens

// Where to look among cards or offers that lie side by side.
struct Showing {
    std::string CardId = {};              // the first to be seen
    PlaceEntity place = {};               // that boosts are for, in place of the player
    Engine::Ref<Engine::Node> from = {};  // the button to which started boosts go
    std::vector<std::string> only = {};   // of all cards these, in that order
    std::string npcId = {};               // whose offers they are
    int needed = 0;                       // copies of the first one, where the player comes from
};
inline constexpr ScreenId<Showing> kHeldCards{"DevCardDetailView"}, kCraftCards{"CraftCardView"},
    kResearchCards{"ResearchCardView"}, kTickets{"TicketFocusedView"}, kBoosts{"BoostScreenUI"},
    kIapShopDetail{"IapShopDetailView"};

// A tab and a section of the shop ("general:minigames"), one of both ("Totems"), or an item, which opens at
// once.
struct ShopLink {
    std::string IapSkuId = {};
};
inline constexpr ScreenId<ShopLink> kIapShop{"IapShop"};

inline constexpr ScreenId<struct BackpackPage> kBackpack{"DevCardInventory"};
inline constexpr ScreenId<std::string> kCardDetails{"DetailViewPanel"};  // a card or its building
// What is still missing for a price.
inline constexpr ScreenId<Resource::CurrencyProto> kGetResources{"GetResources"};
inline constexpr ScreenId<> kLostRewards{"LostRewards"}, kChitFlipperPlacement{"ChitFlipperPlacementScreen"};

// --- What happens

// What the player does with a card that is held.
enum class CardUse { Build, Play, Boost, Place, Open };

// A held card is to be played, placed or opened. Whoever hears it takes over; while nobody does, the player
// is not offered that: `void OnPlay(const DevCardTappedSignal<CardUse::Play>& signal);`
template <CardUse>
struct DevCardTappedSignal {
    const Inventory::CardItemProto& TappedCardProto;
};

// Shows how resources turn into cards, before these are counted: bound by whoever has such an effect. Without
// one the card in sight nods.
class CraftingVisuals {
public:
    virtual ~CraftingVisuals() = default;
    // `price` is what shows the price on the screen; there may be none.
    virtual Engine::Task<> Craft(const Card::CardProto& card, int amount,
                                 const Engine::Ref<Engine::Node>& price) = 0;
};

struct CardCrafted {
    std::string CardId;
};
struct DevCardRevealedSignal {
    enum State { Start, ServerSuccess, ServerFailed, RevealComplete };
    std::string CardUid;
    State RevealState;
};
struct CardResearched {
    const Card::CardProto& Card;
};
// The player has chosen to research a card, and what the server said.
struct ResearchCardSelected {
    const Card::CardProto& Card;
};
struct ResearchClickedResponseSignal {
    bool Success;
};
// Time for a tour of the backpack, for the first lesson about placing something on the map, or about
// research. Whoever gives them listens.
struct BackpackTutorialDue {};
struct PlacementTutorialDue {};
struct ResearchTutorialDue {};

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

// The player wants to trade resources: at the bank of the settlement where he is, or from the bag with the
// guide. Each is offered only while somebody listens.
struct BankTradeSignal {};
struct WendraTradeSignal {};

struct GetResourcesScreenOpenedSignal {};
struct GetResourcesScreenClosedSignal {};

}  // namespace Orvex
