/*
 * Declares the call that registers the settlement's services and map objects.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallSettlement(Engine::Container& scene);

}  // namespace Orvex
