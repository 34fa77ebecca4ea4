/*
 * Declares the one call that registers the effects in a scene's container.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallEffects(Engine::Container& scene);

}  // namespace Orvex
