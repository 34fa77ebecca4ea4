#pragma once

#include "engine/render/GpuHandle.h"
#include "engine/render/Material.h"

#include <string>

namespace Engine {

// Turns a surface into a colour. The source is GLSL that defines
//     vec4 Surface(vec4 color)
// where `color` is that of the vertex, the texture and the material. It may read vPosition and vNormal in the
// world, vUv (both sets) and time, and call Light(vec3 rgb). Uniforms that it declares (float, vec2, vec3,
// vec4, sampler2D) get the properties of their names, from the material or else the global ones.
class Shader {
public:
    explicit Shader(std::string surface) : _surface(std::move(surface)) {}
    static const std::shared_ptr<Shader>& Lit();
    static const std::shared_ptr<Shader>& Unlit();

    // For the renderer. The textures of the properties take the units from `unit` on.
    void Use();
    void Apply(const Properties& material, const Properties& globals, int unit) const;
    uint32_t Number() const { return _number.value; }

private:
    struct Uniform {
        int location;
        uint32_t type;
        PropertyId name;
    };

    std::string _surface;
    GpuHandle _program;
    std::vector<Uniform> _uniforms;
    SerialNumber _number;
};

}  // namespace Engine
