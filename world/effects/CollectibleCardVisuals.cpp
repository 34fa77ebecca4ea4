/*
 * Reveals won cards as a fan, holds them in view and then sends them into the bag one after the
 * other. Run picks the hold and the target, and Show deals the cards and drives the three phases
 * from shared clocks. The component and the running animation communicate through a FlightOrders
 * object: CloseCard and CompletePrematurely only set flags there, which the coroutine reads while
 * it waits. Each run gets new orders, so those calls reach the run that began last.
 */
#include "world/effects/CollectibleCardVisuals.h"

#include "app/widgets/RarityVisuals.h"
#include "economy/cards/CardView.h"
#include "engine/core/Euler.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

namespace {

constexpr float kMostSpread = 4, kFanWidth = 150, kFanTurn = 8, kFanLift = 16;  // for each further card
constexpr float kWidth = 300, kRevealSeconds = 0.8f, kRevealApart = 0.08f;
constexpr float kShownSeconds = 1, kHeldSeconds = 6, kCollectSeconds = 0.5f, kCollectApart = 0.15f;

struct Pose {
    glm::vec2 place;  // on the canvas, from the bottom left
    float turn, size;
};

// The place of a card in the fan. Its growth ends with the fifth.
Pose InFan(int index, int count, glm::vec2 canvas) {
    // Beyond five cards the fan keeps its width and the cards move closer together. With five the
    // size is 1.5 / 1.56, about 0.96, and the outer ones sit 288 to the side and 62 lower, turned
    // by 16. A single card stays in the middle at size 1.5.
    const float further = float(count - 1), spread = std::min(further, kMostSpread);
    const float aside = further > 0 ? float(index) / further - 0.5f : 0;
    const float size = 1.5f / (1 + 0.14f * spread);
    return {canvas * glm::vec2(0.5f, 0.52f) +
                glm::vec2(aside * spread * kFanWidth, -4 * aside * aside * spread * kFanLift) * size,
            -aside * spread * kFanTurn, size};
}

// The share of a card's own time window that has passed, 0 before it and 1 after. This lets one
// clock drive staggered cards: the third begins its reveal at 0.16, so at 0.56 seconds it is half
// way.
float Late(float seconds, float begin, float length) {
    return glm::clamp((seconds - begin) / length, 0.f, 1.f);
}

struct Hand {
    Ref<Node> node;
    std::vector<Ref<CardView>> cards;

