#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// The names from the top of the tree down to the node.
std::string GetPath(const Node& node, std::string_view delimiter = "/");
// Only from the nearest above, or the node itself, that has that name or is a clone of such: "Panel (Clone)".
std::string GetHierarchyPathTo(const Node& node, std::string_view stopAt);

}  // namespace Orvex
