/*
 * Exhibits the researched building cards and crafts them from resources. Prepare remembers which
 * card was asked for and how many of it, Tell builds an exhibit from that and from the inventory,
 * and Act sends the order and plays the visuals. CanCraft decides about title, price, action and
 * introduction; without it the cards can only be looked at. Introduce leaves a hand at the action
 * button, and Act ends it.
 */
#include "economy/Goods.h"
#include "economy/cards/CardExhibition.h"
#include "economy/cards/RoomToCraft.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/Without.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

// Buildings that the player knows, to be made of resources once crafting is open.
class CraftCards : public BuildingExhibition {
    static constexpr int kMostAtOnce = 30;

    void OnCreate() override {
        // The step is completed by the signal and not in Act, so an order that fails leaves it
        // open.
        On<CardCrafted>([this] { _chain->CompleteTutorialStep(MainTutorialSteps::CRAFT_CARD); });
    }

    bool CanCraft() const {
        return _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::BACKPACK_CRAFT_TAB);
    }
    std::string Title() const override { return CanCraft() ? "Craft" : "Buildings"; }
    CraftingUtility::Cards List() const override { return _crafting->ResearchedBuildingCards(); }

    Task<bool> Prepare(const Showing& at) override {
        // Kept for Tell, which counts what is lacking for this one card only.
        _wanted = at.CardId;
        _needed = at.needed;
        return BuildingExhibition::Prepare(at);
    }

    Exhibit Tell(const std::string& id) override {
        const Card::CardProto& card = Find(id);
        Exhibit exhibit = BuildingExhibition::Tell(id);
        OfferSalvage(exhibit, card);
        // With 3 needed and 1 held the exhibit says that 2 more are needed; with enough held, or
        // for another card, the fact from the base class stays.
        if (const int lacking = id == _wanted ? _needed - _collection->CountHeld(id) : 0; lacking > 0)
            exhibit.facts[1] = {"hammer", _texts->Format("{0} more needed", lacking)};
        if (card.type() == Card::FABLED_CARD) exhibit.notice = Text("Only a Fabled Harvest gives this card.");
        // Leaves before price and action are filled in, so such a card is shown without an offer
        // to craft it.
        if (card.type() == Card::FABLED_CARD || !_inventoryManager->IsCardResearched(id) || !CanCraft())
            return exhibit;
        const int room = _inventoryManager->RemainingDevCardSpace();
        exhibit.price = card.cost().resource_bundle();
        exhibit.action = "Craft {0}";
        // With room for 12 the limit is 12, with room for 50 it is 30. The result is at least 1,
        // even if the player can pay for none or has no room.
        exhibit.most =
            std::max(CountAffordable(exhibit.price, _inventory->Balances(), std::min(kMostAtOnce, room)), 1);
        if (room <= 0) exhibit.notice = Text("Your card box is full.");
        return exhibit;
    }

    Task<BasePlatformApiResponse> Act(const std::string& id, int amount) override {
        _hand.End();
        if (!_visuals) return _cardDeals->Craft(id, amount, OnMiddle(Nod));
        // Looked up before the order goes out; the Ref is then carried along into the visuals.
        const Ref<Node> price = Host().Find("price");
        // Card and visuals are captured without a copy, so both have to outlive the order.
        return _cardDeals->Craft(id, amount, [visuals = _visuals.Get(), &card = Find(id), amount, price] {
            return visuals->Craft(card, amount, price);
        });
    }
    std::string Refusal(const BasePlatformApiResponse& reply) const override {
        return reply.Result() ? std::string(reply.ResultName()) : Text("The card could not be crafted.");
    }

    Task<> Introduce() override {
        const char* const step = MainTutorialSteps::CRAFT_CARD;
        if (!CanCraft() || Tutorial::IsRunning() || !_chain->CanTutorialStepStart(step)) co_return;
        // The step is not started here, so the introduction can still come once there is room.
        if (NeedsRoomToCraft(*_chain, *_inventoryManager)) {
            const Tutorial tutorial(*this);
            co_return co_await _modules->Dialogue(
                "No more cards fit into your box. Build something in your town, then come back!");
        }
        // The words come only before the step has started; the hand below comes on each visit
        // until the step can no longer start.
        if (!_chain->HasStartedTutorialStep(step)) {
            // Both objects last to the end of this block, so they cover the dialogue and are gone
            // before the hand appears.
            const Tutorial tutorial(*this);
            const Without hidden(*Host().Find("backButton")->Get<Element>());
            constexpr bool kAtTop = true;  // below stands what it takes
            co_await _modules->Dialogue("Crafting turns your resources into cards. Try it!",
                                        ModuleSpawner::Display::Continue, "", kAtTop);
            _chain->StartTutorialStep(step);
        }
        _hand = _modules->Hand(Host().Get<Showcase>()->ActionButton().Host());
    }

    std::string _wanted;
    int _needed = 0;
    Inject<CraftingVisuals> _visuals{Need::Optional};
    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _chain;
    TutorialHand _hand;
};
static const ExhibitedIn<CraftCards> kRow{kCraftCards};

}  // namespace Orvex
