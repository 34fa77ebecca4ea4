/*
 * Moves the player's dice rolls from open to sent to counted, and adds those not yet counted to
 * the server's state for the total. Each Send() that returns a value has to be followed by
 * Answered, Refused or Lost, since until then further calls return nothing. After a lost answer
 * the rolls stay in `_sent` until a new state shows whether they had arrived.
 */
#include "services/minigames/HarvestTally.h"

#include "services/inventory/Currency.h"
#include "services/minigames/FabledHarvest.h"

namespace Orvex::FabledHarvest {

std::optional<std::vector<HarvestTally::Roll>> HarvestTally::Send() {
    if (std::exchange(_isUnderWay, true)) return {};
    if (!_isUncertain) _sent = std::exchange(_open, {});
    return _isUncertain ? std::vector<Roll>() : _sent;
}

// After a lost answer, growth of the player's own total shows that the rolls arrived. This must be
// compared before `_state` is overwritten.
void HarvestTally::Answered(const FabledHarvestStateProto& state) {
    const auto mine = [&](const FabledHarvestStateProto& of) {
        return ResourceTotal(GetEarnedResourcesForPlayer(of, _player));
    };
    _isUnderWay = false;
    const bool hadArrived = !_isUncertain || mine(state) > mine(_state);
    _isUncertain = false;
    _state = state;
    if (hadArrived) _sent.clear();
    // Puts back whatever is left in `_sent`; after an arrival that is nothing.
    Refused();
}
void HarvestTally::Refused() {
    _isUnderWay = false;
    // Goes in front, so that the older rolls are sent first again.
    _open.insert(_open.begin(), _sent.begin(), _sent.end());
    _sent.clear();
}
void HarvestTally::Lost() {
    _isUnderWay = false;
    _isUncertain = !_sent.empty();
}

Resource::CurrencyProto HarvestTally::Worth(const std::vector<Roll>& rolls) const {
    Resource::CurrencyProto sum;
    for (const Roll& roll : rolls)
        for (const int type : roll.resource_type())
            if (type <= Resource::ORE)
                AddAmount(sum, Resource::ResourceType(type),
                          _perTile * (roll.dice_value() == Roll::DOUBLE ? 2 : 1));
    return sum;
}

Resource::CurrencyProto HarvestTally::Total() const {
    Resource::CurrencyProto total = TotalEarnedResources(_state);
    AddAmounts(total, Worth(_sent));
    AddAmounts(total, Worth(_open));
    return total;
}

// With 2 per tile, a gain of 6 gives three ghosts. A fall gives none.
std::vector<HarvestTally::Ghost> HarvestTally::Ghosts() {
    std::vector<Ghost> ghosts;
    for (const auto& [player, entry] : _state.player_states()) {
        if (player == _player) continue;
        const auto now = GetEarnedResourcesForPlayer(_state, player),
                   before = GetEarnedResourcesForPlayer(_shown, player);
        for (int type = Resource::GRAIN; type <= Resource::ORE; ++type) {
            const auto resource = Resource::ResourceType(type);
            const int dice = (Amount(now, resource) - Amount(before, resource)) / std::max(_perTile, 1);
            ghosts.insert(ghosts.end(), size_t(std::max(dice, 0)), {player, resource});
        }
    }
    _shown = _state;
    return ghosts;
}

}  // namespace Orvex::FabledHarvest
