/*
 * Declares the call that adds the guide's services to a scene.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallGuide(Engine::Container& scene);

}  // namespace Orvex
