/*
 * Turns counts of won tiles into a row of labels that fade in, stay and remove themselves. Each
 * label runs its own task, so the caller waits for none of them.
 */
#include "minigames/widgets/RewardIcons.h"

#include "engine/core/Log.h"
#include "engine/ui/Tweens.h"

namespace Orvex {

// The order here is the order of the icons in the row, whatever the order of the map's keys.
static constexpr struct {
    DiceMinigameResourceType type;
    const char *icon, *name;
} kKinds[] = {{DiceMinigameResourceType::Brick, "brick", "Brick"},
              {DiceMinigameResourceType::Lumber, "lumber", "Lumber"},
              {DiceMinigameResourceType::Ore, "ore", "Ore"},
              {DiceMinigameResourceType::Grain, "grain", "Grain"},
              {DiceMinigameResourceType::Wool, "wool", "Wool"},
              {DiceMinigameResourceType::Gold, "coin", "Gold"},
              {DiceMinigameResourceType::RP, "researchPoint", "RP"}};

void RewardIcons::ShowRewards(const std::map<DiceMinigameResourceType, int>& tiles, int worth) {
    for (const auto& kind : kKinds) {
        const auto count = tiles.find(kind.type);
        if (count == tiles.end()) continue;
        // Three tiles worth 5 each show as "x15"; a kind listed with a count of 0 still shows
        // "x0".
        const int amount = worth * count->second;
        Log::Info(std::string(kind.name) + " " + std::to_string(amount));
        auto& icon = Host().Create<Label>();
        icon.SetStyle("heading light");
        icon.SetIcon(kind.icon);
        icon.SetText("x" + std::to_string(amount));
        Show(icon);
    }
}

// Owns the label's life from here on: 5.5 seconds in all, then its host is destroyed.
Task<> RewardIcons::Show(Ref<Label> icon) {
    icon->SetAlpha(0);
    co_await Seconds(1);
    co_await Fade(*icon, 1, 0.5f);
    co_await Seconds(3);
    co_await Fade(*icon, 0, 0.5f);
    co_await Seconds(0.5f);
    icon->Host().Destroy();
}

}  // namespace Orvex
