/*
 * Leads the player through placing gardens of one kind of card. OnOpen remembers the kind, and
 * BeginPlacement takes a held card of it and builds a marker with a grid and a floating model.
 * OnUpdate carries the grid's verdict to the button and the colour while the marker is dragged.
 * Place sends the spot to the server, shows the new garden and hands over to Celebrate, whose next
 * button starts BeginPlacement again. SetPlacing holds the map in its special state until
 * OnDestroy.
 */
#include "world/parkplay/PersonalParkPlayPlacement.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "engine/physics/Collider.h"
#include "engine/ui/CameraTouchLayer.h"
#include "guide/QuestChainController.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/camera/WorldCameraGestures.h"
#include "world/effects/Celebrations.h"
#include "world/objects/MapLook.h"
#include "world/objects/MapObjects.h"
#include "world/parkplay/PlacementGrid.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"

namespace Orvex {

static const ShownBy<PersonalParkPlayPlacement> kPlacement{PersonalParkPlayPlacement::kScreen};

static constexpr float kHangsAbove = 4;

void PersonalParkPlayPlacement::OnCreate() {
    OnTap(_closeButton, &PersonalParkPlayPlacement::GoBack);
    OnTap(_doneButton, &PersonalParkPlayPlacement::GoBack);
    OnTap(_confirmButton, &PersonalParkPlayPlacement::Place);
    OnTap(_nextButton, &PersonalParkPlayPlacement::BeginPlacement);
    _footerPlaced->Hide();
    _busy->Hide();
    _error->Hide();
}

void PersonalParkPlayPlacement::OnOpen(const OpenScreenSignal& signal) {
    // A second signal is ignored once a card is chosen; it would start another placement on top of
    // the running one.
    if (!_cardId.empty()) return;
    _cardId = signal.CardId;
    _isFirst = _quests->CanTutorialStepStart(MainTutorialSteps::PERSONAL_PARK_PLACEMENT);
    _closeButton->Show(!_isFirst);
    BeginPlacement();
}

// The marker hangs below the node of the map's objects, not below this screen, so it has to be
// removed here.
void PersonalParkPlayPlacement::OnDestroy() {
    SetPlacing(false);
    if (_marker) _marker->Destroy();
}

// What is on the map makes way meanwhile, and the player stands aside.
void PersonalParkPlayPlacement::SetPlacing(bool placing) {
    // The exchange stores the new state and compares it with the old one. Calling this again for
    // the next garden does nothing, and opened and closed signals come in pairs.
    if (placing == std::exchange(_placing, placing)) return;
    if (placing)
        Fire(PlacementOpened{_player->Host()});
    else
        Fire(PlacementClosed{});
    Fire(FreezePlayerMovement{placing});
    if (placing) {
        _avatar = _player->PlayerContainerTransform();
        _zoom = _gestures.Get();
    }
    if (_avatar) _avatar->SetActive(!placing);
    if (_zoom) _zoom->AllowDoubleTapZoom(!placing);
}

std::vector<std::string> PersonalParkPlayPlacement::HeldCards() const {
    std::vector<std::string> uids;
    for (const Inventory::CardItemProto& card : _inventory->Held().All<Inventory::CardItemProto>())
        if (card.id() == _cardId) uids.push_back(card.uid());
    return uids;
}

// Runs for the first garden and again for each further one. The player is frozen before the wait
// for map tiles, so the position where the search starts doesn't wander off meanwhile.
Task<> PersonalParkPlayPlacement::BeginPlacement() {
    const auto cards = HeldCards();
    if (cards.empty()) co_return GoBack();
    _cardUid = cards.front();
    SetPlacing(true);
    _footerPlaced->Hide();
    _footerPlacement->Show();
    _error->Hide();
    while (_tiles->AreMapTilesLoading()) co_await NextFrame();

    // The marker of the garden before is only hidden until now. From here on there is no wait, so
    // OnUpdate can't meet a half-built marker.
    if (_marker) _marker->Destroy();
    _marker = _mapObjects->Host().AddChild("Placing");
    _grid = _marker->Create<PlacementGrid>(_player->Host().Position(), MapModels::kParkTileRadius);
    const auto spot = _grid->SearchForUnobstructedPosition();
    // Without a free spot the placement ends, except for the first garden: its test mask is
    // cleared, and the marker goes to the position that the failed search gave.
    if (!spot.success && _isFirst) _grid->SetTestMask(0);
    if (!spot.success && !_isFirst) {
        const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
        Fire(GenericConfirmationSignal{.TitleText = texts.Text("6DE65752FB6A87414141D49DA32C768A"),
                                       .DescriptionText = texts.Text("B3A1A1BDDEA814F95949E1C9B561EC58")});
        co_return GoBack();
    }
    _marker->SetPosition(spot.position);
    _marker->Add<Collider>().SetBox({16, 10, 16}, {0, 5, 0});
    // Let go over blocked ground, the marker jumps back to the last free place that the grid saw.
    _marker->Add<TransformGesture>().Completed.Add(
        *this, [this] { _marker->SetPosition(_grid->LastUnobstructedTestPosition()); });
    _marker->Add<DragMover>().normal = {0, 1, 0};
    _model = _look->Put(*_marker, _look->Model(&MapModels::ParkTile, Resource::UNSET_RESOURCE), Use::Now);
    _model->SetLocalPosition({0, kHangsAbove, 0});
}

void PersonalParkPlayPlacement::OnUpdate() {
    if (!_model || !_marker->Active()) return;
    const bool free = !_grid->WasAnyCellObstructed();
    // Off during a request too, or a second tap would send the same card again.
    _confirmButton->SetInteractable(free && !_busy->Host().Active());
    _model->Get<MeshRenderer>()->OwnMaterial().Set("_Color", free ? kWhite : Rgb(0xE0554B));
}

Task<> PersonalParkPlayPlacement::Place() {
    // Taken before the first wait, so that the request, the camera and the final signal all use
    // one spot, wherever the marker is dragged meanwhile.
    const glm::vec3 spot = _grid->LastUnobstructedTestPosition();
    const LatLng place = _map->GetLatLngFromWorld(spot);
    // Zero only when the mask was cleared for a first garden without a free spot; the server is
    // told so.
    const bool isValid = _grid->testMask;
    _busy->Show();
    _error->Hide();
    _quests->CompleteTutorialStep(MainTutorialSteps::PERSONAL_PARK_PLACE_TAPPED);
    const auto reply =
        _playerApi->PlacePersonalParkPlayTile(_cardUid, place.Latitude, place.Longitude, isValid);
    co_await reply;
    _busy->Hide();
    // A successful reply without a garden counts as a failure too. Marker and card stay as they
    // are, so the player can confirm again.
    if (!reply.Success() || reply->tile_entities().empty()) {
        _error->Show();
        co_return;
    }
    // Fetched before Celebrate, which counts the cards still held.
    co_await _inventory->RequestInventoryAndPoiCollection();
    auto garden = std::make_shared<Rpc::Entity>();
    garden->set_id(reply->tile_entities(0).id());
    *garden->mutable_personal_park_play_tile() = reply->tile_entities(0);
    _marker->SetActive(false);
    if (std::exchange(_isFirst, false))
        _quests->CompleteTutorialStep(MainTutorialSteps::PERSONAL_PARK_PLACEMENT);
    // Waited for, since Celebrate looks the garden up by its id.
    co_await _mapObjects->Show(garden);
    Fire(PlacementComplete{isValid, spot});
    co_await Celebrate(garden->id(), spot);
}

// Both arguments are taken by value: a reference could dangle after the first wait.
Task<> PersonalParkPlayPlacement::Celebrate(std::string garden, glm::vec3 spot) {
    _footerPlacement->Hide();
    _camera->MoveCameraTarget(spot, 40, 0.5f);
    co_await MapObjects::Drop(_mapObjects->Find(garden));
    Play(*_effects, JuiceVFX{.at = spot});
    _sound->PlaySfx("stg_success_trumpets");
    _sound->PlaySfx("gn_trumpet_success_start");
    co_await Seconds(1);
    // With none left, the next button and the label are hidden, and the done button remains.
    const size_t left = HeldCards().size();
    _nextButton->Show(left);
    _remaining->Show(left);
    _remaining->SetText("<b>" + std::to_string(left) + "</b> Remaining");
    _footerPlaced->Show();
}

}  // namespace Orvex
