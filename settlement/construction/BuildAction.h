#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"
#include "settlement/board/Hex.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class BuildingTrackerApi;
class CardProspects;
class DevCardCollection;
class Effects;
class InventoryManager;
class MinorVpCollectionVFX;
class OrvexTelemetry;
class PlayerApi;
class PlayerInventoryUpdate;
class QuestChainController;
class SeasonUtility;
class SettlementActions;
class SettlementModel;
class SettlementScene;
class SettlementViewSceneDirector;
class SoundManager;

// Plays cards for the town, and tells what the player has done for it. Each ends with whether something new
// stands there; that is celebrated on a screen of its own, which is open by then.
class BuildAction : public Component {
public:
    bool opensResults = true;  // else whoever asked tells of what is new

    Task<bool> Build(const Card::CardProto& card, HexVertIndex plot);
    Task<bool> Contribute(const Card::CardProto& card, int count);

    void OnCreate() override;

private:
    struct Deed {
        std::string building;
        HexVertIndex plot;
        int cards = 1, level = 0;  // of the building before
        int pointsPerCard = 0;
        int64_t score = 0;  // of the faction before
    };
    Deed DeedWith(const Card::CardProto& card, int cards) const;
    Task<bool> PlayHere(Deed deed, Task<> animation);
    // The cards leave the player's hand.
    Task<> PlayCards(const Card::CardProto& card, int count);
    void FlyCard(const Card::CardProto& card);
    Task<bool> Finish(Deed deed, int level);
    Task<> Thank(int points);
    struct Points {
        int count = 0;
        bool isBonus = false;  // this level brings more than others
    };
    Points PointsOf(const Deed& deed, int level) const;
    bool HasToLearnOfPoints() const;
    void AwardVictoryPoints(int points);
    void Record(const std::string& building);

    Slot<Node> _played{this, "played"};
    Slot<Label> _result{this, "result"}, _rankings{this, "rankings"};
    Ref<MinorVpCollectionVFX> _points;

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<SettlementActions> _actions;
    Inject<CardProspects> _prospects;
    Inject<DevCardCollection> _collection;
    Inject<BuildingApi> _buildings;
    Inject<BuildingTrackerApi> _tracker;
    Inject<BuildingMappings> _looks;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<InventoryManager> _inventoryManager;
    Inject<QuestChainController> _chain;
    Inject<PlayerApi> _playerApi;
    Inject<SeasonUtility> _season;
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
