/*
 * Decides what is seen when the game starts. Newcomers get the long film, then Wendra's tour of
 * the land, then the choice of a faction; others get the short film, or nothing if they may skip
 * it and saw it within a day. Signals tell when a screen is done, and each scene sets up its own
 * stage before it closes the screen ahead of it. What the player needs from the server is fetched
 * during Wendra's tour, which doesn't end before it has arrived.
 */
#include "tutorial/opening/Opening.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "avatar/AvatarContainer.h"
#include "avatar/AvatarSignals.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/StoredSettings.h"
#include "engine/ui/Canvas.h"
#include "guide/TutorialState.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "settlement/scene/BoardKit.h"
#include "tutorial/opening/ChooseFactionResultScreen.h"
#include "tutorial/opening/FictionBridge.h"
#include "tutorial/stage/TutorialStage.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/looks/MapLook.h"
#include "world/objects/OwnPlaces.h"
#include "world/scene/Map.h"

namespace Orvex {

using namespace MainTutorialSteps;
using State = TutorialState;

static constexpr const char* kSeen = "SAVED_INTRO_TUTORIAL_TIMESTAMP";
// The upper side of a tile, and so the y of whatever stands on one.
static constexpr float kTop = BoardModels::kTileTop;

Task<> Opening::Play() {
    // The film reads the player's position from the map as soon as it starts, so the open screen
    // alone isn't enough.
    co_await Until([this] { return _screens->IsOpen(kWorldView) && _map->HasInitializedViewpoint(); });
    if (!_chain->CanTutorialStepStart(CORE_FTUE)) co_return co_await WelcomeBack();
    const Tutorial tutorial(*this);
    co_await ShowFilm(true);
    co_await WendraResources();
    co_await ChooseFaction();
    Tutorial::At(State::IntroV2End);
}

// --- The film

bool Opening::CanSkip() const {
    return _chain->Version() == MainQuestVersion::Old ||
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::FICTION_BRIDGE_SKIP);
}

Task<> Opening::ShowFilm(bool isFirst) {
    if (!CanSkip()) _stored->DeleteKey(kSeen);
    // Set up before the screen opens, so that the end of the film can't be missed.
    Flow ended = Heard<FictionBridgeEnded>(*this);
    Fire(kFictionBridge.With({.isFirst = isFirst, .canSkip = CanSkip()}));
    // Runs behind the film, which gives the map time to load.
    _map->PreloadZoomLevels();
    co_await ended;
}

Task<> Opening::WelcomeBack() {
    constexpr int64_t kDay = 1440 * Utils::Epoch::MINUTE;
    const auto seen = Utils::Epoch::ToEpochTime(Utils::GetSavedDate(*_stored, kSeen));
    // Seen 23 hours ago makes 1380 minutes, less than 1440, and there is no film; after 25 hours
    // it plays again. A clock that was set back gives a negative difference, which counts as
    // recent too.
    if (CanSkip() && Utils::Epoch::ToEpochTime(DateTime::Now()) - seen < kDay) co_return;
    co_await ShowFilm(false);
    if (_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW)) {
        co_await _player->Parachute();
        // Saved after the landing, so a start that breaks off earlier shows the film again.
        Utils::SaveDate(*_stored, DateTime::Now(), kSeen);
    } else {
        Fire(OpenScreenSignal{.Screen = kWorldView});
    }
    // Closed last: its clouds cover the view until the landing is over or the world view has been
    // asked for.
    Fire(CloseScreenSignal{kFictionBridge});
}

// --- Wendra

Task<> Opening::SilentUnlock() {
    // Repeats the whole round until all of its calls succeed in the same one, five seconds apart
    // and without a limit.
    for (bool isThere = false; !isThere;) {
        isThere =
            (co_await _inventoryApi->GrantTutorialLoot(MainLootPacks.CORE_FTUE_PRELOAD_INVENTORY)).Success();
        // Left out once the inventory knows the card. The `&=` here and below still makes its call
        // when an earlier one has failed, so a round gets as much done as it can.
        if (!_inventoryManager->IsCardResearched(Known::Cards.Monument))
            isThere &= (co_await _inventoryApi->ResearchCard(Known::Cards.Monument)).Success();
        isThere &= co_await _inventory->RequestInventoryAndPoiCollection(false);
        if (!isThere) co_await Seconds(5);
    }
}

