#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

namespace Orvex {

// Where something of the world lies for the elements of a canvas; zero while there is no main camera.
glm::vec3 WorldToUISpace(const Canvas& canvas, const glm::vec3& worldPosition);
// The middle of an element as parts of a camera's picture, at a distance in front of the camera.
glm::vec3 ToViewportPosition(const RectTransform& element, const Camera& camera, float z);

}  // namespace Orvex
