#pragma once

#include "app/startup/LoadingGraphic.h"
#include "settlement/SettlementSignals.h"

namespace Orvex {

// Keeps the player's fingers off a tile's panel while resources are dealt from it.
class TileViewBuffer : public LoadingBuffer {
    void InitializeSignalListeners() override {
        On<OnContributeActionSignal>([this] { Show(); });
        On<ContributeToTileActionSignal>([this] { Hide(); });
    }
};

}  // namespace Orvex
