#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "protocol/Forward.h"

namespace Engine {
class Mesh;
class MeshRenderer;
}  // namespace Engine

namespace Orvex {

class Effects;
class MapLook;

// A hammer for each faction that builds in a settlement just now.
class SettlementActivityHammerVFX : public Component {
public:
    void SetActivity(Faction::FactionColor faction, bool isActive);
    void OnUpdate() override;

private:
    struct Hammer {
        Ref<Node> node;
        Tween scale;
        bool isShown = false;
    };
    std::array<Hammer, 3> _hammers;
};

// What goes on in a settlement, seen from the map: `Host().Create<SettlementActivityVisuals>()` on its
// marker.
class SettlementActivityVisuals : public Component {
public:
    float height = 9;  // at which something new shows

    void SetRecentActivity(Faction::FactionColor faction, bool isActive);
    // Something has grown, or has been built and shows above the settlement for a moment. One at a time; each
    // ends when it is over.
    Task<> NewGrowActivity(Faction::FactionColor faction, int cardCount);
    Task<> NewBuildActivity(Faction::FactionColor faction, std::shared_ptr<Mesh> building);
    bool IsNewActivityPlaying() const { return _isPlaying || _isPodiumOpen; }

    // For an event. False while something else plays.
    bool PlayOpenPodium();
    void PlayClosePodium();

    void OnCreate() override;

private:
    bool Begin();
    Task<> DropCards(Faction::FactionColor faction, int count);

    Inject<Effects> _effects;
    Inject<MapLook> _look;
    Ref<SettlementActivityHammerVFX> _hammers;
    Ref<MeshRenderer> _podium;
    bool _isPlaying = false, _isPodiumOpen = false;
};

}  // namespace Orvex
