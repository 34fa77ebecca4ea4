/*
 * Keeps the list of achievements in step with the inventory and the sort picker, and shows
 * newcomers around. Refresh sorts anew and fills the rows whenever either of them changes, and a
 * tapped row opens its achievement. Introduce starts the tour, which ends when the component is
 * disabled.
 */
#include "progression/profile/AchievementsTabUI.h"

#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "progression/profile/AchievementListItem.h"
#include "progression/profile/BannerEditorUI.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void AchievementsTabUI::OnCreate() {
    // The labels must stand in the order of SortType, since Refresh casts the picker's number to
    // it. Reached has no label, as only the plain list uses it.
    _sort->SetUp("AchievementSortPref", {"ABC", "Progress", "Seasonal"}, [this](int) { Refresh(); });
}
void AchievementsTabUI::OnEnable() {
    On<InventoryApiUpdatedSignal>(&AchievementsTabUI::Refresh);
    Refresh();
}

void AchievementsTabUI::ShowPlain() {
    _isPlain = true;
    _sort->Hide();
    Refresh();
}

void AchievementsTabUI::Refresh() {
    const auto all = SortedAchievements(*this, _isPlain ? SortType::Reached : SortType(_sort->Value()));
    const auto& banner = Scope().Get<PlayerInventoryUpdate>().Held().Get<Badge::BannerProto>();
    _achievements->Show<AchievementListItem>(all.size(), [&](AchievementListItem& row, size_t i) {
        row.Show(*all[i], !_isPlain && IsWorn(banner, all[i]->achievement_status_id()));
        // Rows are used again, so the handler is added once; it reads the id at the tap, not now.
        if (row.Clicked.Empty())
            row.Clicked.Add(*this, [this, &row] { Fire(kAchievement.With({row.Id()})); });
    });
}

void AchievementsTabUI::Introduce() {
    // ShowAround takes the first row without asking, so an empty list gets no tour.
    if (_tour.Running() || Tutorial::IsRunning() || _achievements->Host().Children().empty()) return;
    if (_chain->CanTutorialStepStart(MainTutorialSteps::PLAYER_PROFILE_ACHIEVEMENTS))
        _tour.Begin([this] { return ShowAround(); });
}

Task<> AchievementsTabUI::ShowAround() {
    const Tutorial tutorial(*this);
    auto& first = *_achievements->Host().Children()[0]->Get<AchievementListItem>();
    co_await Seconds(0.5);  // until it has come into sight
    co_await _modules->Dialogue("These are your achievements. Whatever you do brings one of them further!");
    {
        const TutorialHighlight light = _modules->Highlight(first.Host());
        co_await _modules->Dialogue("Most have several levels, and each level brings a reward.");
    }
    co_await _modules->Dialogue("What you have reached, you can wear on your banner.");
    const Flow words = _modules->Dialogue("Have a look at this one!", ModuleSpawner::Display::WaitForInput);
    const TutorialHand hand = _modules->Hand(first.Host());
    co_await Next(first.Clicked);
    // Comes after the tap, so a tour that is stopped earlier doesn't count as done.
    _chain->CompleteTutorialStep(MainTutorialSteps::PLAYER_PROFILE_ACHIEVEMENTS);
}

}  // namespace Orvex
