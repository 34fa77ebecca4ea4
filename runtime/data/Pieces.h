#pragma once

#include <cstdint>
#include <string>

#include "protocol/Forward.h"

namespace Orvex {

// Grain, lumber, wool, brick and ore are counted in pieces, everything else in whole units.
constexpr int32_t kPiecesPerCard = 100;
bool IsInPieces(Resource::ResourceType type);
// Rounded down, also below zero. The pieces left over are what `%` gives.
constexpr int32_t WholeCards(int32_t pieces) {
    return pieces / kPiecesPerCard - (pieces % kPiecesPerCard < 0);
}

// As players read every amount: resources in cards, with what there is of the next one ("0.2", "2.5").
std::string AmountText(Resource::ResourceType type, int64_t amount);

}  // namespace Orvex
