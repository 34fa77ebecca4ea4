/*
 * Builds GLSL programs around a surface function and sets their uniforms. Use() joins the shared
 * blocks, the fixed vertex and fragment code and the surface's text, and lists the uniforms that
 * the program reads; Apply() walks that list to find their values. Apply() writes to the program
 * in use, so Use() of the same shader comes first. Texture unit 0 belongs to the shadow map, block
 * bindings 0 and 1 to Frame and Pose.
 */
#include "engine/render/Shader.h"

#include "engine/render/FrameBlock.h"
#include "engine/render/Gl.h"
#include "engine/render/PosedRenderer.h"
#include "engine/render/Texture.h"

namespace Engine {

namespace {

// row0 to row2 are the rows of the object's matrix. Their cross products turn the normal rightly
// under uneven scaling without an inverse: stretched by 2 along x, a normal of (1, 1, 0) becomes
// (1, 2, 0). The sign undoes the flip of a mirroring matrix. The length is off, so kMain
// normalizes.
constexpr const char* kVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 uv;
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
out vec3 vPosition, vSurfaceNormal;
out vec4 vColor, vUv;
void main() {
    vec4 p = vec4(position, 1.0);
    vec3 n = normal.xyz;
    Bend(p, n);
    vPosition = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
    vec3 x = cross(row1.xyz, row2.xyz), y = cross(row2.xyz, row0.xyz), z = cross(row0.xyz, row1.xyz);
    vSurfaceNormal = vec3(dot(x, n), dot(y, n), dot(z, n)) * sign(dot(row0.xyz, x));
    vColor = color;
    vUv = uv;
    gl_Position = viewProjection * vec4(vPosition, 1.0);
})";

// Sunlit() moves the point along its normal before the lookup, so that a surface doesn't shade
// itself, and averages four taps: with two of them lit and a shadow.x of 0.6 it returns 1 - 0.6 *
// 0.5 = 0.7. Outside the map it is fully lit. vNormal has to be set before Light() runs.
constexpr const char* kFragment = R"(
precision highp sampler2DShadow;
uniform sampler2DShadow shadowMap;
uniform sampler2D _MainTex;
uniform vec4 _Color, _MainTex_ST;
uniform float _Opacity, _GlobalDimDesaturation, _GlobalDimFade;
in vec3 vPosition, vSurfaceNormal;
in vec4 vColor, vUv;
out vec4 result;
vec3 vNormal;
bool isInFog = true;  // a surface may take itself out

float Sunlit() {
    if (shadow.x <= 0.0) return 1.0;
    vec3 p = (shadowMatrix * vec4(vPosition + vNormal * shadow.y, 1.0)).xyz * 0.5 + 0.5;
    if (any(lessThan(p.xy, vec2(0.0))) || any(greaterThan(p.xy, vec2(1.0)))) return 1.0;
    float lit = 0.0;
    for (int i = 0; i < 4; ++i)
        lit += texture(shadowMap, p + vec3(float(i & 1) - 0.5, float(i >> 1) - 0.5, 0.0) * shadow.z * 1.4);
    return 1.0 - shadow.x * (1.0 - lit * 0.25);
}
vec3 Light(vec3 rgb) {
    vec3 ambient = mix(ambientGround.rgb, ambientSky.rgb, vNormal.y * 0.5 + 0.5);
    float facing = max(dot(vNormal, lightDirection.xyz), 0.0);
    return rgb * (ambient + lightColor.rgb * facing * (facing > 0.0 ? Sunlit() : 1.0));
}
)";

