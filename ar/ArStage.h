#pragma once

#include "engine/core/Node.h"
#include "sightframe/kit/NativeARSession.h"

namespace Orvex {

// The real world as the phone sees it, and in front of that what lies below this node: lit by the same sun,
// alone on the screen. Its session begins with `Session().Run(...)` and ends with it.
//   auto& stage = Host().Root().Create<ArStage>();
class ArStage : public Component {
public:
    static constexpr int kLayer = 12;

    // So many units of the scene are a metre.
    explicit ArStage(float worldScale = 1) : _worldScale(worldScale) {}

    Sightframe::IARSession& Session() const { return *_session; }
    Node& Head() const { return *_head; }  // where the phone is
    Camera& Lens() const;

    void OnCreate() override;
    void OnDestroy() override { _session = nullptr; }

private:
    const float _worldScale;
    Own<Sightframe::NativeARSession> _session;
    Ref<Node> _head;
};

}  // namespace Orvex
