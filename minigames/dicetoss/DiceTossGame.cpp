/*
 * Plays dice cards one after another on an island. Play asks PlayCard for each card and goes on
 * with the one it names, until that is empty or no longer held. PlayCard lays the table, waits
 * until the dice have all reported, scores them, has the throw counted while the tiles pay out,
 * and shows the results. In between the dice drive the game through SetLeadDie, HandleDieThrown
 * and DieFinished, and the count of finished dice is what PlayCard waits for. In the tutorial a
 * throw that earns nothing is followed by another die.
 */
#include "minigames/dicetoss/DiceTossGame.h"

#include "economy/Goods.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Format.h"
#include "guide/QuestChainController.h"
#include "guide/TutorialHandController.h"
#include "guide/TutorialSignals.h"
#include "guide/TutorialSteps.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/dicetoss/DiceTossCards.h"
#include "minigames/dicetoss/TossCounts.h"
#include "minigames/island/DiceStage.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/Random.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CardRules.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/season/SeasonUtility.h"
#include "settlement/workshop/WorkshopSignals.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

using namespace TutorialSignals;
using Inventory::CardItemProto;

static const ShownBy<DiceTossGame> kRow{kDiceTossGame, {.music = MusicStates::Dice, .isBusy = true}};

static constexpr char kFirstPlayed[] = "FIRST_MINIGAME_PLAYED";
static constexpr glm::vec2 kAway{0, 400};  // of the resources

void DiceTossGame::OnCreate() {
    OnTap(_closeButton, &DiceTossGame::OnBackKey);
    _hint->SetIcon("up");
    _home = _header->Transform().AnchoredPosition();
    // The row starts out of sight; SlideResources moves it between this place and its home.
    _header->Transform().SetAnchoredPosition(_home + kAway);
    _spinner->Hide();
    _settings->SetInt("Orv.Tutorial.DiceTossMinigame", 1);
    On<DiceTossMinigameTutorialSignal>([this] {
        Log::Warning("DiceTossGame InitOnboardingTutorial");
        // While this is set, PlayCard repeats the throw until it pays, and shows neither the hint
        // nor the resources.
        _isTutorial = true;
        SlideResources(false);
        _hint->Hide();
    });
}
void DiceTossGame::OnOpen(const CardItemProto& card) { Play(card); }
// Open results get the key first. Without them it works while _mayLeave is set: a throw clears it,
// and it comes back once the dice are being counted, except in the first game.
void DiceTossGame::OnBackKey() {
    if (_results->IsOpen())
        _results->Quit();
    else if (_mayLeave)
        GoBack();
}
void DiceTossGame::OnDestroy() {
    _inventoryManager->ReleasePregameCurrency();
    EndCard();
}
void DiceTossGame::EndCard() {
    // LayTable comes here before the first card too, when there is nothing to end and no signal is
    // due.
    if (!_stage) return;
    _stage->Host().DestroyNow();
    Fire(TutorialEndGameSignal{});
}

// One card after the other, as long as the player goes on.
Task<> DiceTossGame::Play(CardItemProto card) {
    while (!card.uid().empty()) {
        const std::string next = co_await PlayCard(card);
        // The next card may have left the inventory by now; an empty one ends the loop.
        const auto* held = _inventory->Held().Find<CardItemProto>(next);
        card = held ? *held : CardItemProto();
    }
    GoBack();
}

