#pragma once

#include "engine/core/Flow.h"
#include "engine/core/Node.h"
#include "guide/TutorialHandSequencer.h"

namespace Engine {
class Button;
}

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class CardApi;
class CardDeals;
class CardView;
class CraftingUtility;
class DevCardCollection;
class GameMasterTemplateUpdate;
class InventoryManager;
class ModuleSpawner;
class PlayerInventoryUpdate;
class PlayerProfileManager;
class QuestChainController;
struct SelectedTutorial;

// What the main story teaches in the backpack. A hand leads to the tab and to the card that are wanted, and
// out again; new cards are introduced. On the node of the backpack.
class InventoryTutorialController : public Component {
public:
    // Whatever shows there is up to date.
    void PointTheWay(int tab);
    // The card that the player is to look at now; empty for none.
    std::string WantedCard() const { return Due().card; }
    // Others would only be in the way.
    bool IsAlone(int tab) const;
    // The player goes about a quest of trading with the guide.
    bool IsTradeDue() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    struct Lesson;
    static const Lesson kLessons[];
    struct Wish {
        const Lesson* lesson = nullptr;
        std::string card;
    };
    Wish Due() const;
    // Empty while there is none.
    std::string FirstToResearch() const;
    std::string FirstToCraft() const;
    std::string FirstGame() const;
    std::string Garden() const;
    std::string Hometown() const;

    bool HasPlayedEnough() const;
    CardView* ViewOf(const std::string& card) const;
    Button& Part(const char* name) const;
    void PointAt(Node* target, float delay, const char* words);

    Task<> ShowUnlockedCard(std::string card);
    Task<> ShowBuildingCards();
    Task<> Lift(CardView& card);

    Inject<CardApi> _cards;
    Inject<CardDeals> _cardDeals;
    Inject<CraftingUtility> _crafting;
    Inject<DevCardCollection> _collection;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<ModuleSpawner> _modules;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<QuestChainController> _chain;
    Inject<SelectedTutorial> _quest;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Ref<Node> _pointedAt;
    TutorialHand _hand;
    Flow _words, _walk;
    std::string _toUnlock;  // what the player was led to, until it is unlocked
};

}  // namespace Orvex
