#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"

namespace Orvex {

// An achievement in a list, with the way to its next level.
class AchievementListItem : public Component {
public:
    HandlerList<> Clicked;
    // `isPicked`: its badge is on the banner.
    void Show(const Inventory::AchievementStatusProto& status, bool isPicked = false);
    const std::string& Id() const { return _id; }

    void OnCreate() override {
        _button->Clicked.Add(*this, [this] { Clicked.Run(); });
    }

private:
    Slot<Button> _button{this, "button"};
    Slot<Picture> _badge{this, "badge"}, _rank{this, "rank"}, _picked{this, "picked"};
    Slot<Label> _title{this, "title"}, _meter{this, "meter"};
    Slot<ProgressBar> _progress{this, "progress"};
    Inject<BadgeSpriteMappings> _badges;
    std::string _id;
};

// The title in the player's language, or as the achievement has it.
std::string AchievementTitle(const Scoped& by, const Achievement::AchievementProto& achievement);

// So much of what it counts, as the player reads it.
std::string AmountIn(const Achievement::AchievementProto& achievement, int amount);

// An icon for the levels reached; empty for none.
std::string RankOf(const Inventory::AchievementStatusProto& status);

// How the player likes them sorted; the first generation had no choice, and what is reached first.
enum class SortType { Alphabet, Progress, Seasonal, Reached };
std::vector<const Inventory::AchievementStatusProto*> SortedAchievements(const Scoped& by, SortType sort);

}  // namespace Orvex
