#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

// What lives from one start to the next; a logout ends it. Services are made in the order of the lists.
void InstallProjectContext(Container& project);
// What the main scene needs, from the title to the world.
void InstallMainScene(Container& scene);

}  // namespace Orvex
