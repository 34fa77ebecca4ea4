/*
 * Keeps shader values in a list searched by hashed name, and builds the ready-made materials on
 * top of it. Reading goes through Find and adds no entry; setting goes through At, which does.
 * IsTransparent looks only at the material's own values, not at the global ones.
 */
#include "engine/render/Material.h"

#include "engine/render/Shader.h"

namespace Engine {

namespace {

std::shared_ptr<Material> Make(std::shared_ptr<Shader> shader, const Color& color,
                               std::shared_ptr<Texture> texture) {
    auto material = std::make_shared<Material>(std::move(shader));
    material->Set("_Color", color);
    // Without a texture the name stays unset, so the global one applies.
    if (texture) material->Set("_MainTex", std::move(texture));
    return material;
}

}  // namespace

const Properties::Value* Properties::Find(PropertyId name) const {
    for (const Value& value : _values)
        if (value.name == name) return &value;
    return nullptr;
}

Properties::Value& Properties::At(PropertyId name) {
    if (const Value* value = Find(name)) return const_cast<Value&>(*value);
    // Growing the list can move it, so a pointer from Find may not outlive the next Set of a new
    // name.
    return _values.emplace_back(Value{name});
}

glm::vec4 Properties::Vector(PropertyId name) const {
    const Value* value = Find(name);
    return value ? value->vector : glm::vec4(0);
}

std::shared_ptr<Texture> Properties::GetTexture(PropertyId name) const {
    const Value* value = Find(name);
    return value ? value->texture : nullptr;
}

std::shared_ptr<Material> Material::Lit(const Color& color, std::shared_ptr<Texture> texture) {
    return Make(Shader::Lit(), color, std::move(texture));
}

std::shared_ptr<Material> Material::Unlit(const Color& color, std::shared_ptr<Texture> texture) {
    return Make(Shader::Unlit(), color, std::move(texture));
}

const std::shared_ptr<Material>& Material::Flat() {
    // One instance for the whole program: a change to it shows in everything that uses it, unless
    // a Copy is taken first.
    static const std::shared_ptr<Material> flat = [] {
        auto material = Unlit(kWhite);
        material->blend = Blend::Transparent;
        material->twoSided = true;
        return material;
    }();
    return flat;
}

bool Material::IsTransparent() const {
    if (blend != Blend::Auto) return true;
    static constexpr PropertyId kColor = "_Color", kOpacity = "_Opacity";
    const Value *color = Find(kColor), *opacity = Find(kOpacity);
    // An unset value counts as opaque; a colour with alpha 0.5 is enough for true.
    return (color && color->vector.a < 1) || (opacity && opacity->vector.x < 1);
}

}  // namespace Engine
