/*
 * Declares the call that adds the minigames to a scene.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallMinigames(Engine::Container& scene);

}  // namespace Orvex
