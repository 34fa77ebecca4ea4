/*
 * Keeps the objects on the map in step with the server's stream. OnEntities queues what is told,
 * and about once a second OnUpdate expires old objects and then works through the queue, where
 * Create and Refresh lead to Show. Show looks up the kind in MapKinds, hangs the object on an
 * anchor and enters it in _objects, which the other methods search by id. The last part measures
 * these objects against the player's position for lists and logs.
 */
#include "world/objects/MapObjects.h"

#include "app/screens/ScreenSpawner.h"
#include "engine/core/Log.h"
#include "engine/motion/Tween.h"
#include "engine/text/Format.h"
#include "platform/plugin/MimeoPlugin.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/PingApi.h"
#include "runtime/Epoch.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/season/SeasonSignals.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/objects/CollectionHistory.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/Map.h"
#include "world/scene/TileMeshes.h"

namespace Orvex {

using Corvane::Platform::Mimeo::GameEntityUpdates;
using Corvane::Platform::Mimeo::GameEventType;
using Kind = NearbyMapObject::NearbyObjectType;

static constexpr float kTickSeconds = 1;
// At first everything that is told comes at once, then few new things a second.
static constexpr int kTicksWithoutLimit = 5;

void MapObjects::OnCreate() {
    _plugin->GameEntityManager->ListenTo<Rpc::Entity>(*this, &MapObjects::OnEntities);
    On(&MapObjects::OnOffset);
    On<SeasonJoined>(&MapObjects::ForceRefresh);
    Fire(ScreenScopeSignal{Host()});
    _plugin->ClearCache();  // what was told before goes to the map of another player
}

// --- What there is

MapEntity MapObjects::GetMapEntity(const std::string& id) const {
    return _plugin->GameEntityManager->Find<Rpc::Entity>(id);
}
// Null for an unknown id, and also for a known one whose anchor reference is empty.
Node* MapObjects::Find(std::string_view id) const {
    const auto found = _objects.find(id);
    return found == _objects.end() ? nullptr : found->second.anchor.Get();
}
IPoiEnterable* MapObjects::FindEnterable(std::string_view id) const {
    const Node* anchor = Find(id);
    return anchor ? anchor->GetInChildren<IPoiEnterable>(true) : nullptr;
}
// The inventory decides once it is there, by a harvest record under the same id. Until then the
// entity's own next_harvest has to do.
bool MapObjects::HasPlayerDiscoveredPoi(const Rpc::Entity& entity) const {
    return _inventory->HasInventory()
               ? _inventory->Held().Find<Inventory::HarvestedPoiProto>(entity.id()) != nullptr
               : entity.static_object().next_harvest() > 0;
}
std::unordered_set<std::string> MapObjects::GetEntitiesInView() const {
    std::unordered_set<std::string> inView;
    // Either view can be null and is then skipped. An id that is in both appears once in the set.
    for (const auto& view : {_map->PlayerMapView(), _map->TotemMapView()})
        if (view)
            for (auto& id : _plugin->GameEntityManager->FindEntities(view->MimeoMapViewId))
                inView.insert(std::move(id));
    return inView;
}
// The ids are copies, so a caller can remove objects while going through the list.
std::vector<std::string> MapObjects::All(int type, int subtype) const {
    std::vector<std::string> ids;
    for (const auto& [id, object] : _objects)
        if (object.entity->object_type_case() == type &&
            object.entity->static_object().static_type_case() == subtype)
            ids.push_back(id);
    return ids;
}

// --- The stream

void MapObjects::OnEntities(GameEntityUpdates updates) {
    // The map waits for the next tick, but the signal goes out at once and unfiltered: its
    // listeners can hear of things that aren't in _objects yet.
    _updates.insert(_updates.end(), updates.begin(), updates.end());
    Fire(GameEntityUpdateSignal{updates});
}

static bool IsPlace(const Rpc::Entity& entity) {
    return entity.has_static_object() || entity.has_personal_settlement() || entity.has_solo_settlement();
}

// Seen from far above, places keep their size on the screen, and what lies between them is out of sight.
void MapObjects::FollowZoom() {
    constexpr float kFarDistance = 500, kNoticed = 0.02f;
    // Up to a distance of 500 the size is 1, and beyond that it grows in proportion: 1000 gives 2.
    const float size = std::max(1.f, _camera->Distance() / kFarDistance);
    // Changes under 2% are ignored, which spares the loop over all objects on small camera
    // movements. From size 2 to 2.03 is 1.5% and does nothing.
    if (std::abs(size / _placeSize - 1) < kNoticed) return;
    _placeSize = size;
    _sight->SetFar(size > 1 + kNoticed);
    // Places that are made later take _placeSize in Show.
    for (const auto& [id, object] : _objects)
        if (object.anchor && IsPlace(*object.entity)) object.anchor->SetLocalScale(glm::vec3(size));
}

void MapObjects::OnUpdate() {
    FollowZoom();
    _elapsed += Loop().clock.delta;
    if (_elapsed <= kTickSeconds) return;
    // Set to 0 rather than lowered by a second, so a long frame leads to one tick and not to
    // several in a row.
    _elapsed = 0;
    ExpireEntities();
    ApplyUpdates();
}

void MapObjects::ExpireEntities() {
    // Gathered first, because Remove erases from _objects and must not do so inside the loop over
    // it. The shared pointers also keep each record, and the id passed to Remove, alive after the
    // erase.
    std::vector<MapEntity> expired;
    const auto now = uint64_t(Utils::Epoch::CurrentLong());
    // Without an end time, now < now is false and the object stays. With an end of 100 it still
    // stands at 100 and goes at 101. Kept objects are passed over.
    for (const auto& [id, object] : _objects)
        if (!object.kept && VisibleUntil(*object.entity).value_or(now) < now)
            expired.push_back(object.entity);
    for (const MapEntity& entity : expired) {
        _history->ExpireShrubGmoFromLocalHistory(*entity);
        Remove(entity->id());
    }
}

void MapObjects::ApplyUpdates() {
    if (_updates.empty()) return;
    constexpr int kCostOfOne = 50;
    // With 10 updates queued the budget is 120. At 50 for each new thing it goes to 70, 20 and
    // -30, so three are made and the rest wait for the next tick. _ticks counts only ticks that
    // found updates, so quiet seconds don't use up the start without limit.
    int budget =
        _ticks++ < kTicksWithoutLimit ? std::numeric_limits<int>::max() : 2 * int(_updates.size()) + 100;
    // Asked once for the whole pass, not for each update.
    const auto inView = GetEntitiesInView();
    while (budget > 0 && !_updates.empty()) {
        const Update update = std::move(_updates.front());
        // Taken off the queue before it is handled, so an update that fails isn't tried again.
        _updates.pop_front();
        Log::Guard("MapObjects", [&] {
            const bool leaves =
                update.UpdateType == GameEventType::Deleted || update.UpdateType == GameEventType::Hidden;
            // Leaving comes before the test of the view, since what has gone may no longer be in
            // view and would otherwise stay on the map. A kept object stays until Keep lets it go.
            if (const auto known = _objects.find(update.Guid); leaves) {
                if (known != _objects.end() && !known->second.kept) Remove(update.Guid);
            } else if (!inView.contains(update.Guid)) {
                // Ends this update alone: it is dropped, not put back, and costs nothing.
                return;
            } else if (update.UpdateType == GameEventType::Visible) {
                // Paid even if Show then refuses the thing. Removals and refreshes are free.
                budget -= kCostOfOne;
                Create(update.As<Rpc::Entity>());
            } else if (update.UpdateType == GameEventType::Updated) {
                Refresh(update.As<Rpc::Entity>());
            }
        });
    }
}

// The player's own settlements stand while they are there: only the player moves them.
void MapObjects::Create(const MapEntity& entity) {
    const bool own = entity->has_personal_settlement() || entity->has_solo_settlement();
    // Other kinds are made anew even when they already stand, as Show begins by removing the old
    // one.
    if (own && Find(entity->id())) return;
    Show(entity);
}

void MapObjects::Refresh(const MapEntity& entity) {
    const auto known = _objects.find(entity->id());
    // An update can be the first that the map hears of a thing, for instance when its earlier one
    // was dropped as out of view.
    if (known == _objects.end()) return Create(entity);
    // An NPC object whose npc_id has become empty leaves the map; Shows refuses such a record too.
    if (entity->has_npc_object() && entity->npc_object().npc_id().empty()) return Remove(entity->id());
    // Other kinds keep the record they were made with.
    if (!entity->has_static_object()) return;
    // The object and its nearby part each hold a pointer to the record, so both have to change
    // together.
    known->second.entity = known->second.nearby.MapEntity = entity;
    using Response = ResponseTo<Method::GET_MAP_OBJECT_BY_ID>;
    // Nothing was asked of the server here, so the reply that goes along is an empty one.
    Fire(StaticMapEntityUpdated{entity, entity, Response(Rpc::GetMapObjectByIdResponseProto())});
}

bool MapObjects::Shows(const Rpc::Entity& entity) {
    // While the feature is off, an invalid placement is shown like a valid one.
    const auto refunded = [&](bool valid) {
        return !valid &&
               _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::INVALID_PLACEMENT_REFUND);
    };
    const auto now = uint64_t(Utils::Epoch::CurrentLong());
    // Kinds without an end time get now + 1 and pass. Here an end of 100 is refused at 100
    // already, while ExpireEntities lets a standing object last through that second.
    if (VisibleUntil(entity).value_or(now + 1) <= now) return false;
    if (entity.has_npc_object() && entity.npc_object().npc_id().empty()) return false;
    if (_history->IsShrubCollectionInLocalHistory(entity)) {
        const char* what = entity.has_scroll_object() ? "Shrub/Scroll"
                           : entity.has_card_object() ? "Shrub/Card"
                                                      : "Resource Bundle";
        Log::Warning(std::string(what) + " not spawned >> exists in local collection");
        return false;
    }
    if (entity.has_solo_settlement()) return !refunded(entity.solo_settlement().solo_settlement().is_valid());
    if (entity.has_personal_park_play_tile() && refunded(entity.personal_park_play_tile().is_valid())) {
        // Asking has an effect here: a refused park tile is also announced, so Shows should be
        // called once for each attempt.
        Fire(SpawnedInvalidPlacement{true});
        return false;
    }
    return true;
}

