/*
 * Opens a screen when it is made and goes back from it when it is destroyed, unless the lesson's
 * parent node is gone or inactive by then.
 */
#include "tutorial/stage/LessonScreen.h"

#include "app/screens/ScreenHistoryManager.h"

namespace Orvex {

LessonScreen::LessonScreen(Component& lesson, ScreenId<> screen)
    : _lesson(lesson), _world(lesson.Host().Parent()), _screen(screen) {
    _lesson.Fire(OpenScreenSignal{screen});
}

LessonScreen::~LessonScreen() {
    if (!_world || !_world->ActiveInHierarchy()) return;  // all of it ends
    _lesson.Scope().Get<ScreenHistoryManager>().GoBackFrom(_screen);
}

}  // namespace Orvex
