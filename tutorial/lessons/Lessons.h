#pragma once

#include <span>

#include "engine/core/Flow.h"
#include "engine/core/Node.h"
#include "guide/Tutorial.h"

namespace Orvex {

class ModuleSpawner;
class QuestChainController;
class ScreenHistoryManager;
class Sight;

// Gives lessons, one after the other. One that is broken off begins anew the next time.
class Lessons : public Component {
protected:
    // Until it ends, or the player has left its screen or stage.
    template <class Lesson>
    Task<> Give(Lesson lesson) {
        std::string screen = Screen();  // before the lesson opens its own
        return EndWithScreen(std::move(screen), lesson());
    }
    // The same, unless another one runs.
    template <class Lesson>
    void Begin(Lesson lesson) {
        if (!_lesson.Running() && !Tutorial::IsRunning())
            _lesson.Begin([&] { return Give(std::move(lesson)); });
    }

    // How something goes on, screen by screen: what the guide says there, if anything, and which part is
    // pointed at. Of several on one screen it is the last that can be pressed.
    struct Stop {
        std::string_view screen;
        const char *words, *part = "";
        bool isAtTop = false;  // where the guide speaks
        float delay = 1;       // before the hand comes
        std::optional<TutorialState> moment = {};
    };
    // Shows the way from wherever the player is, as long as it is kept.
    Flow Lead(std::span<const Stop> way);

    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _chain;
    Inject<ScreenHistoryManager> _screens;

private:
    Inject<Sight> _sight;

    std::string Screen() const;
    bool IsLeft(const std::string& screen) const;
    Task<> EndWithScreen(std::string screen, Flow lesson);
    Task<> ShowWay(std::span<const Stop> way);
    Flow _lesson;
};

}  // namespace Orvex
