/*
 * Lets the player put a card from the inventory on the map as a garden, a hometown or a solo
 * settlement. CardsForTheMap opens the screen that belongs to a tapped card, and MapPlacement
 * takes its texts, model and request from the matching row of kKinds. BeginPlacement picks a card
 * and waits for the map, FindSpot chooses the ground and Carry makes the marker draggable. From
 * then on OnUpdate checks the ground, until Place sends the request and Celebrate ends the round
 * or offers the next card. While _busy shows, the marker can't be dragged or confirmed.
 */
#include "world/objects/placing/MapPlacement.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "economy/EconomySignals.h"
#include "economy/cards/CardKinds.h"
#include "engine/physics/Collider.h"
#include "engine/ui/CameraTouchLayer.h"
#include "guide/QuestChainController.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Deals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/IPlayer.h"
#include "services/player/PlayerApi.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/camera/WorldCameraGestures.h"
#include "world/effects/Celebrations.h"
#include "world/effects/FollowMotions.h"
#include "world/effects/Hex4FX.h"
#include "world/looks/MapLook.h"
#include "world/objects/MapObjects.h"
#include "world/objects/OwnPlaces.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/placing/PlacementGrid.h"
#include "world/objects/placing/PlacementHorns.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"

namespace Orvex {

static constexpr float kHangsAbove = 4;
static constexpr const char* kNoRoom =
    "There are no valid placement options around you right now. Walk away from water or roads and try again.";
static constexpr const char* kGardenNotPlaced =  // "It could not be placed. Please try again."
    "BA06B27215C8CA3CDACB85D2996C8A97";
static constexpr const char* kNotPlaced =  // "Your settlement could not be placed. Please try again."
    "FA6D1CB8C6BFFE9E5EC23427664C4776";

// One row for each card that can be placed. The method in place sends the request, and the one in
// placed finds the result among the player's own places afterwards.
struct MapPlacement::Kind {
    const char *screen, *card;
    const char* id;  // of the only one that there is
    float radius;
    uint32_t ground;
    // Null for the garden. Carry then shows a park tile without a building, and Celebrate goes
    // nearer and offers the next card.
    Mesh (*body)();
    const char *lesson, *question, *success, *noRoom, *failure;
    bool isFirstOneADuty;  // it can't be put off then, and may stand anywhere if there is no free spot
    Task<> (MapPlacement::*place)(Point, bool);
    MapEntity (OwnPlaces::*placed)() const;
};

using namespace MapModels;
const MapPlacement::Kind MapPlacement::kKinds[] = {
    {"PlacePersonalParkPlayTile", Known::Cards.Garden, "", kParkTileRadius, 0, nullptr,
     MainTutorialSteps::PERSONAL_PARK_PLACEMENT, "Where shall it grow?", "It grows!",
     "There are no valid placement options around you right now. Walk away from other Resource Gardens, "
     "water or roads and try again.",
     kGardenNotPlaced, true, &MapPlacement::PlaceGarden, &OwnPlaces::NewestGarden},
    {"PlaceGoldenSettlement", Known::Cards.Hometown, kPersonalSettlement, kPlaceRadius, 0xF2C95C, &HomeTown,
     MainTutorialSteps::GOLDEN_SETTLEMENT_PLACEMENT, "Where shall your hometown stand?",
     "Your hometown stands!", kNoRoom, kNotPlaced, false, &MapPlacement::PlaceHometown, &OwnPlaces::Hometown},
    {"PlaceSoloSettlement", Known::Cards.SoloSettlement, kSoloSettlement, kPlaceRadius, 0xCFE3B4, &Camp,
     MainTutorialSteps::SOLO_SETTLEMENT_PLACEMENT, "Where shall your settlement stand?",
     "Your settlement stands!", kNoRoom, kNotPlaced, true, &MapPlacement::PlaceSolo,
     &OwnPlaces::SoloSettlement}};
// These names have to match the screens in kKinds, since OnOpen looks up its row by the name and
// doesn't check that it found one.
static const ShownBy<MapPlacement> kGarden{"PlacePersonalParkPlayTile", {.behind = Behind::World}},
    kHometown{"PlaceGoldenSettlement", {.behind = Behind::World, .isBusy = true}},
    kSolo{"PlaceSoloSettlement", {.behind = Behind::World}};

// Gives null for a card that isn't placed on the map. The row is part of a static table, so the
// pointer stays valid.
const MapPlacement::Kind* MapPlacement::KindOf(std::string_view card) {
    const auto kind = std::ranges::find(kKinds, card, &Kind::card);
    return kind == std::end(kKinds) ? nullptr : kind;
}

void CardsForTheMap::OnCreate() {
    On<DevCardTappedSignal<CardUse::Place>>([this](const DevCardTappedSignal<CardUse::Place>& signal) {
        // Place uses the result of KindOf without a check, so cards without a row are kept out
        // here. It takes the id by value, as it may outlast the signal.
        if (MapPlacement::KindOf(signal.TappedCardProto.id())) Place(signal.TappedCardProto.id());
    });
}

// Only around the player, not where the totem is.
Task<> CardsForTheMap::Place(std::string card) {
    if (_totems->IsTotemModeActivated()) {
        // If the player stays in totem mode, no screen is opened and the card remains as it was.
        const bool isBack = co_await _totems->SmartSwitchTotemMode();
        if (!isBack) co_return;
    }
    Fire(OpenScreenSignal{MapPlacement::KindOf(card)->screen});
}

void MapPlacement::OnCreate() {
    OnTap(_closeButton, &MapPlacement::GoBack);
    OnTap(_doneButton, &MapPlacement::GoBack);
    OnTap(_confirmButton, &MapPlacement::Place);
    OnTap(_nextButton, &MapPlacement::BeginPlacement);
    KeepFromSecondTap(*_confirmButton);
    _footerPlaced->Hide();
    _busy->Hide();
    _error->Hide();
}

void MapPlacement::OnOpen() {
    _kind = std::ranges::find(kKinds, Id(), &Kind::screen);
    // For the hometown this is false whatever the quests say, so its placement can be closed at
    // once.
    _isFirst = _kind->isFirstOneADuty && _quests->CanTutorialStepStart(_kind->lesson, true);
    _closeButton->Show(!_isFirst);
    _question->SetTextKey(_kind->question);
    _success->SetTextKey(_kind->success);
    _error->SetTextKey(_kind->failure);
    // The one that already stands is hidden while a new spot is sought. OnDestroy shows it again,
    // however the screen is left.
    _before = _mapObjects->Find(_kind->id);
    _moves->Show(_before && !_isFirst);
    if (_before) _before->Get<HideWhenPOIOpens>()->Hide();
    BeginPlacement();
}

// Not before what has been placed stands on the map.
void MapPlacement::OnBackKey() {
    if (!_isFirst && !_busy->Host().Active()) GoBack();
}

void MapPlacement::OnDestroy() {
    // Gives back the player's movement, avatar and gestures, also when the screen closes in the
    // middle of a placement. If none had begun, it does nothing.
    SetPlacing(false);
    if (_marker) _marker->Destroy();
    if (_horns) _horns->Leave();
    if (_before) _before->Get<HideWhenPOIOpens>()->Show();
}

// What is on the map makes way meanwhile, and the player stands aside.
void MapPlacement::SetPlacing(bool placing) {
    // Stores the new value and compares it with the old one. BeginPlacement calls this for each
    // further card too, and then nothing is sent a second time.
    if (placing == std::exchange(_placing, placing)) return;
    if (placing)
        Fire(PlacementOpened{_player->Host()});
    else
        Fire(PlacementClosed{});
    Fire(FreezePlayerMovement{placing});
    if (placing) {
        // Both are remembered, so that the same avatar and gestures are given back at the end.
        _avatar = _player->PlayerContainerTransform();
        _zoom = _gestures.Get();
    }
    if (_avatar) _avatar->SetActive(!placing);
    if (!_zoom) return;
    _zoom->AllowDoubleTapZoom(!placing);
    _zoom->SetGesturesEnabled(true);  // also for who leaves in the middle of a drag
}

std::vector<std::string> MapPlacement::HeldCards() const {
    std::vector<std::string> uids;
    for (const Inventory::CardItemProto& card : _inventory->Held().All<Inventory::CardItemProto>())
        if (card.id() == _kind->card) uids.push_back(card.uid());
    return uids;
}

Task<> MapPlacement::BeginPlacement() {
    // Runs on opening and again for each next card, so everything from the round before is put
    // back first: the horns, the footers, the error and, further down, the marker.
    const auto cards = HeldCards();
    if (cards.empty()) co_return GoBack();
    _cardUid = cards.front();
    AwaitSecondTap();
    SetPlacing(true);
    if (_horns) _horns->Leave();
    _footerPlaced->Hide();
    _footerPlacement->Show();
    _error->Hide();
    // OnUpdate enables it again once there is a marker on free ground.
    _confirmButton->SetInteractable(false);
    // Streets only come with the tiles that are there once the camera is near. Tiles that still come are
    // worth waiting for, others aren't.
    constexpr float kLongestPause = 1.5f;
    _busy->Show();
    while (_map->IsZoomedOut()) co_await NextFrame();
    const double near = Loop().clock.gameTime;
    // The wait goes on while the smaller of the two times is below 1.5. With the last tile 0.5 ago
    // and the camera near for 4, it goes on; with 2 and 4 it ends. With 10 and 1 it goes on as
    // well, since the tiles here have hardly had time to come.
    while (_tiles->AreMapTilesLoading() &&
           std::min(_tiles->TimeToLastTileLoad(), float(Loop().clock.gameTime - near)) < kLongestPause)
        co_await NextFrame();
    _busy->Hide();

    if (_marker) _marker->Destroy();
    _marker = _mapObjects->Host().AddChild("Placing");
    // The grid sits on the marker, so it goes with it and a new round starts with a new grid.
    _grid = _marker->Create<PlacementGrid>(_player->Host().Position(), _kind->radius);
    // The first one goes on even without free ground and stands on the spot from the looser
    // search.
    if (!FindSpot() && !_isFirst) co_return Cancel(_kind->noRoom);
    Carry();
}

void MapPlacement::Cancel(const char* reason) {
    Fire(GenericConfirmationSignal{.TitleText = "Placement Cancelled", .DescriptionText = reason});
    GoBack();
}

// Puts the marker on free ground. Without any, the first one may stand wherever nothing else does, until
// there is more of the map.
bool MapPlacement::FindSpot() {
    // OnUpdate waits for this time before it searches again for an obstructed marker, which keeps
    // it from searching in every frame.
    _nextSearch = Loop().clock.gameTime + 1;
    _isIncomplete = _tiles->AreMapTilesLoading();
    _grid->SetTestMask(PlacementGrid::kTaken);
    auto spot = _grid->SearchForUnobstructedPosition();
    // A spot found while tiles are loading doesn't count as free, as a street may still appear on
    // it. _isIncomplete makes OnUpdate search again when they have come.
    const bool isFree = spot.success && !_isIncomplete;
    if (!isFree) {
        // Tests just this one layer. The mask stays set afterwards, and Place reads from it
        // whether the spot passed the full test.
        _grid->SetTestMask(1 << Layers::InvalidPlacementObject);
        spot = _grid->SearchForUnobstructedPosition();
    }
    // OnUpdate compares the marker with _found to tell whether the player has moved it.
    _marker->SetPosition(_found = spot.position);
    _camera->MoveCameraTarget(spot.position, CameraOrbitPresets::kPlacement.MinDistance, 0.5f);
    return isFree;
}

void MapPlacement::Carry() {
    // The middle is at half the height, so the box that the finger has to hit stands on the ground
    // and not halfway in it.
    _marker->Add<Collider>().SetBox({16, 10, 16}, {0, 5, 0});
    auto& drag = _marker->Add<TransformGesture>();
    drag.Started.Add(*this, [this] {
        // A slide from the last drag would pull the marker away from under the finger.
        _slide.Kill();
        _zoom->SetGesturesEnabled(false);  // the map stands still under it
        _swing->SetEnabled(true);
    });
    drag.Completed.Add(*this, [this] {
        _zoom->SetGesturesEnabled(true);
        _swing->SetEnabled(false);
        // The marker slides to the last free position and not to where it was let go. Place sends
        // that same position, so what is seen is what is asked for.
        _slide = Move(*_marker, _grid->LastUnobstructedTestPosition(), 0.2f).SetEase(Ease::OutExpo);
        Fire(PlacementMoved{});
    });
    // With the normal pointing up, the marker keeps its height while it is dragged.
    _marker->Add<DragMover>().normal = {0, 1, 0};
    const auto tile = _kind->body ? _look->Model(&Tile, _kind->ground, kPlaceRadius)
                                  : _look->Model(&ParkTile, Resource::UNSET_RESOURCE);
    _model = _look->Put(*_marker, tile, Use::Now);
    _model->SetLocalPosition({0, kHangsAbove, 0});
    _tint = _model->Add<Hex4FX>();
    _swing = _model->Add<FloatingObjectDragMotion>();
    // The swing belongs to the drag: Started turns it on and Completed turns it off.
    _swing->SetEnabled(false);
    if (!_kind->body) return;
    const int faction = Scope().Get<IPlayerApi>().PlayerFaction();
    _look->Put(*_model, _look->Model(_kind->body), Use::Now, faction).SetLocalPosition({0, kTileHeight, 0});
}

void MapPlacement::OnUpdate() {
    // There is no model before the first Carry, and the marker is inactive from the time that the
    // place stands until the next round.
    if (!_model || !_marker->Active()) return;
    const bool busy = _busy->Host().Active(), free = !_grid->WasAnyCellObstructed();
    // A spot that the player has chosen isn't swapped for another when it is obstructed; it turns
    // red and can't be confirmed.
    const bool isUntouched = glm::distance(_marker->Position(), _found) < 0.1f;
    // Streets may have come under it since.
    const bool isOutOfDate = _isIncomplete ? !_tiles->AreMapTilesLoading()
                                           : !free && isUntouched && Loop().clock.gameTime >= _nextSearch;
    // The order matters: FindSpot moves marker and camera, so it runs only when the spot is out of
    // date and nothing is being sent. Finding none ends the placement, except for the first one.
    if (isOutOfDate && !busy && !FindSpot() && !_isFirst) return Cancel(_kind->noRoom);
    _confirmButton->SetInteractable(free && !busy);
    _marker->Get<DragMover>()->SetEnabled(!busy);  // where it stands is settled
    _tint->BaseColor = free ? kWhite : Rgb(0xE0554B);
}

Task<> MapPlacement::PlaceGarden(Point place, bool isValid) {
    _quests->CompleteTutorialStep(MainTutorialSteps::PERSONAL_PARK_PLACE_TAPPED);
    co_await _deals->Follow(
        _playerApi->PlacePersonalParkPlayTile(_cardUid, place.Latitude, place.Longitude, isValid));
}

// Its quest is done with it, so whether that is a lesson has to be asked before.
Task<> MapPlacement::PlaceHometown(Point place, bool) {
    const bool isLesson = _quests->CanTutorialStepStart(_kind->lesson);
    co_await _deals->Follow(_playerApi->PlacePersonalSettlement(_cardUid, place.Latitude, place.Longitude));
    // With the card still held nothing was placed, so neither the quest nor the lesson may move
    // on.
    if (!IsPlaced()) co_return;
    _telemetry->RecordLevel<BuildHometownTelemetryProto>();
    _quests->CompleteTutorialStep("HOMETOWN_PLACEMENT");
    if (!isLesson) co_return;
    _quests->CompleteTutorialStep(_kind->lesson);
    using namespace MainTutorialSteps;
    // The lessons that follow are started together, and only if this placement was itself the
    // lesson.
    for (const char* next : {GOLDEN_SETTLEMENT_INTERNAL, GOLDEN_SETTLEMENT_BUILD, GOLDEN_SETTLEMENT_GROW,
                             GOLDEN_SETTLEMENT_INTERNAL_INTRO})
        _quests->StartTutorialStep(next);
}

Task<> MapPlacement::PlaceSolo(Point place, bool isValid) {
    co_await _deals->Follow(
        _playerApi->PlaceSoloSettlement(_cardUid, place.Latitude, place.Longitude, isValid));
}

// The card tells, also when the answer got lost.
bool MapPlacement::IsPlaced() const { return !_inventory->Held().Find<Inventory::CardItemProto>(_cardUid); }

Task<> MapPlacement::Place() {
    // Copied before the wait, so that the request, the signal and the celebration all use one
    // spot.
    const glm::vec3 spot = _grid->LastUnobstructedTestPosition();
    // FindSpot leaves the full mask in place only if its first search gave free ground. After the
    // looser search this is false.
    const bool isValid = _grid->testMask == PlacementGrid::kTaken;
    // From here on OnBackKey does nothing and OnUpdate stops the dragging, so the spot can't
    // change during the request.
    _busy->Show();
    _error->Hide();
    _closeButton->SetInteractable(false);
    _confirmButton->SetInteractable(false);
    co_await (this->*_kind->place)(_map->GetLatLngFromWorld(spot), isValid);
    // Two things have to hold: the card is gone, and the place is found among the player's own.
    // Otherwise placed is null and counts as a failure.
    const MapEntity placed = IsPlaced() ? (_ownPlaces.Get()->*_kind->placed)() : nullptr;
    if (placed) {
        // The marker makes way for the real place. Being inactive, it also keeps OnUpdate from
        // searching for ground again.
        _marker->SetActive(false);
        // Clears the flag along with the test, so the lesson is completed once and the next card
        // is an ordinary one.
        if (std::exchange(_isFirst, false)) _quests->CompleteTutorialStep(_kind->lesson);
        co_await _mapObjects->Show(placed);
    }
    _busy->Hide();
    _closeButton->SetInteractable(true);
    if (!placed) {
        // A later one closes with the reason. The first can't be put off, so the screen stays with
        // its error and the player can confirm again.
        if (!_isFirst) co_return Cancel(_kind->failure);
        _error->Show();
        co_return;
    }
    Fire(PlacementComplete{isValid, spot});
    co_await Celebrate(placed->id(), spot);
}

Task<> MapPlacement::Celebrate(std::string id, glm::vec3 spot) {
    _footerPlacement->Hide();
    // A garden has no body and is seen from 40, a settlement from 65.
    _camera->MoveCameraTarget(spot, _kind->body ? 65 : 40, 0.5f);
    co_await MapObjects::Drop(_mapObjects->Find(id));
    Play(*_effects, JuiceVFX{.at = spot});
    _sound->PlaySfx("stg_success_trumpets");
    _sound->PlaySfx("gn_trumpet_success_start");
    const int faction = Scope().Get<IPlayerApi>().PlayerFaction();
    // The horns of an earlier card may still be there, and they would blow beside the new ones.
    if (_horns) _horns->Host().Destroy();
    _horns = _orbit->Camera().Host().Create<PlacementHorns>(faction);
    co_await _horns->Blow();
    // Only gardens offer another. The placed card is no longer held, so with two at the start this
    // is 1 and the button shows; with 0 both button and count are hidden.
    const size_t left = _kind->body ? 0 : HeldCards().size();
    _nextButton->Show(left);
    _remaining->Show(left);
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    _remaining->SetText(texts.Format("<b>{0}</b> Remaining", left));
    // Comes after the horns, so the next card can't be started while they still blow.
    _footerPlaced->Show();
}

}  // namespace Orvex
