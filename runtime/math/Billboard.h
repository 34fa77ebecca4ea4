#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// Keeps its object turned with a target, every frame; with the main camera if no other is given.
class Billboard : public Component {
public:
    Ref<Node> target;

    void OnEnable() override { Turn(); }
    void OnUpdate() override { Turn(); }

protected:
    virtual void TurnWith(const Node& target) = 0;

private:
    void Turn();
};

// Faces the way the target looks, so that it lies parallel to a camera's picture; or turns to where the
// target stands, about the vertical only.
class CameraFacingBillboard : public Billboard {
public:
    bool onlyY = false;
    glm::vec3 localRotationOffset{0};  // degrees

protected:
    void TurnWith(const Node& target) override;
};

// Takes over the target's turn about the vertical.
class CameraRotatingBillboard : public Billboard {
public:
    float localRotationOffsetY = 0;  // degrees

protected:
    void TurnWith(const Node& target) override;
};

}  // namespace Orvex
