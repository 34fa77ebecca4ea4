/*
 * Introduces the first person to trade with, once NpcIntroDue is heard. Introduce first plays a
 * staged greeting, then puts the same person on the map beside the player and points a hand at
 * them until a screen opens. The map figure is an entity made on this device, with a fixed id and
 * a time at which it expires. The lesson leaves early if the person is unknown or their figure
 * can't be found on the map.
 */
#include "tutorial/map/NpcIntro.h"

#include "avatar/AvatarContainer.h"
#include "guide/Without.h"
#include "protocol/gamemaster/HexCoordinates.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "quests/people/NPCSpawner.h"
#include "quests/people/WorldViewNPC.h"
#include "quests/sidebar/QuestBubbles.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/scene/BoardModels.h"
#include "tutorial/stage/TutorialStage.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/objects/MapObjects.h"
#include "world/scene/Map.h"

namespace Orvex {

void NpcIntro::OnCreate() {
    On<NpcIntroDue>([this] { Begin([this] { return Introduce(); }); });
}

// Matches on the quest's id but saves under its uid. If the quest isn't held, nothing is written.
void NpcIntro::MarkQuestAsNew() {
    for (const auto& quest : _inventory->Held().All<Inventory::QuestStatusProto>())
        if (quest.id() == MainQuestIds.NPC_INTRO)
            QuestBubbles::Save(quest.uid(), QuestSidebarBubbleState::New, *_stored,
                               Utils::Epoch::CurrentLong());
}

Task<> NpcIntro::Introduce() {
    constexpr float kTop = BoardModels::kTileTop;
    const Npc::NpcProto* npc = _people->Find(Known::People.First);
    // Checked before the step is started, so an unknown person leaves neither the step nor the
    // quest bubble touched.
    if (!npc) co_return;
    _chain->StartTutorialStep(MainTutorialSteps::NPC_INTRO);
    MarkQuestAsNew();
    {
        TutorialStage stage(*this, {{0, 18, -46}, {0, 6, 0}, 0.8f});
        stage.DropTile({}, 0);
        co_await Seconds(0.4);
        stage.Wendra({4, kTop, 0}).CharacterAnimator().Play("Point");
        _sound->PlaySfx("sfx_intro_tutorial_wendra_staff_ratlle");
        co_await Seconds(1);
        _sound->PlaySfx("sfx_intro_tutorial_wendra_land");
        Figure& person = stage.Person(npc->avatar(), Faction::UNSET_FACTION, {-4, kTop, -2});
        // Waits for the drop to finish, as the wave would otherwise cut it off.
        co_await person.CharacterAnimator().PlayToEnd("Drop");
        _sound->PlaySfx("sfx_intro_tutorial_wendra_wave");
        person.CharacterAnimator().Play("Waving");
        co_await stage.Say("Look who is coming!");
    }
    // On the map they stay for a while, beside the player.
    constexpr int64_t kStay = 10 * Utils::Epoch::MINUTE;
    constexpr float kApart = 12;
    // Turning {12, 0, 0} by the camera's rotation gives its right-hand side in the world.
    // Unturned, that is {12, 0, 0}; after half a turn about the vertical it is {-12, 0, 0}, so the
    // person stands to the right on screen either way.
    const glm::vec3 right = _orbit->Camera().Host().Rotation() * glm::vec3(kApart, 0, 0);
    const LatLng beside = _map->GetLatLngFromWorld(_player->CheapGetPosition() + right);
    auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(kCalledPerson);
    auto& place = *entity->mutable_npc_object();
    place.set_npc_id(npc->id());
    place.mutable_point()->set_lat_degrees(beside.Latitude);
    place.mutable_point()->set_lon_degrees(beside.Longitude);
    place.set_visible_until(uint64_t(Utils::Epoch::CurrentLong() + kStay));
    co_await _mapObjects->Show(entity);
    // Looked up after Show has been awaited, since the hand needs the figure's node.
    const Ref<Node> anchor = _mapObjects->Find(entity->id());
    if (!anchor) co_return;
    // Listening starts before the words and the hand appear, so a quick tap counts too.
    Flow met = Heard<OpenScreenSignal>(*this);
    const Without row(*Host().Root().Find("bottomRow")->Get<Element>());  // the guide stands there
    const Flow words = _modules->Dialogue("Go and say hello!", ModuleSpawner::Display::WaitForInput);
    const TutorialHand hand = _modules->Hand(*anchor);
    // Also ends when the node goes away, or the hand would be left without a target. The hand, the
    // words and the hidden row are then released in that order.
    co_await Until([&] { return !met.Running() || !anchor; });
}

}  // namespace Orvex
