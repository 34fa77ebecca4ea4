#pragma once

namespace Engine {
class Container;
}

namespace Sightframe {

// Both ends of the remote link.
void InstallRemoteConnection(Engine::Container& scope);
// On the phone, which does what a desk asks for.
void InstallPlayers(Engine::Container& scope);

}  // namespace Sightframe
