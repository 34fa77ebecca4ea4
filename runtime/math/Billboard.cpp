/*
 * Turns an object along with a target: the base class settles on the target, and TurnWith of the
 * subclass writes the rotation.
 */
#include "runtime/math/Billboard.h"

#include "engine/render/Camera.h"
#include "runtime/math/MathExt.h"

namespace Orvex {

using namespace MathExt;

void Billboard::Turn() {
    if (!target)
        if (Camera* camera = Camera::Main(Scope())) target = camera->Host();
    if (target) TurnWith(*target);
}

void CameraFacingBillboard::TurnWith(const Node& target) {
    Node& node = Host();
    if (onlyY)
        node.LookAt({target.Position().x, node.Position().y, target.Position().z});
    else
        node.SetRotation(LookRotation(target.Forward(), target.Up()));
    // The facing is set anew above on each call, so the offset does not pile up from frame to
    // frame.
    if (localRotationOffset != glm::vec3(0))
        node.SetLocalRotation(FromEuler(ToEuler(node.LocalRotation()) + localRotationOffset));
}

void CameraRotatingBillboard::TurnWith(const Node& target) {
    glm::vec3 angles = ToEuler(Host().Rotation());
    // Only y is replaced; the object keeps its own x and z angles.
    angles.y = ToEuler(target.Rotation()).y + localRotationOffsetY;
    Host().SetRotation(FromEuler(angles));
}

}  // namespace Orvex
