/*
 * Builds a node's path by recursion towards the root, with the topmost name first, either all the
 * way or up to a named ancestor, which is included.
 */
#include "runtime/scenes/NodePaths.h"

namespace Orvex {

std::string GetPath(const Node& node, std::string_view delimiter) {
    return node.Parent() ? GetPath(*node.Parent(), delimiter).append(delimiter).append(node.Name())
                         : node.Name();
}

std::string GetHierarchyPathTo(const Node& node, std::string_view stopAt) {
    static constexpr std::string_view kEndings[] = {"", "(Clone)", " (Clone)", "(clone)", " (clone)"};
    const std::string_view name = node.Name();
    // "Door (Clone)" stops at "Door"; "Doorway" does not, as "way" is no listed ending.
    const bool stops = name.starts_with(stopAt) &&
                       std::ranges::find(kEndings, name.substr(stopAt.size())) != std::end(kEndings);
    return stops || !node.Parent() ? node.Name()
                                   : GetHierarchyPathTo(*node.Parent(), stopAt) + "/" + node.Name();
}

}  // namespace Orvex