// The record is taken by value because the coroutine can outlive the caller's reference.
Task<> MapObjects::Show(MapEntity entity, std::optional<LatLng> elsewhere) {
    // Comes before the checks, so an entity that is refused below also loses what stood there
    // under its id.
    Remove(entity->id());
    // The pointer leads into the table of MapKinds and is used only before the first wait, as the
    // table may grow in the meantime.
    const MapKind* kind = _kinds->Find(*entity);
    if (!kind && entity->object_type_case() && !entity->has_totem_object())
        Log::Info("MapObjects::CreateEntityOnMap - Unknown Entity: " +
                  std::to_string(entity->object_type_case()));
    // The order matters: Shows can log and fire signals, so it isn't asked for a kind that has no
    // row.
    if (!kind || !Shows(*entity) || (kind->shows && !kind->shows(*entity))) co_return;
    Ref<Node> anchor = Host().AddChild(entity->id());
    anchor->SetPosition(_map->LocationToGlobalMapPosition(elsewhere ? *elsewhere : PlaceOf(*entity)));
    auto& sight = anchor->Add<HideWhenPOIOpens>();
    if (IsPlace(*entity))
        anchor->SetLocalScale(glm::vec3(_placeSize));
    else
        sight.minds |= kFar;
    // Entered before it is made, so that Find and Remove already work on it during the making.
    // kept starts as false, so Keep has to be called after Show, not before.
    _objects.insert_or_assign(entity->id(), Object{entity, NearbyMapObject(entity), anchor});
    // It is dropped with the anchor: whoever waits for this goes on all the same.
    Task<bool> making = kind->make(*anchor, entity);
    while (making.Running()) co_await NextFrame();
    // Stays false if the making was cut short or failed, and then the object is removed below.
    bool made = false;
    Log::Guard("what shows " + entity->id(), [&] { made = making.Done() && making.Take(); });
    // During the wait the object may have been removed, or shown again under the same id.
    // Comparing the anchors keeps this older call from removing the newer object.
    if (!anchor || Find(entity->id()) != anchor.Get()) co_return;
    made ? _kinds->MakeBeside(*anchor, entity) : Remove(entity->id());
}

