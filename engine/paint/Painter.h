#pragma once

#include "engine/render/Color.h"
#include "engine/render/Rect.h"

#include <glm/mat3x2.hpp>

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Engine {

class Font;
class TextLayout;
class Texture;
struct Sprite;

// What of a picture shows, as it fills up.
enum class FillMethod : uint8_t { None, Right, Left, Down, Up, Clockwise, CounterClockwise };

struct PictureStyle {
    Color tint = kWhite;
    float radius = 0;  // of the corners; half the side makes a round picture
    FillMethod fill = FillMethod::None;
    float amount = 1;
    bool sliced = true;  // respects the sprite's border
};

// What a recording painter was asked for, in pixels.
struct PaintRecord {
    enum class Kind : uint8_t { Shape, Picture, Text };
    Kind kind;
    Rect area;
    Color color;
    std::string text;
};

// Draws flat things in the order of the calls. Coordinates start at the top left and are in pixels until
// Transform() says otherwise; angles are in degrees, clockwise from the top. Without a graphics context every
// call is allowed and nothing is drawn.
class Painter {
public:
    Painter();
    ~Painter();

    void Begin(Texture& target, std::optional<Color> clear = std::nullopt);
    void End();

    // Undoes Transform, Clip and Alpha where it ends.
    class [[nodiscard]] Scope {
    public:
        explicit Scope(Painter& painter) : _painter(painter) {}
        Scope(const Scope&) = delete;
        ~Scope() { _painter.Restore(); }

    private:
        Painter& _painter;
    };
    Scope Save();

    // Applies inside the transform in force: columns are the x axis, the y axis and the origin.
    void Transform(const glm::mat3x2& matrix);
    void Translate(glm::vec2 offset) { Transform({{1, 0}, {0, 1}, offset}); }
    void Scale(glm::vec2 scale) { Transform({{scale.x, 0}, {0, scale.y}, {0, 0}}); }
    void Rotate(float degrees);
    // Narrows what can be drawn to; a turned rectangle clips by its bounds.
    void Clip(const Rect& area);
    void Alpha(float alpha) { _state.alpha *= alpha; }
    // False when nothing in `area` can show.
    bool Shows(const Rect& area) const;

    void Rectangle(const Rect& area, const Color& color, float radius = 0);
    // The line lies inside `area`.
    void Outline(const Rect& area, const Color& color, float thickness, float radius = 0);
    // From `from` at the top to `to` at the bottom, or turned by `angle`.
    void Gradient(const Rect& area, const Color& from, const Color& to, float radius = 0, float angle = 0);
    void Shadow(const Rect& area, const Color& color, float blur, float radius = 0);

    void Circle(glm::vec2 center, float radius, const Color& color);
    // The line lies inside the radius.
    void Ring(glm::vec2 center, float radius, float thickness, const Color& color);
    void Arc(glm::vec2 center, float radius, float thickness, float start, float sweep, const Color& color);
    void Line(glm::vec2 from, glm::vec2 to, float thickness, const Color& color);
    void Polyline(std::span<const glm::vec2> points, float thickness, const Color& color,
                  bool closed = false);

    void Picture(const Sprite& sprite, const Rect& area, const PictureStyle& style = {});
    void Picture(Texture& texture, const Rect& area, const PictureStyle& style = {});
    void Icon(std::string_view name, const Rect& area, const Color& color);

    // `origin` is the top left corner of the layout's box.
    void Text(const TextLayout& text, glm::vec2 origin, const Color& tint = kWhite);

    // Notes every call in `records` from now on; null ends it.
    void RecordInto(std::vector<PaintRecord>* records) { _records = records; }

private:
    struct Device;
    struct State {
        glm::mat3x2 matrix{{1, 0}, {0, 1}, {0, 0}};
        Rect clip;
        float alpha = 1;
        float scale = 1;
    };
    struct Shape;

    void Restore();
    bool Skips(PaintRecord::Kind kind, const Rect& area, const Color& color, std::string_view text = {});
    void Add(const Shape& shape);
    void Region(Texture& texture, const Rect& area, const Rect& uv, const PictureStyle& style);
    void Glyph(const Font* font, uint32_t index, glm::vec2 origin, float size, const Color& color,
               float outline, const PictureStyle& part = {});

    std::unique_ptr<Device> _device;
    State _state;
    std::vector<State> _saved;
    std::vector<PaintRecord>* _records = nullptr;
};

}  // namespace Engine
