#pragma once

#include "engine/core/Flow.h"
#include "engine/core/Node.h"

namespace Orvex {

class MapPickup;
class ModuleSpawner;
class QuestChainController;
class ScreenHistoryManager;

// What the guide says when a player comes upon something for the first time. Features tell when that is due;
// a lesson that is broken off begins anew the next time.
class FirstLessons : public Component {
public:
    void OnCreate() override;

private:
    // Until the lesson ends or the player has left its screen.
    template <class Lesson>
    void Begin(Lesson lesson);
    Task<> EndWithScreen(Flow lesson);

    Task<> ShowBackpack();
    Task<> ShowPlacement();
    Task<> ShowResearch();
    Task<> ShowTotem();
    Task<> ShowShrub(Ref<MapPickup> shrub);
    Task<> ShowPark(Ref<Node> tile);

    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _chain;
    Inject<ScreenHistoryManager> _screens;
    Flow _lesson;
};

}  // namespace Orvex
