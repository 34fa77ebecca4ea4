#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/UrlImageLoader.h"
#include "engine/core/Flow.h"
#include "guide/Speaker.h"
#include "quests/trade/TradeTable.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class MapObjects;
class InventoryManager;
class ModuleSpawner;
class NPCSpawner;
class PlayerInventoryUpdate;
class QuestChainController;
class SoundManager;
class TradeDeals;

// With whom the player trades, and what they want for one card.
struct TradeSettings {
    enum TradeType { Bank, Npc, IntroTutorial, Inventory, SoloSettlement };
    std::string Title;
    TradeType TraderType = Inventory;
    std::map<TradeTable::Resource, int> TradeRatios;
    std::string Uid;                                            // of the settlement or the person
    std::map<TradeTable::Resource, std::string> TradeIds = {};  // of a person
};
inline constexpr ScreenId<TradeSettings> kTradeMenu{"TradeMenu"}, kWendraTradeMenu{"WendraTradeMenu"};

// One resource on one side of the table.
class ResourceTradingCard : public Component {
public:
    void Show(const char* icon, int offered, const std::string& note, bool canAdd);
    // What lies there goes over to the other side, so far above.
    void Send(float way);
    Slot<Button> addButton{this, "addButton"}, removeButton{this, "removeButton"};
    void OnCreate() override;

private:
    float _pause = 0;
    Tween _invitation;  // a card that can be added shakes now and then
    Slot<Label> _count{this, "count"};
    Slot<Picture> _sent{this, "sent"};
};

// The table at which cards are swapped: with a bank, with the guide or with somebody on the map.
class TradingMenu : public ScreenFor<TradeSettings> {
public:
    void OnCreate() override;
    void OnOpen(const TradeSettings& settings) override;
    void OnReturn() override { Refresh(); }

private:
    bool IsPerson() const;
    int Held(TradeTable::Resource resource) const;
    void Refresh();
    void ShowSide(Row& side, bool isTrader);
    void ShowPlace();
    void ShowTitle();
    void SendCards();
    std::string Speech() const;
    Task<> Commit();
    void BeginLesson();
    Task<> Teach(std::string step);

    Slot<Speaker> _trader{this, "trader"};
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Slot<Label> _title{this, "title"}, _subtitle{this, "subtitle"}, _speech{this, "speech"},
        _notice{this, "notice"};
    Slot<Row> _traderCards{this, "traderCards"}, _playerCards{this, "playerCards"};
    Slot<Button> _backButton{this, "backButton"}, _clearButton{this, "clearButton"},
        _tradeButton{this, "tradeButton"};
    Inject<MapObjects> _map;
    Inject<InventoryManager> _inventoryManager;
    Inject<ModuleSpawner> _modules;
    Inject<NPCSpawner> _people;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _chain;
    Inject<SoundManager> _sound;
    Inject<TradeDeals> _trades;
    TradeSettings _settings;
    std::unique_ptr<TradeTable> _table;
    Flow _lesson;
    std::string _lastSpeech;  // about what lies on the table: other words stay until that changes
    bool _isTrading = false;
};

// Opens it when the player wants to trade from the bag or, inside a town, with its bank.
class TradeOpener : public Service {
public:
    void OnCreate() override;

private:
    void OpenWendra();
    void OpenBank();
    Inject<GameMasterTemplateUpdate> _gameMaster;
    std::unique_ptr<Owner> _atBank;
};

}  // namespace Orvex
