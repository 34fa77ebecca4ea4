/*
 * Turns a loot package into icons scattered over a square grid and paints them. Deal keeps a set
 * of free cells and removes those it fills, so icons never share a cell; the order in which kinds
 * are added is their priority once space runs short. Draw then maps each piece's cell, shift and
 * angle to the content area.
 */
#include "progression/recap/RewardHeap.h"

#include <set>

#include "economy/Goods.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/math/Random.h"
#include "services/inventory/Currency.h"
#include "services/inventory/LootPackage.h"

namespace Orvex {

static constexpr int kSide = 5;

// Scales an amount down to a number of icons, but small amounts are shown one for one instead of
// vanishing. In the general case 60 gives 60 / 25 = 2 icons, 49 gives 49 / 10 = 4, and 9 stays 9.
static int IconCount(Resource::ResourceType type, int amount) {
    const auto by = [amount](int step) { return amount >= step ? amount / step : amount; };
    if (IsInPieces(type)) return by(kPiecesPerCard);
    if (type == Resource::RESEARCH_POINT) return by(50);
    if (type == Resource::GOLD) return by(5);
    return amount >= 50 ? amount / 25 : by(10);
}

std::vector<RewardHeap::Piece> RewardHeap::Deal(const Loot::LootPackageProto& loot, int victoryPoints,
                                                bool hasTickets) {
    std::vector<Piece> pieces;
    std::set<int> free;
    for (int cell = 0; cell < kSide * kSide; ++cell) free.insert(cell);
    // Picks one of the given cells at random and returns it, so the caller can mark it as taken.
    // The list must not be empty.
    const auto put = [&](const char* icon, float scale, const std::vector<int>& cells) {
        const int cell = cells[size_t(OrvRandom::Range(0, int(cells.size())))];
        const auto shift = [] { return float(OrvRandom::Range(-4, 4)); };
        pieces.push_back({icon, cell, scale, float(OrvRandom::Range(-9, 9)), {shift(), shift()}});
        return cell;
    };

    // First, while there is room for them: two in the upper rows, two in the lower ones.
    for (int i = 0; i < victoryPoints; ++i) {
        std::vector<int> corners;
        // Blocks start in row 0 or 3 and cover the row beneath, so checking the upper two cells is
        // enough. Stopping one column early keeps a block from wrapping into the next row. Two fit
        // in each band wherever the first lands, so a fifth victory point finds no corner and is
        // dropped.
        for (const int row : {0, 3})
            for (int cell = row * kSide; cell < row * kSide + kSide - 1; ++cell)
                if (free.contains(cell) && free.contains(cell + 1)) corners.push_back(cell);
        if (corners.empty()) break;
        const int corner = put("vp", 2, corners);
        for (const int cell : {corner, corner + 1, corner + kSide, corner + kSide + 1}) free.erase(cell);
    }
    const auto add = [&](const char* icon, int count, float scale = 0.85f) {
        // Stops when the field is full, so later kinds lose their icons first.
        for (; count > 0 && !free.empty(); --count) free.erase(put(icon, scale, {free.begin(), free.end()}));
    };
    const auto addGood = [&](Resource::ResourceType type) {
        const int drawn = Loot::MaxRandomAmount(loot, type);
        // A random amount takes precedence; the fixed currencies count only when it is zero.
        add(GoodOf(type)->icon, IconCount(type, drawn ? drawn : Amount(loot.currencies(), type)),
            type == Resource::GOLD ? 1.1f : 0.85f);
    };
    for (const auto type : {Resource::BRICK, Resource::GRAIN, Resource::LUMBER, Resource::ORE, Resource::WOOL,
                            Resource::RESEARCH_POINT})
        addGood(type);
    add("xp", int(loot.xp()));
    for (const auto type : {Resource::GOLD, Resource::TOTEM, Resource::EXPLORER}) addGood(type);
    if (hasTickets)
        for (const auto type : {Resource::FABLED, Resource::FABLED_TIMED}) addGood(type);
    return pieces;
}

void RewardHeap::Draw(Painter& painter) {
    Graphic::Draw(painter);
    const Rect area = ContentArea();
    const float side = std::min(area.width, area.height) / kSide;
    for (const Piece& piece : _pieces) {
        // A large piece is centred on its four cells, a small one on its own. With cells 20 wide,
        // a small piece in cell 7 (column 2, row 1) is centred at (50, 30) before its shift.
        const float room = piece.scale > 1.5f ? 2 : 1;  // cells
        const auto scope = painter.Save();
        painter.Translate(area.Min() + side * (glm::vec2(piece.cell % kSide, piece.cell / kSide) + room / 2) +
                          piece.shift);
        painter.Rotate(piece.angle);
        const glm::vec2 size(side * piece.scale);
        painter.Icon(piece.icon, Rect::Around({0, 0}, size), _style.text.color);
    }
}

}  // namespace Orvex
