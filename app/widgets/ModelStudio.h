#pragma once

#include "engine/core/Node.h"

namespace Engine {
class Camera;
class Texture;
}  // namespace Engine

namespace Orvex {

// Draws a model into a picture, in a scene of its own: nothing of it shows in the game's.
class ModelStudio {
public:
    ModelStudio(FrameLoop& loop, int pixels);

    Node& Stand() const { return *_stand; }  // what stands here is drawn
    // From that direction, so far away from the middle.
    void Look(const glm::vec3& middle, const glm::vec3& from, float distance);
    // Turned by so much. The next one is drawn into the same picture.
    const std::shared_ptr<Texture>& Draw(float degrees = 0);
    double Age() const;  // in real seconds

private:
    FrameLoop& _loop;
    const double _begin;
    Container _scope;
    Own<Node> _root;
    Ref<Node> _stand;
    Ref<Camera> _camera;
    std::shared_ptr<Texture> _canvas;
    const int _pixels;
};

}  // namespace Orvex
