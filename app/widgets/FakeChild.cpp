/*
 * Keeps its node where it was in relation to another when SetFakeParent was called, without moving
 * it in the tree.
 */
#include "app/widgets/FakeChild.h"

#include "engine/core/Node.h"

namespace Orvex {

void FakeChild::SetFakeParent(Node& parent) {
    _fakeParent = parent;
    _position = parent.ToLocal(Host().Position());
    // The parent's rotation is taken off on the left because OnUpdate puts it back on that side.
    _rotation = glm::inverse(parent.Rotation()) * Host().Rotation();
}

void FakeChild::OnUpdate() {
    if (!_fakeParent) return;
    Host().SetPosition(_fakeParent->ToWorld(_position));
    Host().SetRotation(_fakeParent->Rotation() * _rotation);
}

}  // namespace Orvex
