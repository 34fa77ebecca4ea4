/*
 * Runs a find on the map from its placing to its removal. FindPlace waits for the tiles, moves it
 * to free ground and sets it to Hidden; OnUpdate then switches between Hidden and Uncollected by
 * the player's distance. A tap or ForceTap leads to Use, which first reveals a treasure map or
 * else starts Collect. During Collecting and Collected the distance checks rest, so the model
 * stays while the server answers and the rewards fly. A failed request returns it to Uncollected,
 * and a find that is gone leaves without rewards.
 */
#include "world/objects/pickups/MapPickup.h"

#include "app/screens/ScreenEntry.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/ScreenSignals.h"
#include "app/screens/TapLimiter.h"
#include "economy/EconomySignals.h"
#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Gestures.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/data/Layers.h"
#include "runtime/math/PlacementUtil.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/effects/JuiceVacuum.h"
#include "world/looks/MapLook.h"
#include "world/objects/CollectionHistory.h"
#include "world/objects/MapObjects.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/WorldRewards.h"
#include "world/objects/pickups/HarvestShrub.h"
#include "world/scene/GPSProvider.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"

namespace Orvex {

static constexpr float kHangsAbove = 1.6f;  // the ground

void MapPickup::OnCreate() {
    // Added to the flags already there. A parent with this component is required, as the result is
    // used unchecked.
    Host().GetInParents<HideWhenPOIOpens>()->minds |= kPlacing | kTotemMode | kMiniGame;
    Host().Add<Collider>().SetBox({7, 8, 7}, {0, 4, 0});
    Host().Add<TapGesture>().Tapped.Add(*this, &MapPickup::OnTapped);
    // A scout that asks later would have missed the first announcement, so visible finds repeat
    // it.
    On<BoostScoutRequestTargetLocations>([this] {
        if (_state == State::Uncollected) Announce();
    });
    FindPlace();
}

// Streets and water come with the tiles.
Task<> MapPickup::FindPlace() {
    while (_tiles->AreMapTilesLoading() || _mapObjects->IsUpdatingEntities()) co_await NextFrame();
    constexpr float kRoom = 3, kGrid = 1, kMostSqrDistance = 900;
    // The masks are joined, so a hit on any of these three layers makes a spot count as taken.
    const int taken = Physics::Mask(Layers::InvalidPlacementTerrain) |
                      Physics::Mask(Layers::InvalidPlacementObject) | Physics::Mask(Layers::StreetColliders);
    const auto found = PlacementUtil::SearchForUnobstructedPosition(*_physics, Host().Position(), kRoom,
                                                                    kGrid, kMostSqrDistance, taken, false, 2);
    // Without a free spot the find is given up rather than left on a street or in water.
    if (!found.success) {
        _mapObjects->Remove(_entity->id());
        co_return;
    }
    Host().SetPosition(found.position);
    Host().SetLocalRotation(FromEuler({0, float(OrvRandom::Range(0, 360)), 0}));
    // From here on OnUpdate may let it appear; before this, its position wasn't final.
    _state = State::Hidden;
}

float MapPickup::SqrDistanceToPlayer() const {
    // Height is left out: a difference of (3, 10, 4) gives 9 + 16 = 25. Callers compare squares,
    // which saves the root.
    const glm::vec3 way = (_player->CheapGetPosition() - Host().Position()) * glm::vec3(1, 0, 1);
    return glm::dot(way, way);
}

void MapPickup::OnUpdate() {
    if (_state != State::Hidden && _state != State::Uncollected) return;
    if (_body) _body->SetLocalRotation(_body->LocalRotation() * FromEuler({0, 25 * Loop().clock.delta, 0}));
    if (Loop().clock.gameTime < _nextCheck) return;
    // The random gap spreads the distance checks of many finds over different frames.
    _nextCheck = Loop().clock.gameTime + OrvRandom::Range(0.1f, 0.3f);

    // The limits differ so that a find at the edge doesn't flicker. With a range of 50 scene
    // units, near is 60: it appears below 60 and disappears beyond 120, since 4 times the square
    // is twice the distance. The hint needs about 57, the root of 0.9 times 60.
    const float near = _map->MetersToSceneUnits(_gps->InteractionRange()) * 1.2f, sqrNear = near * near,
                sqrDistance = SqrDistanceToPlayer();
    if (_state == State::Uncollected && sqrDistance > 4 * sqrNear) return Disappear();
    if (_state == State::Hidden && sqrDistance < sqrNear &&
        _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SHRUBS))
        return Appear();
    Hint(_state == State::Uncollected && sqrDistance < 0.9f * sqrNear);
}