void MapObjects::Remove(std::string_view id) {
    const auto found = _objects.find(id);
    if (found == _objects.end()) return;
    // Copied because the erase invalidates found. The entry goes first, so whatever runs during
    // Destroy no longer finds the object. id may be a view of the erased key, as in ForceRefresh,
    // and must not be read after the erase.
    const Ref<Node> anchor = found->second.anchor;
    _objects.erase(found);
    if (anchor) anchor->Destroy();
}

Task<> MapObjects::Drop(Ref<Node> anchor, float delay) {
    if (!anchor) co_return;
    constexpr float kHeight = 50;
    const auto place = [anchor](float height) {
        // Moves the children and not the anchor, whose position is the place on the map. An offset
        // that a direct child had is overwritten.
        for (Node* child : anchor->Children()) child->SetLocalPosition({0, height, 0});
    };
    // If a tween is already running on the anchor, this call doesn't start another and just waits
    // for it to end.
    if (!AnyTweensOf(anchor.Get())) {
        // Lifted at once, so that it doesn't stand on the ground during the delay.
        place(kHeight);
        Animate(*anchor, kHeight, 0.f, 1, place).SetEase(Ease::OutBounce).SetDelay(delay);
    }
    while (anchor && AnyTweensOf(anchor.Get())) co_await NextFrame();
}

