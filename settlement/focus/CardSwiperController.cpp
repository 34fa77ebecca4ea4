/*
 * Lets the player put cards from the hand onto their places until a contribution is full. There
 * are two modes: a fixed cost with an optional building card, or any mix of resources up to a
 * number. Taps and swipes end in Put or OnDevCardClicked, which count the card at once, let a copy
 * fly and refresh the amounts after a delay. When all is in, Complete raises Completed. The cards
 * count as taken from the hand from then on, though the balances don't show it yet, and Reset
 * readies the next contribution.
 */
#include "settlement/focus/CardSwiperController.h"

#include "economy/Goods.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "engine/core/Euler.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Resource::ResourceType;

void CardSwiperController::OnCreate() {
    const auto add = [this](const std::string& name) {
        auto& card = _hand->Host().AddChild(name + "Card").Add<SwiperCard>();
        auto& place = _places->Host().AddChild(name + "Place").Add<SwiperPlace>();
        return std::pair(&card, &place);
    };
    std::tie(_buildingCard, _buildingPlace) = add("building");
    _buildingCard->Clicked.Add(*this, &CardSwiperController::OnDevCardClicked);
    for (const Good& good : AllGoods()) {
        // Of all goods, only those that come in pieces and gold get a hand card and a place.
        if (!IsInPieces(good.type) && good.type != Resource::GOLD) continue;
        const auto [hand, place] = add(good.icon);
        hand->SetIcon(good.icon);
        place->SetIcon(good.icon);
        _heaps.push_back({&good, hand, place});
    }
    // The handlers keep a reference to their heap, so they are connected only once _heaps has
    // stopped growing; adding more could move the heaps.
    for (Heap& heap : _heaps) {
        heap.hand->Clicked.Add(*this, [this, &heap] { OnResourceClicked(heap); });
        heap.hand->Swiped.Add(*this, [this, &heap] { OnResourceSwiped(heap); });
    }
    On<PlatformApiCurrencySignal>([this] {
        // While this is hidden the amounts may go stale; Begin refreshes them through Reset.
        if (Host().ActiveInHierarchy()) UpdateCardItems();
    });
}

// One touch, however many cards it crosses, keeps its number.
void CardSwiperController::OnUpdate() {
    // The number rises in each update without a touch and stands still while a finger is down.
    // Equal numbers in two clicks therefore mean the same touch.
    if (Ui::In(Scope()).input->Touches().empty()) ++_touchSequence;
}

void CardSwiperController::Initialize(int anyResourcesMax) {
    // With no heap asking for anything and no required card, only _anyResourcesMax decides when it
    // is full.
    for (Heap& heap : _heaps) heap.most = 0;
    _requiredCard.clear();
    _anyResourcesSubmitted = 0;
    _anyResourcesMax = anyResourcesMax;
    _goldStep = 1;
    Begin();
}

void CardSwiperController::Initialize(const Resource::CurrencyProto& resourcesCost,
                                      const Card::CardProto* requiredCard, int amount) {
    for (Heap& heap : _heaps) {
        // The amount is multiplied in before the division, so two costs of half a card each make
        // one card. What is left below a whole card is dropped.
        const int cost = Amount(resourcesCost, heap.good->type) * amount;
        heap.most = IsInPieces(heap.good->type) ? cost / kPiecesPerCard : cost;
    }
    _requiredCard = requiredCard ? requiredCard->id() : "";
    if (requiredCard) {
        const std::string picture = LookOf(*requiredCard, *_buildings).picture;
        _buildingCard->SetIcon(picture);
        _buildingPlace->SetIcon(picture);
    }
    // Gold goes in about five steps: a price of 23 gives steps of 4, so six taps with the last one
    // cut short. A price of 3 would give 0, so the step is at least 1.
    if (resourcesCost.gold() > 0) _goldStep = std::max(resourcesCost.gold() / 5, 1);
    Begin();
}

void CardSwiperController::Begin() {
    _contributionsSubmitted = 0;
    for (Heap& heap : _heaps) {
        heap.place->Show(heap.most > 0);
        // Goods in pieces stay in the hand even when they aren't asked for, while gold appears
        // only when it is part of the cost.
        heap.hand->Show(IsInPieces(heap.good->type) || heap.most > 0);
    }
    _buildingCard->Show(!_requiredCard.empty());
    _buildingPlace->Show(!_requiredCard.empty());
    _anyPlace->Show(IsAnyResources());
    Reset();
}