std::shared_ptr<Mesh> MapPickup::GetModel() const {
    using namespace MapModels;
    switch (_entity->object_type_case()) {
        case Rpc::Entity::kScrollObject:
            return _look->Model(&Scroll);
        case Rpc::Entity::kCardObject:
            return _look->Model(&MapModels::Card);
        case Rpc::Entity::kResourceObject: {
            // Indexed by the distance from LUMBER_SHRUB, so the order must match that of the shrub
            // types. Lower types are handled before the lookup, as they would give a negative
            // index.
            constexpr Resource::ResourceType kInside[] = {Resource::LUMBER, Resource::GRAIN, Resource::BRICK,
                                                          Resource::WOOL, Resource::ORE};
            const auto& bundle = _entity->resource_object();
            if (bundle.type() == Gmt::CARD) return _look->Model(&Cards, _harvest->PotentialCards(*_entity));
            if (bundle.type() < Gmt::LUMBER_SHRUB) return _look->Model(&Scroll);
            return _look->Model(&Bundle, kInside[bundle.type() - Gmt::LUMBER_SHRUB],
                                std::clamp(bundle.level(), 1, 3));
        }
        default:
            // A treasure map looks like a plain shrub until its first use reveals it; types
            // without a model of their own share this look.
            return _isRevealed ? _look->Model(&TreasureMap) : _look->Model(&Shrub);
    }
}

// Goes by the look, not the type, so a treasure map not yet revealed counts as a shrub. The
// comparison relies on the look handing out the same mesh for the same model.
bool MapPickup::IsShrub() const { return GetModel() == _look->Model(&MapModels::Shrub); }

void MapPickup::ShowModel(std::shared_ptr<Mesh> model) {
    // The old body goes at once, as revealing a treasure map puts the new one in the same spot.
    if (_body) _body->DestroyNow();
    _body = _look->Put(Host(), std::move(model), Use::Now);
    _body->SetLocalPosition({0, kHangsAbove, 0});
    _body->SetLocalScale(glm::vec3(0.01f));
    // The vacuum is created when the growing ends, so a find collected sooner has none and Collect
    // must check for it.
    _pop = Scale(*_body, glm::vec3(1), 0.6f).SetEase(Ease::OutBack).OnComplete([this] {
        _juice = _body->Create<JuiceVacuum>(4);
        _juice->Host().SetLocalPosition({0, 3, 0});
    });
}

void MapPickup::Appear() {
    _state = State::Uncollected;
    ShowModel(GetModel());
    _sound->PlaySfx("wm_bush_of_giving_appearing");
    // One buzz per find, however often it comes back into range. The flag is used up even when the
    // setting is off.
    if (!std::exchange(_hasVibrated, true) && _settings->GetInt("Vibration", 1) == 1) _device->Vibrate();
    Announce();
}

void MapPickup::Disappear() {
    _state = State::Hidden;
    _hand.reset();
    _pop = Scale(*_body, glm::vec3(0.01f), 0.5f).OnComplete([this] { _body->Destroy(); });
}

void MapPickup::Announce() {
    // Bundles stay unannounced while the resource inventory is full; other finds are announced
    // regardless.
    if (!_entity->has_resource_object())
        Fire(ShrubSpawned{*this});
    else if (!_inventoryManager->ResourceCardsFull())
        Fire(ResourceBundleSpawned{*this});
}

// In the old story only a shrub has one.
bool MapPickup::IsLessonDue() const {
    return _quests->CanTutorialStepStart(MainTutorialSteps::COLLECT_SHRUB) ||
           (_quests->CanTutorialStepStart(kFirstShrub, MainQuestVersion::Old) && IsShrub());
}

