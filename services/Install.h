/*
 * Only names the container, so including this pulls in no service.
 */
#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

void InstallServices(Engine::Container& scene);

}  // namespace Orvex
