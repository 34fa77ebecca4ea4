#pragma once

#include "engine/core/Container.h"
#include "engine/core/FrameLoop.h"
#include "standins/ar/Yard.h"

namespace Engine {
class Camera;
class Material;
class Node;
class Texture;
}  // namespace Engine

namespace Orvex::StandIns {

// Takes pictures of a yard, more than 30 a second: its solids as one mesh under one texture. Paint and light
// go into this with the first picture, as they look from there. Without a graphics context pictures stay
// empty.
class YardCamera {
public:
    // Has a scene and a frame loop of its own: to be made before the game.
    explicit YardCamera(const Yard& yard);
    ~YardCamera();

    const Yard& Place() const { return _yard; }
    void Take(const Yard::Lens& lens, const std::shared_ptr<Engine::Texture>& film);

private:
    void Build(const glm::vec3& eye);

    const Yard& _yard;
    Engine::FrameLoop _loop;
    Engine::Container _scope{_loop};
    Engine::Own<Engine::Node> _root;
    Engine::Camera& _camera;
    std::shared_ptr<Engine::Material> _material;
    size_t _built = 0;  // how many things stood there
};

}  // namespace Orvex::StandIns
