#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "settlement/harvest/FTUEHarvestUIModule.h"
#include "settlement/harvest/HarvestTables.h"
#include "settlement/harvest/RewardCamera.h"
#include "settlement/harvest/RewardChits.h"
#include "settlement/harvest/RobberNotificationPanel.h"

namespace Orvex {

class BuildingApi;
class CardApi;
class CommonSkipButton;
class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;
class RenderQualityService;
class RobberJumper;
class SettlementViewResourcePieceSpawner;
class SettlementViewRewardsCollectUi;

// Shows over the open settlement what dice, the robber or a building have brought, one after the other, until
// the player has taken all of it. The server has given it already. Made for one presentation, and gone after
// it or with the settlement.
class SettlementViewRewardsController : public Component {
public:
    static Ref<SettlementViewRewardsController> Create(Container& scope);

    // The two dice, of a player's first harvest.
    using Lesson = std::optional<std::array<int, 2>>;
    // What a throw has brought. In a faction's town a seven is the robber's. A lesson is explained until
    // somebody fires EndTutorial.
    Task<> PlayHarvestRewards(int diceValue, HarvestTables rewards, Lesson lesson = {});

    // --- A building that the player empties with a tap: it is looked at while the server is asked. Then one
    // of the others follows.
    void StartSpecialBuilding(BoardBuilding& building);
    void StartSpecialBuildingQuick(BoardBuilding& building);  // where it is in sight already
    void CancelSpecialBuilding();
    // Shows the first reward; `all` is everything that the player got.
    Task<> OpenTimedBuildingRewards(Inventory::BuildingRewardsProto reward, Inventory::RewardsProto all);
    Task<> OpenMeterBuildingRewards(Inventory::BuildingRewardsProto reward, Inventory::RewardsProto all);

    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    struct Due {
        Inventory::BuildingRewardsProto reward;
        Ref<BoardPiece> from;
    };
    using Faces = std::vector<HexFaceIndex>;

    Task<> HarvestRewardsRoutine(HarvestTables rewards, Lesson lesson);
    Task<> PlayHarvestEnter();
    Task<> Teach(Lesson lesson);
    void InvokeTutorialUpdateChit(bool showWild);
    Task<> LineUpChits(Faces faces);
    Task<> VisitHarvested(const HarvestTables& rewards, HexFaceIndex face);
    Task<> Take(SettlementViewRewardsCollectUi& panel, float pause);
    Task<> PlayCollected(Faces faces);
    void PlayHarvestExit();

    Task<> RobRewardsRoutine(HarvestTables rewards);
    Task<> VisitTile(FactionColor faction, const Faces& faces, HarvestTables& rewards);

    using TellOfBuilding = void (SettlementViewRewardsCollectUi::*)(const Rpc::BuildPlotProto&,
                                                                    const Building::BuildingProto&,
                                                                    const Inventory::BuildingRewardsProto&,
                                                                    const Inventory::RewardsProto&);
    Task<> SpecialBuildingRewardsRoutine(TellOfBuilding tell, Inventory::BuildingRewardsProto reward,
                                         Inventory::RewardsProto all);

    RewardCamera Eye() const { return RewardCamera(*_scene); }
    void Play(const Due& due);
    Task<> PlayRewardsOverTime(std::vector<Due> due, float apart);
    // Ends early when the player taps.
    Task<> Pause(float seconds);
    SettlementViewRewardsCollectUi& AddPanel();
    Faces Rewarded(const HarvestTables& rewards) const;
    Faces FromLeftToRight(const HarvestTables& rewards) const;
    Inventory::BuildingRewardsProto ShownReward(const HarvestTables& rewards, const HexVertIndex& plot) const;
    const Building::BuildingProto* PlanOf(const HexVertIndex& plot) const;
    bool CanCollectAll() const;
    bool ShowJuiceVFX() const;

    Slot<TouchArea> _skipArea{this, "skipArea"};
    Slot<ChitUi> _leadChit{this, "leadChit"};
    Slot<RewardChits> _chits{this, "chits"};
    Slot<FTUEHarvestUIModule> _lesson{this, "lesson"};
    Slot<Element> _collect{this, "collect"};
    Slot<RobberNotificationPanel> _robberNotice{this, "robberNotice"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewResourcePieceSpawner> _tokens;
    Inject<BuildingApi> _buildings;
    Inject<CardApi> _cards;
    Inject<CommonSkipButton> _skip;
    Inject<Effects> _effects;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<RenderQualityService> _quality;
    Inject<SoundManager> _sound;

    Ref<CanvasGroup> _group;
    Ref<RobberJumper> _robber;
    Ref<BoardBuilding> _special;
    std::vector<Due> _due;  // seen, but not given yet
    double _delayTime = 0;
    int _diceValue = 0;
    bool _collectAll = false, _canCollectAll = false, _couldFocus = true, _tutorialComplete = false;
};

}  // namespace Orvex
