/*
 * Lets the player pick the tile that becomes a wildcard. Taps on the board arrive as
 * ChitFlipperTileTapped, and OnTile keeps the id only of a tile that qualifies. Confirming,
 * cancelling and the back key all go through End, which closes the screen and fires
 * ChitFlipperBoost.
 */
#include "economy/boosts/ChitFlipperPlacementScreen.h"

#include "economy/EconomySignals.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/player/IPlayer.h"

namespace Orvex {

static const ShownBy<ChitFlipperPlacementScreen> kRow{kChitFlipperPlacement, {.behind = Behind::Screen}};

void ChitFlipperPlacementScreen::OnCreate() {
    _message->SetTextKey("Choose a tile that your faction has grown: its number becomes a star.");
    _confirmButton->SetInteractable(false);
    OnTap(_confirmButton, [this] { End(_selected); });
    OnTap(_cancelButton, [this] { End(""); });
    On(&ChitFlipperPlacementScreen::OnTile);
}

void ChitFlipperPlacementScreen::OnTile(const ChitFlipperTileTapped& signal) {
    const Rpc::HexTileProto* tile = signal.Tile;
    // A null tile counts as not owned, so the tests after it never touch the pointer.
    const bool isOwn = tile && tile->purchased() && tile->faction() == _playerApi->PlayerFaction();
    const bool isGiven = isOwn && tile->earn_method() == Rpc::STARTING_RESOURCE;
    // A tile that doesn't qualify also clears an earlier choice, which locks the confirm button
    // again.
    _selected = isOwn && !isGiven ? signal.TileId : "";
    _message->SetTextKey(!isOwn    ? "This tile is not yours yet."
                         : isGiven ? "This tile came with the settlement and stays as it is."
                                   : "Let this tile pay on every throw?");
    _confirmButton->SetInteractable(!_selected.empty());
}

void ChitFlipperPlacementScreen::End(std::string tileId) {
    Close();
    // `Begin` stays false, which marks this signal as the end of the choice; an empty id means
    // that no tile was chosen.
    Fire(ChitFlipperBoost{.TileId = std::move(tileId)});
}

}  // namespace Orvex
