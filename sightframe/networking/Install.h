#pragma once

#include <string>

namespace Engine {
class Container;
}

namespace Sightframe {

// What sessions with other devices need in their scope. The
// service between the devices is bound by whoever knows it.
// Things that stand in the scene from the start are shared
// with scenes of the same name.
void InstallNetworking(Engine::Container& scope, const std::string& scene);

}  // namespace Sightframe