// Clears a single contribution. _contributionsSubmitted stays, because LeftOf and CardsLeft must
// go on subtracting what earlier ones took; only Begin sets it back.
void CardSwiperController::Reset() {
    KillTweensOf(this);  // cards of the last contribution that are still to come
    _isCompleted = false;
    _devCardSubmitted = 0;
    for (Heap& heap : _heaps) heap.put = 0;
    UpdateCardItems();
    _flying->Host().DestroyChildren();
}

int CardSwiperController::ResourcesSubmitted(ResourceType type) const {
    const auto heap = std::ranges::find(_heaps, type, [](const Heap& heap) { return heap.good->type; });
    return heap == _heaps.end() ? 0 : heap->put;
}
int CardSwiperController::ResourcesSubmitted() const {
    int sum = 0;
    for (const Heap& heap : _heaps) sum += heap.put;
    return sum;
}

// The player still holds what earlier contributions took: the server hasn't heard of them yet.
int CardSwiperController::LeftOf(const Heap& heap) const {
    // With 10 held, a cost of 3, one earlier contribution and 2 put in now, 10 - 2 - 3 = 5 are
    // left. Balances that have already dropped could push this below 0, hence the floor.
    return std::max(
        Shown(*heap.good, _inventory->Balances()) - heap.put - MostOf(heap) * _contributionsSubmitted, 0);
}
int CardSwiperController::CardsLeft() const {
    return std::max(_collection->CountHeld(_requiredCard) - _contributionsSubmitted - _devCardSubmitted, 0);
}
bool CardSwiperController::IsFulfilled() const {
    if (IsAnyResources()) return _anyResourcesSubmitted >= _anyResourcesMax;
    // A heap that asks for nothing has most 0 and is fulfilled from the start.
    return (_requiredCard.empty() || _devCardSubmitted > 0) &&
           std::ranges::all_of(_heaps, [](const Heap& heap) { return heap.put >= heap.most; });
}

void CardSwiperController::UpdateCardItems() {
    _warning = false;
    for (Heap& heap : _heaps) {
        const int most = MostOf(heap), left = LeftOf(heap);
        // What is in and what is left are taken together: 1 put in and 1 left of 3 warns, though
        // cards can still be added.
        _warning |= heap.put + left < most;
        heap.hand->SetAmount(left, most > 0, most > 0 && heap.put >= most);
        heap.place->SetAmount(heap.put, most, left >= most);
    }
    if (!_requiredCard.empty()) UpdateBuildingCard();
    if (!IsAnyResources()) return;
    // Replaces the warnings from the loop, since with any resources only the total counts.
    _warning = TotalResourceCards(_inventory->Balances()) < _anyResourcesMax;
    _anyPlace->SetAnyAmount(_anyResourcesSubmitted, _anyResourcesMax, !_warning);
}
void CardSwiperController::UpdateBuildingCard() {
    const int left = CardsLeft();
    _buildingPlace->SetAmount(_devCardSubmitted, 1, left > 0);
    _buildingCard->SetAmount(left, true, _devCardSubmitted > 0 || left == 0);
    _warning |= _devCardSubmitted == 0 && left == 0;
}

// --- What the player's finger does

void CardSwiperController::OnResourceClicked(Heap& heap) {
    if (!Enabled()) return;
    // A second click within one touch means that the finger is being drawn across the cards, so it
    // counts as a swipe. The first click of a touch puts in a single card or step.
    if (settings.MaxContributeOnSwipe && _touchSequence == _lastTouchSequence) return OnResourceSwiped(heap);
    _lastTouchSequence = _touchSequence;
    Put(heap);
}

