#pragma once

#include "sightframe/kit/ARFrame.h"
#include "sightframe/kit/depth/DepthTexture.h"
#include "sightframe/kit/depth/DisparityBufferSynchronization.h"

namespace Engine {
class Camera;
class RigidBody;
}  // namespace Engine

namespace Orvex {

// The real surfaces that a phone sees, for things that are to bounce off them. Points are those of the
// camera's viewport, from 0 to 1 from the bottom left.
class MonoDepthHelper {
public:
    explicit MonoDepthHelper(const Engine::Camera& camera) : _camera(camera) {}

    // What the phone knows with that picture.
    void Follow(const Sightframe::ARFrame& frame);

    float GetDepth(glm::vec2 point) const;
    glm::vec3 GetPoint(glm::vec2 point) const;
    // Towards the camera; zero where there is none.
    glm::vec3 GetNormal(glm::vec2 point) const;

    // Turns back a die of that width that has flown into a surface, and has it tumble. It is looked for where
    // its middle is, or all over the cube.
    void CheckAndReactToCollision(Engine::RigidBody& body, float width, bool useCubeModel = false) const;

private:
    const Engine::Camera& _camera;
    std::shared_ptr<const Sightframe::DisparityBuffer> _seen;
    Sightframe::DisparityBufferSynchronization _synchronization;
    Sightframe::DepthTexture _disparities;
    float _worldScale = 1;
};

}  // namespace Orvex
