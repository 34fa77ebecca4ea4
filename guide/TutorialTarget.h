#pragma once

#include <optional>

#include "engine/core/Node.h"
#include "engine/render/Rect.h"

namespace Orvex {

// What hand and highlight point at: a part of the UI, a thing in the world, or a point of the screen in
// pixels from the bottom left.
class TutorialTarget {
public:
    TutorialTarget() = default;
    TutorialTarget(glm::vec2 point) : _point(point) {}
    // With an offset in the world, for things that stand there.
    TutorialTarget(Node& node, glm::vec3 offset = {0, 0, 0}) : _node(node), _offset(offset) {}

    const Ref<Node>& GetNode() const { return _node; }
    // None when it is gone, hidden or behind the camera. Things in the world have no size.
    std::optional<Rect> Area() const;
    // No other part of the UI lies over its middle. Points always can.
    bool CanBeTouched() const;

private:
    std::optional<glm::vec2> _point;
    Ref<Node> _node;
    glm::vec3 _offset{0};
};

// From pixels of the screen to what the painter of that element has, y downwards.
Rect ToPaint(const RectTransform& canvas, const Rect& pixels);

}  // namespace Orvex
