#pragma once

#include "dice/ThrowController.h"
#include "engine/render/LineRenderer.h"

namespace Orvex {

// For whoever tunes throws: draws what became of the finger's way, where throws can go, the target and the
// last arc, and tells of it in the log. Belongs on the node of a ThrowController.
class ThrowDrawings : public Component {
public:
    // A throw goes to wherever a finger leaves the board.
    bool pointerSetsTarget = false;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    LineRenderer& AddLine(const Color& color, float width);
    glm::vec3 OnGlass(glm::vec2 screen) const;
    void OnSwipe(const SwipeData& swipe);
    void ShowArc(const ThrowData& data);
    void AimAtPointer();

    Inject<Physics> _physics;
    Ref<ThrowController> _throws;
    Ref<Node> _drawings, _target;
    Ref<LineRenderer> _swipe, _strength, _range, _arc;
    glm::vec2 _strengthFrom{0};  // what the last way of the finger is measured from
    bool _isDown = false;
};

}  // namespace Orvex
