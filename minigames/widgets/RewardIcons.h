#pragma once

#include <map>

#include "dice/DiceMinigameAudioController.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// What tiles have brought: an icon with its amount for each kind, there for a moment.
class RewardIcons : public Row {
public:
    // How many tiles of each kind, and what one of them is worth.
    void ShowRewards(const std::map<DiceMinigameResourceType, int>& tiles, int worth);

private:
    Task<> Show(Ref<Label> icon);
};

}  // namespace Orvex