void CardSwiperController::OnResourceSwiped(Heap& heap) {
    constexpr float kApart = 0.1f;
    if (!Enabled() || !settings.MaxContributeOnSwipe || !heap.hand->IsOn()) return;
    const int count = IsAnyResources() ? _anyResourcesMax - _anyResourcesSubmitted
                                       : std::min(heap.most - heap.put, LeftOf(heap));
    const int step = IsInPieces(heap.good->type) ? 1 : _goldStep;
    // Rounds up so that the rest gets its own step: 23 gold in steps of 4 makes (23 + 3) / 4 = 6
    // calls. They come one after the other, and Put checks each again, as things may have changed
    // by then.
    for (int i = 1; i <= (count + step - 1) / step; ++i)
        DelayedCall(*this, kApart * float(i), [this, &heap] { Put(heap); });
}

void CardSwiperController::Put(Heap& heap) {
    if (!Enabled() || _isCompleted || (IsAnyResources() && IsFulfilled())) return;
    const int most = MostOf(heap);
    if (!heap.hand->IsOn() || heap.put >= most || LeftOf(heap) < 1) return Refuse(*heap.hand);
    // Cuts the last step to the cost: from 20 of 23 a step of 4 ends at 23, not 24.
    heap.put = std::min(heap.put + (IsInPieces(heap.good->type) ? 1 : _goldStep), most);
    if (IsInPieces(heap.good->type)) ++_anyResourcesSubmitted;
    // Decided now, not on landing. By then later cards may have filled the cost, and each card
    // still in the air would complete the contribution again.
    const bool completes = IsFulfilled();
    _sound->PlaySfx("gn_resource_card_deal");
    if (IsAnyResources())
        Fly(*heap.hand, *_anyPlace, std::max(_anyResourcesSubmitted - 1, 0));
    else
        Fly(*heap.hand, *heap.place, heap.put);
    DelayedCall(*this, settings.FlyingDuration, [this, completes] {
        UpdateCardItems();
        if (!completes) return;
        Complete();
        // _contributionsSubmitted now stands for these cards. If they stayed in put as well,
        // LeftOf would subtract them twice: 10 held at a cost of 3 would leave 4 instead of 7.
        for (Heap& heap : _heaps) heap.put = 0;
        _anyResourcesSubmitted = 0;
    });
}

void CardSwiperController::OnDevCardClicked() {
    constexpr float kDelay = 0.15f;
    if (!Enabled() || _isCompleted) return;
    if (_devCardSubmitted > 0 || _collection->CountHeld(_requiredCard) < 1) return Refuse(*_buildingCard);
    // Set before the delay, so a second tap while the card is still flying is refused.
    _devCardSubmitted = 1;
    Fly(*_buildingCard, *_buildingPlace, 0);
    DelayedCall(*this, kDelay, [this] {
        UpdateCardItems();
        if (!IsFulfilled()) return;
        // Emptied for the same reason as in Put: Complete counts the whole contribution, so the
        // heaps must not count it too.
        for (Heap& heap : _heaps) heap.put = 0;
        Complete();
    });
}

void CardSwiperController::Refuse(SwiperCard& card) {
    card.PlayWiggle();
    InvalidClick.Run();
}

void CardSwiperController::Complete() {
    ++_contributionsSubmitted;
    _isCompleted = true;
    Completed.Run();
}

void CardSwiperController::Fly(SwiperCard& card, const SwiperPlace& place, int below) {
    Element& copy = card.CreateFlyingCard(_flying->Host());
    const glm::vec2 offset = settings.FlyingStackInitialOffset + settings.FlyingStackOffset * float(below);
    // The copy is a child of _flying, so the centre of the place is converted from world into its
    // coordinates. Each card already below shifts the end by one more FlyingStackOffset, which
    // fans the stack out.
    const glm::vec2 end = _flying->Transform().ToLocal(place.Transform().WorldArea().Center()) + offset;
    const float turn =
        settings.FlyingStackInitialOffsetRotation + settings.FlyingStackOffsetRotation * float(below);
    MoveAnchored(copy, end, settings.FlyingDuration).SetEase(Ease::Linear);
    // The setting is what is added to the full size: 0.2 ends at 1.2. All three movements share
    // FlyingDuration, the delay after which Put refreshes the amounts.
    Scale(copy.Host(), glm::vec3(1 + settings.FlyingScale), settings.FlyingDuration).SetEase(Ease::Linear);
    RotateLocal(copy.Host(), FromEuler({0, 0, turn}), settings.FlyingDuration).SetEase(Ease::Linear);
}

}  // namespace Orvex
