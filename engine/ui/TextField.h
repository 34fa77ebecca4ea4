#pragma once

#include "engine/ui/Control.h"

namespace Engine {

// A text that the player writes. Positions count bytes.
class TextField : public Control {
public:
    const char* Kind() const override { return "field"; }
    HandlerList<const std::string&> Changed;
    HandlerList<const std::string&> Submitted;  // Enter
    HandlerList<const std::string&> Ended;      // it is no longer selected

    const std::string& Value() const { return _value; }
    void SetValue(const std::string& value);
    void SetValueWithoutNotify(const std::string& value);
    void SetPlaceholder(std::string text) { SetText(std::move(text)); }
    // In characters; 0 for no limit.
    void SetLimit(int characters) { _limit = characters; }
    void SetPassword(bool password);
    bool IsPassword() const { return _password; }
    void SetMultiline(bool multiline);
    void Focus();

    size_t Caret() const { return _caret; }
    void Select(size_t from, size_t to);
    std::string_view Selection() const;

    using Control::SetStyle;
    void SetStyle(const Style& style) override;
    void Configure(const nlohmann::json& look) override;
    glm::vec2 Measure(float width) override;
    void Draw(Painter& painter) override;
    bool BlocksTouches() const override { return true; }

    void OnPress(const Touch& touch) override;
    bool TakesDrag(const Touch&) const override { return IsSelected(); }
    void OnDrag(const Touch& touch) override { _caret = PositionAt(touch); }
    bool OnKey(const KeyEvent& key) override;
    void OnTyped(const std::string& text) override;
    void OnDeselect() override { Ended.Run(std::string(_value)); }

protected:
    std::string ShownText() const override;

private:
    bool IsEmpty() const { return _value.empty(); }
    void Replace(size_t from, size_t to, std::string_view text);
    size_t Step(size_t from, int direction) const;
    size_t PositionAt(const Touch& touch);
    // Where that byte stands in what is shown, and back.
    size_t ToShown(size_t position) const;
    size_t FromShown(size_t position) const;
    void MoveCaret(size_t to, bool selects);

    std::string _value;
    size_t _caret = 0, _anchor = 0;  // the selection lies between them
    int _limit = 0;
    bool _password = false, _multiline = false;
    glm::vec2 _scroll{0};  // what lies left of and above the box
    float _blink = 0;
};

}  // namespace Engine
