/*
 * Plays the lessons of the old story as coroutines, each set off by a signal or by a map moment
 * that has come due. OnCreate ties them up. A lesson then waits for further signals, shows words
 * and hands for as long as its local objects live, and in several cases completes a step in the
 * quest chain once the player has done what was asked. Placing a hometown takes two lessons:
 * ShowPlacement sets _hasPlaced, and the moment that watches this flag plays PointAtHometown.
 */
#include "tutorial/lessons/OldLessons.h"

#include "app/screens/ScreenHistoryManager.h"
#include "avatar/AvatarContainer.h"
#include "avatar/AvatarSignals.h"
#include "guide/TutorialState.h"
#include "guide/Without.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Feature.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"
#include "settlement/SettlementSignals.h"
#include "settlement/focus/OutpostFocusedView.h"
#include "tutorial/stage/TutorialStage.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/hud/MapMoments.h"
#include "world/objects/MapEntity.h"
#include "world/objects/MapObjects.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/OwnPlaces.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/places/FogOfWarPoi.h"
#include "world/objects/places/ResourceCenterGamePiece.h"
#include "world/objects/placing/MapPlacement.h"

namespace Orvex {

using State = TutorialState;
using Display = ModuleSpawner::Display;

static constexpr const char *kSwiped = "RC_CARD_PLAYED", *kPlanted = "SETTLEMENT_BANNER_PLANTED",
                            *kPeople = "NPC_INTRO", *kPlacement = "HOMETOWN_PLACEMENT";
static constexpr bool kAtTop = true;  // where the buttons are below

void OldLessons::OnCreate() {
    // The inner lambda copies the fog out of the signal, because the reference to the signal need
    // not outlive this handler.
    On<FogTutorialDue>(
        [this](const FogTutorialDue& due) { Begin([this, fog = due.Fog] { return ShowFog(fog); }); });
    On<HarvestTutorialDue>([this](const HarvestTutorialDue& due) {
        Begin([this, center = due.Center] { return ShowResourceCenter(center); });
    });
    On<OutpostTutorialDue>([this](const OutpostTutorialDue& due) {
        Begin([this, banner = due.Banner] { return ShowBanner(banner); });
    });
    // This signal comes for other screens too, so both the name and the step are checked before
    // the lesson begins.
    On<OpenScreenSignal>([this](const OpenScreenSignal& opened) {
        if (opened.Screen == "PlaceGoldenSettlement" && IsDue(kPlacement))
            Begin([this] { return ShowPlacement(); });
    });
    // ShowPlacement sets the flag and PointAtHometown clears it as it starts, so one placement
    // makes this due once.
    _moments->Add(*this, {.isDue = [this] { return _hasPlaced; },
                          .play = [this] { return Give([this] { return PointAtHometown(); }); }});
    _moments->Add(*this, {.isDue = [this] { return ArePeopleNew(); },
                          .play = [this] { return Give([this] { return ShowPeople(); }); },
                          .once = true});
}

bool OldLessons::IsDue(const char* step) const {
    return _chain->CanTutorialStepStart(step, MainQuestVersion::Old);
}

// --- A first place to harvest

// All else makes way, until the player taps it again or goes back.
Task<> OldLessons::ShowFog(Ref<FogOfWarPoi> fog) {
    // Declared outside the block, because the answer is needed after the lesson's objects are
    // gone.
    bool isTapped = false;
    {
        const Tutorial tutorial(*this);
        const LessonScreen screen(*this, kWorldTutorial);
        Tutorial::At(State::Phase2PreDiscover);
        Fire(ResourceCenterOpened{.Transform = fog->Host()});
        // A shared_ptr runs its deleter even when it holds null. So the closing signal goes out
        // however the block is left, also when the task is dropped halfway.
        const std::shared_ptr<void> end(nullptr, [this](void*) { Fire(ResourceCenterClosed{}); });
        // A false result means that Introduce ended first and counts as a tap; otherwise the
        // screen was closed, and the fog stays as it is.
        isTapped =
            !co_await Either(fog->Introduce(), Until([&] { return !_screens->IsOpen(kWorldTutorial); }));
    }
    // The fog may have gone from the map during the wait, hence the second test. By now the
    // closing signal has been sent and the lesson's screen let go.
    if (isTapped && fog) fog->Reveal();
}

// What the player has harvested fills up once more, unless they left it at that the last time.
Task<> OldLessons::ShowResourceCenter(MapEntity center) {
    // Has to be read before the step is completed further down, or the first visit would pass for
    // the last one.
    const bool isLast = _inventoryManager->IsTutorialStepCompleted(kSwiped);
    // Both are listened for before the words appear, so that a quick swipe isn't missed. A flow
    // that no longer runs has heard its signal.
    Flow closed = Heard<ResourceCenterClosed>(*this), swiped = Heard<ResourceTriggeredSignal>(*this);
    {
        Tutorial::At(isLast ? State::Phase2SwipeTwo : State::Phase2SwipeTokens);
        const Flow words =
            _modules->Dialogue("Swipe through the heap, and all of it is yours!", Display::WaitForInput);
        co_await Until([&] { return !swiped.Running() || !closed.Running(); });
    }
    // Closed without a swipe: no step is completed, so a later visit starts from the same point.
    if (swiped.Running()) co_return;  // the player has gone on
    _chain->CompleteTutorialStep(kSwiped);
    co_await closed;
    // Two visits make the whole lesson. On the first, kSwiped is not yet completed, so isLast is
    // false and the tutorial screen opens; on the second, isLast is true and the first harvest is
    // completed with its quests.
    if (isLast) {
        _chain->CompleteTutorialStep(kFirstHarvest, kFirstHarvestQuests);
    } else {
        Fire(kResourceCenterTutorial.With(center));
        co_await Until([this] { return !_screens->IsOpen(kResourceCenterTutorial); });
    }
    // As long as the chain would still let the first harvest start, the look around is put off.
    if (!IsDue(kFirstHarvest)) co_await ShowSurroundings();
}

// From the player to all that is around them.
Task<> OldLessons::ShowSurroundings() {
    {
        TutorialStage stage(*this, {{4, 16, -34}, {4, 5, 0}});
        Tutorial::At(State::Phase3Start);
        stage.Wendra({4, 0, 0});
        co_await stage.Say("You are getting on well!");
        Tutorial::At(State::Phase3ZoomOutPOI);
        Fire(MapStageClosed{});  // player and places are there again
        // The first point goes from 16 up to 120 and from 34 back to 120, so that far more of the
        // map comes into view.
        stage.Look({{0, 120, -120}, {0, 0, 0}, 2});
        co_await stage.Say("There is much more around you: <tag>towns<off>, for instance. Go and find one!");
        Tutorial::At(State::Phase3End);
    }
    // Comes after the block, when the stage has been taken down.
    _places->ShowSettlements(true);
}

// --- A banner

Task<> OldLessons::ShowBanner(Ref<Node> banner) {
    // Listened for from the start, so that a banner built or given up while the faction is being
    // chosen still ends the lesson.
    Flow built = Heard<OutpostBuildSuccessSignal>(*this), left = Heard<OutpostBuildCanceledSignal>(*this);
    if (!_playerApi->PlayerFaction()) {
        Tutorial::At(State::Phase4bChooseFaction);
        co_await _modules->Dialogue("A banner shows whose place this is. Whose shall it be?");
        // The flow has to be there before the screen opens, or a choice made at once could be
        // missed.
        Flow chosen = Heard<FactionChosenSignal>(*this);
        Fire(OpenScreenSignal{kChooseFaction});
        co_await chosen;
        Fire(CloseScreenSignal{kChooseFaction});
    }
    Tutorial::At(State::Phase4bBuildBanner);
    const Flow words = _modules->Dialogue("Five cards make a banner. Swipe them in, one after the other!",
                                          Display::ContinueAllowInput, "", kAtTop);
    constexpr float kPause = 7;
    // Without a banner the hand stays empty and the words alone carry the lesson.
    const TutorialHand hand = banner ? _modules->Hand(*banner, kPause) : TutorialHand();
    co_await Until([&] { return !built.Running() || !left.Running(); });
    // Completed only if the banner was built. When the player leaves instead, the step stays open.
    if (!built.Running()) _chain->CompleteTutorialStep(kPlanted);
}

// --- People

// With the level that opens them, not for those who have long been beyond it.
bool OldLessons::ArePeopleNew() const {
    // The levels have to be equal. If the gate stood at 8, a player at 7 would not see this yet,
    // one at 8 would, and one at 9 no longer.
    return IsDue(kPeople) && int(_inventory->Held().Get<Inventory::PlayerStatsProto>().level()) ==
                                 _gates->LevelRequiredForFeature(Feature::NPC_FEATURES);
}
Task<> OldLessons::ShowPeople() {
    TutorialStage stage(*this, {{0, 17, -44}, {0, 6, 0}});
    Tutorial::At(State::Phase5NpcIntroStart);
    stage.Wendra({0, 0, 0}).CharacterAnimator().Play("Waving");
    co_await stage.Say("You aren't alone out here: <tag>people<off> with stories and goods are about.");
    co_await stage.Say("Tap one of them when you are near. They like company.");
    Tutorial::At(State::Phase5NpcIntroEnd);
    // Comes last, so that a lesson broken off before this leaves the step open.
    _chain->CompleteTutorialStep(kPeople, {Known::Quests.FirstPerson});
}

// --- A hometown

Task<> OldLessons::ShowPlacement() {
    // Begins before the first wait, so that the end of the placing is noticed whenever it comes.
    Flow placed = Heard<PlacementComplete>(*this);
    Tutorial::At(State::Phase7bBeginPlacement);
    {
        Node* screen = nullptr;
        // The signal may come before the screen stands in the tree, so its node is looked for
        // until it appears. The condition also keeps what it finds.
        co_await Until([&] { return (screen = Host().Root().Find("PlaceGoldenSettlement")) != nullptr; });
        // Holds the confirm button back until the hometown has been moved once. It is given back
        // at the end of the block, before the player is told to put the town down.
        const Without button(*screen->Find("confirmButton")->Get<Element>());
        const Flow words =
            _modules->Dialogue("Drag your hometown to a good place.", Display::WaitForInput, "", kAtTop);
        co_await Heard<PlacementMoved>(*this);
    }
    Tutorial::At(State::Phase7bFinishPlacement);
    const Flow words =
        _modules->Dialogue("A good place! Put it down, or drag it on.", Display::WaitForInput, "", kAtTop);
    co_await placed;
    // Makes the moment added in OnCreate due.
    _hasPlaced = true;
}
// Until the player has had a look inside.
Task<> OldLessons::PointAtHometown() {
    // Cleared before the search, so that a town that isn't found doesn't leave the moment due for
    // good.
    _hasPlaced = false;
    Node* town = _mapObjects->Find(kPersonalSettlement);
    if (!town) co_return;
    Tutorial::At(State::Phase7bPostFinishPlacement);
    _camera->ShowWhere(town);
    _places->ShowSettlements(false);  // nothing stands in front of it
    // Brings the settlements back on each way out, also when the task is dropped while it waits.
    const std::shared_ptr<void> end(nullptr, [this](void*) { _places->ShowSettlements(true); });
    const Without row(*Host().Root().Find("bottomRow")->Get<Element>());  // the guide stands there
    const TutorialHand hand = _modules->Hand(*town, 2);
    const Flow words =
        _modules->Dialogue("There it stands! Tap it and have a look inside.", Display::WaitForInput);
    // No screen is singled out: whichever opens next ends the lesson.
    co_await Heard<OpenScreenSignal>(*this);
}

}  // namespace Orvex
