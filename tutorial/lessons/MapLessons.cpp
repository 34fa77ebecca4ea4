/*
 * Plays the lessons that belong to the map. Some are started by signals through Begin; the others
 * are registered as moments, with a check that says when they are due, and run through Give.
 * Several build their scene on a TutorialStage with figures and models, while those about real
 * tiles and buttons highlight what is there. Planting and garden are linked by _hasPlanted, which
 * the first sets and the second clears. IsOld picks the step ids and the checks in places where
 * the two versions of the quest chain differ.
 */
#include "tutorial/lessons/MapLessons.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "avatar/AvatarContainer.h"
#include "economy/cards/CardsOnShow.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Gestures.h"
#include "guide/TutorialState.h"
#include "guide/Without.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Feature.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/SeasonUtility.h"
#include "tutorial/stage/TutorialStage.h"
#include "world/camera/CameraFocus.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/hud/BottomLockupController.h"
#include "world/hud/MapMoments.h"
#include "world/looks/MapLook.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/WorldRewards.h"
#include "world/objects/pickups/MapPickup.h"
#include "world/objects/placing/MapPlacement.h"
#include "world/objects/placing/PlacementHorns.h"
#include "world/parkplay/ParkHarvester.h"

namespace Orvex {

using namespace MainTutorialSteps;
using State = TutorialState;

void MapLessons::OnCreate() {
    On<OpenScreenSignal>([this](const OpenScreenSignal& opened) {
        if (opened.Screen == "PlacePersonalParkPlayTile" &&
            _chain->CanTutorialStepStart(PERSONAL_PARK_PLACEMENT))
            Begin([this] { return ShowPlanting(); });
    });
    On<TotemTutorialDue>([this] { Begin([this] { return ShowTotem(); }); });
    // The shrub is copied into the lambda: the signal is a mere reference here, and the lesson
    // goes on after the handler has returned. The park tile below is treated the same way.
    On<ShrubTutorialDue>([this](const ShrubTutorialDue& due) {
        Begin([this, shrub = due.Shrub] { return ShowShrub(shrub); });
    });
    On<ParkTutorialDue>(
        [this](const ParkTutorialDue& due) { Begin([this, tile = due.Tile] { return ShowPark(tile); }); });
    On<QuestStarted>([this](const QuestStarted& quest) {
        if (quest.QuestId != MainQuestIds.RESOURCE_GARDENS_4 ||
            !_chain->CanTutorialStepStart(EXPLORER_POINTS))
            return;
        _chain->DisableTutorialStep(EXPLORER_POINTS);
        Begin([this] { return ShowExplorerPoints(); });
    });

    // Joins a check and a lesson, both members of this class, into a moment that plays once. It
    // goes through Give and not Begin, so the lesson still ends with its screen, but _lesson
    // doesn't hold it and Begin's question whether another one runs isn't asked here.
    const auto comes = [this](bool (MapLessons::*isDue)() const, Task<> (MapLessons::*show)()) {
        _moments->Add(*this, {.isDue = [this, isDue] { return (this->*isDue)(); },
                              .play = [this, show] { return Give([&] { return (this->*show)(); }); },
                              .once = true});
    };
    // Not marked as once. The flag does that work: the lesson clears it as it starts, so the
    // moment isn't due again until something has been planted anew.
    _moments->Add(*this, {.isDue = [this] { return _hasPlanted; },
                          .play = [this] { return Give([this] { return ShowGarden(); }); }});
    comes(&MapLessons::IsLastCallDue, &MapLessons::ShowLastCall);
    comes(&MapLessons::IsHometownDue, &MapLessons::ShowHometown);
    comes(&MapLessons::AreExplorerPointsDue, &MapLessons::ShowExplorerPoints);
}

bool MapLessons::IsOld() const { return _chain->Version() == MainQuestVersion::Old; }
bool MapLessons::IsDone(const char* step) const { return _inventoryManager->IsTutorialStepCompleted(step); }

// --- A garden of one's own

Task<> MapLessons::ShowPlanting() {
    constexpr bool kAtTop = true;  // below are the buttons
    _chain->StartTutorialStep(PERSONAL_PARK_PLACEMENT);
    // Listened for before the words are up, so a tile that is put down at once counts too.
    Flow placed = Heard<PlacementComplete>(*this);
    const Flow words = _modules->Dialogue("And this grows while you sleep.",
                                          ModuleSpawner::Display::WaitForInput, "", kAtTop);
    co_await placed;
    // Reached only after a placement. Who leaves the screen before that ends the coroutine at the
    // wait above, the flag stays false, and no garden follows.
    _hasPlanted = true;
}

// Tolka shows how it is harvested.
Task<> MapLessons::ShowGarden() {
    // Cleared before the first wait, because the moment's check reads it. If it were cleared at
    // the end, a lesson broken off halfway would be due again.
    _hasPlanted = false;
    constexpr Resource::ResourceType kGrown[] = {Resource::GRAIN, Resource::BRICK, Resource::WOOL};
    constexpr float kApart = 11, kSeconds = 4, kAbove = 1.5f;
    TutorialStage stage(*this, {{0, 42, -76}, {0, 1, -8}});
    Tutorial::At(State::IntroV2PersonalParkPlayPlacementEnd);
    // The tiles stand in a row around the middle. The size is read before each push, so it is 0, 1
    // and 2, and x becomes -11, 0 and 11. Their order is that of kGrown, which the harvest below
    // relies on.
    std::vector<Ref<Node>> tiles;
    for (const auto resource : kGrown)
        tiles.push_back(stage.Grow(_look->Model(&MapModels::ParkTile, resource),
                                   {kApart * (float(tiles.size()) - 1), 0, 0}));
    Figure& tolka = stage.Tolka({-2.2f * kApart, kAbove, 0});
    co_await Seconds(1);
    const Tween walk = stage.Walk(tolka, {1.9f * kApart, kAbove, -3}, kSeconds);
    // The harvest follows the clock and not Tolka's position. The walk goes from x = -24.2 to 20.9
    // in 4 seconds; at an even pace it has come to about -12.9 after 1 second, near the first tile
    // at -11. The other two tiles follow at 1.8 and 2.6 seconds.
    co_await Seconds(kSeconds / 4);
    for (size_t i = 0; i < tiles.size(); ++i) {
        // Both the reward and the harvested model take their place from the tile, so it is
        // destroyed last. The flight isn't awaited, and the next tile doesn't depend on its end.
        _rewards->Fly(tiles[i]->Position(), _gardens->RewardsOfTile(kGrown[i]));
        stage.Grow(_look->Model(&MapModels::HarvestedParkTile), tiles[i]->LocalPosition());
        tiles[i]->Destroy();
        co_await Seconds(kSeconds / 5);
    }
    // The loop is over after 3.4 of the 4 seconds, so the words wait for the rest of the walk.
    co_await walk;
    co_await stage.Say("See? Walk over it, and it's yours.");
}

// --- Finds

Task<> MapLessons::ShowShrub(Ref<MapPickup> shrub) {
    static constexpr std::tuple<State, const char*, const char*> kTaps[] = {
        {State::PhaseShrub1Tap, Known::Loot.Shrub1, "Give it a good shake!"},
        {State::PhaseShrub2Tap, Known::Loot.Shrub2, "There is more!"},
        {State::PhaseShrub3Tap, Known::Loot.Shrub3, "One more time!"}};
    {
        TutorialStage stage(*this, {{0, 15, -40}, {0, 1, 0}});
        Tutorial::At(State::PhaseShrubStart);
        // Only the newer chain starts a step here. The end of the lesson makes the same
        // distinction when it completes one.
        if (!IsOld()) _chain->StartTutorialStep(COLLECT_SHRUB);
        Node& bush = stage.Grow(_look->Model(&MapModels::Shrub), {0, 1, 0}, 0, 2.5f);
        Node& reach = stage.Root().AddChild("Bush");
        // Taps are caught by a box on a node of its own. The bush itself is scaled and turned by
        // each shake, and the area to tap shouldn't change with it.
        reach.Add<Collider>().SetBox({18, 20, 18}, {0, 10, 0});
        auto& tap = reach.Add<TapGesture>();
        co_await stage.Say("What a bush! Who knows what hides in there.");
        for (const auto& [state, package, words] : kTaps) {
            Tutorial::At(state);
            {
                // Words and hand live in this block, so both are gone before the bush is shaken.
                const Flow says = stage.Say(words, ModuleSpawner::Display::WaitForInput);
                const TutorialHand hand = _modules->Hand({reach, {0, 8, 0}});
                co_await Next(tap.Tapped);
            }
            co_await Shake(bush, package);
            // The first and third rounds end here; a bird flies out after the second shake alone.
            if (state != State::PhaseShrub2Tap) continue;
            Node& bird = stage.Grow(_look->Model(&MapModels::Bird), {0, 8, 0}, 0, 1.5f);
            // Not awaited, so the bird is still on its way when the third round asks for a tap.
            MoveLocal(bird, {34, 40, 10}, 2.5f).SetEase(Ease::InQuad);
        }
        Tutorial::At(State::PhaseShrubQuest);
        co_await stage.Say("Bushes grow all over the map. Just tap them when you are near.");
    }
    if (IsOld())
        _chain->CompleteTutorialStep(kFirstShrub, {Known::Quests.FirstShrub});
    else
        _chain->CompleteTutorialStep(COLLECT_SHRUB);
    // Comes last, when the stage is gone and the step completed, so that the real shrub is tapped
    // on the real map. It may have vanished during the lesson, hence the check.
    if (shrub) shrub->ForceTap();
}
// Something falls out of it.
Task<> MapLessons::Shake(Ref<Node> bush, std::string package) {
    // Neither punch is awaited: the bush shakes while the loot is being requested.
    PunchScale(*bush, glm::vec3(0.5f), 0.7f, 8);
    PunchRotation(*bush, {0, 0, 14}, 0.9f, 8);
    // UntilAnswered gets a function and not a request that is already under way, so it can do the
    // asking itself. The package is a copy in this coroutine's frame, so the reference to it holds
    // across the wait.
    const auto ask = [&] { return _inventoryApi->GrantTutorialLoot(package); };
    const auto reply = co_await UntilAnswered(*this, ask);
    // The flight begins when Follow has ended, and Shake ends with the flight. The next words in
    // ShowShrub therefore wait until the find has arrived.
    co_await _deals->Follow(reply);
    co_await _rewards->Fly(bush->Position(), reply->rewards());
}

// The tile waits, and is taken when the lesson is over.
Task<> MapLessons::ShowPark(Ref<Node> tile) {
    constexpr float kClose = 55, kTile = 270;
    const Tutorial tutorial(*this);
    const glm::vec3 way = tile->Position() - _player->CheapGetPosition();
    // The angle makes the camera look the way the player would look at the tile. With x as the
    // first argument, 0 degrees lies along z: a way of (10, 0, 10) gives 45, and (10, 0, 0) gives
    // 90. For a player right on the tile it is 0.
    _camera->Look(*tile, CameraOrbitPresets::kInteraction, kClose, glm::degrees(std::atan2(way.x, way.z)));
    // The deleter runs even though the pointer is null, so the camera goes back to the world also
    // when the lesson is broken off. The Ref guards against a camera that is already gone.
    const std::shared_ptr<void> end(nullptr, [camera = Ref<CameraFocus>(*_camera)](void*) {
        if (camera) camera->ReturnToWorld(1);
    });
    Tutorial::At(State::Phase6Start);
    {
        // Lights up the tile for the first sentence only; it ends with the block.
        const TutorialHighlight light = _modules->Highlight({HighlightTarget(*tile, glm::vec2(kTile))});
        co_await _modules->Dialogue("You are in a park! Something grows on each of these tiles.");
    }
    co_await _modules->Dialogue("Walk over them, and what grows there is yours.");
    Tutorial::At(State::Phase6End);
    if (IsOld())
        _chain->CompleteTutorialStep("PARK_PLAY", {Known::Quests.FirstGarden});
    else
        _chain->CompleteTutorialStep(PUBLIC_PARK_GARDEN_TUTORIAL);
}

// --- In totem mode

Task<> MapLessons::ShowTotem() {
    const Tutorial tutorial(*this);
    Tutorial::At(State::PhaseTotemsIntroStart);
    _chain->StartTutorialStep("TOTEMS_INTRO");
    constexpr bool kAtTop = true;  // the buttons are below
    using enum ModuleSpawner::Display;
    Node* screen = Host().Root().Find("TotemWorld");
    // Without the screen this stays null, and everything below that deals with the way back is
    // passed over.
    const Ref<Button> exit = screen ? screen->Find("exitButton")->Get<Button>() : nullptr;
    std::optional<Without> wayBack;  // until it has its turn
    // An optional, because it has to end in the middle of the lesson, at the reset below. If the
    // lesson is broken off earlier, it ends with the coroutine.
    if (exit) wayBack.emplace(*exit);
    co_await Seconds(1.5);
    co_await _modules->Dialogue("This is your totem. You see the world through its eyes now.");
    Tutorial::At(State::PhaseTotemsIntroHighlightMap);
    {
        // Empty when the button is missing or hidden. The words are spoken all the same, just
        // without a light.
        std::optional<TutorialHighlight> light;
        Node* map = Scope().Get<BottomLockupController>().Host().Find("rankingButton");
        if (map && map->ActiveInHierarchy()) light.emplace(_modules->Highlight(*map));
        co_await _modules->Dialogue("Send it to any place on the map, and play there as if you were near.",
                                    Continue, "", kAtTop);
    }
    Tutorial::At(State::PhaseTotemsIntroGrantTokens);
    co_await _modules->Loot(Known::Loot.FirstTotems, "Each journey costs a token. Take these!", "Thank you!");
    // Both steps are completed once the loot has been dealt with and before the last explanations,
    // so they don't depend on the player listening to the end.
    _chain->CompleteTutorialStep(TOTEM);
    _chain->CompleteTutorialStep("TOTEMS_INTRO");
    Tutorial::At(State::PhaseTotemsIntroHighlightIAPButton);
    co_await Seconds(1);
    Node* tokens = Scope().Get<BottomLockupController>().Host().Find("totemTokens");
    // Here the words depend on the button as well, since they speak of something that has to be
    // seen.
    if (tokens && tokens->ActiveInHierarchy()) {
        const TutorialHighlight light = _modules->Highlight(*tokens);
        co_await _modules->Dialogue("Here you see how many you have. Tap it when you need more.");
    }
    Tutorial::At(State::PhaseTotemsIntroEnd);
    // The button has to be back before the light falls on it and the guide speaks of it.
    wayBack.reset();
    if (exit) {
        const TutorialHighlight light = _modules->Highlight(exit->Host());
        co_await _modules->Dialogue("This way you come back to yourself.", Continue, "", kAtTop);
    }
    Tutorial::At(State::PhaseTotemsIntroComplete);
}

// --- Later in the story

const char* MapLessons::ExplorerStep() const { return IsOld() ? "EXPLORER_POINTS_INTRO" : EXPLORER_POINTS; }
// Who knows the old story has no quest that leads there; others may have left the game in the middle.
bool MapLessons::AreExplorerPointsDue() const {
    // In the newer chain the quest brings this lesson. The moment is for a step that was started
    // before and can still start, which is how a lesson that was broken off gets another try.
    if (!IsOld())
        return _chain->CanTutorialStepStart(ExplorerStep()) && _chain->HasStartedTutorialStep(ExplorerStep());
    return _gates->IsOpen(Gate::ExplorerPoints) && !IsDone(ExplorerStep()) &&
           _prices->IsFeatureEnabled(FeatureFlags::EXPLORER_POINTS);
}
Task<> MapLessons::ShowExplorerPoints() {
    const std::string step = ExplorerStep();
    {
        TutorialStage stage(*this, {{0, 17, -44}, {0, 6, 0}});
        stage.Wendra({0, 0, 0}).CharacterAnimator().Play("Waving");
        Tutorial::At(State::ExplorerPointAppears);
        _chain->StartTutorialStep(step);
        co_await stage.Say(
            "Look, <sprite name=\"explorerPoint\"> <tag>explorer points<off>! They are for everybody who "
            "gets around.");
        Tutorial::At(State::ExplorerPointItems);
        // Lives until the stage's block closes, so the cards are still there while the guide tells
        // how points are earned.
        const ShownCards cards(Host(), {Known::Cards.Garden, Known::Cards.Hometown});
        co_await stage.Say("They buy what is hard to get otherwise: gardens, and even a hometown.");
        Tutorial::At(State::ExplorerPointHowToEarn);
        // Completed with one sentence and the shop still to come. Who leaves after this has seen
        // what matters and has the step behind them.
        _chain->CompleteTutorialStep(step);
        co_await stage.Say("You get some at the end of each season, and with quests on the way.");
    }
    // The stage went with its block. What follows points at a real button, so it needs the map
    // back and a Tutorial in place of the stage.
    const Tutorial tutorial(*this);
    co_await Seconds(0.5);  // the buttons are back
    Tutorial::At(State::ExplorerPointStore);
    Node* shop = Scope().Get<BottomLockupController>().Host().Find("shopButton");
    // If the button can't be seen, the sentence about it is left out too, but the inventory is
    // still requested at the end.
    if (shop && shop->ActiveInHierarchy()) {
        const TutorialHighlight light = _modules->Highlight(*shop);
        co_await _modules->Dialogue("The shop has a shelf for them.");
    }
    Tutorial::At(State::ExplorerPointEnd);
    _inventory->RequestInventoryAndPoiCollection(false);
}

const char* MapLessons::HometownStep() const { return IsOld() ? "HOMETOWN_INTRO" : GOLDEN_SETTLEMENT_INTRO; }
bool MapLessons::IsHometownDue() const {
    // In the old story the gate and the completed steps decide, and the chain isn't asked. In the
    // newer one the chain alone decides.
    return IsOld() ? _gates->IsOpen(Gate::Hometown) && !IsDone(HometownStep())
                   : _chain->CanTutorialStepStart(HometownStep());
}
Task<> MapLessons::ShowHometown() {
    const std::string step = HometownStep();
    TutorialStage stage(*this, {{0, 17, -44}, {0, 6, 0}});
    Figure& wendra = stage.Wendra({0, 0, 0});
    Tutorial::At(State::Phase7aStart);
    if (!IsOld()) _chain->StartTutorialStep(step);
    wendra.CharacterAnimator().Play("Cheer");
    co_await stage.Say("I have kept something for you. You have earned it!");
    Tutorial::At(State::Phase7aShowCard);
    {
        // On show for this one sentence; it goes with the block, before the real card is given.
        const ShownCards card(Host(), {Known::Cards.Hometown});
        co_await stage.Say("A <tag>hometown<off>! It is yours alone, and it stays when a season ends.");
    }
    co_await stage.Give(Known::Loot.FirstHometown, "Put it down where you feel at home.", "Thank you!");
    Tutorial::At(State::Phase7aEnd);
    const auto& given = _inventory->Held().Get<Inventory::PlayerStatsProto>().tutorial_loot_collected();
    // Looks up the list after the gift and completes the step only if the package is on it. If it
    // isn't, the step stays open although the scene was played.
    if (std::ranges::count(given, Known::Loot.FirstHometown)) _chain->CompleteTutorialStep(step);
}

// --- The last days of a season

static constexpr const char* kLastCall = "SEASON_72_HOUR";

bool MapLessons::IsLastCallDue() const {
    constexpr std::chrono::seconds kLeast(60);
    // The cast drops fractions: 60.9 seconds become 60, which isn't more than 60, so at least 61
    // whole seconds must be left. A multiplier of exactly 1 means no bonus, and there would be
    // nothing to announce.
    return _season->CurrentMinigameBonusMultiplier() > 1 && !IsDone(kLastCall) &&
           std::chrono::duration_cast<std::chrono::seconds>(_season->CurrentSeasonTimeLeft()) > kLeast;
}

// Runs beside the lesson, which doesn't await it. The horns come by reference and have to live
// through all three waits; they hang on the camera's node and not on the stage.
static Task<> PlayHorns(PlacementHorns& horns) {
    co_await horns.Blow();
    co_await Seconds(1);
    co_await horns.Leave();
}

Task<> MapLessons::ShowLastCall() {
    constexpr float kHornDelay = 3;
    TutorialStage stage(*this, {{0, 18, -50}, {0, 6, 0}});
    Tutorial::At(State::Season72HourHornIntro);
    _chain->StartTutorialStep(kLastCall);
    Figure& wendra = stage.Wendra({3, 0, 0});
    // The lesson goes by its own 3 seconds and not by the end of the horns, so the greeting comes
    // on time however long they blow.
    PlayHorns(_orbit->Camera().Host().Create<PlacementHorns>(_playerApi->PlayerFaction()));
    co_await Seconds(kHornDelay);
    Tutorial::At(State::Season72HourIntro);
    wendra.CharacterAnimator().Play("Waving");
    co_await stage.Say("Do you hear the horns? The season is coming to its <tag>end<off>!");
    Tutorial::At(State::Season72HourTolkaAppears);
    // The walk isn't awaited: Tolka comes in from x = -24 to -6 within 1.5 seconds while the words
    // are already up.
    stage.Walk(stage.Tolka({-24, 0, 0}), {-6, 0, -2}, 1.5f);
    co_await stage.Say(_texts->Format("Until then each dice game brings {0} times as much.",
                                      int(_season->CurrentMinigameBonusMultiplier())));
    Tutorial::At(State::Season72HourCollectReward);
    co_await stage.Give(Known::Loot.FirstSeasonsEnd, "This game is on me.", "Thank you!");
    Tutorial::At(State::Season72HourFactions);
    wendra.CharacterAnimator().Play("Cheer");
    co_await stage.Say("Wolves, Bears, Eagles: now every point counts!");
    Tutorial::At(State::Season72HourOutro);
    // IsLastCallDue asks about this same id, so completing it keeps the lesson from being due
    // again. Who leaves before the last sentence is over hasn't completed it.
    _chain->CompleteTutorialStep(kLastCall);
    _inventory->RequestInventoryAndPoiCollection();
}

}  // namespace Orvex
