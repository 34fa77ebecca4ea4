/*
 * Turns shapes, pictures and text into quads for one shader, which works out soft edges from the
 * distance to a rounded rectangle. A drawing call first asks Skips whether anything would be seen,
 * then writes four vertices per quad under the current matrix, clip and alpha. Quads gather in the
 * Device until Flush uploads them and draws them in batches, in the order they came. Begin has to
 * come before any drawing, and End sends what is left; a full glyph atlas forces a Flush in
 * between. Colours are premultiplied by alpha on their way into vertices, and the blending relies
 * on that.
 */
#include "engine/paint/Painter.h"

#include "engine/paint/Icons.h"
#include "engine/paint/Sprite.h"
#include "engine/paint/TextLayout.h"
#include "engine/render/Gl.h"
#include "engine/render/Texture.h"

#include <glm/gtc/constants.hpp>

#include <cstddef>

namespace Engine {

namespace {

constexpr int kAtlasSide = 2048;
constexpr float kPlain = 1e4f;  // half the side of a shape whose edges lie out of sight

// The fragment shader compares these numbers with 0.5 and 1.5, so their order matters.
enum Source : uint8_t { kColor, kAtlas, kTexture };

// Open describes this layout to GL, with `local` and `half` read as one vec4 and `radius`,
// `stroke`, `blur` as one vec3. Moving a field inside such a group changes what the shader reads.
struct Vertex {
    glm::vec2 position;  // pixels of the target
    glm::vec2 local;     // pixels from the middle of the shape
    glm::vec2 half;      // half its size
    float radius, stroke, blur;
    glm::vec2 uv;
    float source;
    uint32_t color;
};

// `source` is the font, or null for an icon. `size` counts half pixels, `shift` and `outline`
// count quarter pixels, so that near-equal requests share one picture.
struct GlyphKey {
    const void* source;
    uint32_t index;
    uint16_t size;
    uint8_t shift, outline;
    bool operator==(const GlyphKey&) const = default;
};

struct GlyphHash {
    size_t operator()(const GlyphKey& key) const {
        // The four fields take separate bits of the 64, so different keys of one source give
        // different values here.
        uint64_t rest = uint64_t(key.index) << 32 | uint64_t(key.size) << 16 | key.shift << 8 | key.outline;
        return (reinterpret_cast<uintptr_t>(key.source) ^ rest * 0x9E3779B97F4A7C15u) * 0xD6E8FEB86659FD93u >>
               20;
    }
};

// Both `corner` and `size` are in atlas pixels and include the clear border; `offset` leads from
// the glyph's origin to that bordered corner.
struct AtlasGlyph {
    glm::vec2 corner, size, offset;
    bool colored;
};

// Pixel 0 maps to -1 and the target's full size to 1, with no flip, so row 0 of the target is GL's
// lowest row. Flush can therefore hand clips to glScissor unchanged.
constexpr const char* kVertexShader = R"(
uniform vec2 target;
layout(location = 0) in vec2 position;
layout(location = 1) in vec4 box;
layout(location = 2) in vec3 edge;
layout(location = 3) in vec3 picture;
layout(location = 4) in vec4 color;
out vec4 vBox;
out vec3 vPicture;
out vec4 vColor;
flat out vec3 vEdge;
void main() {
    gl_Position = vec4(position / target * 2.0 - 1.0, 0.0, 1.0);
    vBox = box;
    vEdge = edge;
    vPicture = picture;
    vColor = color;
})";

// `d` is the distance to the edge in pixels, negative inside. With half size (50, 20) and radius
// 5, the point (49, 0) gives q = (4, -15) and d = 4 - 5 = -1, so it is fully covered; on the edge
// itself coverage is one half. A stroke folds the distance around a line half its width inside the
// edge, so outlines grow inwards: with stroke 2, d = -1 stays -1 but d = -3 becomes 1, outside. A
// blur widens the ramp and smooths it.
constexpr const char* kFragmentShader = R"(
uniform sampler2D atlas, image;
in vec4 vBox;
in vec3 vPicture;
in vec4 vColor;
flat in vec3 vEdge;
out vec4 result;
void main() {
    vec2 q = abs(vBox.xy) - vBox.zw + vEdge.x;
    float d = min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - vEdge.x;
    if (vEdge.y > 0.0) d = abs(d + vEdge.y * 0.5) - vEdge.y * 0.5;
    float covered = clamp(0.5 - d / max(vEdge.z, 1.0), 0.0, 1.0);
    if (vEdge.z > 0.0) covered *= covered * (3.0 - 2.0 * covered);
    vec4 texel = vec4(1.0);
    if (vPicture.z > 1.5) texel = texture(image, vPicture.xy);
    else if (vPicture.z > 0.5) texel = texture(atlas, vPicture.xy);
    result = vColor * texel * covered;
})";

float Length(glm::vec2 v) { return std::sqrt(v.x * v.x + v.y * v.y); }

