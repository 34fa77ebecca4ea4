#pragma once

#include <cstdint>

namespace Orvex {

// What the player can do with a building card here.
enum class ConfirmButtonState : uint8_t {
    None,
    Craft,
    Build,
    Upgrade,
    TownCenter,  // that has to grow first
    Unlock,
    Salvage,
    CardDetails,
    NotEncountered,
    MaxLevel,
    BuildNoPlotsAvailable,
    CardMissing,
    FabledBuilding
};

struct BuildingCardStatus {
    bool isHometown = false, isTownHall = false, isFabled = false;
    bool isHeld = false, isResearched = false, isResearchable = false;
    bool isTierTooLow = false, isBuiltHere = false, isAtMaxLevel = false;
    bool hasOpenPlots = false;
};
ConfirmButtonState ConfirmStateOf(const BuildingCardStatus& card);

}  // namespace Orvex
