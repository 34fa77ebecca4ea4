#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"
#include "engine/motion/Tween.h"

namespace Orvex {

class Effects;
class MapLook;
class SoundManager;

// Two horns that come in from the sides to announce something new on the map. On a child of the camera's
// node.
class PlacementHorns : public Component {
public:
    explicit PlacementHorns(int faction) : _faction(faction) {}

    Task<> Blow();
    // Ends their node.
    Task<> Leave();

    void OnCreate() override;

private:
    // So far from the middle.
    Task<> Slide(float distance, Ease ease);

    const int _faction;
    Inject<Effects> _effects;
    Inject<MapLook> _look;
    Inject<SoundManager> _sound;
    Ref<Node> _horns[2];
};

}  // namespace Orvex
