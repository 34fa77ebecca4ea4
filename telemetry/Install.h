#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

// For the project's scope, before whoever records.
void InstallTelemetry(Engine::Container& project);

}  // namespace Orvex
