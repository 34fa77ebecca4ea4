/*
 * Builds a scene under one root node and clears it away with the object. The constructor opens the
 * screen, turns the sun and makes the root with an eye, whose mock camera the world's view
 * follows. People and things become children of the root at local positions, so they go when it is
 * destroyed. Moves, walks and falls only start here; whoever tells the story awaits what it needs.
 * Say and Give pass on _wendra, so she has to be placed before them if she is to speak from the
 * stage.
 */
#include "tutorial/stage/TutorialStage.h"

#include "app/screens/ScreenEntry.h"
#include "avatar/AvatarContainer.h"
#include "avatar/model/Sheep.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/math/MathExt.h"
#include "runtime/media/SoundManager.h"
#include "settlement/scene/BoardKit.h"
#include "tutorial/stage/TutorialMockAvatar.h"
#include "tutorial/stage/TutorialMockCamera.h"
#include "world/camera/EnvironmentController.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/looks/MapLook.h"
#include "world/scene/Stage.h"

namespace Orvex {

using namespace MathExt;

static const ShownBy<> kRow{kWorldTutorial, {.behind = Behind::World, .isBusy = true}};

static constexpr float kPeople = 1.5f;  // as large as players on the map
static constexpr float kTileDistance = 18.4f;
// Half a turn about y, as the audience sits towards -z.
static const glm::quat kToAudience = FromEuler({0, 180, 0});

// Sets the eye at once, without a glide. The direction is the way from the eye to its aim, so the
// two points must differ.
static void LookFrom(Node& eye, const Shot& shot) {
    eye.SetLocalPosition(shot.from);
    eye.SetLocalRotation(LookRotation(shot.at - shot.from));
}

// The members are made before the body runs, so the tutorial counts as running and its screen is
// asked for before the stage is built.
TutorialStage::TutorialStage(Component& tutorial, const Shot& first)
    : _tutorial(tutorial), _running(tutorial), _screen(tutorial, kWorldTutorial) {
    Container& scope = tutorial.Scope();
    scope.Get<EnvironmentController>().SetSunRotation(
        FromEuler({52, 40, 0}));  // on who looks to the audience
    _root = scope.Get<PlayerAvatarMovementController>().Host().AddChild("TutorialStage");
    _root->Add<Stage>(Stage::OnMap);
    _eye = _root->AddChild("Eye");
    LookFrom(*_eye, first);
    // The seconds of the first shot are the time of the glide from the map's view to the eye.
    _eye->Add<TutorialMockCamera>().InitialSmoothTime = first.seconds;
}

// The scene is cleared first. Then the members go in reverse order: _screen leads back to the
// screen before, and _running ends last.
TutorialStage::~TutorialStage() {
    if (!_root) return;  // with the world
    // Switched off before it is destroyed, so that the mock camera and the mock avatar give back
    // the view and the player's figure in their OnDisable.
    _root->SetActive(false);
    _root->Destroy();
    _tutorial.Scope().Get<EnvironmentController>().UseDefaultSunRotation();
}

// A new shot replaces one that is still under way. Move and turn take equally long, so awaiting
// the returned turn covers both.
Tween TutorialStage::Look(const Shot& shot) {
    Node& eye = *_eye;
    KillTweensOf(&eye);
    MoveLocal(eye, shot.from, shot.seconds).SetEase(Ease::InOutCubic);
    return RotateLocal(eye, LookRotation(shot.at - shot.from), shot.seconds).SetEase(Ease::InOutCubic);
}

Flow TutorialStage::Say(std::string key, ModuleSpawner::Display display, std::string button) {
    return _tutorial.Scope().Get<ModuleSpawner>().Dialogue(std::move(key), display, std::move(button), false,
                                                           _wendra);
}

Flow TutorialStage::Give(std::string package, std::string key, std::string button) {
    return _tutorial.Scope().Get<ModuleSpawner>().Loot(std::move(package), std::move(key), std::move(button),
                                                       _wendra);
}

// --- People

Node& TutorialStage::Stand(std::string name, glm::vec3 at) {
    Node& place = _root->AddChild(std::move(name));
    place.SetLocalPosition(at);
    place.SetLocalRotation(kToAudience);
    place.SetLocalScale(glm::vec3(kPeople));
    return place;
}

Figure& TutorialStage::Person(const Inventory::AvatarProto& look, Faction::FactionColor faction,
                              glm::vec3 at) {
    auto& person = Stand("Person", at).Add<AvatarContainer>(true);
    person.InitCustomizations(look, faction);
    return person;
}

// The new node only marks the spot; its TutorialMockAvatar brings the player's real figure there,
// and that one is returned. It takes over position and rotation but not the scale of the node.
Figure& TutorialStage::Player(glm::vec3 at) {
    Stand("Player", at).Add<TutorialMockAvatar>();
    return _tutorial.Scope().Get<PlayerAvatarMovementController>().GetCharacterContainer();
}

Figure& TutorialStage::Wendra(glm::vec3 at) {
    _wendra = Person(Speaker::Look(_tutorial.Scope()), Faction::UNSET_FACTION, at);
    return *_wendra;
}

Figure& TutorialStage::Tolka(glm::vec3 at) { return Stand("Tolka", at).Add<Sheep>(); }

// On a way of more than 8 units the figure turns to where it goes in the first half and to its
// heading in the second; on a shorter one it turns to the heading all along. From (0, 0, 0) to
// (18.4, 0, 0) in 2 s it looks along +x after 1 s and has its heading after 2 s.
Tween TutorialStage::Walk(Figure& who, glm::vec3 to, float seconds, float heading) {
    constexpr float kFar = 8;
    Node& place = who.Host();
    const glm::vec3 way = to - place.LocalPosition();
    const glm::quat end = FromEuler({0, heading, 0});
    KillTweensOf(&place);  // on the way elsewhere
    who.CharacterAnimator().Play("Walk");
    Sequence walk(place);
    walk.Append(MoveLocal(place, to, seconds).SetEase(Ease::InOutSine));
    if (glm::length(way) > kFar) {
        // The height is left out, so the figure stays upright on a slope.
        walk.Insert(0, RotateLocal(place, LookRotation({way.x, 0, way.z}), seconds / 2));
        walk.Insert(seconds / 2, RotateLocal(place, end, seconds / 2));
    } else {
        walk.Insert(0, RotateLocal(place, end, seconds));
    }
    walk.Call([&who] { who.CharacterAnimator().Play("Idle"); });
    return walk.Run();
}

// --- Things

Node& TutorialStage::Put(std::shared_ptr<Mesh> mesh, glm::vec3 at, int faction) {
    Node& place = _root->AddChild("Thing");
    _tutorial.Scope().Get<MapLook>().Put(place, std::move(mesh), Use::Now, faction);
    place.SetLocalPosition(at);
    return place;
}
Node& TutorialStage::Drop(std::shared_ptr<Mesh> mesh, glm::vec3 at, int faction) {
    constexpr glm::vec3 kHigh{0, 60, 0};
    // OutBounce first touches the ground at 1 / 2.75, about 0.36 of its time, so the sound comes
    // after 0.36 * 0.7 = 0.252 s, with the first impact and not with the last.
    constexpr float kSeconds = 0.7f, kUntilItLands = 0.36f * kSeconds;
    Node& thing = Put(std::move(mesh), at + kHigh, faction);
    MoveLocal(thing, at, kSeconds).SetEase(Ease::OutBounce);
    _tutorial.Scope().Get<SoundManager>().PlaySfxDelayed("st_grow_hex_falling", kUntilItLands);
    return thing;
}
Node& TutorialStage::Grow(std::shared_ptr<Mesh> mesh, glm::vec3 at, int faction, float size) {
    Node& thing = Put(std::move(mesh), at, faction);
    thing.SetLocalScale(glm::vec3(0.01f));
    // OutBack grows a little beyond size before it settles there.
    Scale(thing, glm::vec3(size), 0.45f).SetEase(Ease::OutBack);
    return thing;
}

// Six places 60 degrees apart on a circle of 18.4 around the middle. Tile 1 has angle 0 and lies
// at (0, 0, -18.4), tile 2 at about (15.9, 0, -9.2), tile 4 opposite the first at (0, 0, 18.4). A
// 7 would fall on 1 again.
glm::vec3 TutorialStage::PlaceOf(int tile) {
    if (tile == 0) return {};
    const float angle = glm::radians(60.f * float(tile - 1));
    return kTileDistance * glm::vec3(std::sin(angle), 0, -std::cos(angle));
}
Node& TutorialStage::DropTile(Resource::ResourceType resource, int place) {
    auto mesh = _tutorial.Scope().Get<BoardKit>().Model("tile" + std::to_string(resource) + "/0",
                                                        [=] { return BoardModels::Tile(resource, 0); });
    return Drop(std::move(mesh), PlaceOf(place));
}

}  // namespace Orvex
