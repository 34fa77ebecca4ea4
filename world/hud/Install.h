#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

// What lies around the map.
void InstallHud(Engine::Container& scene);

}  // namespace Orvex
