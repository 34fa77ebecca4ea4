/*
 * Runs the screen on which one resource center is harvested. Opening it finds the place on the
 * map, puts a heap game on that place's node and works out what stands in the way of a harvest;
 * the update loop then polls for that obstacle and redraws the view when it changes. A swipe
 * arrives as ResourceTriggeredSignal and starts a harvest that spans many frames: it sends the
 * request, opens the box, waits for flying rewards, shows won cards one by one and leaves the
 * screen.
 */
#include "world/objects/places/ResourceCenterController.h"

#include "app/localization/LocalizationManager.h"
#include "engine/text/Format.h"
#include "guide/QuestChainController.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/PingApi.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/effects/Celebrations.h"
#include "world/objects/MapObjects.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/WorldRewards.h"
#include "world/objects/panels/PoiBannerUi.h"
#include "world/objects/places/CollectGame.h"
#include "world/objects/places/ResourceCenterGamePiece.h"
#include "world/objects/places/ResourceCenterPOI.h"
#include "world/objects/places/RewardsBox.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static const ShownBy<ResourceCenterController> kRow{kResourceCenter, {.behind = Behind::World}};

void ResourceCenterController::OnCreate() {
    OnTap(_exitButton, &ResourceCenterController::GoBack);
    OnTap(_boostButton, [this] { _boosts->AddBoost(); });
    On<AddBoostUpdated>([this] { OfferBoost(); });
    OnTap(_skipButton, [this] { _skip->ForceBeginSkipping(); });
    _skipButton->Hide();
    _loading->Hide();
    OnTap(_shopButton, [this] { Open(kIapShop, ShopLink()); });
    On<ResourceTriggeredSignal>([this] { Harvest(); });
}

// The order matters: the game is created on the host of _poi, and GetObstacle asks _poi for its
// range, so the place has to be found first. Without an entity, or with an id that isn't on the
// map, the screen closes before a game exists, and OnUpdate then does nothing.
void ResourceCenterController::OnOpen(const MapEntity& entity) {
    if (!entity) return GoBack();
    _entity = entity;
    _timer->Setup(_entity);
    _boosts->SetPlace(_entity);
    _playerApi->CurrentPoiId = _entity->id();
    Node* place = _mapObjects->Find(_entity->id());
    _poi = place ? place->GetInChildren<ResourceCenterPOI>() : nullptr;
    if (!_poi) return GoBack();

    _game = _poi->Host().Create<CollectGame>(_poi->GetResource(), _poi->HeapSize());
    _obstacle = GetObstacle();
    SetupView(*_obstacle);
}

// The game hangs on the place's node and not on this screen, so it is destroyed here, or the heap
// would stay on the map. SetupView hides the place's own model while the heap shows, so that is
// switched on again. Both are checked, since OnOpen may have given up early.
void ResourceCenterController::OnDestroy() {
    if (_game) _game->Host().Destroy();
    if (_poi) _poi->ShowModel(true);
    _playerApi->CurrentPoiId.clear();
    _skip->StopSkipping();
}

// The first match wins. A place in cooldown that is also out of range reports Cooldown, so its
// heap is hidden and the time is shown; with the range tested first, a heap would lie there with
// nothing to harvest.
auto ResourceCenterController::GetObstacle() const -> Obstacle {
    const std::string& id = _entity->id();
    return _timer->ReachedMaxDailyHarvest(id)                    ? Obstacle::DailyCap
           : !_timer->IsHarvestable(PoiType::ResourceCenter, id) ? Obstacle::Cooldown
           : !_poi->InRange()                                    ? Obstacle::OutOfRange
           : _inventoryManager->ResourceCardsFull()              ? Obstacle::FullBag
                                                                 : Obstacle::None;
}

std::string ResourceCenterController::Warning(Obstacle obstacle) const {
    auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    const auto time = std::chrono::seconds(_timer->CooldownTimeRemaining(_entity->id(), true));
    switch (obstacle) {
        case Obstacle::None:
            return "";
        case Obstacle::OutOfRange:
            return texts.Text("Come closer to harvest here");
        case Obstacle::DailyCap:
            return texts.Text("You have harvested all you can here today.");
        case Obstacle::FullBag:
            return texts.Text("Your backpack is full. Trade or build to make room.");
        case Obstacle::Cooldown:
            return texts.Text("Ready again in") + ": " + FormatValue(time);
    }
    return "";
}

// The heap lies there as long as it can be harvested, also by who has gone a step too far.
void ResourceCenterController::SetupView(Obstacle obstacle) {
    // Cooldown makes this true: the heap is off and the model on. OutOfRange and FullBag make it
    // false: the heap shows, but takes no swipe.
    const bool rests = obstacle == Obstacle::Cooldown || obstacle == Obstacle::DailyCap;
    _game->Host().SetActive(!rests);
    _poi->ShowModel(rests);
    _game->Heap().ToggleColliders(obstacle == Obstacle::None);
    const bool isLesson = _quests->CanTutorialStepStart(kFirstHarvest, MainQuestVersion::Old);
    _boosts->Host().SetActive(obstacle != Obstacle::DailyCap && !isLesson);
    // This reads the field _obstacle and not the parameter, so a caller must store the new value
    // before it calls SetupView.
    OfferBoost();
    _warningPanel->Show(obstacle != Obstacle::None);
    _warning->SetText(Warning(obstacle));
    _shopButton->Show(!rests && CanOpen(*this, kIapShop));
    using enum TotemFrameOverlayUi::VisualMode;
    _totemFrame->SetMode(!_totems->IsTotemModeActivated() ? Off : rests ? Top : Both);
    obstacle == Obstacle::None ? _swipeHint->Begin() : _swipeHint->End();
}