// The upright box around a transformed rectangle. Taking the negative and positive parts of both
// edge vectors covers any rotation: a 10 by 4 area turned by 90 degrees has edges (0, 10) and (-4,
// 0), so the box runs from (-4, 0) to (0, 10).
Rect Bounds(const glm::mat3x2& matrix, const Rect& area) {
    glm::vec2 a = matrix * glm::vec3(area.x, area.y, 1), x = matrix[0] * area.width,
              y = matrix[1] * area.height;
    glm::vec2 low = a + glm::min(x, 0.f) + glm::min(y, 0.f), high = a + glm::max(x, 0.f) + glm::max(y, 0.f);
    return Rect::FromCorners(low, high);
}

}  // namespace

struct Painter::Device {
    // A run of quads that share a clip and at most one texture. It starts where the batch before
    // it ends; texture 0 means that none of its quads reads an image.
    struct Batch {
        size_t end;  // in vertices
        uint32_t texture;
        glm::ivec4 clip;
    };

    Texture* target = nullptr;
    // Waits for the first Flush, which resets it, so a second Flush in the same frame keeps what
    // is already drawn.
    std::optional<Color> clear;
    std::vector<Vertex> vertices;
    std::vector<Batch> batches;
    GpuHandle program, array, buffer, indices, atlas;
    size_t indexed = 0;  // quads that the index buffer serves
    GLint targetSize = -1;

    std::unordered_map<GlyphKey, AtlasGlyph, GlyphHash> glyphs;
    // Scratch space: Glyph has a font or an icon draw into it, and Place copies it to the atlas.
    GlyphBitmap bitmap;
    std::vector<uint8_t> upload;
    glm::ivec2 free{0, 0};  // where the next glyph goes
    // The tallest glyph of the current row, which decides where the next row starts.
    int rowHeight = 0;

    // Arc's scratch space, kept between calls to spare allocations.
    std::vector<glm::vec2> points;

    // Makes all GPU objects anew. Begin calls it whenever the program isn't alive, so nothing here
    // may count on earlier state.
    void Open() {
        program = Gl::Program(kVertexShader, kFragmentShader);
        glUseProgram(program.Id());
        // These units match the ones Flush binds: the atlas on 0, a batch's own texture on 1.
        glUniform1i(glGetUniformLocation(program.Id(), "atlas"), 0);
        glUniform1i(glGetUniformLocation(program.Id(), "image"), 1);
        targetSize = glGetUniformLocation(program.Id(), "target");
        array = GpuHandle(GpuHandle::Kind::VertexArray);
        buffer = GpuHandle(GpuHandle::Kind::Buffer);
        indices = GpuHandle(GpuHandle::Kind::Buffer);
        // The new index buffer is empty, so the next Flush with quads has to fill it.
        indexed = 0;
        // The vertex array remembers the index buffer and the attribute layout, so it must be
        // bound before both are set.
        glBindVertexArray(array.Id());
        glBindBuffer(GL_ARRAY_BUFFER, buffer.Id());
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.Id());
        auto attribute = [](int place, int count, GLenum type, bool normalized, size_t offset) {
            glEnableVertexAttribArray(place);
            glVertexAttribPointer(place, count, type, normalized, sizeof(Vertex),
                                  reinterpret_cast<void*>(offset));
        };
        attribute(0, 2, GL_FLOAT, false, offsetof(Vertex, position));
        attribute(1, 4, GL_FLOAT, false, offsetof(Vertex, local));
        attribute(2, 3, GL_FLOAT, false, offsetof(Vertex, radius));
        attribute(3, 3, GL_FLOAT, false, offsetof(Vertex, uv));
        // Normalized bytes reach the shader as 0 to 1.
        attribute(4, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
        atlas = GpuHandle(GpuHandle::Kind::Texture);
        glBindTexture(GL_TEXTURE_2D, atlas.Id());
        // GL's default filter expects mipmaps, which the atlas doesn't have; without this line it
        // would sample as black.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        ClearAtlas();
    }

