/*
 * Measures and draws a box with an icon and a text according to a style. Changes to the text or
 * its look mark the layout as stale, and it is rebuilt once at its next use, however many changes
 * came before. A new text, font size, icon or style also invalidates the transform. Measuring and
 * drawing share the same padding and icon room, so a change to one has to be matched in the other.
 * Pictures and progress bars reuse the box and add their own drawing.
 */
#include "engine/ui/Graphic.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/paint/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/ui/Ui.h"

namespace Engine {

Graphic::~Graphic() = default;

void Graphic::SetText(std::string text) {
    // A text set directly gives up its key, even when the text is the same, so RefreshText() won't
    // replace it later.
    _key.clear();
    if (text == _text) return;
    _text = std::move(text);
    Restyle();
}
void Graphic::SetTextKey(std::string key) {
    SetText(_ui.TextFor(key));
    // Has to come after SetText, which clears the key.
    _key = std::move(key);
}
void Graphic::RefreshText() {
    if (!_key.empty()) SetTextKey(std::string(_key));
}

void Graphic::SetCharacterColor(size_t position, const Color& color) {
    // A pending rebuild has to happen first, or it would replace the layout after the colour was
    // set.
    Prepare();
    _layout.SetColor(position, color);
}

void Graphic::SetIcon(std::string_view name) {
    const Sprite* sprite = name.empty() ? nullptr : FindSprite(name);
    // An unknown name is logged and leaves the element without an icon.
    if (!sprite && !name.empty()) Log::Warning("no picture has the name \"" + std::string(name) + "\"");
    SetSprite(sprite);
}
void Graphic::SetSprite(const Sprite* sprite) {
    // Set before the comparison: choosing the sprite that is already shown still makes it the
    // element's own.
    _iconIsOwn = true;
    if (sprite == _sprite) return;
    _sprite = sprite;
    Transform().Invalidate();
}
void Graphic::SetColor(const Color& color) {
    if (color == _style.text.color) return;
    _style.text.color = color;
    _stale = true;
}
void Graphic::SetTextOutline(const Color& color, float width) {
    _style.text.outlineColor = color;
    _style.text.outline = width;
    _stale = true;
}
void Graphic::SetFontSize(float size) {
    if (size == _style.text.size) return;
    _style.text.size = size;
    Restyle();
}
void Graphic::SetAlign(TextAlign horizontal) {
    _style.text.horizontal = horizontal;
    _stale = true;
}
void Graphic::SetStyle(const Style& style) {
    _style = style;
    // An icon named by the style replaces whatever is there. A style without one removes just an
    // icon that came from an earlier style. The flag is reset afterwards because SetIcon marks
    // every icon as the element's own.
    if (!style.icon.empty() || !_iconIsOwn) {
        SetIcon(style.icon);
        _iconIsOwn = false;
    }
    Element::SetStyle(style);
    Restyle();
}
void Graphic::Restyle() {
    _stale = _changed = true;
    Transform().Invalidate();
}

void Graphic::Prepare() {
    if (!std::exchange(_stale, false)) return;
    // ShownText() is virtual: a control can show something other than _text.
    _layout.Set(ShownText(), _style.text);
}

// Beside the text or above it.
float Graphic::IconRoom() const {
    // Relies on a prepared layout. An icon size of 24 and a spacing of 8 give 32 beside a text,
    // but 24 for an icon alone.
    return !_sprite ? 0 : _style.iconSize + (_layout.PlainText().empty() ? 0 : _style.spacing);
}

glm::vec2 Graphic::Measure(float width) {
    Prepare();
    const glm::vec4 padding = _style.Insets();
    // All the width that the text can't use: with 10 of padding on either side and an icon room of
    // 32 that is 52, which leaves the text 148 of 200.
    float beside = padding.x + padding.z + (_style.iconAbove ? 0 : IconRoom()) + Reserved();
    glm::vec2 size(0);
    // At least 1 remains for the text when padding and icon use up the width. Rounding up keeps
    // the box from being smaller than the text.
    if (!_layout.PlainText().empty()) size = glm::ceil(_layout.PreferredSize(std::max(width - beside, 1.f)));
    if (_sprite && _style.iconAbove)
        size = {std::max(size.x, _style.iconSize), size.y + IconRoom()};
    else if (_sprite)
        size.y = std::max(size.y, _style.iconSize);
    return size + glm::vec2(beside, padding.y + padding.w);
}

Rect Graphic::ContentArea() const {
    Rect area = Transform().PaintArea();
    const glm::vec4 padding = _style.Insets();
    return {area.x + padding.x, area.y + padding.y, area.width - padding.x - padding.z,
            area.height - padding.y - padding.w};
}

Rect Graphic::TextArea(Rect area) const {
    if (!_sprite || _layout.PlainText().empty()) return area;
    if (_style.iconAbove) {
        // Centres icon and text as one block: around a centre of 50, an icon room of 32 and a text
        // height of 20 put the text at 56 and the icon at 24, so the block runs from 24 to 76.
        float height = _layout.PreferredSize(area.width).y, top = area.Center().y + (IconRoom() - height) / 2;
        return {area.x, top, area.width, height};
    }
    float wanted = _layout.PreferredSize().x, left = IconRoom();
    // The free room moves icon and text together. In a width of 200, an icon room of 32 and a text
    // of 100 leave 68; centred, the text starts at 66 and its icon at 34.
    float free = std::max(area.width - left - wanted, 0.f);
    if (_style.text.horizontal == TextAlign::Center) left += free / 2;
    if (_style.text.horizontal == TextAlign::End) left += free;
    // The extra unit is slack for rounding, since a box narrower than the text would wrap it.
    return {area.x + left, area.y, std::min(wanted + 1, area.width - left), area.height};
}

const TextLayout& Graphic::Layout() {
    Prepare();
    Rect area = ContentArea();
    // Taken from the right, as the left edge stays where it is.
    area.width -= Reserved();
    _layout.SetBox(TextArea(area).Size());
    return _layout;
}

std::string_view Graphic::LinkAt(glm::vec2 screen) {
    const TextLayout& layout = Layout();
    glm::vec2 at = Transform().ToLocal(screen);
    Rect area = ContentArea();
    area.width -= Reserved();
    // Local y runs upwards but the paint area's runs downwards, hence the sign. The layout expects
    // a point relative to the corner of the text's box.
    return layout.LinkAt(glm::vec2(at.x, -at.y) - TextArea(area).Min());
}

Rect Graphic::PieceArea() const {
    Rect area = Transform().PaintArea();
    area.height -= Transform()._sunk;
    return area;
}

void Graphic::DrawBox(Painter& painter) const {
    Rect area = PieceArea();
    // The negative inset grows the backdrop by 10000 on each side, far past the element itself.
    if (_style.backdrop.a > 0) painter.Rectangle(area.Inset(-10000), _style.backdrop);
    if (_style.shadow.a > 0)
        painter.Shadow(area.Moved({0, _style.blur / 3}), _style.shadow, _style.blur, _style.radius);
    // No more than half the shorter side: a box 40 high gets at most 20.
    float radius = std::min(_style.radius, std::min(area.width, area.height) / 2);
    if (_style.edge.a > 0) {
        painter.Rectangle(area, _style.edge, radius);
        // The face ends above the edge and keeps its height while it sinks: of 60 with an edge of
        // 6 it takes 54, and sunk by 4 the piece is 56 high, less 2 is 54 again.
        area.height -= _style.edgeWidth - Transform()._sunk;
    }
    if (_style.fillTo.a > 0)
        painter.Gradient(area, _style.fill, _style.fillTo, radius);
    else if (_style.fill.a > 0)
        painter.Rectangle(area, _style.fill, radius);
    if (_style.outline.a > 0) painter.Outline(area, _style.outline, _style.outlineWidth, radius);
}

void Graphic::DrawContent(Painter& painter, Rect area) {
    Prepare();
    const bool speaks = !_layout.PlainText().empty();
    const Rect text = TextArea(area);
    if (_sprite) {
        float free = std::max(area.width - _style.iconSize, 0.f), side = _style.iconSize;
        // Beside a text the icon goes right before it. Alone it is centred, also when the
        // alignment is Start; End puts it on the right.
        float left = speaks ? text.x - IconRoom()
                            : area.x + (_style.text.horizontal == TextAlign::End ? free : free / 2);
        glm::vec2 at(left, area.Center().y - side / 2);
        if (_style.iconAbove) at = {area.Center().x - side / 2, speaks ? text.y - IconRoom() : at.y};
        // A sprite without a texture takes the text's colour, and one with a texture keeps its
        // own. An icon colour in the style overrides both.
        const Color own = _sprite->texture ? kWhite : _style.text.color;
        painter.Picture(*_sprite, {at.x, at.y, side, side},
                        {.tint = _style.iconColor.a > 0 ? _style.iconColor : own});
    }
    if (!speaks) return;
    // The box may still be that of another area, so it is set anew for each drawing.
    _layout.SetBox(text.Size());
    painter.Text(_layout, text.Min());
}

void Graphic::Draw(Painter& painter) {
    DrawBox(painter);
    DrawContent(painter, ContentArea());
    _changed = false;
}

void Picture::SetOverride(const Sprite* sprite) {
    // A bare pointer: the caller has to keep the sprite alive for as long as it is the override.
    _override = sprite;
    Transform().Invalidate();
}
glm::vec2 Picture::Measure(float) {
    const glm::vec4 padding = _style.Insets();
    // Without a picture it takes no room at all, not even its padding.
    if (!Shown()) return {0, 0};
    return glm::vec2(_style.iconSize) + glm::vec2(padding.x + padding.z, padding.y + padding.w);
}
void Picture::SetTexture(std::shared_ptr<Texture> texture) {
    // _own keeps the sprite alive that the override points to.
    _own = std::make_shared<Sprite>();
    _own->texture = std::move(texture);
    SetOverride(_own.get());
}

void Picture::Configure(const nlohmann::json& look) {
    static const std::map<std::string, Fit> kFits = {
        {"inside", Fit::Inside}, {"cover", Fit::Cover}, {"stretch", Fit::Stretch}};
    // Without the entry the fit stays as it was; an unknown name makes at() throw.
    if (auto fit = look.find("fit"); fit != look.end()) _fit = kFits.at(*fit);
}

void Picture::Draw(Painter& painter) {
    DrawBox(painter);
    const Sprite* sprite = Shown();
    if (!sprite) return;
    Rect area = ContentArea();
    glm::vec2 size = sprite->Size();
    Sprite part;
    // A sprite with a border fills the area whatever the fit. The size check keeps the division
    // below from dividing by zero.
    if (_fit != Fit::Stretch && sprite->border == glm::vec4(0) && size.x > 0 && size.y > 0) {
        // For a square picture of 100 in an area of 200 by 100 the ratio is (2, 1). Cover then
        // shows the full width and the middle half of the height; Inside shows all of it, 100 by
        // 100, in the centre.
        glm::vec2 ratio = area.Size() / size;
        if (_fit == Fit::Cover && sprite->texture) {
            part = *sprite;
            part.uv = Rect::Around(part.uv.Center(), part.uv.Size() * ratio / std::max(ratio.x, ratio.y));
            // part is declared outside this block because sprite points to it until the picture is
            // painted.
            sprite = &part;
        } else {
            area = Rect::Around(area.Center(), size * std::min(ratio.x, ratio.y));
        }
    }
    // The colour of plain icons is no tint for a picture, unless somebody chose it.
    bool isPlain = sprite->texture && _style.text.color == _ui.theme->Find(Kind()).text.color;
    PictureStyle style{.tint = isPlain ? kWhite : _style.text.color, .radius = _style.radius};
    if (_amount < 1) style.fill = _method, style.amount = _amount;
    painter.Picture(*sprite, area, style);
}

void ProgressBar::Draw(Painter& painter) {
    DrawBox(painter);
    Rect area = Transform().PaintArea();
    auto scope = painter.Save();
    Rect bar = area;
    bar.width *= _value;
    painter.Clip(bar);
    // Widened after the clip was set: at a value of 0.05, a bar of 200 by 20 is clipped to 10 but
    // drawn 20 wide, so its round end is cut off and not squeezed.
    bar.width = std::max(bar.width, area.height);  // keeps its round ends
    if (_value > 0) painter.Rectangle(bar, _style.accent, std::min(_style.radius, area.height / 2));
    DrawContent(painter, ContentArea());
}

}  // namespace Engine
