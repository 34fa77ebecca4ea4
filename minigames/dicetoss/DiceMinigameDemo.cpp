#include "minigames/dicetoss/DiceMinigameDemo.h"

#include "app/widgets/Flytext.h"
#include "dice/DiceMinigameAudioController.h"
#include "dice/ThrowController.h"
#include "engine/core/Euler.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/Shapes.h"
#include "engine/text/Format.h"
#include "engine/ui/CameraTouchLayer.h"
#include "minigames/dicetoss/BoardPieces.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/inventory/Currency.h"
#include "settlement/board/Hex.h"
#include "settlement/scene/BoardCamera.h"
#include "settlement/scene/BoardKit.h"
#include "world/scene/Stage.h"

namespace Orvex {

static const ShownBy<DiceMinigameDemo> kDemo{"DiceMinigameDemo"};

void DiceMinigameDemo::OnCreate() {
    static constexpr std::pair<const char*, Mode> kModes[] = {{"DiceToss", Mode::DiceTossMinigame},
                                                              {"FabledHarvest", Mode::FabledHarvest},
                                                              {"DailyDice", Mode::DailyDice}};
    _modes->Show<Button>(std::size(kModes), [this](Button& button, size_t i) {
        button.Host().SetName(kModes[i].first);
        button.SetText(kModes[i].first);
        button.Clicked.Add(*this, [this, i] { Begin(kModes[i].second); });
    });
    OnTap(_closeButton, &DiceMinigameDemo::GoBack);
    Begin(Mode::DiceTossMinigame);
}

void DiceMinigameDemo::OnDestroy() {
    if (_stage) _stage->Destroy();
}

void DiceMinigameDemo::Begin(Mode mode) {
    constexpr int kPlayers = 5;
    if (_stage) _stage->DestroyNow();
    _dice.clear();
    _finished = 0;
    _rewards->Hide();
    _stage = Host().Root().AddChild("DiceMinigame");
    _stage->SetLocalPosition({0, 2000, 0});  // high above whatever else is there
    _stage->Add<Stage>();
    _stage->Add<DiceMinigameAudioController>();
    _stage->Create<Light>().Host().SetLocalRotation(FromEuler({55, 30, 0}));
    LayBoard();

    constexpr glm::vec3 kEdge[] = {{-26, 0, 0}, {41, 0, 9}, {0, 0, 26}, {0, 10, -45}};
    auto& view = _stage->Create<BoardCamera>();
    view.panRadius = 1e6f;
    view.Frame(kEdge, {.pitch = 45}, 0);
    view.Host().Add<CameraTouchLayer>().MoveToFront();
    _camera = _stage->Create<DiceMinigameCameraController>();
    _camera->mode = mode;
    _camera->camera = view.Lens();
    _camera->worldPivot = _pivot;
    _camera->restPosition = view.Host().LocalPosition();
    _camera->restRotation = view.Host().LocalRotation();
    if (mode == Mode::FabledHarvest) _camera->FabledHarvestStartAnimation(kPlayers);
    AddDice();
}

// One tile of each kind in the sea.
void DiceMinigameDemo::LayBoard() {
    static constexpr HexFaceIndex kPlaces[] = {{0, 0, 0},  {1, -1, 0}, {1, 0, -1}, {0, 1, -1},
                                               {-1, 1, 0}, {-1, 0, 1}, {0, -1, 1}, {2, -1, -1}};
    _pivot = _stage->AddChild("WorldPivot");
    for (size_t i = 0; i < std::size(kPlaces); ++i) {
        auto& tile = _pivot->Create<DiceMinigameOrvex>();
        tile.Host().SetLocalPosition(ToWorldPosition(kPlaces[i]));
        tile.Setup(DiceMinigameResourceType(i + 1));
    }
    auto& water = _pivot->Create<DiceMinigameWater>();
    _kit->Show(water.Host(), _kit->Model("dice sea", [] {
        return Shapes::Box({600, 0.5f, 600}).Paint(Rgb(0x4FA9D8));
    }));
    auto& volume = water.Host().Add<Collider>();
    volume.SetBox({600, 1, 600});
    volume.SetTrigger(true);
    water.Host().SetLocalPosition({0, -0.25f, 0});
}

void DiceMinigameDemo::AddDice() {
    constexpr int kDice = 3;
    _waiting = _stage->AddChild("DiceContainer");
    _waiting->SetLocalPosition({0, 10, -42});
    auto& throws = _waiting->Add<ThrowController>();
    throws.SetThrowGravity(-60);
    throws.SetThrowHeight(8);
    throws.torque = 9;
    throws.Targets().SetThrowRange(30, 110);
    for (int i = 0; i < kDice; ++i) {
        Node& node = _waiting->AddChild("Die" + std::to_string(i));
        node.SetLocalPosition({6 * i, 0, 0});
        auto& die = node.Add<DiceMinigameDiceController>();
        die.InitializeForMinigame(*this, *_pivot);
        _dice.emplace_back(die);
    }
}

void DiceMinigameDemo::HandleDieThrown(DiceMinigameDiceController& die, const glm::vec3&) {
    _lead = nullptr;
    _camera->TrackDie(&die.Host(), true);
    Loop().clock.scale = Scope().Get<CommonSkipButton>().DiceTossSpeed();
}

void DiceMinigameDemo::DieFinished(DiceMinigameDiceController& die) {
    const Resource::CurrencyProto won = die.GetTileRewards();
    _rewards->Show();
    _rewards->SetText(
        Format("{0} cards, {1} gold, {2} research", TotalResourceCards(won), won.gold(), won.research()));
    if (const int multiplier = die.GetDiceMultiplier(); multiplier > 1)
        Flytext::At(*_rewards, std::to_string(multiplier) + "x");
    ReadyNextDie();
    RunCameraZoom();
}
// It comes to where the last one was.
void DiceMinigameDemo::ReadyNextDie() {
    if (++_finished < _dice.size()) MoveLocal(*_waiting, {-6 * float(_finished), 10, -42}, 1);
}

}  // namespace Orvex