    // Forgets the glyphs together with their pixels, since the stored corners mean nothing
    // afterwards. Quads still waiting would lose their pictures, so Place flushes first.
    void ClearAtlas() {
        glyphs.clear();
        free = {0, 0};
        rowHeight = 0;
        const std::vector<uint32_t> clear(size_t(kAtlasSide) * kAtlasSide);  // of what was there
        glBindTexture(GL_TEXTURE_2D, atlas.Id());
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, kAtlasSide, kAtlasSide, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     clear.data());
    }

    // Room with a clear border of one pixel all around.
    AtlasGlyph Place() {
        // The border keeps linear filtering from pulling in a neighbour and lets the glyph's own
        // edge fade out.
        glm::ivec2 size = bitmap.size + 2;
        // Starts a new row below the tallest glyph of this one. With `free` at (2040, 0), a row 20
        // high and a glyph 12 wide, 2052 exceeds 2048, so the glyph goes to (0, 20).
        if (free.x + size.x > kAtlasSide) free = {0, free.y + std::exchange(rowHeight, 0)};
        // The quads gathered so far point at the old pixels, so they are drawn before the atlas is
        // emptied.
        if (free.y + size.y > kAtlasSide) {
            Flush();
            ClearAtlas();
        }
        upload.assign(size_t(size.x) * size.y * 4, 0);
        for (int y = 0; y < bitmap.size.y; ++y)
            for (int x = 0; x < bitmap.size.x; ++x) {
                size_t from = size_t(y) * bitmap.size.x + x;
                uint8_t* to = &upload[(size_t(y + 1) * size.x + x + 1) * 4];
                // A plain glyph has one byte of coverage per pixel; copied to all four channels it
                // acts as premultiplied white, which the vertex colour then tints.
                for (int c = 0; c < 4; ++c)
                    to[c] = bitmap.colored ? bitmap.pixels[from * 4 + c] : bitmap.pixels[from];
            }
        glBindTexture(GL_TEXTURE_2D, atlas.Id());
        glTexSubImage2D(GL_TEXTURE_2D, 0, free.x, free.y, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                        upload.data());
        // The border moves the corner one pixel up and left, so the offset follows.
        AtlasGlyph glyph{free, size, bitmap.offset - 1, bitmap.colored};
        free.x += size.x;
        rowHeight = std::max(rowHeight, size.y);
        return glyph;
    }

    void Flush() {
        // A clear without any quads still has to reach the target.
        if (!clear && vertices.empty()) return;
        glm::ivec2 size = target->Size();
        glBindFramebuffer(GL_FRAMEBUFFER, target->Framebuffer());
        glViewport(0, 0, size.x, size.y);
        // glClear obeys the scissor, so a clip left from earlier would leave part of the target
        // uncleared.
        glDisable(GL_SCISSOR_TEST);
        if (clear) {
            glClearColor(clear->r * clear->a, clear->g * clear->a, clear->b * clear->a, clear->a);
            glClear(GL_COLOR_BUFFER_BIT);
            clear.reset();
        }
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        // Suits premultiplied colours: the source is added as it is and alpha just dims what lies
        // below.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glEnable(GL_SCISSOR_TEST);
        glUseProgram(program.Id());
        glUniform2f(targetSize, float(size.x), float(size.y));
        glBindVertexArray(array.Id());
        glBindBuffer(GL_ARRAY_BUFFER, buffer.Id());
        glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(Vertex), vertices.data(), GL_STREAM_DRAW);
        // The indices depend on a quad's number alone, so they are rebuilt just when there are
        // more quads than before. Doubling keeps that rare: 5000 quads make room for 10000.
        if (size_t quads = vertices.size() / 4; quads > indexed) {
            indexed = std::max<size_t>(quads * 2, 4096);
            std::vector<uint32_t> all;
            // Two triangles share the diagonal from the first to the third corner, so quad 1 gives
            // 4, 5, 6 and 4, 6, 7.
            for (uint32_t v = 0; v < indexed * 4; v += 4)
                all.insert(all.end(), {v, v + 1, v + 2, v, v + 2, v + 3});
            glBufferData(GL_ELEMENT_ARRAY_BUFFER, all.size() * sizeof(uint32_t), all.data(), GL_STATIC_DRAW);
        }
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, atlas.Id());
        glActiveTexture(GL_TEXTURE1);
        size_t start = 0;
        for (const Batch& batch : batches) {
            // The atlas fills in where a batch has no texture, so that unit 1 has something
            // complete bound.
            glBindTexture(GL_TEXTURE_2D, batch.texture ? batch.texture : atlas.Id());
            glScissor(batch.clip.x, batch.clip.y, batch.clip.z, batch.clip.w);
            // Four vertices become six indices: a batch that starts at vertex 8 starts at index
            // 12, which is byte 48.
            glDrawElements(GL_TRIANGLES, GLsizei((batch.end - start) / 4 * 6), GL_UNSIGNED_INT,
                           reinterpret_cast<void*>(start / 4 * 6 * sizeof(uint32_t)));
            start = batch.end;
        }
        // Place and ClearAtlas bind the atlas without choosing a unit, so unit 0 is made active
        // again.
        glActiveTexture(GL_TEXTURE0);
        glBindVertexArray(0);
        vertices.clear();
        batches.clear();
    }

    // The next quad goes where the state says, with this texture if any.
    Vertex* Quad(const Rect& clip, uint32_t texture = 0) {
        // Rounding both corners, not the size, makes clips that touch still touch in whole pixels.
        glm::ivec2 low = glm::round(clip.Min()), size = glm::ivec2(glm::round(clip.Max())) - low;
        // An empty clip may come out negative, which glScissor rejects.
        glm::ivec4 area(low, glm::max(size, 0));
        Batch* last = batches.empty() ? nullptr : &batches.back();
        // Shapes and glyphs don't read the image, so they join a batch with any texture, and a
        // batch without one can still take its first. A new clip or a second texture starts a new
        // batch.
        if (!last || last->clip != area || (texture && last->texture && last->texture != texture))
            last = &batches.emplace_back(Batch{0, texture, area});
        if (texture) last->texture = texture;
        vertices.resize(vertices.size() + 4);
        last->end = vertices.size();
        // Good until the next Quad or Flush, as the vector may move; callers fill all four
        // vertices at once.
        return &vertices[vertices.size() - 4];
    }
};

