#pragma once

namespace Engine {
class Container;
}

namespace Sightframe {

// What everybody shares who plays through the phone's camera. The engine itself is bound by whoever has it.
void InstallKit(Engine::Container& device);

}  // namespace Sightframe
