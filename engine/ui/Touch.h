#pragma once

#include <glm/vec2.hpp>

namespace Engine {

// A finger on the screen, or the mouse. Positions are in pixels from the bottom left.
struct Touch {
    int id = 0;
    glm::vec2 position{0}, previous{0}, start{0};
    double since = 0;  // real time
    bool isDown = true, isCancelled = false;
    bool isTaken = false;  // by a control that follows its drag, such as a list

    glm::vec2 Delta() const { return position - previous; }
    glm::vec2 Moved() const { return position - start; }
};

}  // namespace Engine
