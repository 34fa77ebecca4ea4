/*
 * Ties a lesson to the screen it began on and leads the player along a list of stops.
 * EndWithScreen lets the lesson race against IsLeft, and whichever is first ends it. ShowWay keeps
 * looking for the stop that fits and puts up new words and a new hand when that changes.
 */
#include "tutorial/lessons/Lessons.h"

#include <ranges>

#include "app/screens/ScreenHistoryManager.h"
#include "guide/ModuleSpawner.h"
#include "tutorial/stage/TutorialStage.h"
#include "world/scene/HideWhenPOIOpens.h"

namespace Orvex {

std::string Lessons::Screen() const { return _screens->CurrentScreenId(); }
Task<> Lessons::EndWithScreen(std::string screen, Flow lesson) {
    co_await Either(std::move(lesson), Until([this, &screen] { return IsLeft(screen); }));
}
bool Lessons::IsLeft(const std::string& screen) const {
    // A stage that is held while kWorldTutorial is closed counts as left too, even if the lesson's
    // own screen is still open.
    return !_screens->IsOpen(screen) || (_sight->Holds(kStage) && !_screens->IsOpen(kWorldTutorial));
}

Flow Lessons::Lead(std::span<const Stop> way) { return ShowWay(way); }
Task<> Lessons::ShowWay(std::span<const Stop> way) {
    const auto partOf = [this](const Stop& stop) -> Node* {
        if (!*stop.part) return nullptr;
        Node* found = Host().Root().Find(stop.screen);
        if (!found) found = &Host().Root();  // some show nothing of their own
        for (const auto name : std::views::split(std::string_view(stop.part), '/'))
            if (found) found = found->Find({name.begin(), name.end()});
        return found;
    };
    const auto find = [&]() -> const Stop* {
        const Stop* found = nullptr;
        // The first stop on the current screen is taken unseen; a later one replaces it only if
        // its part can be touched. Of three where only the second can be, the second wins.
        for (const Stop& stop : way) {
            if (stop.screen != _screens->CurrentScreenId()) continue;
            Node* part = found ? partOf(stop) : nullptr;
            if (!found || (part && TutorialTarget(*part).CanBeTouched())) found = &stop;
        }
        return found;
    };
    for (;; co_await NextFrame()) {
        const Stop* stop = find();
        if (!stop) continue;
        if (stop->moment) Tutorial::At(*stop->moment);
        const Flow words =
            *stop->words
                ? _modules->Dialogue(stop->words, ModuleSpawner::Display::WaitForInput, "", stop->isAtTop)
                : Flow();
        const auto isLeft = [&] { return find() != stop; };
        // A part may appear later than its screen, so the hand waits for it unless the stop
        // changes first.
        co_await Until([&] { return isLeft() || partOf(*stop); });
        Node* part = partOf(*stop);
        const TutorialHand hand = part ? _modules->Hand(*part, stop->delay) : TutorialHand();
        co_await Until(isLeft);
    }
}

}  // namespace Orvex
