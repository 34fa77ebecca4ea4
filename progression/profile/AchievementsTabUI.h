#pragma once

#include "app/widgets/SortPicker.h"
#include "economy/EconomySignals.h"
#include "engine/core/Flow.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class ModuleSpawner;
class QuestChainController;

inline constexpr ScreenId<Showing> kAchievement{"AchievementFocusedScreen"};
inline constexpr ScreenId<> kAchievements{"AchievementsScreen"};

// All achievements, sorted as the player likes; each leads to what there is to say about it.
class AchievementsTabUI : public Component {
public:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _tour.Stop(); }
    // As they were before there were banners.
    void ShowPlain();
    // Who is new to them is shown around.
    void Introduce();

private:
    void Refresh();
    Task<> ShowAround();

    Slot<SortPicker> _sort{this, "sort"};
    Slot<Column> _achievements{this, "achievements"};
    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _chain;
    Flow _tour;
    bool _isPlain = false;
};

}  // namespace Orvex
