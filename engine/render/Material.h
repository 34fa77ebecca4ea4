#pragma once

#include "engine/render/Color.h"
#include "engine/render/Mesh.h"

#include <memory>
#include <string_view>
#include <vector>

namespace Engine {

class Shader;
class Texture;

// The name of a value that shaders read, as a number that is the same in every run.
struct PropertyId {
    constexpr PropertyId(std::string_view name) {
        for (char c : name) value = (value ^ uint8_t(c)) * 0x100000001B3u;
    }
    constexpr PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    bool operator==(const PropertyId&) const = default;
    uint64_t value = 0xCBF29CE484222325u;
};

// Values for shaders by name. A keyword is a number: 1 when it is on.
class Properties {
public:
    struct Value {
        PropertyId name;
        glm::vec4 vector{0};
        std::shared_ptr<Texture> texture;
    };

    void Set(PropertyId name, float value) { At(name).vector = glm::vec4(value, 0, 0, 0); }
    void Set(PropertyId name, const glm::vec4& value) { At(name).vector = value; }
    void Set(PropertyId name, std::shared_ptr<Texture> value) { At(name).texture = std::move(value); }

    // Zero or null when it was never set.
    float Float(PropertyId name) const { return Vector(name).x; }
    glm::vec4 Vector(PropertyId name) const;
    std::shared_ptr<Texture> GetTexture(PropertyId name) const;
    const Value* Find(PropertyId name) const;

private:
    Value& At(PropertyId name);
    std::vector<Value> _values;
};

// How a surface looks. Every shader knows "_Color", "_Opacity", "_MainTex" and "_MainTex_ST" (scale and
// offset of the texture). What a material does not set comes from the global properties. One whose colour or
// opacity is below 1 is transparent.
class Material : public Properties {
public:
    enum class Blend : uint8_t { Auto, Transparent, Additive };

    explicit Material(std::shared_ptr<Shader> shader = nullptr) : shader(std::move(shader)) {}
    static std::shared_ptr<Material> Lit(const Color& color, std::shared_ptr<Texture> texture = nullptr);
    static std::shared_ptr<Material> Unlit(const Color& color, std::shared_ptr<Texture> texture = nullptr);
    // For what is coloured by its vertices and seen from both sides: lines, particles, texts.
    static const std::shared_ptr<Material>& Flat();
    std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

    std::shared_ptr<Shader> shader;  // null: lit
    Blend blend = Blend::Auto;
    bool twoSided = false;
    int8_t order = 0;  // among the transparent, those with a higher one come later

    bool IsTransparent() const;
    uint32_t Number() const { return _number.value; }

private:
    SerialNumber _number;
};

}  // namespace Engine
