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
#include "runtime/media/SoundManager.h"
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
#include "world/objects/HideWhenPOIOpens.h"
#include "world/objects/MapLook.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/placing/PlacementGrid.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"

namespace Orvex {

static constexpr float kHangsAbove = 4;

struct MapPlacement::Kind {
    const char *screen, *card;
    const char* id;  // of the only one that there is
    float radius;
    uint32_t ground;
    Mesh (*body)();
    const char *lesson, *question, *success;
    bool isFirstOneADuty;  // it can't be put off then, and may stand anywhere if there is no free spot
    Task<MapEntity> (MapPlacement::*place)(Point, bool);
};

using namespace MapModels;
const MapPlacement::Kind MapPlacement::kKinds[] = {
    {"PlacePersonalParkPlayTile", PersonalParkPlayCardId, "", kParkTileRadius, 0, nullptr,
     MainTutorialSteps::PERSONAL_PARK_PLACEMENT, "Where shall it grow?", "It grows!", true,
     &MapPlacement::PlaceGarden},
    {"PlaceGoldenSettlement", PersonalSettlementCardId, kPersonalSettlement, kPlaceRadius, 0xF2C95C,
     &HomeTown, MainTutorialSteps::GOLDEN_SETTLEMENT_PLACEMENT, "Where shall your hometown stand?",
     "Your hometown stands!", false, &MapPlacement::PlaceHometown},
    {"PlaceSoloSettlement", SoloSettlementCardId, kSoloSettlement, kPlaceRadius, 0xCFE3B4, &Camp,
     MainTutorialSteps::SOLO_SETTLEMENT_PLACEMENT, "Where shall your settlement stand?",
     "Your settlement stands!", true, &MapPlacement::PlaceSolo}};
static const ShownBy<MapPlacement> kGarden{"PlacePersonalParkPlayTile"}, kHometown{"PlaceGoldenSettlement"},
    kSolo{"PlaceSoloSettlement"};

const MapPlacement::Kind* MapPlacement::KindOf(std::string_view card) {
    const auto kind = std::ranges::find(kKinds, card, &Kind::card);
    return kind == std::end(kKinds) ? nullptr : kind;
}

void CardsForTheMap::OnCreate() {
    On<DevCardTappedSignal<CardUse::Place>>([this](const DevCardTappedSignal<CardUse::Place>& signal) {
        const std::string& card = signal.TappedCardProto.id();
        if (const auto* kind = MapPlacement::KindOf(card))
            Fire(OpenScreenSignal{.Screen = kind->screen, .CardId = card});
    });
}

void MapPlacement::OnCreate() {
    OnTap(_closeButton, &MapPlacement::GoBack);
    OnTap(_doneButton, &MapPlacement::GoBack);
    OnTap(_confirmButton, &MapPlacement::Place);
    OnTap(_nextButton, &MapPlacement::BeginPlacement);
    _footerPlaced->Hide();
    _busy->Hide();
    _error->Hide();
}

void MapPlacement::OnOpen(const OpenScreenSignal& signal) {
    if (_kind) return;
    _kind = KindOf(signal.CardId);
    if (!_kind) return GoBack();
    _isFirst = _kind->isFirstOneADuty && _quests->CanTutorialStepStart(_kind->lesson, true);
    _closeButton->Show(!_isFirst);
    _question->SetTextKey(_kind->question);
    _success->SetTextKey(_kind->success);
    _before = _mapObjects->Find(_kind->id);
    if (_before) _before->Get<HideWhenPOIOpens>()->Hide();
    BeginPlacement();
}

void MapPlacement::OnDestroy() {
    SetPlacing(false);
    if (_marker) _marker->Destroy();
    if (_before) _before->Get<HideWhenPOIOpens>()->Show();
}

// What is on the map makes way meanwhile, and the player stands aside.
void MapPlacement::SetPlacing(bool placing) {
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

std::vector<std::string> MapPlacement::HeldCards() const {
    std::vector<std::string> uids;
    for (const Inventory::CardItemProto& card : _inventory->Held().All<Inventory::CardItemProto>())
        if (card.id() == _kind->card) uids.push_back(card.uid());
    return uids;
}

Task<> MapPlacement::BeginPlacement() {
    const auto cards = HeldCards();
    if (cards.empty()) co_return GoBack();
    _cardUid = cards.front();
    SetPlacing(true);
    _footerPlaced->Hide();
    _footerPlacement->Show();
    _error->Hide();
    while (_tiles->AreMapTilesLoading()) co_await NextFrame();

    if (_marker) _marker->Destroy();
    _marker = _mapObjects->Host().AddChild("Placing");
    _grid = _marker->Create<PlacementGrid>(_player->Host().Position(), _kind->radius);
    const auto spot = _grid->SearchForUnobstructedPosition();
    if (!spot.success && _isFirst) _grid->SetTestMask(0);
    if (!spot.success && !_isFirst) {
        const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
        Fire(GenericConfirmationSignal{.TitleText = texts.Text("6DE65752FB6A87414141D49DA32C768A"),
                                       .DescriptionText = texts.Text("B3A1A1BDDEA814F95949E1C9B561EC58")});
        co_return GoBack();
    }
    Carry(spot.position);
}

void MapPlacement::Carry(const glm::vec3& spot) {
    _marker->SetPosition(spot);
    _marker->Add<Collider>().SetBox({16, 10, 16}, {0, 5, 0});
    _marker->Add<TransformGesture>().Completed.Add(
        *this, [this] { _marker->SetPosition(_grid->LastUnobstructedTestPosition()); });
    _marker->Add<DragMover>().normal = {0, 1, 0};
    const auto tile = _kind->body ? _look->Model(&Tile, _kind->ground, kPlaceRadius)
                                  : _look->Model(&ParkTile, Resource::UNSET_RESOURCE);
    _model = _look->Put(*_marker, tile, Use::Now);
    _model->SetLocalPosition({0, kHangsAbove, 0});
    if (!_kind->body) return;
    const int faction = std::clamp(int(Scope().Get<IPlayerApi>().PlayerFaction()), 0, 3);
    _look->Put(*_model, _look->Model(_kind->body), Use::Now, faction).SetLocalPosition({0, kTileHeight, 0});
}

void MapPlacement::OnUpdate() {
    if (!_model || !_marker->Active()) return;
    const bool free = !_grid->WasAnyCellObstructed();
    _confirmButton->SetInteractable(free && !_busy->Host().Active());
    _model->Get<MeshRenderer>()->OwnMaterial().Set("_Color", free ? kWhite : Rgb(0xE0554B));
}

Task<MapEntity> MapPlacement::PlaceGarden(Point place, bool isValid) {
    _quests->CompleteTutorialStep(MainTutorialSteps::PERSONAL_PARK_PLACE_TAPPED);
    const auto reply =
        _playerApi->PlacePersonalParkPlayTile(_cardUid, place.Latitude, place.Longitude, isValid);
    co_await reply;
    if (!reply.Success() || reply->tile_entities().empty()) co_return nullptr;
    auto garden = std::make_shared<Rpc::Entity>();
    garden->set_id(reply->tile_entities(0).id());
    *garden->mutable_personal_park_play_tile() = reply->tile_entities(0);
    co_return garden;
}

static void SetPoint(Coordinates::Point& point, LatLng place) {
    point.set_lat_degrees(place.Latitude);
    point.set_lon_degrees(place.Longitude);
}

Task<MapEntity> MapPlacement::PlaceHometown(Point place, bool) {
    const auto reply = _playerApi->PlacePersonalSettlement(_cardUid, place.Latitude, place.Longitude);
    co_await reply;
    if (!reply.Success()) co_return nullptr;
    _telemetry->RecordLevel<BuildHometownTelemetryProto>();
    _quests->CompleteTutorialStep("HOMETOWN_PLACEMENT");
    if (_quests->CanTutorialStepStart(_kind->lesson)) {
        _quests->CompleteTutorialStep(_kind->lesson);
        using namespace MainTutorialSteps;
        for (const char* next : {GOLDEN_SETTLEMENT_INTERNAL, GOLDEN_SETTLEMENT_BUILD, GOLDEN_SETTLEMENT_GROW,
                                 GOLDEN_SETTLEMENT_INTERNAL_INTRO})
            _quests->StartTutorialStep(next);
    }
    auto town = std::make_shared<Rpc::Entity>();
    town->set_id(kPersonalSettlement);
    SetPoint(*town->mutable_personal_settlement()->mutable_point(), place);
    *town->mutable_personal_settlement()->mutable_personal_settlement() = reply->personal_settlement();
    co_return town;
}

Task<MapEntity> MapPlacement::PlaceSolo(Point place, bool isValid) {
    const auto reply = _playerApi->PlaceSoloSettlement(_cardUid, place.Latitude, place.Longitude, isValid);
    co_await reply;
    if (!reply.Success()) co_return nullptr;
    auto settlement = std::make_shared<Rpc::Entity>();
    settlement->set_id(kSoloSettlement);
    SetPoint(*settlement->mutable_solo_settlement()->mutable_point(), place);
    *settlement->mutable_solo_settlement()->mutable_solo_settlement() = reply->solo_settlement();
    co_return settlement;
}

Task<> MapPlacement::Place() {
    const glm::vec3 spot = _grid->LastUnobstructedTestPosition();
    const bool isValid = _grid->testMask;
    _busy->Show();
    _error->Hide();
    _closeButton->SetInteractable(false);
    Task<MapEntity> asking = (this->*_kind->place)(_map->GetLatLngFromWorld(spot), isValid);
    const MapEntity placed = co_await asking;
    _busy->Hide();
    _closeButton->SetInteractable(true);
    if (!placed) {
        _error->Show();
        co_return;
    }
    co_await _inventory->RequestInventoryAndPoiCollection();
    _marker->SetActive(false);
    if (std::exchange(_isFirst, false)) _quests->CompleteTutorialStep(_kind->lesson);
    co_await _mapObjects->Show(placed);
    Fire(PlacementComplete{isValid, spot});
    co_await Celebrate(placed->id(), spot);
}

Task<> MapPlacement::Celebrate(std::string id, glm::vec3 spot) {
    _footerPlacement->Hide();
    _camera->MoveCameraTarget(spot, _kind->body ? 65 : 40, 0.5f);
    co_await MapObjects::Drop(_mapObjects->Find(id));
    Play(*_effects, JuiceVFX{.at = spot});
    _sound->PlaySfx("stg_success_trumpets");
    _sound->PlaySfx("gn_trumpet_success_start");
    co_await Seconds(1);
    const size_t left = _kind->body ? 0 : HeldCards().size();
    _nextButton->Show(left);
    _remaining->Show(left);
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    _remaining->SetText(texts.Format("<b>{0}</b> Remaining", left));
    _footerPlaced->Show();
}

}  // namespace Orvex
