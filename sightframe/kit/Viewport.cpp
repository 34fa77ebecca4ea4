/*
 * Makes viewports from a screen or a camera; in both cases the screen's sides decide the
 * orientation, and a square screen counts as Portrait.
 */
#include "sightframe/kit/Viewport.h"

#include "engine/render/Camera.h"
#include "engine/render/SceneRenderer.h"

namespace Sightframe {

Viewport Viewport::Of(const SceneRenderer& screen) {
    const glm::ivec2 size = screen.screenSize;
    return {size, size.x > size.y ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait};
}

Viewport Viewport::Of(const Camera& camera) {
    return {camera.PixelSize(), Of(camera.Scope().GetOrAdd<SceneRenderer>()).orientation};
}

}  // namespace Sightframe
