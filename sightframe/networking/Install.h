#pragma once

namespace Engine {
class Container;
}

namespace Sightframe {

// What sessions with other devices need in their scope. The
// service between the devices is bound by whoever knows it.
void InstallNetworking(Engine::Container& scope);

}  // namespace Sightframe