void MapPickup::Hint(bool near) {
    const bool isInSight = Scope().Get<ScreenHistoryManager>().CurrentScreenId() == kWorldView;
    const bool wanted = near && isInSight && !Tutorial::IsRunning() && IsLessonDue();
    // A hand already there is kept, since this runs at each distance check and would otherwise
    // start it afresh.
    if (!wanted)
        _hand.reset();
    else if (!_hand)
        _hand = _modules->Hand(*_body, 1, TutorialHand::kHint);
}

// --- Taking it along

void MapPickup::OnTapped() {
    const HudState hud = ScreenEntry::Of(Scope().Get<ScreenHistoryManager>().CurrentScreenId()).hud;
    const bool isInSight = IsOnMap(hud) || hud == HudState::QuestStatus;  // beside its sheet
    // TakeTap comes last, so a tap that is ignored for another reason doesn't use up the limiter.
    if (_state != State::Uncollected || !isInSight || !_taps->TakeTap()) return;
    if (!_entity->has_resource_object()) _telemetry->RecordFirst<TappedFirstShrubTelemetryProto>();
    // With no listener for the lesson, the tap goes on to ordinary collecting instead of being
    // lost.
    if (IsShrub() && IsLessonDue() && IsHeard<ShrubTutorialDue>(*this)) {
        _hand.reset();
        return Fire(ShrubTutorialDue{*this});
    }
    if (_harvest->HasRoom(*_entity))
        Use();
    else
        Fire(kIapShopDetail.With({HarvestShrub::RoomOffer(*_entity)}));
}

void MapPickup::ForceTap() {
    // Skips the checks of screen, tap limiter and lesson, but not those of state and room; without
    // room nothing happens, not even an offer.
    if (_state == State::Uncollected && IsLive() && _harvest->HasRoom(*_entity)) Use();
}

void MapPickup::Use() {
    _hand.reset();
    _sound->PlaySfx("wm_bush_of_giving_interaction");
    // A treasure map takes two uses: the first changes the model, the second collects it. For
    // other finds the flag isn't touched.
    if (_entity->has_treasure_map() && !std::exchange(_isRevealed, true))
        ShowModel(GetModel());
    else
        Collect();
}

// While it is asked for, nobody else takes it off the map.
Task<> MapPickup::Collect() {
    // Set before the first wait, so a second tap can't send another request.
    _state = State::Collecting;
    _mapObjects->Keep(_entity->id(), true);
    PunchScale(*_body, glm::vec3(0.25f), 0.5f);
    Task<HarvestResponse> asking = _harvest->Harvest(_entity);
    while (asking.Running()) co_await NextFrame();
    // Starts out as a failure and stays one unless Take delivers an answer, so an error ends in
    // the retry branch below.
    HarvestResponse response;
    Log::Guard("a find", [&] { response = asking.Take(); });
    if (response.IsGone) {
        _state = State::Collected;
        // A find that is gone is recorded like a collected one, though it brings no rewards.
        _history->RecordShrubCollection(*PointOf(*_entity));
        co_return co_await Leave();
    }
    if (response.Code != ShrubResponseCode::Success) {
        // The find can be tapped again, and the hold on its map entry is released. A full
        // inventory also brings up the matching offer.
        _state = State::Uncollected;
        _mapObjects->Keep(_entity->id(), false);
        if (response.Code == ShrubResponseCode::InventoryFull)
            Fire(kIapShopDetail.With({HarvestShrub::RoomOffer(*_entity)}));
        co_return;
    }
    _state = State::Collected;
    _history->RecordShrubCollection(*PointOf(*_entity));
    if (_quests->CanTutorialStepStart(MainTutorialSteps::COLLECT_SHRUB))
        _quests->CompleteTutorialStep(MainTutorialSteps::COLLECT_SHRUB);
    if (_juice) _juice->Burst();
    // The rewards start from the body's position, so this comes before Leave shrinks it.
    if (response.Rewards) _rewards->Fly(_body->Position(), *response.Rewards);
    co_await Leave();
}

Task<> MapPickup::Leave() {
    co_await PunchPosition(*_body, {0, 3, 0}, 0.5f);
    co_await Scale(*_body, glm::vec3(0.01f), 0.5f);
    // Last, because the hop and the shrinking still need the body; together they take a second.
    _mapObjects->Remove(_entity->id());
}

}  // namespace Orvex
