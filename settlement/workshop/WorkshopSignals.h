#pragma once

#include "app/screens/ScreenSignals.h"

// How tutorials and games direct the workshop. Those who teach listen for what is due.
namespace Orvex {

inline constexpr ScreenId<> kGpsUnlock{"GpsUnlock"};  // asks the player out onto the map

inline constexpr ScreenId<> kWorkshopTutorial{"WorkshopTutorial"};  // over the workshop, without its buttons

struct SoloSettlementIntroDue {};
// The settlement waits out of sight while the guide speaks, and then slides in, to be tapped.
struct AnimateTutorialIntro {};
struct AnimateTutorialSlideIn {};
// It has changed meanwhile.
struct RespawnSoloSettlement {};
// The quests at the side.
struct ToggleSidebarVisuals {
    bool On;
};

}  // namespace Orvex
