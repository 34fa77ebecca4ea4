#pragma once

#include "engine/ui/Control.h"

namespace Orvex {

// Turns something with a finger's sideways way, and back when that lets go.
class DragSpin : public TouchArea {
public:
    float Speed = 0.4f, Clamp = 12;
    void SetTarget(Node& target);  // itself at first
    bool TakesDrag(const Touch&) const override { return true; }
    void OnDragBegin(const Touch&) override { _dragging = true; }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override { _dragging = false; }
    void OnStart() override {
        if (!_target) SetTarget(Host());
    }
    void OnUpdate() override;

private:
    Ref<Node> _target;
    glm::quat _startRotation{1, 0, 0, 0};
    bool _dragging = false;
};

}  // namespace Orvex
