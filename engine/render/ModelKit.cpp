/*
 * Keeps one mesh per key and one plain material per colour, so later requests get the same object
 * and a change to it shows everywhere.
 */
#include "engine/render/ModelKit.h"

#include "engine/core/Node.h"

namespace Engine {

MeshRenderer& ModelKit::Show(Node& parent, std::shared_ptr<Mesh> mesh) {
    auto& renderer = parent.Create<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.SetMaterial(Plain(kWhite));
    return renderer;
}

std::shared_ptr<Mesh> ModelKit::Model(const std::string& key, const std::function<Mesh()>& make) {
    auto& mesh = _meshes[key];
    if (!mesh) mesh = std::make_shared<Mesh>(make());
    return mesh;
}

std::shared_ptr<Material> ModelKit::Plain(const Color& color) {
    // Rounded to 8 bits a channel: 0.501 and 0.502 both become 128 and share a material. Channels
    // must lie within 0 to 1 to fit their byte.
    const glm::uvec4 bytes(glm::round(glm::vec4(color) * 255.f));
    auto& material = _plain[bytes.r << 24 | bytes.g << 16 | bytes.b << 8 | bytes.a];
    if (!material) material = Material::Lit(color);
    return material;
}

}  // namespace Engine