void MapObjects::Keep(std::string_view id, bool keep) {
    const auto found = _objects.find(id);
    if (found == _objects.end()) return;
    found->second.kept = keep;
    // The server may have taken it away while it was kept. The plugin then no longer knows the id,
    // and the removal is made up for here.
    if (!keep && !GetMapEntity(std::string(id))) Remove(id);
}

void MapObjects::OnOffset(const RefreshMapOffset& signal) {
    // Multiplied in double and only then narrowed to float. The shift applies to all children of
    // the host, so anything else put under it moves along.
    const auto by = glm::vec3(signal.Diff() * double(kMapScale));
    for (Node* anchor : Host().Children()) anchor->SetLocalPosition(anchor->LocalPosition() + by);
}

void MapObjects::ForceRefresh() {
    while (!_objects.empty()) Remove(_objects.begin()->first);
    // Old updates must not be applied to the emptied map. With _ticks at 0 the next five ticks
    // with updates again have no limit.
    _updates.clear();
    _ticks = 0;
    _inventory->RequestInventoryAndPoiCollection(true);
    _plugin->ClearCache();
}

// --- What is near

void MapObjects::Measure(NearbyMapObject& nearby) const {
    // Works on the object it is given, which needn't be on the map: AskServerForSettlement passes
    // one of its own.
    const auto& at = _player->CurrentLocation();
    nearby.Update({at.LatitudeDeg, at.LongitudeDeg}, _player->CurrentHeading(), [&](const std::string& id) {
        return _inventory->Held().Find<Inventory::HarvestedPoiProto>(id) != nullptr;
    });
}

