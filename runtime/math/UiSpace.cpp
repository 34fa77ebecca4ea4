/*
 * Takes world points to the screen through the main camera of the canvas's scope, and an element's
 * centre to fractions of a camera's picture.
 */
#include "runtime/math/UiSpace.h"

namespace Orvex {

glm::vec3 WorldToUISpace(const Canvas& canvas, const glm::vec3& worldPosition) {
    const Camera* camera = Camera::Main(canvas.Scope());
    return camera ? glm::vec3(glm::vec2(camera->WorldToScreen(worldPosition)), 0) : glm::vec3(0);
}

glm::vec3 ToViewportPosition(const RectTransform& element, const Camera& camera, float z) {
    return {element.WorldArea().Center() / glm::vec2(camera.PixelSize()), z};
}

}  // namespace Orvex
