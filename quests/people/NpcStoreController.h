#pragma once

#include "app/screens/Screen.h"
#include "economy/widgets/InventoryResourceCardStack.h"
#include "engine/core/Flow.h"
#include "protocol/inventory/Resource.pb.h"
#include "quests/QuestListItem.h"
#include "quests/people/FriendLevelMeter.h"

namespace Orvex::Npc {
class NpcProto;
class StoreItemProto;
}  // namespace Orvex::Npc

namespace Orvex {

class Effects;
class ModuleSpawner;
class PlayerInventoryUpdate;
class QuestChainController;
class SoundManager;
class TradeDeals;

// Something that they sell.
class StoreListItemController : public Component {
public:
    void Show(const Npc::StoreItemProto& item);
    Slot<Button> openButton{this, "openButton"};

private:
    Slot<Label> _title{this, "title"}, _text{this, "text"}, _price{this, "price"}, _special{this, "special"};
};

// What somebody on the map has for the player: a quest, trades and goods. They stay in sight above it.
class NpcStoreController : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& npcId) override;
    void OnReturn() override { Refresh(); }
    void OnDestroy() override;

private:
    // One card, for some of what the player has most of.
    struct Offer {
        std::string tradeId;
        Resource::ResourceType gives{}, asks{};
        int price = 0;  // 0: there is none
    };
    Offer OfferAt(size_t index) const;
    bool IsClosedToday() const;
    void Refresh();
    void ShowQuest(const Npc::NpcProto& npc);
    void ShowGoods(const Npc::NpcProto& npc);
    std::string HintFor(int friendship) const;
    std::string TextOf(const Offer& offer) const;
    bool CanPay(const Offer& offer) const;
    void ShowOffer(Button& button, const Offer& offer, bool isOpen);
    Task<> Trade(size_t index);
    Task<> Swap(Offer offer);
    void Negotiate();
    Task<> Introduce(std::string name);

    Slot<Label> _name{this, "name"}, _about{this, "about"}, _answer{this, "answer"},
        _questTitle{this, "questTitle"}, _noQuest{this, "noQuest"}, _hint{this, "hint"};
    Slot<FriendLevelMeter> _friendship{this, "friendship"};
    Slot<QuestListItem> _quest{this, "quest"};
    Slot<Element> _trades{this, "trades"};
    Slot<Column> _goods{this, "goods"};
    Slot<InventoryResourceCardStack> _pile{this, "pile"};  // of what the player pays with
    Slot<Picture> _backpack{this, "backpack"};
    Slot<Button> _closeButton{this, "closeButton"}, _detailButton{this, "detailButton"},
        _firstButton{this, "firstButton"}, _secondButton{this, "secondButton"},
        _negotiateButton{this, "negotiateButton"};
    Inject<Effects> _effects;
    Inject<InventoryManager> _inventoryManager;
    Inject<ModuleSpawner> _modules;
    Inject<NPCSpawner> _people;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _chain;
    Inject<SoundManager> _sound;
    Inject<TradeDeals> _deals;
    std::string _npcId;
    bool _hasHandedIn = false;  // a quest, since the store was opened
    Flow _lesson;
    Task<> _swap;
};

}  // namespace Orvex
