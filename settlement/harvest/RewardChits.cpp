/*
 * Copies the number chits of paying tiles, flies the copies from the board to the screen and
 * reveals a row of UI chits as they arrive. PlayChitFly creates the row and starts one overlapping
 * Fly for each tile; FocusOnChitUi then steps along the row. Its index must therefore be below
 * Count.
 */
#include "settlement/harvest/RewardChits.h"

#include "engine/motion/Tween.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "runtime/data/Layers.h"
#include "runtime/media/SoundManager.h"
#include "settlement/harvest/RewardSettings.h"
#include "settlement/harvest/SettlementViewRewardChitFlyEffect.h"
#include "settlement/scene/SettlementScene.h"
#include "world/effects/Effects.h"

namespace Orvex {

using namespace RewardSettings;

static constexpr float kLanding = 0.1f;

Task<> RewardChits::PlayChitFly(std::vector<HexFaceIndex> tiles) {
    // Done before anything is counted, so that missing tiles leave neither a gap in the row nor a
    // pause in the timing.
    std::erase_if(tiles, [this](const HexFaceIndex& face) { return !_scene->GetTile(face); });
    if (tiles.empty()) co_return;
    // Up to four tiles start 0.1 s apart; eight start 0.05 s apart, so a long row does not take
    // longer and longer.
    const float apart = DelayOf(tiles.size());
    for (size_t i = 0; i < tiles.size(); ++i) {
        auto& chit = Host().Create<ChitUi>();
        chit.SetValue(_scene->ChitOf(*_model->Tile(tiles[i])));
        chit.Transform().Place("center");
        chit.Transform().SetAnchoredPosition({float(i) * ChitUiSpacing, 0});
        // Hidden, yet already in its place, because Fly takes its destination from this element.
        chit.Hide();
        _row.emplace_back(chit);
        Fly(tiles[i], chit, apart * float(i));
    }
    // Waits for the last start, its flight and its landing: three tiles take 0.2 + 0.8 + 0.1 = 1.1
    // s.
    co_await Seconds(apart * float(tiles.size() - 1) + ChitFlyDuration + kLanding);
}

Task<> RewardChits::Fly(HexFaceIndex face, Ref<ChitUi> to, float delay) {
    constexpr float kDepth = 30, kSize = 0.8f;
    co_await Seconds(delay);
    // Looked up again, since the tile may have gone during the delay. The chit in the row appears
    // even then, at the usual time.
    if (HexTile* tile = _scene->GetTile(face)) {
        const Node& from = tile->Chit();
        Node& chit = _scene->Board().AddChild("FlyingChit");
        chit.SetPosition(from.Position());
        chit.SetRotation(from.Rotation());
        tile->CopyChit(chit);
        chit.SetLayer(Layers::SettlementViewDice, true);
        const glm::vec2 place = _effects->ViewportOf({.element = to->Transform()});
        chit.Add<SettlementViewRewardChitFlyEffect>().FlyToScreenPosition({place, kDepth}, ChitFlyDuration);
        Scale(chit, glm::vec3(kSize), ChitFlyDuration);
        _sound->PlaySfx("hd_tile_start_move");
    }
    co_await Seconds(ChitFlyDuration);
    to->Show();
    to->Host().SetLocalScale(glm::vec3(0));
    Scale(to->Host(), glm::vec3(1), kLanding).SetEase(Ease::OutElastic);
    _sound->PlaySfx("hd_tile_land_top");
}

void RewardChits::FocusOnChitUi(size_t index) {
    constexpr float kSwell = 0.13f, kMove = 0.5f;
    const auto swell = [this](size_t i, float size) {
        Node& chit = _row[i]->Host();
        // Brings a running swell to its end first, so two of them do not fight over the scale.
        CompleteTweensOf(&chit);
        Scale(chit, glm::vec3(size), kSwell);
    };
    // The row moves by one space with each call, relative to where it is. The indices must
    // therefore come in order from 0 without skipping or repeating, or the focused chit is not at
    // the front.
    if (index > 0) {
        swell(index - 1, 1);
        MoveLocalBy(Host(), {-ChitUiSpacing, 0, 0}, kMove);
    }
    swell(index, ChitUiFocusScale);
}

}  // namespace Orvex
