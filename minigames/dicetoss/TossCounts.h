#pragma once

#include <span>
#include <string>

#include "dice/DiceMinigameAudioController.h"
#include "protocol/Forward.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;

// What the dice of a game have come to lie on.
struct TossCounts {
    int dice = 0, doubled = 0;
    int paying = 0, worth = 0;  // tiles, and those of doubled dice twice
    int deserts = 0, splashes = 0;

    // Each tile once.
    void Add(int multiplier, std::span<const DiceMinigameResourceType> tiles);
    const char* Verdict() const;
    // How many there were, and what became of those that are worth a word.
    std::string Summary(const PlatformAPI::LocalizationManager& texts) const;
};

// What the tiles pay below a die. Towards a season's end that is several times as much.
Resource::CurrencyProto WorthOf(const Iap::DiceTossMinigameRollProto& roll,
                                const GameMasterTemplateUpdate& prices, float seasonBonus);

}  // namespace Orvex
