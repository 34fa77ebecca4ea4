/*
 * Declares the screen on which one player throws dice towards the room's goal. As
 * IDiceMinigameGenerator it is also what each die reports to: thrown, then finished. The tasks and
 * counters at the end tie the player's throws, the talk with the server and the ending together.
 */
#pragma once

#include "app/screens/Screen.h"
#include "minigames/dicetoss/IDiceMinigameGenerator.h"
#include "minigames/fabledharvest/HarvestHud.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "services/minigames/HarvestTally.h"

namespace Orvex {

class DiceMinigameDiceController;
class DiceMinigameOrvex;
class DiceStage;
class GameMasterTemplateUpdate;
class HarvestApi;
class PlayerApi;
class PlayerBalloon;

// The players of a room throw dice at the same time, each at their own island, towards one goal. Opened with
// the room's record.
class FabledHarvestDiceGame : public ScreenFor<HarvestRecord>, public IDiceMinigameGenerator {
public:
    void OnCreate() override;
    void OnOpen(const HarvestRecord& record) override;
    void OnUpdate() override;
    // Only opens the question whether to leave; the game goes on behind it.
    void OnBackKey() override { _leave->Show(); }
    void OnDestroy() override;

    void DieFinished(DiceMinigameDiceController& die) override;
    DiceMinigameDiceController* LeadDie() const override { return _lead.Get(); }
    DiceMinigameCameraController& CameraController() const override;
    void SetLeadDie(DiceMinigameDiceController& die) override { _lead = die; }
    void HandleDieThrown(DiceMinigameDiceController& die, const glm::vec3& velocity) override;
    bool IsDiceRaid() const override { return true; }
    // The 0.4 seconds let the thrown die get away before the next one rises. Finish can stop the
    // task through _next.
    void ReadyNextDie() override { _next = NextDie(0.4f); }
    void RunCameraZoom() override {}

private:
    Task<> Play();
    Task<> ThrowDice();
    Task<> Finish();
    Task<> TalkToServer();
    Task<bool> Sync(bool isLast);
    Task<> Leave();
    Task<> ThrowGhosts(float seconds);
    DiceMinigameOrvex* TargetOf(Resource::ResourceType resource) const;
    Task<> NextDie(float delay);
    void LayBoard();
    void ShowBalloons(const Orvex::Rpc::GetPlayerInfoResponseProto& reply);
    void Celebrate();
    const FabledHarvest::FabledHarvestDifficultyRewardsProto& Goal() const;
    int64_t TimeLeft() const;

    Slot<CanvasGroup> _curtain{this, "curtain"};
    Slot<HarvestHud> _hud{this, "hud"};
    Slot<Label> _ending{this, "ending"}, _hint{this, "hint"};
    Slot<Element> _leave{this, "leave"};
    Slot<Button> _exitButton{this, "exitButton"}, _stayButton{this, "stayButton"},
        _leaveButton{this, "leaveButton"};
    Inject<HarvestApi> _harvest;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerApi> _playerApi;
    HarvestRecord _record;
    // Empty until OnOpen, as it needs the player's id and the settings. Being set also marks the
    // game as opened.
    std::optional<FabledHarvest::HarvestTally> _tally;
    std::map<std::string, int> _factions;
    // Lives under the root, and OnDestroy removes it.
    Ref<DiceStage> _stage;
    std::vector<Ref<PlayerBalloon>> _balloons;
    // _inHand is the die NextDie has made and nobody has thrown yet. Both are cleared by the
    // throw.
    Ref<DiceMinigameDiceController> _lead, _inHand;
    Task<> _talk, _next, _ghosts;
    int64_t _shownSecond = -1;
    // The player's own dice that are thrown but not finished. Ghost dice aren't counted.
    int _flying = 0;
    // True from the start of ThrowDice until Finish or Leave.
    bool _isRunning = false;
};

}  // namespace Orvex
