/*
 * Three dice lie ready beside a small fixed island, and this screen answers them in place of a
 * real game. OnCreate, the mode buttons and OnReturn start a round through Begin, which replaces
 * the stage and then the dice. A die reports back in turn: picked up it becomes the lead, thrown
 * it is followed by the camera, and once done it has its tiles shown as rewards while the next one
 * moves up.
 */
#include "minigames/dicetoss/DiceMinigameDemo.h"

#include "app/widgets/Flytext.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/inventory/Currency.h"

namespace Orvex {

static const ShownBy<DiceMinigameDemo> kDemo{"DiceMinigameDemo"};

void DiceMinigameDemo::OnCreate() {
    // Static, because the click handlers read it by index long after this method has returned.
    static constexpr std::pair<const char*, Mode> kModes[] = {{"DiceToss", Mode::DiceTossMinigame},
                                                              {"FabledHarvest", Mode::FabledHarvest},
                                                              {"DailyDice", Mode::DailyDice}};
    _modes->Show<Button>(std::size(kModes), [this](Button& button, size_t i) {
        button.Host().SetName(kModes[i].first);
        button.SetText(kModes[i].first);
        button.Clicked.Add(*this, [this, i] { Begin(kModes[i].second); });
    });
    OnTap(_cardButton, [this] {
        Inventory::CardItemProto card;
        card.set_uid("FakeUid");
        card.set_id("dice-brick");
        // The game builds a stage of its own, so this one goes first; OnReturn lays another.
        _stage->Host().DestroyNow();
        Open(kDiceTossGame, card);
    });
    OnTap(_closeButton, &DiceMinigameDemo::GoBack);
    Begin(Mode::DiceTossMinigame);
}

void DiceMinigameDemo::OnDestroy() {
    // The stage hangs from the root and not from this screen, so it would outlive the screen.
    if (_stage) _stage->Host().Destroy();
}

void DiceMinigameDemo::Begin(Mode mode) {
    constexpr int kPlayers = 5;
    if (_stage) _stage->Host().DestroyNow();
    _dice.clear();
    _finished = 0;
    _meter->Init(Resource::BRICK, Rarity::EPIC);
    _stage = Host().Root().Create<DiceStage>(mode);
    // One tile of each kind, in rows of 11.
    static constexpr char kIsland[] =
        "ZXZXZXZX"
        "Y7Y"
        "X02340000"
        "X05160000"
        "Y8Y";
    _stage->Lay(HexMap::Parse(kIsland), DiceMinigameResourceType::Brick);
    _stage->Frame(45, 0.3f, 0.84f);
    if (mode == Mode::FabledHarvest) _stage->Eye().FabledHarvestStartAnimation(kPlayers);
    AddDice();
}

void DiceMinigameDemo::AddDice() {
    constexpr int kDice = 3;
    for (int i = 0; i < kDice; ++i) {
        Node& node = _stage->Hand().Host().AddChild("Die" + std::to_string(i));
        // The place comes before the set-up, because InitializeForMinigame may read it as the one
        // the die keeps.
        node.SetLocalPosition({DiceStage::kApart * float(i), 0, 0});
        auto& die = node.Add<DiceMinigameDiceController>();
        die.InitializeForMinigame(*this, _stage->Board());
        _dice.emplace_back(die);
    }
}

void DiceMinigameDemo::HandleDieThrown(DiceMinigameDiceController& die, const glm::vec3&) {
    // Without a lead die the board stops turning and no other die is drawn along.
    _lead = nullptr;
    _stage->Eye().TrackDie(&die.Host(), true);
    Loop().clock.scale = Scope().Get<CommonSkipButton>().DiceTossSpeed();
}

void DiceMinigameDemo::DieFinished(DiceMinigameDiceController& die) {
    const int multiplier = die.GetDiceMultiplier();
    _rewards->ShowRewards(die.HexTypeToRewards(die.TouchedTiles()), multiplier * kPiecesPerCard);
    _meter->AddScore(ResourceTotal(die.GetTileRewards()));
    for (const DiceMinigameOrvex* tile : die.DistinctTiles()) _meter->SpawnToken(tile->Host().Position());
    if (multiplier > 1) Flytext::At(*_meter->Host().Get<Element>(), std::to_string(multiplier) + "x");
    ReadyNextDie();
    RunCameraZoom();
}
// It comes to where the last one was.
void DiceMinigameDemo::ReadyNextDie() {
    // With three dice the hand moves after the first and the second; after the last there is none
    // to bring up.
    if (++_finished < _dice.size()) MoveLocalBy(_stage->Hand().Host(), {-DiceStage::kApart, 0, 0}, 1);
}

}  // namespace Orvex
