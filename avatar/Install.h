#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

// People: what they look like, their pictures, and how the player makes one.
void InstallAvatar(Engine::Container& scene);

}  // namespace Orvex
