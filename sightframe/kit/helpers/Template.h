#pragma once

#include "engine/core/Node.h"

namespace Sightframe {
using namespace Engine;

// What the things look like that a helper puts into the scene: fills the node of each.
using Template = std::function<void(Node&)>;

inline Node& Instantiate(const Template& fill, Node& parent) {
    Node& made = parent.AddChild();
    if (fill) fill(made);
    made.SetLayer(parent.Layer(), true);
    return made;
}

}  // namespace Sightframe
