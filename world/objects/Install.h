/*
 * Declares the one call that installs the map's objects in a scene.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallMapObjects(Engine::Container& scene);

}  // namespace Orvex
