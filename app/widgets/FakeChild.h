#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// Follows another as a child would.
class FakeChild : public Component {
public:
    void SetFakeParent(Node& parent);
    void OnUpdate() override;

private:
    Ref<Node> _fakeParent;
    glm::vec3 _position{0};
    glm::quat _rotation{1, 0, 0, 0};
};

}  // namespace Orvex
