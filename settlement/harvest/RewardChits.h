#pragma once

#include "engine/ui/Element.h"
#include "settlement/harvest/ChitUi.h"

namespace Orvex {

class Effects;
class SettlementModel;
class SettlementScene;
class SoundManager;
struct HexFaceIndex;

// The numbers of the tiles that pay: they fly up from the board and line up. The one of the tile that is
// being visited stands at the beginning of the row, and those before it have moved on.
class RewardChits : public Element {
public:
    // From each tile that there is; the last has arrived when it ends.
    Task<> PlayChitFly(std::vector<HexFaceIndex> tiles);
    void FocusOnChitUi(size_t index);
    size_t Count() const { return _row.size(); }
    // Between one and the next.
    static float DelayOf(size_t tiles) { return std::min(0.1f, 0.4f / float(tiles)); }

private:
    Task<> Fly(HexFaceIndex tile, Ref<ChitUi> to, float delay);

    Inject<Effects> _effects;
    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SoundManager> _sound;
    std::vector<Ref<ChitUi>> _row;
};

}  // namespace Orvex
