/*
 * Stands a person from a map entity in the scene and turns the player's distance and taps into
 * appearing, quest signs and an open store. Make loads the catalogue before it creates the
 * component, because later steps dereference the person's record. FindPlace then looks for free
 * ground, and until it succeeds OnUpdate does nothing. After that OnUpdate compares distances each
 * frame and polls the quest state every two seconds. Tap sets _storeIsOpen and fires the signals
 * that open the store; NPCStoreClosed leads to CloseStore, which clears it.
 */
#include "quests/people/WorldViewNPC.h"

#include "app/screens/ScreenSignals.h"
#include "app/screens/TapLimiter.h"
#include "engine/core/Euler.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "engine/physics/Collider.h"
#include "engine/render/Shapes.h"
#include "engine/text/Format.h"
#include "engine/ui/Gestures.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "quests/QuestSignals.h"
#include "runtime/data/Layers.h"
#include "runtime/math/MathExt.h"
#include "runtime/math/PlacementUtil.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CurrencyApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerProfileManager.h"
#include "world/WorldSignals.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/looks/MapLook.h"
#include "world/objects/MapObjects.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"

namespace Orvex {

using State = NpcQuestState;

// Above whoever has something to say: "!" for a new quest, a heart for one among friends, a tick for one that
// is done. It is pale while they wait.
enum SignKind { New, Friendly, Waiting, Done };
// A state that isn't listed has no sign; CheckQuestStatus relies on the search failing for it.
static constexpr std::pair<State, SignKind> kSigns[] = {
    {State::QuestAvailable, New},    {State::FriendshipAvailable, Friendly},
    {State::QuestAccepted, Waiting}, {State::FriendshipAccepted, Waiting},
    {State::QuestReturn, Done},      {State::FriendshipReturn, Done}};

static Mesh Sign(int kind) {
    Mesh sign;
    // Paints a part, turns it about the z axis by degrees, then moves it into place.
    const auto put = [&](Mesh part, uint32_t color, glm::vec3 at, float turn = 0) {
        sign.Add(part.Paint(Rgb(color)),
                 glm::translate(glm::mat4(1), at) * glm::mat4_cast(FromEuler({0, 0, turn})));
    };
    if (kind == New) {
        put(Shapes::Box({0.9f, 2.2f, 0.9f}), 0xf7be3a, {0, 2, 0});
        put(Shapes::Box({0.9f, 0.8f, 0.9f}), 0xf7be3a, {0, 0, 0});
    } else if (kind == Friendly) {
        // A box on its corner makes the point of the heart and two spheres its lobes. Half the
        // diagonal of 1.8 is about 1.27, so from a centre at 1.2 the tip ends close to 0.
        put(Shapes::Box({1.8f, 1.8f, 0.9f}), 0xe0574f, {0, 1.2f, 0}, 45);
        for (const float side : {-0.65f, 0.65f}) put(Shapes::Sphere(0.95f, 10), 0xe0574f, {side, 1.85f, 0});
    } else {
        // Waiting and Done share the tick and differ only in colour.
        const uint32_t color = kind == Done ? 0x2fb573 : 0xc9d3da;
        put(Shapes::Box({0.8f, 1.9f, 0.8f}), color, {-0.75f, 0.7f, 0}, 45);
        put(Shapes::Box({0.8f, 3.6f, 0.8f}), color, {0.7f, 1.2f, 0}, -40);
    }
    return sign;
}

// What they stand on tells how rare they are.
static Mesh Foot(int rarity) {
    constexpr uint32_t kRarities[] = {0x9c9cb4, 0x3e845e, 0x316887, 0x69447e, 0xcc7528};
    Mesh foot = Shapes::Cylinder(3.1f, 0.7f, 20);
    foot.Paint(Rgb(0xfdf3dc));
    Mesh middle = Shapes::Cylinder(2.6f, 0.95f, 20);
    // The clamp keeps the index inside the five colours: a rarity of 7 takes the last, a negative
    // one the first. This disc is narrower but taller than the foot, so it shows inside a pale
    // rim.
    foot.Add(middle.Paint(Rgb(kRarities[std::clamp(rarity, 0, 4)])), glm::mat4(1));
    return foot;
}

Task<bool> WorldViewNPC::Make(Node& anchor, MapEntity entity) {
    // The login may have had no answer.
    auto& catalogue = anchor.Scope().Get<CurrencyApi>();
    // The anchor can be destroyed during the two waits. The Ref notices that, so it is tested
    // before the anchor is touched again.
    const Ref<Node> place = anchor;
    co_await catalogue.GetAllNpcs();
    co_await catalogue.GetNpcTrades();
    if (!place || !place->Scope().Get<NPCSpawner>().Find(entity->npc_object().npc_id())) co_return false;
    anchor.Create<WorldViewNPC>(std::move(entity));
    co_return true;
}

// The id is read from _entity, as the parameter has been moved from by then. That needs _entity to
// stay declared before _npcId.
WorldViewNPC::WorldViewNPC(MapEntity entity)
    : _entity(std::move(entity)), _npcId(_entity->npc_object().npc_id()) {}

void WorldViewNPC::OnCreate() {
    Host().GetInParents<HideWhenPOIOpens>()->minds |= kPlacing | kMiniGame;
    _body = Host().AddChild("Body", false);
    // Nearly nothing, so that Appear can grow it. Only the body is scaled; the collider sits on
    // the host and keeps its full size even while nobody is to be seen, which is why Tap asks for
    // _appeared.
    _body->SetLocalScale(glm::vec3(0.01f));
    _look->Put(*_body, _look->Model(&Foot, int(_people->Find(_npcId)->rarity())), Use::Now);
    _figure = _body->Create<AvatarContainer>();
    _figure->InitCustomizations(_people->Find(_npcId)->avatar(), Faction::FactionColor(0), true);
    _figure->Host().SetLocalPosition({0, 0.7f, 0});
    _figure->Host().SetLocalScale(glm::vec3(1.5f));
    _figure->CharacterAnimator().SetBool("NPC_Trade_Mode", true);
    Host().Add<Collider>().SetBox({8, 16, 8}, {0, 8, 0});
    Host().Add<TapGesture>().Tapped.Add(*this, &WorldViewNPC::Tap);
    // Everybody on the map hears this signal, so the id decides whose store was closed.
    On<NPCStoreClosed>([this](const NPCStoreClosed& signal) {
        if (signal.NpcId == _npcId) CloseStore();
    });
    // They are glad about both.
    On<TradeAcceptedSignal>([this] {
        // No id is compared here; the open store tells whom the trade was with.
        if (_storeIsOpen) _figure->CharacterAnimator().SetTrigger("NPC_Accept_Trade");
    });
    On<QuestAcceptedSignal>([this](const QuestAcceptedSignal& signal) {
        if (signal.NpcId == _npcId) _figure->CharacterAnimator().SetTrigger("NPC_Accept_Quest");
    });
    FindPlace();
}

// Streets and water come with the tiles.
Task<> WorldViewNPC::FindPlace() {
    while (_tiles->AreMapTilesLoading() || _mapObjects->IsUpdatingEntities()) co_await NextFrame();
    // The distance is squared: 900 means a search of up to 30 units.
    constexpr float kRoom = 3, kGrid = 1, kMostSqrDistance = 900;
    const int taken =
        Physics::Mask(Layers::InvalidPlacementTerrain) | Physics::Mask(Layers::InvalidPlacementObject);
    const auto found = PlacementUtil::SearchForUnobstructedPosition(*_physics, Host().Position(), kRoom,
                                                                    kGrid, kMostSqrDistance, taken, false, 2);
    if (found.success) Host().SetPosition(found.position);
    // Whoever finds no room is taken off the map, except the called person, who stays at the
    // original position.
    _isPlaced = found.success || _entity->id() == kCalledPerson;
    if (!_isPlaced) _mapObjects->Remove(_entity->id());
}

void WorldViewNPC::OnUpdate() {
    if (!_isPlaced) return;
    // Height is dropped, so a hill between player and person doesn't add to the distance.
    const glm::vec3 way = (_player->CheapGetPosition() - Host().Position()) * glm::vec3(1, 0, 1);
    const float reach = _map->MetersToSceneUnits(_gps->InteractionRange()), sqrDistance = glm::dot(way, way);
    if (!_appeared && sqrDistance < reach * reach) Appear();
    // Four times the square is twice the distance. With a reach of 40 they come up below 40 and
    // leave beyond 80; in between nothing changes, so a jittering position can't make them
    // flicker.
    if (_appeared && sqrDistance > 4 * reach * reach) Disappear();
    if (!_appeared) return;
    // Almost on top of them there is no useful direction to turn to.
    if (!_storeIsOpen && sqrDistance > 1) _body->SetRotation(MathExt::LookRotation(way));
    if (Loop().clock.gameTime >= _nextPoll) CheckQuestStatus();
}

void WorldViewNPC::Appear() {
    // _appeared stays false, so OnUpdate tries again each frame while the player is near.
    if (!_gates->IsOpen(Gate::People)) return;
    _appeared = true;
    // The exchange comes first, so the one chance is used up even if vibration is switched off.
    if (!std::exchange(_hasVibrated, true) && _settings->GetInt("Vibration", 1) == 1) _device->Vibrate();
    CheckQuestStatus();
    _body->SetActive(true);
    // A shrinking tween from Disappear may still run, and its completion would switch the body off
    // again.
    _pop.Kill();
    _pop = Scale(*_body, glm::vec3(1), 0.3f).SetEase(Ease::OutBack);
}

// Who walks away has left the store.
void WorldViewNPC::Disappear() {
    _appeared = false;
    _pop.Kill();
    _pop = Scale(*_body, glm::vec3(0.01f), 0.3f).SetEase(Ease::InBack).OnComplete([this] {
        _body->SetActive(false);
    });
    // The closing screen answers with NPCStoreClosed, which clears _storeIsOpen through
    // CloseStore.
    if (_storeIsOpen) Fire(CloseScreenSignal{kNpcStore});
}

void WorldViewNPC::CheckQuestStatus() {
    _nextPoll = Loop().clock.gameTime + 2;
    const auto* npc = _people->Find(_npcId);
    const NpcQuest quest = npc ? _people->RequestQuest(*npc) : NpcQuest();
    // An unchanged state keeps its sign, so the model isn't rebuilt with every poll.
    if (std::exchange(_shown, quest.state) == quest.state) return;
    // Removed before the search, because a state without a sign returns early and the old one must
    // be gone by then.
    if (_sign) _sign->Destroy();
    const auto* sign = std::ranges::find(kSigns, quest.state, &std::pair<State, SignKind>::first);
    if (sign == std::end(kSigns)) return;
    _sign = _look->Put(*_body, _look->Model(&Sign, int(sign->second)), Use::Now);
    _sign->SetLocalPosition({0, 15, 0});
    _sign->SetActive(!_storeIsOpen);
}

void WorldViewNPC::Tap() {
    const auto* totems = Scope().Find<TotemsController>();
    if (totems && totems->IsTotemModeActivated()) return;
    // TakeTap is asked last, so a tap that is turned down for another reason doesn't count with
    // the limiter.
    if (!_appeared || _storeIsOpen || !_taps->TakeTap()) return;
    _storeIsOpen = true;
    _mapObjects->Keep(_entity->id(), true);
    if (_sign) _sign->SetActive(false);
    _people->RecordVisit(_npcId);
    _sound->PlaySfx("gn_menu_select");
    Fire(CloseScreenSignal{kQuestStatus});
    Fire(kNpcStore.With(_npcId));
    // Fired after the store was requested, because its introduction waits for this signal.
    Fire(NPCStoreOpened{_body, _npcId});
    Meet();
}

void WorldViewNPC::CloseStore() {
    // Makes a second closing do nothing, so Keep is released once for each opening.
    if (!std::exchange(_storeIsOpen, false)) return;
    if (_sign) _sign->SetActive(true);
    // Makes the next OnUpdate of a visible person check at once, as a quest may have been taken or
    // handed in at the store.
    _nextPoll = 0;
    _mapObjects->Keep(_entity->id(), false);
}

Task<> WorldViewNPC::Meet() {
    // For npc_intro this is V3_NPC_, the enum name of the rarity, then _NPC_INTRO_MET.
    const std::string step =
        "V3_NPC_" + std::string(EnumName(_people->Find(_npcId)->rarity())) + "_" + ToUpper(_npcId) + "_MET";
    if (_inventoryManager->IsTutorialStepCompleted(step)) co_return;
    const auto reply = _inventoryApi->MeetNewNpc(_npcId);
    co_await _deals->Follow(reply);
    // The step stays open after a failure, so the next tap tries the meeting again.
    if (!reply.Success()) co_return;
    Fire(NewNPCMet{_npcId});
    _inventoryApi->AddPlayerCompletedTutorialStep(step);
}

}  // namespace Orvex
