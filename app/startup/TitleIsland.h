#pragma once

#include "engine/render/Camera.h"

namespace Orvex {

// A small island of tiles that turns slowly in the sea, with its own camera and sun.
class TitleIsland : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Ref<Node> _island;
    Ref<Camera> _camera;
};

}  // namespace Orvex