Task<std::string> DiceTossGame::PlayCard(CardItemProto item) {
    const Card::CardProto* card = _cards->GetCardProtoById(item.id());
    if (!card) co_return "";
    const auto counts = _gameMaster->DicePerMinigameRarity();
    const bool isFirst = IsFirst();
    if (_telemetry) _telemetry->RecordFirst<Ledgerline::Proto::PlayedFirstMiniGameTelemetryProto>();
    _inventoryManager->PrepPregameCurrency();
    ShowResources();
    SlideResources(!_isTutorial);
    LayTable(*card);
    // Rarities beyond the list use its last entry: with {1, 2, 3} and rarity 4 the index is min(4,
    // 2), so 3 dice. An empty list gives one die.
    AddDice(counts.empty() ? 1 : int(counts[std::min(size_t(card->rarity()), counts.size() - 1)]));
    _hint->SetTextKey("Flick the dice and try to land on resource tiles.");
    _mayLeave = !isFirst;
    _closeButton->Show(_mayLeave);
    _hasDragged = false;

    Iap::DiceTossMinigameRequestProto toss;
    TossCounts score;
    while (true) {
        _hint->Show(!_isTutorial);
        _how = ShowHow();
        co_await Until([this] { return _finished == _dice.size(); });
        // Cleared in every round, so the server is sent the last throw and none of the tutorial's
        // misses.
        toss.Clear();
        toss.set_card_uid(item.uid());
        score = Score(toss);
        if (score.paying || !_isTutorial) break;
        co_await TryAgain(score.deserts > 0);
    }
    if (_isTutorial) Fire(TutorialCompleteSignal{});
    CameraController().ResetPosition(0.5f);
    // Counting starts before the show, so the wait for the server overlaps with the 2.5 seconds of
    // the tiles. Passing the table tells Count that the rewards are shown here.
    auto counting = _counter->Count(toss, *this);
    co_await Seconds(0.5f);
    BumpBoard();
    co_await Seconds(2);
    _spinner->Show();
    // Leaving is possible again after the first game, since the throw is stored and will be
    // counted without the table.
    _mayLeave = !isFirst;
    _closeButton->Show(_mayLeave);
    const std::optional<Inventory::RewardsProto> rewards = co_await counting;
    _spinner->Hide();
    _closeButton->Hide();
    Fire(InventoryButtonPeepSignal{});  // the results need the place
    std::string next;
    if (rewards) {
        next = co_await _results->Tell(score, toss, *rewards, *card, isFirst);
        Fire(RewardsCollectedSignal{*rewards});
    }
    if (!HasDone(MainTutorialSteps::CORE_FTUE)) {
        Record(MainTutorialSteps::CORE_FTUE);
        Fire(RespawnSoloSettlement{});
    }
    // Recorded last, because IsFirst goes by it: a first game broken off before this is still a
    // first game next time.
    Record(kFirstPlayed);
    co_return next;
}

// The dice stay where they lie.
Task<> DiceTossGame::TryAgain(bool hasHitDesert) {
    if (hasHitDesert) {
        Fire(TutorialNoRewardDesertSignal{});
        CameraController().ResetPosition(1);
    } else {
        Fire(TutorialNoRewardOceanSignal{});
    }
    // This empties the list of dice, so those of the last try stay on the board but are no longer
    // scored.
    AddDice(1);
    DiceMinigameDiceController& die = *_dice.front();
    // It stays out of reach until it has grown to full size, 2.5 seconds later.
    die.SetGrabbable(false);
    die.Host().SetLocalScale(glm::vec3(0));
    co_await Seconds(2);
    co_await Scale(die.Host(), glm::vec3(1), 0.5f).SetEase(Ease::OutBack);
    Fire(TutorialTryAgainSignal{});
    die.SetGrabbable(true);
}

// Who has only begun is given an island that is hard to miss.
bool DiceTossGame::IsFirst() const {
    return _chain->Version() == MainQuestVersion::V3 && !HasDone(kFirstPlayed);
}
bool DiceTossGame::HasDone(const char* step) const {
    return _inventoryManager->IsTutorialStepCompleted(step);
}
void DiceTossGame::Record(const std::string& step) {
    if (!HasDone(step.c_str())) _chain->CompleteTutorialStep(step);
}

// --- The table

void DiceTossGame::ShowResources() {
    static constexpr Resource::ResourceType kShown[] = {Resource::BRICK, Resource::ORE, Resource::GRAIN,
                                                        Resource::WOOL, Resource::LUMBER};
    _resources->Show<Label>(std::size(kShown), [this](Label& label, size_t i) {
        label.SetStyle("label amount");
        label.SetIcon(GoodOf(kShown[i])->icon);
        label.SetText(NumberText(WholeCards(Amount(_inventory->Balances(), kShown[i]))));
    });
}

