/*
 * Turns the form of the screen into a number from 0 to 1 and uses it to blend a position or a
 * scale between two given values. Both components do so in OnStart and do not follow later changes
 * of the screen.
 */
#include "app/widgets/AspectRatio.h"

#include "engine/core/Node.h"
#include "engine/ui/Ui.h"

namespace Orvex {

float CalculateAspectRatio(glm::vec2 screen) {
    constexpr float kNormal = 1.875f, kTall = 2.165333f;
    // A screen of 1080 by 2160 has the ratio 2, so 0.125 / 0.290333 gives about 0.43.
    return std::clamp((screen.y / screen.x - kNormal) / (kTall - kNormal), 0.f, 1.f);
}

static float FormOfScreen(const Component& component) {
    return CalculateAspectRatio(Ui::In(component.Scope()).ScreenSize());
}
void PositionWithAspectRatio::OnStart() {
    Transform().SetAnchoredPosition(glm::mix(NormalPosition, TallPosition, FormOfScreen(*this)));
}
void ScaleWithAspectRatio::OnStart() {
    Host().SetLocalScale(glm::vec3(glm::mix(NormalScale, TallScale, FormOfScreen(*this))));
}

}  // namespace Orvex
