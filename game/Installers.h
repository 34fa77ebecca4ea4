#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

class SceneManager;

// The scenes of the game by name, from the splash to the world; and those that only show something to
// developers.
void DefineScenes(SceneManager& scenes);

// What lives from one start to the next; a logout ends it. Services are made in the order of the lists.
void InstallProjectContext(Container& project);
// What the main scene needs, from the title to the world.
void InstallMainScene(Container& scene);

}  // namespace Orvex
