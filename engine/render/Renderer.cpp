/*
 * Keeps the materials for a mesh's ranges, caches its bounds in the world and stands in the scene
 * renderer's list from OnEnable to OnDisable. The scene renderer reads these when it collects what
 * to draw.
 */
#include "engine/render/Renderer.h"

#include "engine/core/Node.h"
#include "engine/render/SceneRenderer.h"

namespace Engine {

void Renderer::OnEnable() {
    _scene = Scope().GetOrAdd<SceneRenderer>();
    _scene->Add(*this);
}
void Renderer::OnDisable() {
    if (_scene) _scene->Remove(*this);
}

void Renderer::SetMaterial(std::shared_ptr<Material> material, size_t range) {
    // A gap takes the last material, which SharedMaterial gave for those ranges before: with one
    // slot, setting range 2 makes slot 1 repeat slot 0.
    if (_materials.size() <= range)
        _materials.resize(range + 1, _materials.empty() ? Slot{material} : Slot{_materials.back().material});
    _materials[range] = {std::move(material)};
}

const std::shared_ptr<Material>& Renderer::SharedMaterial(size_t range) const {
    static const std::shared_ptr<Material> plain = Material::Lit(kWhite);
    if (_materials.empty()) return plain;
    const auto& material = _materials[std::min(range, _materials.size() - 1)].material;
    return material ? material : plain;
}

Material& Renderer::OwnMaterial(size_t range) {
    if (range >= _materials.size() || !_materials[range].own) {
        // SetMaterial clears the slot's flag, so the flag must be set after it.
        SetMaterial(SharedMaterial(range)->Copy(), range);
        _materials[range].own = true;
    }
    return *_materials[range].material;
}

const glm::mat4& Renderer::Place() const { return Host().World(); }

const Bounds& Renderer::WorldBounds() const {
    const Mesh* mesh = Shape();
    const uint32_t transform = Host().TransformVersion(), revision = mesh ? mesh->Revision() : 0,
                   number = mesh ? mesh->Number() : 0;
    if (number != _measured || transform != _transform || revision != _revision) {
        _bounds = mesh ? mesh->GetBounds().Transformed(Place()) : Bounds();
        _measured = number;
        _transform = transform;
        _revision = revision;
    }
    return _bounds;
}

// The scene renderer stores the frame plus one: seen in frame 7 gives 8, which passes in frame 8
// but not in 9. 0 means never seen.
bool Renderer::IsVisible() const { return IsLive() && _seen && _seen >= uint64_t(Loop().clock.frame); }

}  // namespace Engine
