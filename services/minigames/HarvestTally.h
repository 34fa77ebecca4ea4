#pragma once

#include <optional>
#include <vector>

#include "protocol/minigames/FabledHarvest.pb.h"

namespace Orvex::FabledHarvest {

// What a room has harvested, as this device knows it. The player's dice show at once and are counted once,
// however late answers are or whether they are lost: the server tells how much it has counted of each
// player's, so nothing needs to be sent twice on a guess.
class HarvestTally {
public:
    using Roll = FabledHarvestDiceRollProto;

    HarvestTally(std::string player, int amountPerTile)
        : _player(std::move(player)), _perTile(amountPerTile) {}

    // A die of the player's has come to rest.
    void Add(Roll roll) { _open.push_back(std::move(roll)); }
    // To be sent now; none while an answer is awaited. After a lost one it is empty: first the server is
    // asked.
    std::optional<std::vector<Roll>> Send();
    void Answered(const FabledHarvestStateProto& state);
    void Refused();  // the dice were not taken
    void Lost();     // no answer came: they may have been
    bool IsSettled() const { return _sent.empty() && _open.empty() && !_isUnderWay; }

    Resource::CurrencyProto Total() const;
    // What others have brought since the last call, a die for each tile's worth.
    struct Ghost {
        std::string player;
        Resource::ResourceType resource;
    };
    std::vector<Ghost> Ghosts();

private:
    Resource::CurrencyProto Worth(const std::vector<Roll>& rolls) const;

    const std::string _player;
    const int _perTile;
    FabledHarvestStateProto _state, _shown;
    std::vector<Roll> _open, _sent;
    bool _isUnderWay = false, _isUncertain = false;
};

}  // namespace Orvex::FabledHarvest
