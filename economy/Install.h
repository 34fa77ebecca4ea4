#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

// Cards, boosts, the shop, and whatever shows what the player has and gets.
void InstallEconomy(Engine::Container& scene);

}  // namespace Orvex