void ResourceCenterController::OfferBoost() {
    _boostButton->Show(_obstacle == Obstacle::Cooldown && _boosts->CanAddBoost());
    _boostButton->SetTextKey(_boosts->AmountBoostsCanAdd() ? "Speed it up" : "Get a boost");
}

// The banner isn't for screens that lie over this one.
void ResourceCenterController::OnEnable() {
    if (_entity) Fire(ShowPOIInfo{});
}
void ResourceCenterController::OnDisable() { Fire(ShowPOIInfo{.Show = false}); }

void ResourceCenterController::OnUpdate() {
    if (!_game || !_poi) return;
    ShowActivity();
    // A harvest can itself bring on a cooldown. Without this return, SetupView would then switch
    // off the heap while its pieces still fly.
    if (_hasSwiped) return;
    // Stores the new value and hands back the old one. The optional is filled whenever _game is,
    // because OnOpen sets both without a pause between them.
    const Obstacle obstacle = GetObstacle(), before = *std::exchange(_obstacle, obstacle);
    if (obstacle == Obstacle::None && before == Obstacle::Cooldown && _totems->IsTotemModeActivated()) {
        GoBack();  // the totem asks before it pays
    } else if (obstacle != before) {
        SetupView(obstacle);
    } else if (obstacle == Obstacle::Cooldown) {
        const std::string text = Warning(obstacle);
        if (_warning->Text() != text) _warning->SetText(text);
    }
}

// The boost of the place makes itself felt.
void ResourceCenterController::ShowActivity() {
    constexpr double kPause = 1.5;
    const double now = Loop().clock.gameTime;
    // After a ripple at 10.0 the next can come at 11.5. The time moves only when a ripple is sent,
    // so a boost that starts after a quiet spell shows at once.
    if (now < _nextRipple || !_boosts->Runs(Modifier::PRODUCTIVITY)) return;
    _nextRipple = now + kPause;
    Fire(BoostActivitySignal{Modifier::PRODUCTIVITY, 3, 1});
}

Task<> ResourceCenterController::Harvest() {
    // A second signal finds the flag set and ends here, so one opened screen sends one harvest.
    if (std::exchange(_hasSwiped, true)) co_return;
    _swipeHint->End();
    _exitButton->Hide();
    _shopButton->Hide();
    _boosts->Host().SetActive(false);
    _loading->Show();
    Fire(ShowPOIInfo{.Show = false});
    const auto harvest = [this] {
        return _harvestApi->ResourcesFromResourceCenter(_entity->id(), false,
                                                        _totems->IsTotemModeActivated());
    };
    // What was won flies also when the player is gone by then; who is there turns the cards over.
    const auto fly = [at = _game->Box().Host().Position(), here = Ref<Component>(*this),
                      rewards = Ref<WorldRewards>(*_rewards)](const auto& reply) {
        // A copy is changed, because the loop over dev_cards below still needs the cards in the
        // reply. While the screen lives it shows them itself; if it is gone, they fly with the
        // rest.
        Inventory::RewardsProto flying = reply->rewards();
        if (here) flying.clear_dev_cards();
        if (rewards) rewards->Fly(at, flying);
    };
    co_await Until([this] { return !_deals->Running(); });
    const auto reply = co_await _deals->Make(harvest, fly, RewardsShown::Later, Proof::Gain);
    _deals->TellIfLost(reply);
    _pingApi->GetMapObjectById(_entity->id(), _boosts->Place());
    _loading->Hide();
    _sound->PlaySfx("rg_resource_trapdoor_open");
    if (reply.Success()) {
        if (_quests->CanTutorialStepStart(MainTutorialSteps::RESOURCE_CENTER))
            _quests->CompleteTutorialStep(MainTutorialSteps::RESOURCE_CENTER);
        if (_quests->CanTutorialStepStart(kFirstHarvest, MainQuestVersion::Old) &&
            !IsHeard<HarvestTutorialDue>(*this))
            _quests->CompleteTutorialStep(kFirstHarvest);
        _skipButton->Show();
        _camera->SetCameraZoom(_orbit->DesiredDistance() * 1.6f, 4);
        _game->Open();
        if (_boosts->Runs(Modifier::PLENTIFUL_HARVEST))
            Fire(BoostActivitySignal{Modifier::PLENTIFUL_HARVEST, 3, 1});
        JuiceVFX burst{.at = _game->Box().Host().Position()};
        Play(*_effects, std::move(burst));
        // The pause gives the rewards time to take off. Asked at once, IsFlying could still be
        // false, and the first card would come up too early.
        co_await Seconds(2);
        while (_rewards->IsFlying()) co_await NextFrame();
        // Collect ends when its card is in the bag, so two cards follow one another on the same
        // _card element.
        for (const auto& card : reply->rewards().dev_cards()) co_await _card->Collect(card.id());
        Fire(RewardsScreenComplete{});
    } else {
        // Awaited, so that the screen doesn't leave before the box has opened, though no cards
        // follow.
        co_await _game->Box().Open();
    }
    GoBack();
    using Reply = Iap::HarvestResourceCenterResponseProto;
    if (reply->result() == Reply::SUCCESS_INVENTORY_FULL) Fire(RewardsLeftBehind{});
}

}  // namespace Orvex
