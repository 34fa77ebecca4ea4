/*
 * Declares the call that adds AR to a scene.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallAr(Engine::Container& scene);

}  // namespace Orvex
