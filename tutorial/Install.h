/*
 * Declares the one call that adds the tutorial to a scene.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallTutorial(Engine::Container& scene);

}  // namespace Orvex
