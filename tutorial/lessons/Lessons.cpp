#include "tutorial/lessons/Lessons.h"

#include "app/screens/ScreenHistoryManager.h"
#include "guide/ModuleSpawner.h"

namespace Orvex {

std::string Lessons::Screen() const { return _screens->CurrentScreenId(); }
Task<> Lessons::EndWithScreen(std::string screen, Flow lesson) {
    co_await Either(std::move(lesson), Until([this, &screen] { return !_screens->IsOpen(screen); }));
}

Flow Lessons::Lead(std::span<const Stop> way) { return ShowWay(way); }
Task<> Lessons::ShowWay(std::span<const Stop> way) {
    for (;; co_await NextFrame()) {
        const std::string screen = _screens->CurrentScreenId();
        const auto stop = std::ranges::find(way, screen, &Stop::screen);
        if (stop == way.end()) continue;
        const Flow words =
            _modules->Dialogue(stop->words, ModuleSpawner::Display::WaitForInput, "", stop->isAtTop);
        const auto part = [&] {
            const Node* shown = *stop->part ? Host().Root().Find(screen) : nullptr;
            return shown ? shown->Find(stop->part) : nullptr;
        };
        const auto isLeft = [&] { return _screens->CurrentScreenId() != screen; };
        co_await Until([&] { return isLeft() || part(); });
        const TutorialHand hand = part() ? _modules->Hand(*part()) : TutorialHand();
        co_await Until(isLeft);
    }
}

}  // namespace Orvex
