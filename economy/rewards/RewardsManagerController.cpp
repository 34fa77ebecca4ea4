/*
 * Turns a set of rewards into a column of counters and reports when the last one is over. Add
 * walks a fixed table of kinds and then the cards, and Count finds or creates the token for each
 * amount above zero. Tokens stay in _byPlace after they fade, so a later reward of the same kind
 * reuses its token. Count pushes _end forward, and OnUpdate waits for the clock to reach it before
 * it moves the column away and fires the signal.
 */
#include "economy/rewards/RewardsManagerController.h"

#include "economy/cards/CardView.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

namespace {

using Inventory::RewardsProto;

template <Resource::ResourceType Type>
int Currency(const RewardsProto& rewards) {
    return Amount(rewards.currencies(), Type);
}
template <Resource::ResourceType Type>
int TradeBoxes(const RewardsProto& rewards) {
    // This is the number of boxes of that resource, not of what they hold.
    return int(std::ranges::count(rewards.trade_boxes(), Type, &Inventory::TradeBoxProto::resource_type));
}

// What is counted, from top to bottom.
struct Counted {
    const char *picture, *mark;
    int (*amount)(const RewardsProto&);
    Resource::ResourceType type = Resource::UNSET_RESOURCE;
};
// The index in this table is the kind in Place, so the order here is the order on screen. The
// crates leave type unset, which hides the label for what the player has.
constexpr Counted kCounted[] = {
    {"xp", "", [](const RewardsProto& rewards) { return rewards.xp(); }},
    {"researchPoint", "", Currency<Resource::RESEARCH_POINT>, Resource::RESEARCH_POINT},
    {"coin", "", Currency<Resource::GOLD>, Resource::GOLD},
    {"map", "", [](const RewardsProto& rewards) { return int(rewards.has_treasure_map()); }},
    {"brick", "", Currency<Resource::BRICK>, Resource::BRICK},
    {"ore", "", Currency<Resource::ORE>, Resource::ORE},
    {"grain", "", Currency<Resource::GRAIN>, Resource::GRAIN},
    {"lumber", "", Currency<Resource::LUMBER>, Resource::LUMBER},
    {"wool", "", Currency<Resource::WOOL>, Resource::WOOL},
    {"totemToken", "", Currency<Resource::TOTEM>, Resource::TOTEM},
    {"explorerPoint", "", Currency<Resource::EXPLORER>, Resource::EXPLORER},
    {"eventTicket", "", Currency<Resource::FABLED>, Resource::FABLED},
    {"eventTicketTimed", "", Currency<Resource::FABLED_TIMED>, Resource::FABLED_TIMED},
    {"crateFull", "brick", TradeBoxes<Resource::BRICK>},
    {"crateFull", "ore", TradeBoxes<Resource::ORE>},
    {"crateFull", "grain", TradeBoxes<Resource::GRAIN>},
    {"crateFull", "lumber", TradeBoxes<Resource::LUMBER>},
    {"crateFull", "wool", TradeBoxes<Resource::WOOL>},
};
constexpr glm::vec2 kAway{400, 0};

}  // namespace

// The resting position has to be kept before Count first moves the column.
void RewardsManagerController::OnCreate() { _home = _tokens->Transform().AnchoredPosition(); }

void RewardsManagerController::Add(const RewardsProto& rewards) {
    // Set even if no amount is counted: _end then lies in the past and the next OnUpdate completes
    // at once.
    _showing = true;
    for (size_t kind = 0; kind < std::size(kCounted); ++kind)
        Count({kind, ""}, kCounted[kind].picture, kCounted[kind].amount(rewards), kCounted[kind].type,
              kCounted[kind].mark);
    for (const auto& held : rewards.dev_cards()) {
        const auto* card = _cards->GetCardProtoById(held.id());
        // The kind is one past the last index of the table, which sorts cards below it. A card
        // without a known proto still counts, with a general picture.
        Count({std::size(kCounted), held.id()}, card ? LookOf(*card, *_buildings).picture : "card", 1);
    }
}
void RewardsManagerController::Count(Place place, std::string_view picture, int amount,
                                     Resource::ResourceType type, std::string_view mark) {
    if (amount < 1) return;
    const auto [at, isNew] = _byPlace.try_emplace(std::move(place));
    if (isNew) {
        at->second = _tokens->Host().Create<ResourceCollectorToken>();
        // The map is sorted, so the distance is the child index. With kinds 0 and 5 there, a new
        // kind 2 gets index 1.
        at->second->Host().SetSiblingIndex(int(std::distance(_byPlace.begin(), at)));
        at->second->SetLook(picture, type, mark);
    }
    at->second->Add(amount);

    const double now = Loop().clock.gameTime;
    // The column slides in if no earlier counter is left; otherwise it stays where it is.
    if (_end <= now) {
        _tokens->Transform().SetAnchoredPosition(_home + kAway);
        _slide = MoveAnchored(*_tokens, _home, 0.5f).SetDelay(ResourceCollectorToken::kDelay).SetUnscaled();
    }
    // A reward at 100 gives 104.5, and another at 102 moves that to 106.5.
    _end = std::max(_end, now + ResourceCollectorToken::kDelay + ResourceCollectorToken::kLifetime);
}

void RewardsManagerController::OnUpdate() {
    if (!_showing || Loop().clock.gameTime < _end) return;
    _showing = false;
    _slide.Kill();
    _tokens->Transform().SetAnchoredPosition(_home + kAway);
    Fire(RewardsScreenComplete{});
}

}  // namespace Orvex
