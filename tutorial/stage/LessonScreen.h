#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Node.h"

namespace Orvex {

// A screen that is open as long as this: what belongs to it makes way for a lesson. Then the one before is
// back.
class [[nodiscard]] LessonScreen {
public:
    LessonScreen(Component& lesson, ScreenId<> screen);
    LessonScreen(const LessonScreen&) = delete;
    ~LessonScreen();

private:
    Component& _lesson;
    const Ref<Node> _world;
    const ScreenId<> _screen;
};

}  // namespace Orvex
