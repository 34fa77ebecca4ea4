/*
 * Turns what lies under the dice into counts, a verdict, a summary line and a payment. Add is
 * called once for each die, and Verdict and Summary read the sums afterwards; WorthOf stands apart
 * and prices a single roll.
 */
#include "minigames/dicetoss/TossCounts.h"

#include "app/localization/LocalizationManager.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "services/inventory/Currency.h"

namespace Orvex {

void TossCounts::Add(int multiplier, std::span<const DiceMinigameResourceType> tiles) {
    ++dice;
    // Comparisons add one or zero. A die that touches no tile at all counts as a splash.
    doubled += multiplier > 1;
    splashes += tiles.empty();
    for (const auto tile : tiles) {
        deserts += tile == DiceMinigameResourceType::Desert;
        if (!ResourceOf(tile)) continue;
        ++paying;
        worth += multiplier;
    }
}

const char* TossCounts::Verdict() const {
    if (!paying) return "Better luck next time!";
    // Worth exceeds paying only if a doubled die lies on a tile that pays; a doubled desert
    // doesn't help.
    if (worth > paying && !deserts && !splashes) return "A perfect throw!";
    // Measured against dice, not tiles, so one plain die across two paying tiles is already great:
    // 2 > 1.
    return worth > dice ? "Great throw!" : "Not bad!";
}

std::string TossCounts::Summary(const PlatformAPI::LocalizationManager& texts) const {
    const auto say = [&](int count, const char* text) { return count ? texts.Format(text, count) : ""; };
    const std::string more = doubled ? " " + say(doubled, "(doubled: {0})") : "";
    const std::string summary = texts.Format("Dice: {0}{1}", dice, more);
    if (!deserts && !splashes) return summary;
    return summary + "\n<b>" +
           texts.Format("{0} {1}", say(deserts, "In the desert: {0}"), say(splashes, "In the water: {0}")) +
           "</b>";
}

Resource::CurrencyProto WorthOf(const Iap::DiceTossMinigameRollProto& roll,
                                const GameMasterTemplateUpdate& prices, float seasonBonus) {
    // The bonus is cut to a whole number: a doubled die at a bonus of 3 pays 2 * 3 = 6 times.
    const int times = (roll.dice_value() == roll.DOUBLE ? 2 : 1) * int(seasonBonus);
    Resource::CurrencyProto worth;
    for (const int type : roll.resources())
        AddAmount(worth, Resource::ResourceType(type),
                  times * TilePays(Resource::ResourceType(type), prices));
    return worth;
}

}  // namespace Orvex
