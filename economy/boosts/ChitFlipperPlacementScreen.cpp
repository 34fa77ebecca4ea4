#include "economy/boosts/ChitFlipperPlacementScreen.h"

#include "economy/EconomySignals.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/player/IPlayer.h"

namespace Orvex {

static const ShownBy<ChitFlipperPlacementScreen> kRow{kChitFlipperPlacement,
                                                        {.behind = Behind::Screen}};

void ChitFlipperPlacementScreen::OnCreate() {
    _message->SetTextKey("8016811FB4FD2A25572A14BF5458DC8D");
    _confirmButton->SetInteractable(false);
    OnTap(_confirmButton, [this] { End(_selected); });
    OnTap(_cancelButton, [this] { End(""); });
    On(&ChitFlipperPlacementScreen::OnTile);
}

void ChitFlipperPlacementScreen::OnTile(const ChitFlipperTileTapped& signal) {
    const Rpc::HexTileProto* tile = signal.Tile;
    const bool isOwn = tile && tile->purchased() && tile->faction() == _playerApi->PlayerFaction();
    const bool isGiven = isOwn && tile->earn_method() == Rpc::STARTING_RESOURCE;
    _selected = isOwn && !isGiven ? signal.TileId : "";
    _message->SetTextKey(!isOwn    ? "6A441CB046BB2C492AD3D2B3BE861B69"
                         : isGiven ? "325D12F91D46F1CF7D281065972435BA"
                                   : "F2414E8C182F564FF66CFEB680304486");
    _confirmButton->SetInteractable(!_selected.empty());
}

void ChitFlipperPlacementScreen::End(std::string tileId) {
    Close();
    Fire(ChitFlipperBoost{.TileId = std::move(tileId)});
}

}  // namespace Orvex