void DiceTossGame::SlideResources(bool in) {
    _slide.Kill();
    _slide =
        in ? MoveAnchored(*_header, _home, 0.7f).SetDelay(0.6f) : MoveAnchored(*_header, _home + kAway, 0.5f);
}

void DiceTossGame::LayTable(const Card::CardProto& card) {
    EndCard();
    _dice.clear();
    _finished = 0;
    _stage = Host().Root().Create<DiceStage>(DiceStage::Mode::DiceTossMinigame);
    const bool isLarge =
        _chain->Version() == MainQuestVersion::Old ||
        _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::DICE_MINIGAMES_TIER_2);
    const auto islands = ReadIslands(*_files, IsFirst() ? "lesson" : isLarge ? "large" : "small");
    const IslandLevel& island = PickRandom(islands);
    auto main = DiceMinigameResourceType::Lumber;
    // Searches ResourceOf backwards: a card for WOOL is matched by the tile type that yields WOOL.
    // If no type from brick to ore fits, lumber stays.
    for (int type = int(DiceMinigameResourceType::Brick); type <= int(DiceMinigameResourceType::Ore); ++type)
        if (ResourceOf(DiceMinigameResourceType(type)) == Card::MinigameResource(card.minigame_type()))
            main = DiceMinigameResourceType(type);
    _stage->Lay(island.map, main);
    _stage->Settle(island.houses);
    IsFirst() ? _stage->Frame(50, 0.24f, 0.72f) : _stage->Frame(50, 0.3f, 0.86f);  // below the guide
}

void DiceTossGame::AddDice(int count) {
    _dice.clear();
    _finished = 0;
    for (int i = 0; i < count; ++i) {
        Node& node = _stage->Hand().Host().AddChild("Die" + std::to_string(i));
        node.SetLocalPosition({DiceStage::kApart * float(i), 0, 0});
        auto& die = node.Add<DiceMinigameDiceController>();
        die.InitializeForMinigame(*this, _stage->Board());
        // InitializeForMinigame has just made the die grabbable, so the ones that wait are locked
        // again after it.
        die.SetGrabbable(i == 0);
        _dice.emplace_back(die);
    }
}

// A hand flicks the first die, again and again.
Task<> DiceTossGame::ShowHow() {
    co_await Seconds(2);
    _hand = Host().Create<TutorialHandController>();
    // This has no end of its own; ForgetHow stops it as soon as a die is picked up.
    while (true) {
        _hand->SetPosition(_dice.front()->Host());
        co_await _hand->FadeIn();
        co_await Seconds(0.4f);
        co_await _hand->TapDown();
        co_await _hand->Move(_stage->Land()[_stage->Land().size() / 2]->Host(), 0.6f);
        co_await Seconds(0.4f);
        co_await _hand->TapUp();
        co_await _hand->FadeOut();
        co_await Seconds(3);
    }
}
void DiceTossGame::ForgetHow() {
    // Stopped before the hand goes, as the loop still moves it.
    _how.Stop();
    if (_hand) _hand->Host().Destroy();
}

// --- Dice

DiceMinigameCameraController& DiceTossGame::CameraController() const { return _stage->Eye(); }
void DiceTossGame::RunCameraZoom() { CameraController().ResetPosition(0.1f); }

void DiceTossGame::SetLeadDie(DiceMinigameDiceController& die) {
    _lead = die;
    ForgetHow();
    // True after the first drag of a card, so the rest happens once for each card, also when the
    // tutorial gives another die.
    if (std::exchange(_hasDragged, true)) return;
    SlideResources(false);
    Fire(TutorialFirstDiceDragSignal{});
}
void DiceTossGame::HandleDieThrown(DiceMinigameDiceController& die, const glm::vec3&) {
    constexpr float kNearTheEye = 0.9f;
    _lead = nullptr;
    _mayLeave = false;
    die.Host().SetName("ThrownDie");  // the next one may have its name
    _closeButton->Hide();
    _hint->Hide();
    Loop().clock.scale = _skip->DiceTossSpeed();
    // The camera sets off 0.9 seconds later; a die that is done by then is not followed, or the
    // view would leave the place DieFinished has sent it to.
    DelayedCall(die, kNearTheEye, [this, &die] {
        if (!die.IsDone()) CameraController().TrackDie(&die.Host(), true);
    });
}
void DiceTossGame::DieFinished(DiceMinigameDiceController&) {
    ReadyNextDie();
    RunCameraZoom();
}
// Those that wait move up.
void DiceTossGame::ReadyNextDie() {
    if (++_finished == _dice.size()) return;
    // With three dice and one finished, die 1 goes to place 0 and die 2 to kApart.
    for (size_t i = _finished; i < _dice.size(); ++i)
        MoveLocal(_dice[i]->Host(), {DiceStage::kApart * float(i - _finished), 0, 0}, 0.5f)
            .OnComplete([this, i] {
                // Just the die at the front becomes grabbable; the ones behind it wait for their
                // turn.
                if (i != _finished) return;
                _dice[i]->InitializeForMinigame(*this, _stage->Board());  // its place is that one now
            });
}

