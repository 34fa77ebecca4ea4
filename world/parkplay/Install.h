/*
 * Offers the one call that adds park play to a scene.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallParkPlay(Engine::Container& scene);

}  // namespace Orvex
