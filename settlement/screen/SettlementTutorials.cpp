/*
 * Runs the lessons of a settlement as coroutines that wait for taps and signals. Begin starts
 * Teach, which takes the lessons that are due one after another; ExplainGrowing starts the old
 * quest's lessons about land separately. IsOld chooses between the steps of the old and the new
 * main quest. Objects such as Without, TutorialHand and Flow work as long as their scope lasts, so
 * the braces decide when buttons come back and words go away.
 */
#include "settlement/screen/SettlementTutorials.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/Carousel.h"
#include "economy/cards/CardsOnShow.h"
#include "economy/cards/RoomToCraft.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/TutorialSignals.h"
#include "guide/TutorialState.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/data/Pieces.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/SettlementSignals.h"
#include "settlement/harvest/RewardsSignals.h"
#include "settlement/scene/SettlementScene.h"
#include "world/objects/PoiDepletedTimer.h"

namespace Orvex {

using namespace MainTutorialSteps;
using State = TutorialState;

static constexpr const char *kOldIntro = "SETTLEMENT_INTRO2", *kOldGrow = "GROW_INTRO",
                            *kOldGrowTile = "GROW_TILE", *kOldGrowTownCenter = "GROW_TOWNCENTER",
                            *kOldFirst = "FIRST_TIME_SETTLEMENT", *kOldBuild = "SETTLEMENT_BUILD_TUTORIAL";

void SettlementTutorials::Begin(Parts parts) {
    // Must be stored before the lesson starts, because Teach and the listener below use these
    // buttons.
    _parts = std::move(parts);
    On<TutorialSignals::DisableBuilding>([this] { DisableBuilding(); });
    _lesson.Begin([this] { return Teach(); });
}

bool SettlementTutorials::IsOld() const { return _chain->Version() == MainQuestVersion::Old; }
// Either quest needs dice that can be harvested here. The old one teaches them in a Community
// settlement, the new one in a Solo one.
bool SettlementTutorials::ShouldStartSettlementTutorial() const {
    if (!_depleted->IsHarvestable(PoiType::Settlement, _model->PoiId())) return false;
    return IsOld() ? _model->Type() == SettlementType::Community &&
                         !_inventoryManager->IsTutorialStepCompleted(kOldIntro)
                   : _model->Type() == SettlementType::Solo && _chain->CanTutorialStepStart(HARVEST_DICE);
}
// In a golden settlement it is due until both steps, growing and building, are completed.
bool SettlementTutorials::GoldenSettlementTutorialStart() const {
    const auto isDone = [this](const char* step) { return _inventoryManager->IsTutorialStepCompleted(step); };
    if (_model->Type() != SettlementType::Golden) return false;
    return IsOld() ? !isDone("HOMETOWN_GROW") || !isDone("HOMETOWN_BUILD")
                   : !isDone(GOLDEN_SETTLEMENT_GROW) || !isDone(GOLDEN_SETTLEMENT_BUILD);
}

// Each lesson is awaited before the next is checked, so a check sees what the earlier ones
// completed. In a settlement that isn't shared only the dice and the hometown can be taught.
Task<> SettlementTutorials::Teach() {
    const auto isDue = [this](const char* step) {
        return _model->Kind().isShared && _chain->CanTutorialStepStart(step, MainQuestVersion::Old);
    };
    if (isDue(kOldFirst)) {
        const Without buttons(*_parts.buttons);
        Tutorial::At(State::Phase4aStart);
        co_await _guide->Dialogue("Your first settlement! Whoever comes by can build here.");
        Tutorial::At(State::Phase4aEnd);
        _chain->CompleteTutorialStep(kOldFirst);
    }
    if (ShouldStartSettlementTutorial()) co_await ShowDice();
    if (GoldenSettlementTutorialStart()) co_await ShowHometown();
    if (isDue(kOldBuild)) co_await ShowBuilding();
    if (!_model->Kind().isShared) co_return;
    // Many are here long before the story leads them.
    if (!IsOld() && !_inventoryManager->IsTutorialStepCompleted(FIRST_COMMUNITY_SETTLEMENT))
        co_await ShowFirstSettlement();
    if (_chain->CanTutorialStepStart(COMMUNITY_SETTLEMENT_GROW) && !_scene->Outlines().empty())
        co_await ShowGrowing();
}

// Follows one throw from the tap on the dice to its end. The step is completed only if the rewards
// were collected; otherwise it stays due.
Task<> SettlementTutorials::ShowDice() {
    const bool isOld = IsOld();
    int score = 0;
    bool isCollected = false;
    // The listeners are set up before the dice can be tapped, so a quick throw isn't missed. They
    // write to the locals above, which are declared first and therefore outlive them.
    Flow landed = Heard<DiceTossLanded>(*this, [&](const DiceTossLanded& signal) {
        score = signal.Score;
        return true;
    });
    Flow started = Heard<DiceTossStarted>(*this, [this](const DiceTossStarted&) {
        Fire(InvokeTutorial{});
        return true;
    });
    Flow explained = Heard<TutorialStarted>(*this);
    Flow finished = Heard<DiceTossFinished>(*this, [&](const DiceTossFinished& signal) {
        isCollected = signal.RewardsCollected;
        return true;
    });
    {
        const Without others(*_parts.buildButton, *_parts.growButton, *_parts.tradeButton,
                             *_parts.suggestedActionButton, *_parts.fabledHarvest);
        // Optional, so that only the old quest takes the exit away, yet it lasts until the dice
        // are tapped.
        std::optional<Without> wayOut;
        if (isOld) {
            wayOut.emplace(*_parts.exitButton);
            Tutorial::At(State::Phase4cIntro);
            co_await _guide->Dialogue("The dice decide which tiles pay. Let's see what they bring!");
        }
        Tutorial::At(State::Phase4cDiceClick);
        if (!isOld) _chain->StartTutorialStep(HARVEST_DICE);
        co_await _guide->Click(*_parts.harvestDiceButton);
    }
    Tutorial::At(State::Phase4cDicePlay);
    while (explained.Running() && finished.Running()) co_await NextFrame();
    // If this still runs, the throw finished without an explanation being started, and the part is
    // left out.
    if (!explained.Running()) {
        Tutorial::At(State::Phase4cDiceReward);
        // A score of 8 fills the placeholder with 8. The text for 7 has no placeholder, so the
        // number is not used there.
        const std::string which =
            _texts->Format(score == 7 ? "You will only receive rewards from the wild chit."
                                      : "You will receive rewards from all tiles with {0} on them.",
                           score);
        co_await _guide->Dialogue(which);
        Tutorial::At(State::Phase4cDiceRewardChangeChit);
        // The order is chit, rewards, end, with a pause after each of the first two so that the
        // player can see the change.
        Fire(InvokeTutorialUpdateChit{true});
        co_await Seconds(0.2f);
        Tutorial::At(State::Phase4cDiceRewardsGiven);
        Fire(InvokeTutorialGiveRewards{});
        co_await Seconds(1);
        Fire(EndTutorial{});
    }
    // Needed after the explanation too, since isCollected gets its value only when the throw
    // finishes.
    co_await finished;
    if (!isCollected) co_return;  // the next time, then
    Tutorial::At(State::Phase4cOutro);
    _chain->CompleteTutorialStep(isOld ? kOldIntro : HARVEST_DICE);
    if (isOld) co_return;
    DisableBuilding();
    co_await _guide->Click(*_parts.exitButton);  // the reward waits outside
}
// The hold is a member, so the two buttons stay away after this returns. A second call drops the
// old hold before it makes the new one.
void SettlementTutorials::DisableBuilding() {
    _noBuilding.emplace(*_parts.buildButton, *_parts.suggestedActionButton);
}

// Not the town center.
Flow SettlementTutorials::TileChosen() {
    // The town center has the default index, which TownHall passes when tapped, so that signal
    // doesn't end the wait.
    return Heard<HexFaceSelectedSignal>(
        *this, [](const HexFaceSelectedSignal& signal) { return !(signal.Face == HexFaceIndex()); });
}

// The player leads: whatever is opened first is explained first.
Task<> SettlementTutorials::ShowHometown() {
    // Both quests go through the same course here, but each has its own step names.
    const bool isOld = IsOld();
    const char* const intro = isOld ? "HOMETOWN_INTERNAL_INTRO" : GOLDEN_SETTLEMENT_INTERNAL_INTRO;
    const char* const grow = isOld ? "HOMETOWN_GROW" : GOLDEN_SETTLEMENT_GROW;
    const char* const build = isOld ? "HOMETOWN_BUILD" : GOLDEN_SETTLEMENT_BUILD;
    const auto isDone = [this](const char* step) { return _inventoryManager->IsTutorialStepCompleted(step); };
    if (!isDone(intro)) {
        Tutorial::At(State::Phase7cStart);
        co_await _guide->Dialogue(
            "Welcome home! Everything here is yours: nobody else builds or takes anything.");
        co_await _chain->CompleteTutorialStep(intro);
        Tutorial::At(State::Phase7cIntroEnd);
    }
    // Goes round until both steps are completed, in whichever order. A round cut short by continue
    // begins again with new listeners.
    while (!isDone(grow) || !isDone(build)) {
        Flow growing = Next(_parts.growButton->Clicked), building = Next(_parts.buildButton->Clicked);
        {
            // Points at the build button only while building is still to be taught; otherwise the
            // hand is empty. It goes away with the first tap.
            const TutorialHand hand =
                isDone(build) ? TutorialHand() : _guide->Hand(_parts.buildButton->Host());
            co_await Until([&] { return !growing.Running() || !building.Running(); });
        }
        // If both buttons were pressed by now, growing goes first.
        const bool isGrowing = !growing.Running();
        // A button whose step is already completed needs no explanation, so the next round waits
        // for another press.
        if (isDone(isGrowing ? grow : build)) continue;
        if (isGrowing) {
            Tutorial::At(State::Phase7cGrow);
            const auto isBack = [this] { return !_scene->IsLandOffered(); };
            Flow chosen = TileChosen();
            {
                const Flow words = _guide->Dialogue("Gold buys the next piece of land. Tap it!",
                                                    ModuleSpawner::Display::WaitForInput);
                // Ends when a tile is chosen, or when land is no longer offered because the player
                // has gone back.
                co_await Until([&] { return !chosen.Running() || isBack(); });
            }
            // No tile was chosen, so the step stays open and a later press explains it again.
            if (chosen.Running()) continue;
            Tutorial::At(State::Phase7cGrowInProgress);
            if (isOld) {  // buying it completes the step
                co_await Until(isBack);
                continue;
            }
            Tutorial::At(State::Phase7cGrowPurchase);
        } else {
            Tutorial::At(State::Phase7cBuild);
            std::optional<ShownCards> card;
            if (!isOld) card.emplace(Host(), std::initializer_list<const char*>{Known::Cards.GrainMarket});
            // Hides the build canvas only while growing is still to be taught; the signal after
            // the dialogue brings it back in either case.
            if (!isDone(grow)) Fire(TutorialSignals::MainScreenOpened{.HideBuildCanvas = true});
            co_await _guide->Dialogue(
                "Your cards become buildings. At home each of them works for you alone.");
            Fire(TutorialSignals::MainScreenOpened{.HideBuildCanvas = false});
            Tutorial::At(State::Phase7cBuildEnd);
        }
        // Awaited, because the loop asks right afterwards whether the step is completed.
        co_await _chain->CompleteTutorialStep(isGrowing ? grow : build);
        if (!isGrowing && !isOld) _chain->StartTutorialStep(GOLDEN_SETTLEMENT_REMOVE_BUILDING);
    }
    // The last words wait until this view is active again and the land has been put away.
    co_await Until([this] { return Host().Active() && !_scene->IsLandOffered(); });
    Tutorial::At(State::Phase7cEnd);
    co_await _guide->Dialogue("Now you know your way around. Make yourself at home!");
    Tutorial::At(State::Phase7cFinish);
    co_await _chain->CompleteTutorialStep(isOld ? "HOMETOWN_INTERNAL" : GOLDEN_SETTLEMENT_INTERNAL);
}

Task<> SettlementTutorials::ShowFirstSettlement() {
    // This and the hold on taps last to the end of the method, so the player can't wander off
    // during either dialogue.
    const Without buttons(*_parts.buttons);
    const auto hold = _scene->HoldTaps();
    // Started and completed before the first words, so leaving halfway doesn't bring the lesson
    // back.
    _chain->StartTutorialStep(FIRST_COMMUNITY_SETTLEMENT);
    _chain->CompleteTutorialStep(FIRST_COMMUNITY_SETTLEMENT);
    co_await _guide->Dialogue("This is the town center. It grows when everybody <tag>contributes<off>.");
    {
        const auto light = _guide->Highlight(_parts.scores->Host());
        co_await _guide->Dialogue("All factions build here. These are their <tag>victory points<off>.");
    }
}

// Leads from the Grow button to the choice of a tile. The step is completed only after the last
// words, so a lesson broken off earlier can come again.
Task<> SettlementTutorials::ShowGrowing() {
    constexpr bool kAtTop = true;  // the buttons are below
    _chain->StartTutorialStep(COMMUNITY_SETTLEMENT_GROW);
    Tutorial::At(State::PhaseGrowTileBegin);
    {
        const auto hold = _scene->HoldTaps();
        const Without others(*_parts.buildButton, *_parts.tradeButton, *_parts.suggestedActionButton);
        const Flow words = _guide->Dialogue("Tap <tag>Grow<off> to help this settlement.",
                                            ModuleSpawner::Display::WaitForInputExitEarly, "", kAtTop);
        co_await _guide->Click(*_parts.growButton);
    }
    // Listens before the next dialogue, so that a tile tapped during the words counts as well.
    Flow chosen = TileChosen();
    {
        Tutorial::At(State::PhaseGrowTilePointAtThem);
        const Without back(*_parts.backButton);
        {
            // The hint comes back after the words, while the back button stays away until a tile
            // is chosen.
            const Without hint(*_parts.growHint);
            co_await _guide->Dialogue("Well done! That is how a settlement grows.");
        }
        co_await chosen;
    }
    Tutorial::At(State::PhaseGrowTileChosen);
    using enum ModuleSpawner::Display;
    co_await _guide->Dialogue("What everybody gives here becomes a new tile.", Continue, "", kAtTop);
    co_await _guide->Dialogue("Come back every day to harvest.", Continue, "", kAtTop);
    Tutorial::At(State::PhaseGrowTileEnd);
    co_await _chain->CompleteTutorialStep(COMMUNITY_SETTLEMENT_GROW);
}

// Everything that takes cards stands out, and then what a card takes.
Task<> SettlementTutorials::ShowBuilding() {
    // Collected anew for each round, as plots and buildings may have changed while the player was
    // elsewhere.
    const auto takers = [this] {
        std::vector<Node*> lit;
        for (BuildPlot* plot : _scene->Plots()) lit.push_back(&plot->Host());
        for (BoardBuilding* building : _scene->Buildings()) lit.push_back(&building->Host());
        return lit;
    };
    // With nothing to tap, the wait below could not be fulfilled. The step isn't completed, so it
    // stays due.
    if (takers().empty()) co_return;
    Flow opened = Heard<TutorialSignals::SettlementViewUiBuildGrowEntered>(*this);
    Tutorial::At(State::Phase4eTapBuilding);
    while (opened.Running()) {  // the player may look at something else first
        _scene->Light().SetFocus(takers());
        {
            constexpr bool kAtTop = true;  // what opens is below
            const Flow words = _guide->Dialogue("Every building takes your cards. Tap one, or a free place!",
                                                ModuleSpawner::Display::WaitForInput, "", kAtTop);
            // When the view goes inactive the words end with this block. The wait after it holds
            // until the view is back, and the next round says them again.
            co_await Until([&] { return !opened.Running() || !Host().Active(); });
        }
        co_await Until([&] { return !opened.Running() || Host().Active(); });
    }
    // Both are heard from before the price is explained, since either a finished building or a
    // contribution ends the lesson.
    Flow built = Heard<FinishBuildActionSignal>(*this),
         helped = Heard<UpgradeActionSuccessAnimationDoneSignal>(*this);
    const Flow price = ShowPrice();
    co_await Until([&] { return !built.Running() || !helped.Running(); });
    // If helped is still running, it was the new building that ended the wait.
    Tutorial::At(helped.Running() ? State::Phase4eNewBuildingCreated : State::Phase4eContributionCompleted);
    _chain->CompleteTutorialStep(kOldBuild);
}

// As long as the player looks at the cards.
Task<> SettlementTutorials::ShowPrice() {
    Ref<Node> panel;
    // The search assigns panel within the condition, so the wait ends as soon as the build screen
    // exists.
    co_await Until([&] { return bool(panel = Host().Root().Find(kBuildScreen)); });
    const Flow words = ExplainPrice(panel);
    // When the panel closes, the method returns and words goes with it, which breaks off an
    // explanation still under way. The panel itself is checked before Active, as it may be gone by
    // then.
    co_await Until([&] { return !words.Running() || !panel || !panel->Active(); });
}
Task<> SettlementTutorials::ExplainPrice(Ref<Node> panel) {
    constexpr bool kAtTop = true;
    co_await Seconds(1);  // the cards have come to rest
    const Carousel& cards = *panel->Find("carousel")->Get<Carousel>();
    // Without cards there is nothing to point at. Only the explanation ends; ShowBuilding goes on
    // waiting.
    if (!cards.Count()) co_return;
    TutorialHighlight light = _guide->Highlight(*cards.View(cards.Current()));
    Tutorial::At(State::Phase4eStartNewBuilding);
    co_await _guide->Dialogue("Choose a card. Below you read what it gives, and what to do next.",
                              ModuleSpawner::Display::ContinueAllowInput, "", kAtTop);
    Node* missing = panel->Find("missing");
    // The price is told only if its node exists and is visible along with its parents. Otherwise
    // the light moves to the confirm button, and the words change to match.
    const bool tellsPrice = missing && missing->ActiveInHierarchy();
    light.To(tellsPrice ? *missing : *panel->Find("confirmButton"));
    Tutorial::At(State::Phase4eHighlightResources);
    co_await _guide->Dialogue(tellsPrice ? "And this is what it takes." : "And this is your next step.",
                              ModuleSpawner::Display::ContinueAllowInput, "", kAtTop);
}

bool SettlementTutorials::CanRunGrowTileTutorial() const {
    return IsOld() && !_inventoryManager->IsTutorialStepCompleted(kOldGrowTile) &&
           !_scene->Outlines().empty();
}
bool SettlementTutorials::CanRunGrowTownCenterTutorial() const {
    constexpr int kHighest = 4;
    // The scarcest of the five resources must reach kPiecesPerCard, so plenty of the other four
    // doesn't help.
    const auto& held = _inventory->Balances();
    return IsOld() && !_inventoryManager->IsTutorialStepCompleted(kOldGrowTownCenter) &&
           _model->TownHall().level() <= kHighest &&
           std::min({held.ore(), held.wool(), held.brick(), held.grain(), held.lumber()}) >= kPiecesPerCard;
}

// May be called repeatedly: a lesson still running isn't started twice, and with the new quest
// nothing happens.
void SettlementTutorials::ExplainGrowing() {
    if (!_model->Kind().isShared || _growing.Running()) return;
    if (IsOld()) _growing.Begin([this] { return ShowLand(); });
}
Task<> SettlementTutorials::ShowLand() {
    // Read before the step is completed below, because the last branch must still know that this
    // was the first time.
    const bool isNew = !_inventoryManager->IsTutorialStepCompleted(kOldGrow);
    if (isNew) {
        Tutorial::At(State::Phase4dIntroHighlightTile);
        co_await _guide->Dialogue("This land is for sale. Everybody gives something, until it is paid.");
        Tutorial::At(State::Phase4dIntroHighlightTownCenter);
        _scene->Light().SetFocus(_scene->GetTownHall()->Host());
        co_await _guide->Dialogue(
            "The town center takes your help, too. The larger it is, the more land there is.");
        Tutorial::At(State::Phase4dThink);
        // SetFocus replaces what was lit, so the light goes from the town center back to the land.
        FocusLand();
        _chain->CompleteTutorialStep(kOldGrow);
    }
    // At most one of the two lessons runs per call, and tiles come first. The town center has its
    // turn once the tile step is completed or no outline is left.
    if (CanRunGrowTileTutorial()) {
        co_await ShowTiles();
    } else if (CanRunGrowTownCenterTutorial()) {
        co_await ShowTownCenter();
    } else if (isNew) {
        Tutorial::At(State::Phase4dComeback);
        co_await _guide->Dialogue("Come back when you have more cards, and I'll show you how.");
    }
}
void SettlementTutorials::FocusLand() {
    std::vector<Node*> land;
    for (PurchasableTileOutline* outline : _scene->Outlines()) land.push_back(&outline->Host());
    _scene->Light().SetFocus(land);
}
Task<> SettlementTutorials::ShowTiles() {
    Tutorial::At(State::Phase4dIntroTapTile);
    _scene->TapTownCenterAllowed = false;
    // Holds no object, only a deleter, which shared_ptr runs even for a null pointer. So taps on
    // the town center come back however the coroutine ends, also when it is destroyed during a
    // wait.
    const std::shared_ptr<void> end(nullptr, [this](void*) { _scene->TapTownCenterAllowed = true; });
    HexFaceIndex tile;
    // Needs no filter like the one in TileChosen, since the town center can't be tapped here. The
    // face is kept to find the tile again after the contribution.
    Flow chosen = Heard<HexFaceSelectedSignal>(*this, [&](const HexFaceSelectedSignal& signal) {
        tile = signal.Face;
        return true;
    });
    {
        const Without ways(*_parts.backButton, *_parts.growHint);
        const Flow words =
            _guide->Dialogue("Every tile that you help to buy pays your whole faction. Choose one!",
                             ModuleSpawner::Display::WaitForInput);
        co_await chosen;
    }
    Tutorial::At(State::Phase4dTileSwipe);
    // The listener is created with the call, before ShowGiving looks for its panel, so an early
    // response isn't missed.
    co_await ShowGiving(kFocusedView, "contributeButton", Heard<ContributedToTileResponseSignal>(*this));
    Tutorial::At(State::Phase4dTileReviewMainUi);
    // Null as long as the tile isn't there; then its outline is what gets highlighted.
    const HexTile* bought = _scene->GetTile(tile);
    co_await Praise(bought ? bought->Host() : _scene->GetOutline(tile)->Host(), kOldGrowTile);
}

Task<> SettlementTutorials::ShowTownCenter() {
    Tutorial::At(State::Phase4dIntroTapTownCenter);
    FocusLand();
    // Added to the land, which FocusLand has just lit and SetFocus would replace.
    _scene->Light().AddFocus(_scene->GetTownHall()->Host());
    Flow chosen = Heard<HexFaceSelectedSignal>(*this);
    {
        const TutorialHand hand = _guide->Hand({_scene->GetTownHall()->Host(), {0, 10, 0}});
        const Flow words = _guide->Dialogue(
            "The town center grows as well, and with each level the town gets new land. Tap it!",
            ModuleSpawner::Display::WaitForInput);
        co_await chosen;
    }
    Tutorial::At(State::Phase4dTownCenterSwipe);
    co_await ShowGiving(kBuildScreen, "confirmButton", Heard<ContributedToTownHallResponseSignal>(*this));
    Tutorial::At(State::Phase4dTownCenterReviewMainUi);
    co_await Praise(_scene->GetTownHall()->Host(), kOldGrowTownCenter);
}

// A hand shows how, until the player has given something there. Then they may leave the land.
Task<> SettlementTutorials::ShowGiving(ScreenId<> panel, const char* button, Flow given) {
    Node* shown = nullptr;
    co_await Until([&] { return (shown = Host().Root().Find(panel)) != nullptr; });
    const auto& give = *shown->Find(button)->Get<Button>();
    const TutorialHand hand = _guide->Hand(give.Host());
    std::optional<Without> wayBack;  // stays for who can't give
    // The way out is closed only if the button can be used right now, or the player would be stuck
    // in the panel.
    if (const Node* close = shown->Find("closeButton"); close && give.CanBeUsed())
        wayBack.emplace(*close->Get<Element>());
    co_await given;
    // Stays set until Praise has finished its words about the change.
    _hasGrown = true;
}
// Back in the settlement, for a look at what has changed.
Task<> SettlementTutorials::Praise(Ref<Node> changed, const char* step) {
    co_await Until([this] { return Host().Active(); });
    co_await Seconds(1);
    {
        const glm::vec2 around(220);
        const TutorialHighlight light = _guide->Highlight({HighlightTarget(*changed, around)});
        co_await _guide->Dialogue("Well done! That is how a settlement grows.");
    }
    _hasGrown = false;
    co_await _chain->CompleteTutorialStep(step);
}

// Can be called again and again: a hint that runs isn't restarted, and it stops once it is no
// longer wanted or due.
void SettlementTutorials::PointAtBuilding(bool isWanted) {
    const bool isDue =
        _chain->CanTutorialStepStart(SCORE_VP) || NeedsRoomToCraft(*_chain, Scope().Get<InventoryManager>());
    if (!isWanted || !isDue) return _hint.Stop();
    if (!_hint.Running() && _parts.buildButton && _parts.buildButton->Host().Active())
        _hint = _guide->Click(*_parts.buildButton);
}

}  // namespace Orvex
