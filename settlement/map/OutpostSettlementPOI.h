#pragma once

#include "settlement/scene/BoardCamera.h"
#include "settlement/scene/BoardPiece.h"

namespace Orvex {

class Effects;
class SettlementViewSceneDirector;

class OutpostSettlementPOI;

// The player looks at an outpost.
struct OutpostSelected {
    Ref<OutpostSettlementPOI> Outpost;
};

// A faction's banner on a plot of its own, outside of the tiles: `Board().AddChild().Add<...>()`, then Rest
// and Init.
class OutpostSettlementPOI : public BoardPiece {
public:
    // Anything but the three factions leaves its colour and its side as they were.
    void Init(FactionColor faction, bool constructed);
    void Constructed() { _constructed = true; }
    bool IsConstructed() const { return _constructed; }

    // Celebrated, the banner rises among fireworks; not in a lesson, which shows it in its own time.
    void Show(bool celebrate = false);
    void Hide();

    // The camera comes to it, and goes back to where it was.
    void EnterView();
    void ExitView();

    void OnCreate() override;
    void OnTapped() override { EnterView(); }

private:
    Inject<Effects> _effects;
    Inject<SettlementViewSceneDirector> _director;
    Ref<Node> _plot;
    Ref<MeshRenderer> _banner;
    BoardCamera::Pose _before{};  // of the camera
    bool _constructed = false;
};

}  // namespace Orvex