// Texels come multiplied by alpha (see Texture::Id()), so they are divided before tint and fog,
// and the result is multiplied again for blending. isInFog is read after Surface(), which may
// clear it.
constexpr const char* kMain = R"(
void main() {
    vNormal = normalize(gl_FrontFacing ? vSurfaceNormal : -vSurfaceNormal);
    vec4 texel = texture(_MainTex, vUv.xy * _MainTex_ST.xy + _MainTex_ST.zw);
    if (texel.a > 0.0) texel.rgb /= texel.a;
    vec4 color = Surface(texel * vColor * _Color * vec4(1.0, 1.0, 1.0, _Opacity));
    float far = clamp((distance(vPosition, cameraPosition.xyz) - fogRange.x) * fogRange.y, 0.0, 1.0);
    if (isInFog) color.rgb = mix(color.rgb, fogColor.rgb, far * fogColor.a);
    vec3 grey = vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11)));
    color.rgb = mix(color.rgb, grey, _GlobalDimDesaturation * _GlobalDimFade);
    result = vec4(color.rgb * color.a, color.a);
})";

}  // namespace

const std::shared_ptr<Shader>& Shader::Lit() {
    static const auto shader =
        std::make_shared<Shader>("vec4 Surface(vec4 color) { return vec4(Light(color.rgb), color.a); }");
    return shader;
}

const std::shared_ptr<Shader>& Shader::Unlit() {
    static const auto shader = std::make_shared<Shader>("vec4 Surface(vec4 color) { return color; }");
    return shader;
}

void Shader::Use() {
    if (!_program.IsAlive()) {
        std::string vertex = std::string(FrameBlock::kSource) + Pose::kSource + kVertex;
        // The order matters: the surface may use what kFragment declares, and kMain calls the
        // surface.
        std::string fragment = std::string(FrameBlock::kSource) + kFragment + _surface + kMain;
        _program = Gl::Program(vertex.c_str(), fragment.c_str());
        glUseProgram(_program.Id());
        glUniformBlockBinding(_program.Id(), glGetUniformBlockIndex(_program.Id(), "Frame"), 0);
        glUniformBlockBinding(_program.Id(), glGetUniformBlockIndex(_program.Id(), "Pose"), 1);
        glUniform1i(glGetUniformLocation(_program.Id(), "shadowMap"), 0);
        _uniforms.clear();
        GLint count = 0;
        glGetProgramiv(_program.Id(), GL_ACTIVE_UNIFORMS, &count);
        for (GLint i = 0; i < count; ++i) {
            char name[256];
            GLint size;
            GLenum type;
            glGetActiveUniform(_program.Id(), GLuint(i), sizeof name, nullptr, &size, &type, name);
            GLint location = glGetUniformLocation(_program.Id(), name);
            // Members of uniform blocks have no location and drop out. The shadow map stays on
            // unit 0, so Apply() mustn't get to see it.
            if (location >= 0 && type != GL_SAMPLER_2D_SHADOW)
                _uniforms.push_back({location, type, PropertyId(std::string_view(name))});
        }
    }
    glUseProgram(_program.Id());
}

void Shader::Apply(const Properties& material, const Properties& globals, int unit) const {
    for (const Uniform& uniform : _uniforms) {
        const Properties::Value* value = material.Find(uniform.name);
        // A material's sampler without a texture falls back to the globals too. What neither of
        // them has becomes zero: without _GlobalDimFade, for instance, nothing turns grey.
        if (!value || (uniform.type == GL_SAMPLER_2D && !value->texture)) value = globals.Find(uniform.name);
        const glm::vec4 vector = value ? value->vector : glm::vec4(0);
        switch (uniform.type) {
            case GL_FLOAT:
                glUniform1f(uniform.location, vector.x);
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(uniform.location, 1, &vector.x);
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(uniform.location, 1, &vector.x);
                break;
            case GL_FLOAT_VEC4:
                glUniform4fv(uniform.location, 1, &vector.x);
                break;
            case GL_SAMPLER_2D: {
                glActiveTexture(GLenum(GL_TEXTURE0 + unit));
                // Id() may bind the texture to upload it, so the unit has to be chosen first, or
                // another unit would lose its texture.
                glBindTexture(GL_TEXTURE_2D, value && value->texture ? value->texture->Id() : 0);
                glUniform1i(uniform.location, unit++);
                break;
            }
        }
    }
}

}  // namespace Engine
