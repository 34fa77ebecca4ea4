#pragma once

#include "engine/paint/Painter.h"
#include "engine/ui/Element.h"
#include "engine/ui/Style.h"

namespace Engine {

struct Sprite;

// Something to see: a box with an icon and a text in it, as its style says. Others draw more.
class Graphic : public Element {
public:
    ~Graphic() override;

    // As it stands, markup included.
    void SetText(std::string text);
    // Looked up in the player's language, now and whenever that changes.
    void SetTextKey(std::string key);
    const std::string& Text() const { return _text; }
    const std::string& TextKey() const { return _key; }
    // The text changed since it was last drawn.
    bool IsChanged() const { return _changed; }
    const TextLayout& Layout();  // in the box as it is now
    // The id of the link there; empty when there is none.
    std::string_view LinkAt(glm::vec2 screen);

    // Of one character, counted in bytes of the text without markup; until the text changes.
    void SetCharacterColor(size_t position, const Color& color);
    // Draws only the text's beginning, counted in the same way; it takes its whole room all the same.
    void SetShownCharacters(size_t count) { _layout.shown = count; }

    void SetIcon(std::string_view name);
    void SetSprite(const Sprite* sprite);

    void SetColor(const Color& color);  // of text and icon
    const Color& GetColor() const { return _style.text.color; }
    void AnimateColor(const Color& color) override { SetColor(color); }
    void SetTextOutline(const Color& color, float width);  // around the letters
    void SetFill(const Color& color) { _style.fill = color; }
    void SetFontSize(float size);
    void SetAlign(TextAlign horizontal);
    const Style& GetStyle() const { return _style; }

    using Element::SetStyle;
    void SetStyle(const Style& style) override;
    glm::vec2 Measure(float width) override;
    void Draw(Painter& painter) override;
    // Keeps touches from what lies behind.
    virtual bool BlocksTouches() const { return _style.fill.a > 0 || _style.backdrop.a > 0; }
    void RefreshText();

protected:
    void DrawBox(Painter& painter) const;
    void DrawContent(Painter& painter, Rect area);
    Rect PieceArea() const;    // what it covers now, y downwards: less while it is sunk
    Rect ContentArea() const;  // the box less its padding
    void Restyle();
    // Parts that a control draws itself beside the text.
    virtual float Reserved() const { return 0; }
    virtual std::string ShownText() const { return _text; }

    Style _style;
    TextLayout _layout;
    const Sprite* _sprite = nullptr;

private:
    void Prepare();
    float IconRoom() const;
    // What of the area is left for the text beside an icon.
    Rect TextArea(Rect area) const;

    std::string _text, _key;
    bool _stale = true, _changed = true;
    bool _iconIsOwn = true;  // it didn't come with the style and stays when that changes
};

class Panel : public Graphic {
public:
    const char* Kind() const override { return "panel"; }
};

class Label : public Graphic {
public:
    const char* Kind() const override { return "label"; }
    bool BlocksTouches() const override { return false; }
};

// An icon or a picture. Unless stretched it keeps its proportions, whatever its size: all of it shows, or as
// much as covers the element.
class Picture : public Graphic {
public:
    enum class Fit : uint8_t { Inside, Cover, Stretch };

    const char* Kind() const override { return "picture"; }
    // Covers the one it has by itself; null shows that again.
    void SetOverride(const Sprite* sprite);
    // One made at run time, such as a downloaded one.
    void SetTexture(std::shared_ptr<Texture> texture);
    const Sprite* Shown() const { return _override ? _override : _sprite; }
    void SetFit(Fit fit) { _fit = fit; }
    void SetFillAmount(float amount) { _amount = amount; }
    float FillAmount() const { return _amount; }
    void SetFillMethod(FillMethod method) { _method = method; }

    void Configure(const nlohmann::json& look) override;
    glm::vec2 Measure(float width) override;
    void Draw(Painter& painter) override;
    bool BlocksTouches() const override { return false; }

private:
    const Sprite* _override = nullptr;
    std::shared_ptr<Sprite> _own;
    float _amount = 1;
    FillMethod _method = FillMethod::Clockwise;
    Fit _fit = Fit::Inside;
};

class ProgressBar : public Graphic {
public:
    const char* Kind() const override { return "progress"; }
    void SetValue(float value) { _value = std::clamp(value, 0.f, 1.f); }
    float Value() const { return _value; }
    void Draw(Painter& painter) override;
    bool BlocksTouches() const override { return false; }

private:
    float _value = 0;
};

}  // namespace Engine