Task<> Opening::WendraResources() {
    using namespace Resource;
    auto& look = Scope().Get<MapLook>();
    auto& kit = Scope().Get<BoardKit>();
    auto& sound = Scope().Get<SoundManager>();
    // Not awaited here: it runs beside the scene, and the end of this method looks whether it is
    // done.
    const Task<> unlock = SilentUnlock();
    TutorialStage stage(*this, {{0, 90, -120}, {0, 0, 0}, 0});
    Fire(CloseScreenSignal{kFictionBridge});

    Tutorial::At(State::IntroV2WendraSkyDive);
    co_await Seconds(0.5);  // until the clouds have parted
    stage.DropTile(UNSET_RESOURCE, 0);
    co_await Seconds(0.8);
    stage.Look({{0, 17, -44}, {0, 6, 0}, 2});
    sound.PlaySfx("wm_poi_whoosh_in");
    Figure& wendra = stage.Wendra({0, kTop, 0});
    co_await wendra.CharacterAnimator().PlayToEnd("Drop");
    sound.PlaySfx("sfx_intro_tutorial_wendra_land");

    Tutorial::At(State::IntroV2WendraIntro);
    _chain->StartTutorialStep(CORE_FTUE);
    wendra.CharacterAnimator().Play("Waving");
    co_await stage.Say("There you are! I'm <tag>Wendra<off>. Come, I'll show you what we do here.");

    Tutorial::At(State::IntroV2WendraIntroResources);
    stage.Look({{0, 88, -100}, {0, 0, -7}});
    wendra.CharacterAnimator().Play("Point");
    // Place 0 is under Wendra and place 1 is kept for the card, so the five resources take 2 to 6,
    // from grain to ore.
    int place = 2;
    for (const ResourceType resource : {GRAIN, LUMBER, WOOL, BRICK, ORE}) {
        stage.DropTile(resource, place++);
        co_await Seconds(0.16);
    }
    co_await stage.Say(
        "The land gives <sprite name=\"grain\"> grain, <sprite name=\"lumber\"> lumber, <sprite "
        "name=\"wool\"> wool, <sprite name=\"brick\"> brick and <sprite name=\"ore\"> ore.");

    Tutorial::At(State::IntroV2WendraIntroCards);
    const glm::vec3 front = TutorialStage::PlaceOf(1);
    stage.DropTile(UNSET_RESOURCE, 1);
    stage.Look({{10, 26, -58}, {0, 4, -12}});
    sound.PlaySfx("sfx_intro_tutorial_card_move");
    Node& cards = stage.Grow(look.Model(&MapModels::Cards, 3), front + glm::vec3(0, 3, 0), 0, 0.75f);
    co_await stage.Say("Put some of it together, and you have a <tag>card<off>.");

    Tutorial::At(State::IntroV2WendraIntroMonument);
    // Awaited, so the cards are out of the way before the monument lands on the same spot.
    co_await Scale(cards, glm::vec3(0.01f), 0.25f).SetEase(Ease::InBack);
    stage.Drop(kit.Building(Known::Buildings.Monument, 1), front + glm::vec3(0, kTop, 0));
    wendra.CharacterAnimator().Play("Clapping");
    co_await stage.Say("Play the card, and it stands there: a <tag>monument<off>! Your first one is on me.");

    Tutorial::At(State::IntroV2WendraIntroSettlement);
    stage.Look({{-40, 66, -80}, {0, 0, -6}, 2});
    int owner = 0;
    for (const char* building : {"mill", "house", "sawmill", "house", "market", "house"}) {
        constexpr float kCorner = 10.6f;
        // Six corners around the middle tile, 60 degrees apart. The first, at 30 degrees, lies at
        // x 5.3 and z -9.2, the second at x 10.6 and z 0. The angle is worked out before the call
        // below counts `owner` up.
        const float angle = glm::radians(30.f + 60.f * float(owner));
        // Owners go 1, 2, 3, 1, 2, 3, so buildings on opposite corners share one.
        stage.Drop(kit.Building(building, 1), {kCorner * std::sin(angle), kTop, -kCorner * std::cos(angle)},
                   owner++ % 3 + 1);
        co_await Seconds(0.1);
    }
    wendra.CharacterAnimator().Play("Idle");
    co_await stage.Say("One building, two, three ... and look: a <tag>settlement<off>!");

    Tutorial::At(State::IntroV2WendraIntroVp);
    stage.Look({{13, 24, -50}, {1, 4, -2}, 1.6f});
    co_await stage.Say(
        "All that you build earns <sprite name=\"vp\"> <tag>victory points<off>. Whoever has most of them "
        "wins the season.");
    Tutorial::At(State::IntroV2WendraIntroVp2);
    wendra.CharacterAnimator().Play("Character_Creation");
    stage.Look({{0, 36, -54}, {0, 3, -6}, 1.2f});
    for (const auto& [animal, x, z] : {std::tuple(MapModels::Wolf, -6.5f, -17.f),
                                       {MapModels::Bear, 0.f, -7.f},
                                       {MapModels::Eagle, 6.5f, -17.f}}) {
        // The animal's number picks the model and also stands for the faction, as `faction` does
        // in the same argument further down.
        stage.Grow(look.Model(&MapModels::Totem, animal), {x, kTop, z}, animal, 0.5f);
        co_await Seconds(0.12);
    }
    co_await stage.Say("But nobody wins alone. Which of us will you stand with?");
    Tutorial::At(State::IntroV2WendraIntroVpExit);
    // Nothing later waits for the unlocking, so the scene has to. Usually the talk has lasted long
    // enough and no words are needed. The condition is looked at again after they appear.
    if (unlock.Running()) {
        const Flow words = stage.Say("One moment ...", ModuleSpawner::Display::WaitForInput);
        co_await Until([&unlock] { return !unlock.Running(); });
    }
}

