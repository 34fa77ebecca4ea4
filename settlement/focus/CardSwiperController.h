#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"
#include "settlement/focus/SwiperCard.h"

namespace Orvex {

class DevCardCollection;
class PlayerInventoryUpdate;
class SoundManager;
struct Good;

// The player's cards, and above them places for what a contribution takes. A tap puts one card in, a swipe
// over a card as many as fit. Nothing leaves the player before the owner sends it: who hears Completed
// collects the cards and then resets this for the next contribution. While it is disabled, cards can't be
// touched.
class CardSwiperController : public Component {
public:
    // Cards lie on each other where they land, each a little off the one below.
    struct Settings {
        float FlyingDuration = 0.35f, FlyingScale = -0.45f;
        glm::vec2 FlyingStackOffset{5, 5}, FlyingStackInitialOffset{0, 30};
        float FlyingStackOffsetRotation = -3, FlyingStackInitialOffsetRotation = 2;
        bool MaxContributeOnSwipe = true;
    } settings;

    // Any resources, so many cards.
    void Initialize(int anyResourcesMax);
    // What so many contributions cost, and a building's card unless that is null.
    void Initialize(const Resource::CurrencyProto& resourcesCost, const Card::CardProto* requiredCard,
                    int amount = 1);
    // For the next contribution of the same price.
    void Reset();

    bool IsCompleted() const { return _isCompleted; }
    bool IsAnyResources() const { return _anyResourcesMax > 0; }
    bool WarningResourcesNotEnough() const { return _warning; }
    // Cards of it in this contribution; gold in units. Read it when Completed runs.
    int ResourcesSubmitted(Resource::ResourceType type) const;
    int ResourcesSubmitted() const;
    // The cards under way and those that have landed.
    Node& FlyingCards() const { return _flying->Host(); }

    HandlerList<> Completed, InvalidClick;

    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Heap {
        const Good* good;
        SwiperCard* hand;
        SwiperPlace* place;
        int most = 0, put = 0;
    };
    void Begin();
    void UpdateCardItems();
    void UpdateBuildingCard();
    int MostOf(const Heap& heap) const { return IsAnyResources() ? _anyResourcesMax : heap.most; }
    int LeftOf(const Heap& heap) const;
    int CardsLeft() const;
    bool IsFulfilled() const;

    void OnResourceClicked(Heap& heap);
    void OnResourceSwiped(Heap& heap);
    void Put(Heap& heap);
    void Refuse(SwiperCard& card);
    void OnDevCardClicked();
    void Complete();
    void Fly(SwiperCard& card, const SwiperPlace& place, int below);

    Slot<Row> _places{this, "places"}, _hand{this, "hand"};
    Slot<SwiperPlace> _anyPlace{this, "anyPlace"};
    Slot<Element> _flying{this, "flying"};
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<DevCardCollection> _collection;
    Inject<BuildingMappings> _buildings;
    Inject<SoundManager> _sound;

    std::vector<Heap> _heaps;
    SwiperCard* _buildingCard = nullptr;
    SwiperPlace* _buildingPlace = nullptr;
    std::string _requiredCard;
    bool _isCompleted = false, _warning = false;
    int _touchSequence = 1, _lastTouchSequence = 0;
    int _devCardSubmitted = 0, _contributionsSubmitted = 0, _goldStep = 1;
    int _anyResourcesSubmitted = 0, _anyResourcesMax = 0;
};

}  // namespace Orvex