// Of a part, from 0 to 1.
using Corners = std::array<glm::vec2, 4>;
// The corners go around the rectangle, as the index pattern needs; a crossed order would fold the
// quad.
static constexpr Corners kAll{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

// A rounded rectangle or a part of it.
struct Painter::Shape {
    Rect area;
    Color from, to;
    // In the units of `area`; Add turns them into pixels. A stroke of 0 means filled.
    float radius = 0, stroke = 0, blur = 0;
    glm::vec2 gradient{0, 1};  // from the middle, for the whole way
    Texture* texture = nullptr;
    glm::vec2 uvCorner{0, 0}, uvSize{1, 1};  // for the whole area
    Corners part = kAll;                     // the whole gets room for its soft edge
    bool whole = true;
};

Painter::Painter() : _device(std::make_unique<Device>()) {}
Painter::~Painter() = default;

// Keeps a pointer to the target, which has to live until End. State and saved states start afresh,
// so nothing carries over from the last frame.
void Painter::Begin(Texture& target, std::optional<Color> clear) {
    _device->target = &target;
    _device->clear = clear;
    _state = State();
    _state.clip = {0, 0, float(target.Size().x), float(target.Size().y)};
    _saved.clear();
    // Without a context the program stays dead; calls are then still recorded, but Skips stops
    // them before any drawing.
    if (GpuHandle::HasContext() && !_device->program.IsAlive()) _device->Open();
}

void Painter::End() {
    if (GpuHandle::HasContext()) _device->Flush();
}

Painter::Scope Painter::Save() {
    _saved.push_back(_state);
    return Scope(*this);
}

// Needs a state saved before it, since taking from an empty stack is undefined.
void Painter::Restore() {
    _state = _saved.back();
    _saved.pop_back();
}

// The new transform applies before those already set. The first two columns are directions and get
// 0, so the old offset moves just the third.
void Painter::Transform(const glm::mat3x2& m) {
    glm::mat3x2& matrix = _state.matrix;
    matrix = {matrix * glm::vec3(m[0], 0), matrix * glm::vec3(m[1], 0), matrix * glm::vec3(m[2], 1)};
    // The root of the area's growth, one number for text sizes and line widths even when the axes
    // differ: scales of 2 and 8 give 4.
    _state.scale = std::sqrt(std::abs(matrix[0].x * matrix[1].y - matrix[0].y * matrix[1].x));
}

void Painter::Rotate(float degrees) {
    float s = std::sin(glm::radians(degrees)), c = std::cos(glm::radians(degrees));
    Transform({{c, s}, {-s, c}, {0, 0}});
}

// A clip can shrink but not grow until Restore. Under a rotation it is the upright box around the
// area, not the turned area itself.
void Painter::Clip(const Rect& area) { _state.clip = _state.clip.Intersected(Bounds(_state.matrix, area)); }

// The extra pixel leaves room for soft edges that reach past the area.
bool Painter::Shows(const Rect& area) const {
    return _state.alpha > 0 && _state.clip.Overlaps(Bounds(_state.matrix, area).Inset(-1));
}

// Tells the caller to stop, and notes what would be seen on the way. Recording comes before the
// test for a live program, so it works without a GPU; what is hidden or fully clear isn't
// recorded.
bool Painter::Skips(PaintRecord::Kind kind, const Rect& area, const Color& color, std::string_view text) {
    if (!Shows(area)) return true;
    if (_records) {
        Color seen = color;
        seen.a *= _state.alpha;
        _records->push_back({kind, Bounds(_state.matrix, area), seen, std::string(text)});
    }
    return !_device->program.IsAlive();
}

// Expects the caller to have asked Skips. Sizes become target pixels here, so edges stay about one
// pixel soft at any scale.
void Painter::Add(const Shape& shape) {
    glm::vec2 scale(Length(_state.matrix[0]), Length(_state.matrix[1]));
    glm::vec2 size = shape.area.Size() * scale, half = size / 2.f;
    if (!(size.x > 0 && size.y > 0)) return;
    float least = std::min(scale.x, scale.y), blur = shape.blur * least;
    // A radius beyond half the shorter side would break the distance formula; at exactly half, a
    // square turns into a circle.
    float radius = std::min(shape.radius * least, std::min(half.x, half.y));
    // Room for the fade outside the edge, as a share of the size: 100 pixels without blur give
    // 0.01, so corners 0 and 1 move to -0.01 and 1.01.
    glm::vec2 fringe = shape.whole ? (1 + blur) / size : glm::vec2(0);
    Vertex* vertex = _device->Quad(_state.clip, shape.texture ? shape.texture->Id() : 0);
    for (glm::vec2 t : shape.part) {
        t += (glm::step(0.5f, t) * 2.f - 1.f) * fringe;
        // Clamped, because the widened corners lie slightly outside 0 to 1.
        Color color =
            glm::mix(shape.from, shape.to, glm::clamp(glm::dot(t - 0.5f, shape.gradient) + 0.5f, 0.f, 1.f));
        color.a *= _state.alpha;
        *vertex++ = {.position = _state.matrix * glm::vec3(shape.area.Min() + t * shape.area.Size(), 1),
                     .local = (t - 0.5f) * size,
                     .half = half,
                     .radius = radius,
                     .stroke = shape.stroke * least,
                     .blur = blur * 2,
                     .uv = shape.uvCorner + t * shape.uvSize,
                     .source = float(shape.texture ? kTexture : kColor),
                     .color = PackColor({glm::vec3(color) * color.a, color.a})};
    }
}

void Painter::Rectangle(const Rect& area, const Color& color, float radius) {
    if (!Skips(PaintRecord::Kind::Shape, area, color))
        Add({.area = area, .from = color, .to = color, .radius = radius});
}

void Painter::Outline(const Rect& area, const Color& color, float thickness, float radius) {
    if (!Skips(PaintRecord::Kind::Shape, area, color))
        Add({.area = area, .from = color, .to = color, .radius = radius, .stroke = thickness});
}

void Painter::Gradient(const Rect& area, const Color& from, const Color& to, float radius, float angle) {
    if (Skips(PaintRecord::Kind::Shape, area, from)) return;
    // Along the direction the colours meet the corners, whatever the shape.
    glm::vec2 way(-std::sin(glm::radians(angle)), std::cos(glm::radians(angle)));
    // Dividing by the sum of both parts makes the opposite corners reach exactly 0 and 1. Angle 0
    // gives (0, 1), from top to bottom; 45 degrees on a square gives (-0.5, 0.5), from the top
    // right corner to the bottom left.
    glm::vec2 along = way * area.Size();
    Add({.area = area,
         .from = from,
         .to = to,
         .radius = radius,
         .gradient = along / std::max(std::abs(along.x) + std::abs(along.y), 1e-6f)});
}

// The blur reaches outside the area, so the visibility test covers that too. The radius is at
// least the blur, which rounds the corners of a soft shadow.
void Painter::Shadow(const Rect& area, const Color& color, float blur, float radius) {
    if (!Skips(PaintRecord::Kind::Shape, area.Inset(-blur), color))
        Add({.area = area, .from = color, .to = color, .radius = std::max(radius, blur), .blur = blur});
}

void Painter::Circle(glm::vec2 center, float radius, const Color& color) {
    Rectangle(Rect::Around(center, glm::vec2(radius * 2)), color, radius);
}

void Painter::Ring(glm::vec2 center, float radius, float thickness, const Color& color) {
    Outline(Rect::Around(center, glm::vec2(radius * 2)), color, thickness, radius);
}

// Angles are in degrees from straight up, and a positive sweep runs clockwise. `radius` is the
// outer edge, as in Ring.
void Painter::Arc(glm::vec2 center, float radius, float thickness, float start, float sweep,
                  const Color& color) {
    if (sweep == 0) return;
    // A full turn drawn as a line would show its two ends.
    if (std::abs(sweep) >= 360) return Ring(center, radius, thickness, color);
    float middle = radius - thickness / 2;
    // Longer arcs and bigger radii get more pieces: 25 pixels give 4 * 5 = 20 for a full circle,
    // so 5 for a quarter.
    int steps =
        int(std::ceil(std::abs(sweep) / 360 * std::clamp(4 * std::sqrt(radius * _state.scale), 12.f, 128.f)));
    std::vector<glm::vec2>& points = _device->points;
    points.clear();
    for (int i = 0; i <= steps; ++i) {
        float angle = glm::radians(start + sweep * float(i) / float(steps));
        points.push_back(center + middle * glm::vec2(std::sin(angle), -std::cos(angle)));
    }
    Polyline(points, thickness, color);
}

void Painter::Line(glm::vec2 from, glm::vec2 to, float thickness, const Color& color) {
    glm::vec2 points[] = {from, to};
    Polyline(points, thickness, color);
}

// Each piece is a rectangle cut at the angle where it meets the next, with round ends where it meets none.
void Painter::Polyline(std::span<const glm::vec2> points, float thickness, const Color& color, bool closed) {
    if (points.size() < 2) return;
    Rect area = Rect::FromCorners(points[0], points[0]);
    for (glm::vec2 point : points)
        area = Rect::FromCorners(glm::min(area.Min(), point), glm::max(area.Max(), point));
    if (Skips(PaintRecord::Kind::Shape, area.Inset(-thickness / 2), color)) return;

    float width = thickness * _state.scale;
    Color seen = color;
    // A line thinner than a pixel is drawn one pixel wide but fainter, so 0.25 pixels give a
    // quarter of the alpha and the line doesn't break up.
    seen.a *= _state.alpha * std::min(width, 1.f);
    uint32_t packed = PackColor({glm::vec3(seen) * seen.a, seen.a});
    float half = std::max(width, 1.f) / 2;

    size_t count = points.size(), pieces = closed ? count : count - 1;
    // The wrap lets a closed line find its first point again after the last.
    auto at = [&](size_t i) { return _state.matrix * glm::vec3(points[i % count], 1); };
    auto direction = [&](size_t i) {
        glm::vec2 way = at(i + 1) - at(i);
        float length = Length(way);
        // Points that coincide have no direction; zero marks that for `lean` and for the loop.
        return length > 1e-4f ? way / length : glm::vec2(0);
    };
    // How far the cut leans along the piece for each pixel sideways; none where the turn is too sharp.
    auto lean = [](glm::vec2 a, glm::vec2 b) -> std::optional<float> {
        float cosine = glm::dot(a, b);
        // Beyond roughly 100 degrees of turn the cut would stick out too far, so both pieces get
        // round ends instead.
        if (cosine < -0.2f || a == glm::vec2(0) || b == glm::vec2(0)) return std::nullopt;
        // The tangent of half the turn: 90 degrees give 1 / (1 + 0) = 1, a cut at 45 degrees.
        return (a.x * b.y - a.y * b.x) / (1 + cosine);
    };
    for (size_t i = 0; i < pieces; ++i) {
        // Everything from here on is in target pixels, as `at` has applied the matrix. `reach`
        // adds a pixel for the soft edge.
        glm::vec2 from = at(i), way = direction(i), side(-way.y, way.x);
        float length = Length(at(i + 1) - from), reach = half + 1;
        if (way == glm::vec2(0)) continue;
        std::optional<float> before, after;
        if (closed || i > 0) before = lean(direction((i + count - 1) % count), way);
        if (closed || i + 1 < pieces) after = lean(way, direction((i + 1) % count));
        // An end that is joined lies far outside the shape, so that it isn't rounded.
        float low = before ? -kPlain : -half, high = after ? length + kPlain : length + half;
        Vertex* vertex = _device->Quad(_state.clip);
        // Neighbours get the same cut from opposite sides, so they meet without gap or overlap.
        // With a lean of 1, the corner at y = 3 lies at length - 3 on this piece and at 3 on the
        // next, which is the same point.
        for (auto [end, across] : {std::pair{0, -1.f}, {1, -1.f}, {1, 1.f}, {0, 1.f}}) {
            float y = across * reach;
            float x = end ? length + (after ? -*after * y : reach) : before ? *before * y : -reach;
            *vertex++ = {.position = from + way * x + side * y,
                         .local = {x - (low + high) / 2, y},
                         .half = {(high - low) / 2, half},
                         .radius = half,
                         .color = packed};
        }
    }
}

namespace {

// A full amount counts as whole, so a finished picture keeps its soft edge.
bool IsPart(const PictureStyle& style) { return style.fill != FillMethod::None && style.amount < 1; }

// Calls with the corners of each piece of what has filled up so far.
template <class F>
void EachPart(const PictureStyle& style, F&& add) {
    const float amount = glm::clamp(style.amount, 0.f, 1.f), low = 1 - amount;
    if (amount == 0) return;
    auto part = [&](float x0, float y0, float x1, float y1) {
        add(Corners{{{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}}});
    };
    switch (style.fill) {
        case FillMethod::Right:
            return part(0, 0, amount, 1);
        case FillMethod::Left:
            // The part is cut out, not squeezed: an amount of 0.25 shows the right quarter of the
            // picture in its usual place.
            return part(low, 0, 1, 1);
        case FillMethod::Down:
            return part(0, 0, 1, amount);
        case FillMethod::Up:
            return part(0, low, 1, 1);
        default:
            break;
    }
    // A quarter at a time: the middle, the edge, its corner if it is passed, the edge.
    float turn = style.fill == FillMethod::Clockwise ? 1.f : -1.f;
    // The point on the unit square's border after so many quarter turns from the top middle: 0
    // gives (0.5, 0), 0.5 clockwise gives the corner (1, 0), and 1 gives (1, 0.5).
    auto edge = [&](float quarters) {
        float angle = quarters * glm::half_pi<float>() * turn;
        glm::vec2 way(std::sin(angle), -std::cos(angle));
        return 0.5f + way * 0.5f / std::max(std::abs(way.x), std::abs(way.y));
    };
    // An amount of 0.4 is 1.6 quarters: one full piece, then one from 1 to 1.6 by way of the
    // corner at 1.5. If a piece stops before its corner, two of its points coincide and it is a
    // triangle.
    for (float quarter = 0; quarter < amount * 4; ++quarter) {
        float end = std::min(quarter + 1, amount * 4);
        add(Corners{{{0.5f, 0.5f}, edge(quarter), edge(std::min(quarter + 0.5f, end)), edge(end)}});
    }
}

}  // namespace

// Doesn't ask Skips, so both Picture methods do that first and one call leaves one record.
void Painter::Region(Texture& texture, const Rect& area, const Rect& uv, const PictureStyle& style) {
    Shape shape{.area = area, .from = style.tint, .to = style.tint, .radius = style.radius};
    shape.texture = &texture;
    shape.uvCorner = uv.Min();
    shape.uvSize = uv.Size();
    // A soft edge would show what lies beside a part of a texture.
    shape.whole = uv == Rect{0, 0, 1, 1};
    if (!IsPart(style)) return Add(shape);
    // With soft room around them the pieces would overlap, and clear pictures would show the
    // seams.
    shape.whole = false;
    EachPart(style, [&](const Corners& corners) {
        shape.part = corners;
        Add(shape);
    });
}

void Painter::Picture(Texture& texture, const Rect& area, const PictureStyle& style) {
    if (!Skips(PaintRecord::Kind::Picture, area, style.tint)) Region(texture, area, {0, 0, 1, 1}, style);
}

void Painter::Picture(const Sprite& sprite, const Rect& area, const PictureStyle& style) {
    if (!sprite || Skips(PaintRecord::Kind::Picture, area, style.tint, sprite.icon ? sprite.icon->name : ""))
        return;
    if (sprite.icon) {
        float side = std::min(area.width, area.height);
        // The index comes from the pointer's distance to the first icon, so `icon` has to point
        // into AllIcons. The icon is a centred square as wide as the shorter side.
        return Glyph(nullptr, sprite.icon - AllIcons().data(), area.Center() - side / 2, side, style.tint, 0,
                     style);
    }
    if (!style.sliced || sprite.border == glm::vec4(0))
        return Region(*sprite.texture, area, sprite.uv, style);

    // Borders are in texture pixels: left and top in x and y, right and bottom in z and w.
    glm::vec2 low(sprite.border.x, sprite.border.y), high(sprite.border.z, sprite.border.w);
    glm::vec2 texture = sprite.texture->Size();
    // A frame wider than the area shrinks.
    glm::vec2 fit = glm::min(area.Size() / glm::max(low + high, 1e-3f), 1.f);
    // One factor for both axes keeps the corners in proportion. Borders of 20 and 20 in an area 30
    // wide give 0.75, so each becomes 15. The 1e-3 above avoids dividing by zero.
    float shrink = std::min(fit.x, fit.y);
    glm::vec2 t[] = {{0, 0}, low * shrink / area.Size(), 1.f - high * shrink / area.Size(), {1, 1}};
    glm::vec2 uv[] = {sprite.uv.Min(), sprite.uv.Min() + low / texture, sprite.uv.Max() - high / texture,
                      sprite.uv.Max()};
    Shape shape{.area = area,
                .from = style.tint,
                .to = style.tint,
                .radius = style.radius,
                .texture = sprite.texture.get()};
    shape.whole = false;
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            glm::vec2 a(t[x].x, t[y].y), b(t[x + 1].x, t[y + 1].y);
            glm::vec2 c(uv[x].x, uv[y].y), d(uv[x + 1].x, uv[y + 1].y);
            // Strips without width or height are left out, which also keeps the division below
            // from meeting zero.
            if (!(b.x > a.x && b.y > a.y)) continue;
            shape.part = {{a, {b.x, a.y}, b, {a.x, b.y}}};
            // Add maps texture positions over the whole area, so this solves for the mapping that
            // sends `a` to `c` and `b` to `d`. For 0.25 to 0.75 showing 0.1 to 0.9, the size is
            // 1.6 and the corner -0.3.
            shape.uvSize = (d - c) / (b - a);
            shape.uvCorner = c - a * shape.uvSize;
            Add(shape);
        }
}