    void Put(size_t index, const Pose& pose) const {
        // A card can be destroyed during the animation; its slot stays in the list so that the
        // indices of the others hold.
        if (!cards[index]) return;
        Node& card = cards[index]->Host();
        card.AsRect()->SetAnchoredPosition(pose.place);
        card.SetLocalRotation(FromEuler({0, 0, pose.turn}));
        card.SetLocalScale(glm::vec3(pose.size));
    }
};

// Light behind it, in the colour of its rarity.
void Shine(const Effects& stage, CardView& view, Rarity::Rarity rarity) {
    const Color color = UI::RarityColors::GetRarityColor(*Ui::In(stage.Scope()).theme, rarity);
    auto& glow = view.Host().Create<Panel>();
    // As the first sibling it is drawn before the card's content and so lies behind it. Ignoring
    // the layout keeps it from taking up room among that content.
    glow.Host().SetSiblingIndex(0);
    glow.Transform().SetIgnoresLayout(true);
    glow.Transform().Fill();
    glow.SetStyle(Style{.shadow = glm::mix(color, kWhite, 0.3f), .blur = 110, .radius = 60});
}

Hand Deal(Effects& stage, const std::vector<std::string>& ids) {
    const auto& definitions = stage.Scope().Get<CardApi>();
    Hand hand{stage.Front().Host().AddChild("Hand"), {}};
    hand.node->Add<Element>().Transform().Fill();
    for (const std::string& id : ids) {
        const Card::CardProto* card = definitions.GetCardProtoById(id);
        // Ids without a definition are passed over and do not use up one of the MAX_CARDS places,
        // so the number shown can be smaller than the number of ids.
        if (!card || hand.cards.size() == CollectibleCardVisuals::MAX_CARDS) continue;
        auto& view = hand.node->Create<CardView>();
        view.Show(*card);
        if (card->rarity() != Rarity::COMMON) Shine(stage, view, card->rarity());
        // Anchor and pivot together make Pose::place the centre of the card, measured from the
        // corner of the canvas.
        view.Host().AsRect()->SetAnchor({0, 0});
        view.Host().AsRect()->SetPivot({0.5f, 0.5f});
        view.Host().AsRect()->SetWidth(kWidth);
        hand.cards.push_back(view);
    }
    return hand;
}

struct Reveal {
    std::vector<std::string> ids;
    glm::vec3 from;
    FlightTarget to;
    float held;  // seconds, or as long as the orders say
    std::shared_ptr<const FlightOrders> orders;
};

// With no card to show, all phases are skipped and only the empty hand is removed. Otherwise the
// orders must not be null, as the wait reads them in each frame.
Task<> Show(Effects& stage, Reveal reveal) {
    const Hand hand = Deal(stage, reveal.ids);
    const int count = int(hand.cards.size());
    const glm::vec2 canvas = stage.Front().Transform().Size();
    const Pose start{stage.ViewportOf(reveal.from) * canvas, 0, 0.15f};
    if (count > 0) stage.PlaySfx("rg_resource_swipe_card_award");

    // The last card starts kRevealApart later than the one before it and still needs its full
    // time: five cards take 0.8 + 4 * 0.08 = 1.12 seconds.
    const float revealed = kRevealSeconds + kRevealApart * float(count - 1);
    const auto fan = [hand, count, canvas, start, revealed](float t) {
        for (int i = 0; i < count; ++i) {
            // OutBack goes past 1 before it settles, so the cards overshoot their places a little
            // and swing back.
            const float age =
                Evaluate(Ease::OutBack, Late(t * revealed, kRevealApart * float(i), kRevealSeconds));
            const Pose end = InFan(i, count, canvas);
            hand.Put(size_t(i), {glm::mix(start.place, end.place, age), end.turn * age,
                                 glm::mix(start.size, end.size, age)});
        }
    };
    if (count > 0) co_await stage.Play(revealed, fan, reveal.orders);
    // Read after the reveal, so only a skip from here on cuts the wait short.
    const int skips = stage.Skips();
    for (float since = 0; count > 0 && skips == stage.Skips() && !reveal.orders->noMore;
         since += stage.Delta()) {
        // Both conditions are needed: a card closed after 0.4 seconds still stays for its time in
        // `held`, and one that is not closed stays beyond it.
        if (since >= reveal.held && reveal.orders->mayLeave) break;
        co_await NextFrame();
    }

    // The last one lies on top and leaves first.
    const float apart =
        kCollectApart * std::min(float(count - 1), kMostSpread) / std::max(float(count - 1), 1.f);
    // From five cards on, the departures share 0.6 seconds however many there are, so 15 cards
    // need 1.1 seconds, as five do.
    const float collected = kCollectSeconds + apart * float(count - 1);
    int landed = 0;
    // Cards land in the order in which they leave, so `landed` is both the count and the place to
    // resume: a card that has arrived is never moved or announced again. Capturing by reference
    // works because this frame waits for the animation to end.
    const auto collect = [&](float t) {
        // Looked up in each frame, so the cards follow a target that moves.
        const Pose bag{stage.ViewportOf(reveal.to) * canvas, 0, 0.1f};
        for (int k = landed; k < count; ++k) {
            const int i = count - 1 - k;
            const float age = Evaluate(Ease::InCubic, Late(t * collected, apart * float(k), kCollectSeconds));
            const Pose from = InFan(i, count, canvas);
            hand.Put(size_t(i), {glm::mix(from.place, bag.place, age), from.turn * (1 - age),
                                 glm::mix(from.size, bag.size, age)});
            // At the end of the clock everything counts as landed, even if rounding leaves an age
            // just below 1; otherwise a card could miss its signal.
            if (age < 1 && t < 1) continue;
            ++landed;
            if (hand.cards[size_t(i)]) hand.cards[size_t(i)]->Host().SetActive(false);
            Effects::Ping(reveal.to);
            stage.Fire(UIBagItemCollectedSignal{false});
        }
    };
    if (count > 0) co_await stage.Play(collected, collect, reveal.orders);
    if (hand.node) hand.node->Destroy();
}

}  // namespace

void CollectibleCardVisuals::OnCreate() {
    if (!Stage) Stage = _worldStage.Get();
    On<CloseCardSignal>(&CollectibleCardVisuals::CloseCard);
}

// The ids are copied out before this returns, so the signal need not outlive the call.
Task<> CollectibleCardVisuals::Fly(const RewardsCollectedSignal& signal) {
    std::vector<std::string> cards;
    for (const auto& card : signal.Rewards.dev_cards())
        if (!card.id().empty()) cards.push_back(card.id());
    return Run(std::move(cards));
}

Task<> CollectibleCardVisuals::Run(std::vector<std::string> cards) {
    if (cards.empty()) co_return;
    _orders = std::make_shared<FlightOrders>();
    // A hold serves one run only. A run that overlaps another goes without it and leaves it set
    // for the next one that starts alone.
    const Hold hold = _running == 0 ? std::exchange(_hold, Hold::No) : Hold::No;
    _isHeld = hold != Hold::No;
    _orders->mayLeave = hold != Hold::UntilClosed;
    Reveal reveal{std::move(cards), Host().Position(), CollectionTarget.value_or(Stage->bag)};
    // A run held until closed also gets the short time here; what keeps it in view is mayLeave,
    // which stays false until CloseCard.
    reveal.held = hold == Hold::ForSeconds ? kHeldSeconds : kShownSeconds;
    reveal.orders = _orders;
    // Counted because runs may overlap; IsRunning stays true until the last has ended.
    ++_running;
    co_await Show(*Stage, std::move(reveal));
    --_running;
}

void CollectibleCardVisuals::CompletePrematurely() {
    if (_orders && !_isHeld) _orders->noMore = true;
}

// Matters only to a run held until closed, since the others start with permission to leave.
void CollectibleCardVisuals::CloseCard() {
    if (_orders) _orders->mayLeave = true;
}

}  // namespace Orvex
