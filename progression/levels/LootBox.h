#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"

namespace Orvex {

class Effects;
class MapLook;
class SoundManager;

// A chest that falls onto its place in the world, and opens. Its lock wears the colour of a faction.
class LootBox : public Component {
public:
    explicit LootBox(int faction) : _faction(faction) {}

    Task<> Drop();
    Task<> Open();

    void OnCreate() override;

private:
    const int _faction;
    Inject<Effects> _effects;
    Inject<MapLook> _look;
    Inject<SoundManager> _sound;
    Ref<Node> _chest, _lid;
};

}  // namespace Orvex