// --- The faction

Task<> Opening::ChooseFaction() {
    Tutorial::At(State::IntroV2WendraChooseFaction);
    // Somebody who joined a faction before an earlier start broke off isn't asked again, but still
    // sees the welcome.
    if (!_playerApi->PlayerFaction()) {
        Flow chosen = Heard<FactionChosenSignal>(*this);
        Fire(OpenScreenSignal{kChooseFaction});
        co_await chosen;
        _chain->CompleteTutorialStep(CORE_FTUE_FACTION_CHOSEN);
    }
    Tutorial::At(State::IntroV2WendraChooseFactionResult);
    // Read at faction - 1, so the order has to follow the numbers of the factions.
    static constexpr const char* kWelcome[] = {
        "You're officially a <tag>Wolf<off>! They're relying on you! Ready to score <tag>VP<off> <sprite "
        "name=\"vp\"> for them?",
        "You're officially a <tag>Bear<off>! They're relying on you! Ready to score <tag>VP<off> <sprite "
        "name=\"vp\"> for them?",
        "You're officially an <tag>Eagle<off>! They're relying on you! Ready to score <tag>VP<off> <sprite "
        "name=\"vp\"> for them?"};
    // Taken from the player data, not from the signal, which isn't fired when the choice was left
    // out. The limits keep the index below within the three texts: 3 reads the last one, and 0
    // would read the first.
    const int faction = std::clamp(int(_playerApi->PlayerFaction()), 1, 3);
    Scope().Get<ModuleSpawner>().SetParamValue(
        "FactionName",
        Scope().Get<PlatformAPI::LocalizationManager>().GetTeamNameByColor(Faction::FactionColor(faction)));
    Task<> placed = _places->PlaceSoloSettlement();

    TutorialStage stage(*this, {{0, 20, -62}, {0, 6, 0}, 0});
    // Comes after the new stage is set up, so something stands behind the screen when it goes.
    Fire(CloseScreenSignal{kChooseFaction});
    // Place 5 stays empty until the town hall lands there at the end.
    for (const int place : {0, 3, 5}) stage.DropTile(Resource::UNSET_RESOURCE, place);
    co_await Seconds(0.5);
    auto& sound = Scope().Get<SoundManager>();
    sound.PlaySfx("gn_trumpet_success_start");
    Node& totem = stage.Grow(Scope().Get<MapLook>().Model(&MapModels::Totem, MapModels::Animal(faction)),
                             {0, kTop, 3}, faction, 1.6f);
    Figure& wendra = stage.Wendra({-6.8f, kTop, -4});
    Figure& tolka = stage.Tolka({6.5f, kTop, -5});
    wendra.CharacterAnimator().Play("Cheer");
    tolka.CharacterAnimator().Play("Jump");
    sound.PlaySfxDelayed("sfx_intro_tutorial_tolkA_baa", 1);
    {
        // Takes the canvas down however the block is left, even if the coroutine is destroyed
        // while Wendra is still speaking.
        struct Shown {
            ~Shown() {
                if (canvas) canvas->Destroy();
            }
            Ref<Node> canvas;
        } const shown{_scene->AddChild("ChooseFactionResult")};
        shown.canvas->Add<Canvas>();
        shown.canvas->Create<ChooseFactionResultScreen>().Show(Faction::FactionColor(faction));
        co_await stage.Say(kWelcome[faction - 1]);
    }

    // The others make room.
    Scale(totem, glm::vec3(0.01f), 0.4f).SetEase(Ease::InBack);
    stage.Look({{-16, 27, -54}, {-11, 6, 4}});
    stage.Drop(Scope().Get<BoardKit>().TownHall(1), TutorialStage::PlaceOf(5) + glm::vec3(0, kTop, 0),
               faction);
    wendra.CharacterAnimator().Play("Point");
    co_await stage.Say(
        "And this is your own <tag>town hall<off>. Small? Wait until you have been at it for an hour!");
}

}  // namespace Orvex
