#pragma once

#include "engine/core/Component.h"
#include "engine/render/Material.h"

namespace Engine {

class Camera;
class SceneRenderer;
struct Pose;

// Shows a mesh at its node. SetEnabled hides it.
class Renderer : public Component {
public:
    bool castsShadow = true;
    bool solid = true;  // a ray can hit it
    int8_t order = 0;   // on top of that of its transparent materials

    // One material for each range of the mesh; the last one serves all ranges that follow.
    void SetMaterial(std::shared_ptr<Material> material, size_t range = 0);
    const std::shared_ptr<Material>& SharedMaterial(size_t range = 0) const;
    size_t MaterialCount() const { return _materials.size(); }
    // A copy that only this renderer uses, made by the first call.
    Material& OwnMaterial(size_t range = 0);

    // In the world; empty without a shape.
    virtual const Bounds& WorldBounds() const;
    // Some camera saw it in the last frame.
    bool IsVisible() const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    friend class SceneRenderer;

    virtual Mesh* Shape() const = 0;
    virtual const glm::mat4& Place() const;
    virtual const Pose* Stance() const { return nullptr; }
    // Called before a camera draws a shape that turns with the camera.
    virtual void Face(const Camera& /*camera*/) {}

private:
    struct Slot {
        std::shared_ptr<Material> material;
        bool own = false;
    };

    std::vector<Slot> _materials;
    Ref<SceneRenderer> _scene;
    size_t _index = 0;       // in the scene renderer's list
    uint64_t _seen = 0;      // frame
    mutable Bounds _bounds;  // for the mesh and the transform below
    mutable uint32_t _measured = 0, _revision = 0, _transform = 0;
};

}  // namespace Engine
