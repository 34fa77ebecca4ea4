/*
 * Fits canvases and a camera's projection to a screen that may be higher than wide. Canvases are
 * fitted on enabling and at every late update, the projection by a handler on the camera's
 * beforeDraw.
 */
#include "runtime/math/CanvasRotators.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Log.h"
#include "engine/render/SceneRenderer.h"
#include "engine/ui/Ui.h"
#include "runtime/math/MathExt.h"

namespace Orvex {

void CanvasRotator::SetOrientation() {
    const glm::vec2 screen = Ui::In(Scope()).ScreenSize();
    if (auto* canvas = Host().Get<Canvas>()) Fit(*canvas, screen.x / screen.y);
}

void OverlayCanvasRotator::Fit(Canvas& canvas, float aspect) {
    static constexpr float kSide = 2160;
    const bool landscape = aspect > 1;
    // The pivot's size before it is turned: an aspect of 0.5 gives 4320 by 2160, and the reference
    // below takes the two swapped, 2160 by 4320.
    const glm::vec2 size = landscape ? glm::vec2(aspect * kSide, kSide) : glm::vec2(kSide / aspect, kSide);
    canvas.SetReference(landscape ? size : glm::vec2(size.y, size.x));
    canvas.SetMatch(landscape ? 1.f : 0.f);
    if (!canvasPivot) return;
    canvasPivot->Host().SetLocalRotation(MathExt::FromEuler({0, 0, landscape ? 0 : 90}));
    canvasPivot->SetSize(size);
}

void ScreenSpaceCameraCanvasRotator::Fit(Canvas& canvas, float aspect) {
    const bool landscape = aspect > 1;
    // Empty at first, so the first call always passes; later ones do so only when the orientation
    // changes.
    if (_landscape == landscape) return;
    _landscape = landscape;
    canvas.SetReference({1920, landscape ? 1080 : 95});
    Log::Info(landscape ? "IN LANDSCAPE" : "IN PORTRAIT");
}

void ViewportRotator::OnEnable() {
    if (auto* camera = Host().Get<Camera>()) camera->beforeDraw.Add(*this, &ViewportRotator::SetOrientation);
}

void ViewportRotator::SetOrientation() {
    auto& camera = *Host().Get<Camera>();
    const glm::vec2 screen = Scope().GetOrAdd<SceneRenderer>().screenSize;
    // Cleared before Projection() is read, so that the turned matrix of the last draw does not
    // enter the new one. A wide screen is left with none.
    camera.fixedProjection.reset();
    if (screen.x > screen.y) return;
    const glm::mat4 turned = glm::mat4_cast(MathExt::FromEuler({0, 0, 90}));
    camera.fixedProjection = camera.Projection() * glm::scale(turned, {0.5625f, 0.5625f, 1});
}

}  // namespace Orvex
