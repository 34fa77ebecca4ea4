#include "economy/Goods.h"
#include "economy/cards/CardExhibition.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/Without.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

// Buildings that the player knows, to be made of resources.
class CraftCards : public BuildingExhibition {
    static constexpr int kMostAtOnce = 30;

    std::string Title() const override { return "Craft"; }
    CraftingUtility::Cards List() const override { return _crafting->ResearchedBuildingCards(); }

    Exhibit Tell(const std::string& id) override {
        const Card::CardProto& card = Find(id);
        Exhibit exhibit = BuildingExhibition::Tell(id);
        exhibit.side = SalvageText(card);
        if (card.type() == Card::FABLED_CARD) exhibit.notice = Text("Only a Fabled Harvest gives this card.");
        if (card.type() == Card::FABLED_CARD || !_inventoryManager->IsCardResearched(id)) return exhibit;
        const int room = _inventoryManager->RemainingDevCardSpace();
        exhibit.price = card.cost().resource_bundle();
        exhibit.action = "C45D402FCC47A735628161ADC7B95EF2";
        exhibit.most =
            std::max(CountAffordable(exhibit.price, _inventory->Balances(), std::min(kMostAtOnce, room)), 1);
        if (room <= 0) exhibit.notice = Text("Your card box is full.");
        return exhibit;
    }

    Task<BasePlatformApiResponse> Act(const std::string& id, int amount) override {
        if (!_visuals) return _cardDeals->Craft(id, amount, OnMiddle(Nod));
        const Ref<Node> price = Host().Find("price");
        return _cardDeals->Craft(id, amount, [visuals = _visuals.Get(), &card = Find(id), amount, price] {
            return visuals->Craft(card, amount, price);
        });
    }
    std::string Refusal(const BasePlatformApiResponse& reply) const override {
        return reply.Result() ? std::string(reply.ResultName()) : Text("A474447B8238666EFD055C59D5861CF5");
    }

    Task<> Introduce() override {
        if (Tutorial::IsRunning() || !_chain->CanTutorialStepStart(MainTutorialSteps::CRAFT_CARD)) co_return;
        const Tutorial tutorial(*this);
        const Without hidden(*Host().Find("backButton")->Get<Element>());
        co_await _modules->Dialogue("3CEA6DEFACC61246FEB2D2C08D9A5FE3");
        co_await _chain->CompleteTutorialStep(MainTutorialSteps::CRAFT_CARD);
    }

    Inject<CraftingVisuals> _visuals{Need::Optional};
    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _chain;
};
static const ExhibitedIn<CraftCards> kCraftCardView{"CraftCardView"};

}  // namespace Orvex
