/*
 * Declares the single call that puts the world into a scene.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallWorld(Engine::Container& scene);

}  // namespace Orvex