// --- What they bring

TossCounts DiceTossGame::Score(Iap::DiceTossMinigameRequestProto& toss) {
    TossCounts score;
    Resource::CurrencyProto won;
    const float bonus = _season->CurrentMinigameBonusMultiplier();
    for (const auto& die : _dice) {
        // A still body keeps its tiles, because OnLeft ignores kinematic dice.
        die->Body().SetKinematic(true);
        const int multiplier = die->GetDiceMultiplier();
        die->CelebrateDouble();
        auto& roll = *toss.add_rolls();
        roll.set_dice_value(multiplier > 1 ? roll.DOUBLE : roll.SINGLE);
        for (const auto type : die->GetResourceTypesFromTiles()) roll.add_resources(type);
        // The roll leaves out tiles without a resource; the score is given them too, since it
        // counts deserts.
        std::vector<DiceMinigameResourceType> tiles;
        for (const DiceMinigameOrvex* tile : die->DistinctTiles()) tiles.push_back(tile->HexType());
        score.Add(multiplier, tiles);
        AddAmounts(won, WorthOf(roll, *_gameMaster, bonus));
        Pay(*die, roll);
    }
    if (score.paying) {
        Fire(DiceSounds::TileAwardHexSignal{});
        Fire(InventoryButtonPeepSignal{4, 15});
    }
    if (!HasDone(kFirstPlayed)) {
        // Less than one card is given in pieces, more in whole cards, so a small win is not
        // written as 0.
        const auto cards = [](int pieces) { return pieces < kPiecesPerCard ? pieces : WholeCards(pieces); };
        // Lumber stands before the B and brick before the L; whoever reads these knows.
        Record(Format("FIRST_MINIGAME_EARNINGS_{0}B_{1}L_{2}W_{3}G_{4}O_{5}D_{6}O", cards(won.lumber()),
                      cards(won.brick()), cards(won.wool()), cards(won.grain()), cards(won.ore()),
                      score.deserts, score.splashes));
    }
    return score;
}

void DiceTossGame::Pay(const DiceMinigameDiceController& die, const Iap::DiceTossMinigameRollProto& roll) {
    Iap::DiceTossMinigameRollProto one;
    // Each tile is priced as a roll of its own with the die's value, so doubling and bonus are in
    // what bursts out of it.
    one.set_dice_value(roll.dice_value());
    for (DiceMinigameOrvex* tile : die.DistinctTiles()) {
        const Resource::ResourceType type = ResourceOf(tile->HexType());
        if (!type) continue;
        // Or the tile before would be paid again.
        one.clear_resources();
        one.add_resources(type);
        Inventory::RewardsProto paid;
        *paid.mutable_currencies() = WorthOf(one, *_gameMaster, _season->CurrentMinigameBonusMultiplier());
        // Nobody waits for it, so the tiles pay out at the same time.
        tile->Pay(std::move(paid));
    }
}

void DiceTossGame::BumpBoard() {
    // A tile under two dice is bumped once.
    std::vector<DiceMinigameOrvex*> touched;
    for (const auto& die : _dice)
        for (DiceMinigameOrvex* tile : die->DistinctTiles())
            if (!std::ranges::count(touched, tile)) touched.push_back(tile);
    _stage->Bump(touched);
}

}  // namespace Orvex
