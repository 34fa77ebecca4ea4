/*
 * Writes amounts for players; goods counted in pieces are divided as doubles, so 250 pieces read
 * "2.5".
 */
#include "runtime/data/Pieces.h"

#include "engine/text/Format.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

// Relies on the five goods having adjacent numbers, with grain first and ore last.
bool IsInPieces(Resource::ResourceType type) { return type >= Resource::GRAIN && type <= Resource::ORE; }

std::string AmountText(Resource::ResourceType type, int64_t amount) {
    return Engine::FormatValue(IsInPieces(type) ? double(amount) / kPiecesPerCard : double(amount),
                               "#,##0.##");
}

}  // namespace Orvex