// An unknown name draws nothing.
void Painter::Icon(std::string_view name, const Rect& area, const Color& color) {
    if (const Sprite* sprite = FindSprite(name)) Picture(*sprite, area, {.tint = color});
}

void Painter::Text(const TextLayout& text, glm::vec2 origin, const Color& tint) {
    if (text.Glyphs().empty()) return;
    Rect area = text.Bounds().Moved(origin);
    if (Skips(PaintRecord::Kind::Text, area, tint * text.Style().color, text.PlainText())) return;
    const TextStyle& style = text.Style();
    // Bars go first and so lie under the letters. They don't depend on `shown`, unlike the glyphs.
    for (const TextLayout::Bar& bar : text.Bars()) {
        Color color = bar.color * tint;
        Add({.area = bar.area.Moved(origin), .from = color, .to = color});
    }
    // All outlines come before all faces, so that no outline covers the letter beside it. Without
    // an outline the first pass is left out.
    for (int pass = style.outline > 0 ? 0 : 1; pass < 2; ++pass)
        for (const TextLayout::Glyph& glyph : text.Glyphs()) {
            if (glyph.position >= text.shown) continue;
            glm::vec2 at = origin + glyph.origin;
            // Sprites have no outline and are drawn in the second pass. They stand on the
            // baseline, so their top is one size above it. An icon takes the text's colour, while
            // a picture keeps its own and takes just the alpha.
            if (glyph.font)
                Glyph(glyph.font, glyph.index, at, glyph.size,
                      (pass ? glyph.color : style.outlineColor) * tint, pass ? 0 : style.outline);
            else if (glyph.sprite && pass)
                Picture(*glyph.sprite, {at.x, at.y - glyph.size, glyph.advance, glyph.size},
                        {.tint = (glyph.sprite->icon ? glyph.color : Color(1, 1, 1, glyph.color.a)) * tint});
        }
}