static void Tell(std::string_view what, const NearbyMapObject& settlement) {
    Log::Info(Format(Culture::Invariant(), "{0}{1}: {2} {3}", what, settlement.Title(),
                     settlement.BearingToDirection(true, false), settlement.Distance));
}

std::vector<NearbyMapObject> MapObjects::QueryNearbySettlements() {
    std::vector<NearbyMapObject> settlements;
    for (auto& [id, object] : _objects) {
        if (object.nearby.Type != Kind::Settlement) continue;
        // Measured in place before the copy, so the stored object and the caller's list hold the
        // same distance.
        Measure(object.nearby);
        settlements.push_back(object.nearby);
    }
    // Settlements at the same distance keep their order in _objects.
    std::ranges::stable_sort(settlements, {}, &NearbyMapObject::Distance);
    for (const auto& settlement : settlements) Tell("", settlement);
    return settlements;
}

std::optional<NearbyMapObject> MapObjects::QueryNearbySettlement() {
    auto settlements = QueryNearbySettlements();
    if (settlements.empty()) {
        // This isn't waited for: the caller gets nothing now, and the server's answer goes to the
        // log alone.
        AskServerForSettlement();
        return std::nullopt;
    }
    Tell("Local Nearby: ", settlements[0]);
    return std::move(settlements[0]);
}

Task<> MapObjects::AskServerForSettlement() {
    Log::Info("Checking w server");
    const auto reply = co_await _pingApi->GetNearestSettlement();
    // A failed call and a reply without a settlement both end here quietly.
    if (!reply.Success() || !reply->has_nearest_settlement()) co_return;
    NearbyMapObject settlement(reply->nearest_settlement());
    Measure(settlement);
    Tell("Server Nearby: ", settlement);
}

// Near means on the map: no distance is checked and nothing is measured, so Distance is as of the
// last Measure. The pointer must not be used after the object is removed.
const NearbyMapObject* MapObjects::IsNpcNearby(std::string_view npcId) const {
    for (const auto& [id, object] : _objects)
        if (object.nearby.Type == Kind::Npc && object.entity->npc_object().npc_id() == npcId)
            return &object.nearby;
    return nullptr;
}

bool MapObjects::UpdateNearbyEntity(std::string_view id) {
    const auto found = _objects.find(id);
    if (found == _objects.end()) return false;
    Measure(found->second.nearby);
    return true;
}

void MapObjects::ProcessNearbyMapObjects(bool outputLogging) {
    // Measuring can change a type to Undiscovered, so it is finished for all objects before any
    // are counted.
    for (auto& [id, object] : _objects) Measure(object.nearby);
    if (!outputLogging) return;
    for (const auto& [id, object] : _objects)
        if (object.nearby.Type == Kind::Npc) Log::Info(object.nearby.ToString());
    double from = 0;
    // The bands don't overlap: 120 m counts in the summary for 150 and in no other, and 500 m or
    // more counts in none.
    for (const double to : {100., 150., 500.}) {
        // Reading a kind that wasn't counted adds it with 0, so each line of the summary has a
        // number.
        std::map<Kind, int> counts;
        for (const auto& [id, object] : _objects)
            if (object.nearby.Distance >= from && object.nearby.Distance < to) ++counts[object.nearby.Type];
        Log::Info(Format(Culture::Invariant(),
                         "<b>{0}m Summary</b>\r\nUndiscovered: {1}\r\nSettlements: {2}\r\nResource Centers: "
                         "{3}\r\nNPCs: {4}\r\nScrolls: {5}\r\nTreasure Maps: {6}\r\n",
                         to, counts[Kind::Undiscovered], counts[Kind::Settlement],
                         counts[Kind::ResourceCenter], counts[Kind::Npc], counts[Kind::Scroll],
                         counts[Kind::TreasureMap]));
        from = to;
    }
}

}  // namespace Orvex
