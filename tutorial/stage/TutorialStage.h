#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/motion/Tween.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "protocol/Forward.h"
#include "tutorial/stage/LessonScreen.h"

namespace Engine {
struct Mesh;
}

namespace Orvex {

inline constexpr ScreenId<> kWorldTutorial{"WorldTutorial"};

// From where the camera looks, at what, and in how many seconds it gets there.
struct Shot {
    glm::vec3 from, at;
    float seconds = 1.4f;
};

// A scene that is played on the map, at the player's place: a table of tiles, who speaks, what they speak of,
// and the camera. One unit is as long as on the map, the audience sits in the south (-z). When it ends, all
// of that goes, and the map is as it was.
//   TutorialStage stage(*this, {{0, 20, -60}, {0, 5, 0}});
//   stage.DropTile(Resource::GRAIN, 0);
//   stage.Wendra({0, BoardModels::kTileTop, 0});
//   stage.Look({{0, 17, -44}, {0, 6, 0}});
//   co_await stage.Say("Welcome!");
class [[nodiscard]] TutorialStage {
public:
    TutorialStage(Component& tutorial, const Shot& first);
    TutorialStage(const TutorialStage&) = delete;
    ~TutorialStage();

    Tween Look(const Shot& shot);
    // Wendra; once she stands here the box shows no picture of her.
    Flow Say(std::string key, ModuleSpawner::Display display = ModuleSpawner::Display::Continue,
             std::string button = "");

    // She has a package for the player.
    Flow Give(std::string package, std::string key, std::string button);

    Figure& Wendra(glm::vec3 at);
    Figure& Tolka(glm::vec3 at);
    Figure& Person(const Inventory::AvatarProto& look, Faction::FactionColor faction, glm::vec3 at);
    // The player's own figure, which then goes back to where it was.
    Figure& Player(glm::vec3 at);
    // Walks there and turns to the heading in the end: 180 degrees look to the audience.
    static Tween Walk(Figure& who, glm::vec3 to, float seconds = 1, float heading = 180);

    // Things fall into their place, or grow there. Those of a faction wear its colour.
    Node& Drop(std::shared_ptr<Mesh> mesh, glm::vec3 at, int faction = 0);
    Node& Grow(std::shared_ptr<Mesh> mesh, glm::vec3 at, int faction = 0, float size = 1);
    // The middle is 0; around it lie 1 to 6, the first one towards the audience.
    Node& DropTile(Resource::ResourceType resource, int place);
    static glm::vec3 PlaceOf(int tile);

    Node& Root() const { return *_root; }

private:
    Node& Put(std::shared_ptr<Mesh> mesh, glm::vec3 at, int faction);
    Node& Stand(std::string name, glm::vec3 at);

    Component& _tutorial;
    const Tutorial _running;
    const LessonScreen _screen;
    Ref<Node> _root, _eye;
    Ref<Figure> _wendra;
};

}  // namespace Orvex