// An icon when there is no font. `origin` is on the baseline, or an icon's top left corner.
void Painter::Glyph(const Font* font, uint32_t index, glm::vec2 origin, float size, const Color& color,
                    float outline, const PictureStyle& part) {
    constexpr float kLargest = 256, kShifts = 4, kOutlineSteps = 4;
    const glm::mat3x2& matrix = _state.matrix;
    float pixels = size * _state.scale;
    if (!(pixels >= 1) || !(color.a > 0)) return;
    glm::vec2 at = matrix * glm::vec3(origin, 1);
    // A generous box, two sizes each way, tested before a glyph is drawn into the atlas for
    // nothing.
    if (!_state.clip.Overlaps({at.x - pixels * 2, at.y - pixels * 2, pixels * 4, pixels * 4})) return;

    // Sizes near each other share their pictures, stretched by a hair.
    float step = pixels < 32 && font ? 0.5f : pixels < 64 ? 1.f : 4.f;
    // A font at 13.3 pixels is drawn at 13.5 and shrunk by about 1.5 percent; one at 300 is drawn
    // at 256 and enlarged.
    float drawn = std::min(std::round(pixels / step) * step, kLargest), stretch = pixels / drawn;
    // Whole pixels help just when the glyph's axes match the target's; a turned or mirrored one
    // stays where it falls.
    bool upright = matrix[0].y == 0 && matrix[1].x == 0 && matrix[0].x > 0 && matrix[1].y > 0;
    float shift = 0;
    if (upright) {
        at.y = std::round(at.y);
        if (font) {
            // Rounding to quarters before taking the floor keeps the shift below 1: 10.6 becomes
            // 10 and 0.5, while 10.9 becomes 11 and 0.
            float x = std::round(at.x * kShifts) / kShifts;
            at.x = std::floor(x);
            shift = x - at.x;
        } else {
            at.x = std::round(at.x);
        }
    }
    // Measured at the drawn size, since the stretch will scale it along with the glyph.
    float width = outline * _state.scale / stretch;
    // Doubling keeps half sizes apart, so 13.5 is stored as 27. The outline is capped at 255
    // quarters, and the glyph is drawn with this rounded width so that the picture fits its key.
    GlyphKey key{font, index, uint16_t(drawn * 2), uint8_t(shift * kShifts),
                 uint8_t(std::min(width * kOutlineSteps, 255.f))};
    auto found = _device->glyphs.find(key);
    if (found == _device->glyphs.end()) {
        if (font)
            font->Draw(index, drawn, shift, key.outline / kOutlineSteps, _device->bitmap);
        else
            AllIcons()[index].Draw(int(std::round(drawn)), _device->bitmap);
        // Place may empty the map, so the glyph is added after it, and `found` is taken from the
        // new entry.
        AtlasGlyph glyph = _device->Place();
        found = _device->glyphs.emplace(key, glyph).first;
    }
    const AtlasGlyph& glyph = found->second;
    // Nothing but border, as for a space. It stays in the map, so it isn't drawn again.
    if (glyph.size.x <= 2) return;
    // The bitmap already has its size in target pixels, so the matrix gives just the directions.
    glm::vec2 x = upright ? glm::vec2(stretch, 0) : matrix[0] / Length(matrix[0]) * stretch;
    glm::vec2 y = upright ? glm::vec2(0, stretch) : matrix[1] / Length(matrix[1]) * stretch;
    float alpha = color.a * _state.alpha;
    // Coloured glyphs bring their own colours and take just the alpha.
    uint32_t packed = PackColor({glyph.colored ? glm::vec3(alpha) : glm::vec3(color) * alpha, alpha});
    // With `local` left at zero and a huge half size, the shader finds full coverage, so the atlas
    // alone shapes the glyph.
    auto add = [&](const Corners& corners) {
        Vertex* vertex = _device->Quad(_state.clip);
        for (glm::vec2 corner : corners) {
            glm::vec2 from = glyph.offset + corner * glyph.size;
            *vertex++ = {.position = at + x * from.x + y * from.y,
                         .half = glm::vec2(kPlain),
                         .uv = (glyph.corner + corner * glyph.size) / float(kAtlasSide),
                         .source = kAtlas,
                         .color = packed};
        }
    };
    IsPart(part) ? EachPart(part, add) : add(kAll);
}

}  // namespace Engine
