/*
 * Edits a string that the player writes, with the caret and the anchor as byte offsets into it.
 * Typing, pasting and erasing meet in Replace, which filters and trims the new text, moves the
 * caret and runs Changed. What shows may differ from the value, as dots or a placeholder, so
 * positions pass through ToShown on the way to the layout and through FromShown on the way back.
 * Draw also sets the scroll, which PositionAt needs to find the letter under a finger.
 */
#include "engine/ui/TextField.h"

#include <nlohmann/json.hpp>

#include "engine/device/Device.h"
#include "engine/text/Culture.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Engine {

static constexpr std::string_view kDot = "\u2022";

// Markup stays off so that what the player types shows as it is, and wrapping follows _multiline,
// whatever the theme says.
void TextField::SetStyle(const Style& style) {
    Style own = style;
    own.text.isRich = false;
    own.text.wraps = _multiline;
    Control::SetStyle(own);
}
void TextField::SetPassword(bool password) {
    _password = password;
    Restyle();
}
void TextField::SetMultiline(bool multiline) {
    _multiline = multiline;
    // SetStyle reads _multiline only when a style comes in, so the style already in use is changed
    // here.
    _style.text.wraps = multiline;
    Restyle();
}
void TextField::Configure(const nlohmann::json& look) {
    SetLimit(look.value("limit", _limit));
    SetPassword(look.value("password", _password));
    SetMultiline(look.value("multiline", _multiline));
}

void TextField::SetValueWithoutNotify(const std::string& value) {
    if (value == _value) return;
    _value = value;
    // The old offsets might lie past the end of the new value.
    _caret = _anchor = _value.size();
    Restyle();
}
void TextField::SetValue(const std::string& value) {
    if (value == _value) return;
    SetValueWithoutNotify(value);
    // Handlers get a copy, so one that sets the value again doesn't change the text others are
    // still reading.
    Changed.Run(std::string(_value));
}

void TextField::Focus() { _ui.input->Select(this); }
// The caret goes to the second position, so a selection may run backwards; both are cut to the
// length of the value.
void TextField::Select(size_t from, size_t to) {
    _anchor = std::min(from, _value.size());
    _caret = std::min(to, _value.size());
}
std::string_view TextField::Selection() const {
    size_t from = std::min(_caret, _anchor);
    return std::string_view(_value).substr(from, std::max(_caret, _anchor) - from);
}

std::string TextField::ShownText() const {
    if (IsEmpty()) return Text();
    if (!_password) return _value;
    std::string dots;
    for (size_t i = CountLetters(_value); i > 0; --i) dots += kDot;
    return dots;
}
size_t TextField::ToShown(size_t position) const {
    // Each letter becomes one dot of three bytes: in "aé", position 3 has two letters before it
    // and becomes 6.
    return _password ? CountLetters(std::string_view(_value).substr(0, position)) * kDot.size() : position;
}
size_t TextField::FromShown(size_t position) const {
    // The layout then holds the placeholder, whose positions mean nothing in the value.
    if (IsEmpty()) return 0;
    if (!_password) return std::min(position, _value.size());
    size_t at = 0;
    for (size_t i = position / kDot.size(); i > 0; --i) at = Step(at, 1);
    return at;
}

// Goes to the start of the next or previous letter, past the bytes that continue one. At either
// end it returns where it was.
size_t TextField::Step(size_t from, int direction) const {
    if (direction < 0 && from > 0)
        while (--from > 0 && ContinuesLetter(_value[from])) {
        }
    if (direction > 0 && from < _value.size())
        while (++from < _value.size() && ContinuesLetter(_value[from])) {
        }
    return from;
}

// Needs from <= to, both within the value. SetValue doesn't come through here, so the limit and
// the removal of line breaks apply to edits only.
void TextField::Replace(size_t from, size_t to, std::string_view text) {
    std::string kept(text);
    if (!_multiline) std::erase_if(kept, [](char c) { return c == '\n' || c == '\r'; });
    if (_limit > 0) {
        size_t others = CountLetters(_value) - CountLetters(std::string_view(_value).substr(from, to - from));
        // With a limit of 5, putting "xyz" over the "b" of "abcd" leaves 3 others and room for 2,
        // so "xy" is kept. The min stops the unsigned subtraction from wrapping when the value is
        // already over the limit.
        size_t room = static_cast<size_t>(_limit) - std::min(others, static_cast<size_t>(_limit)), end = 0;
        // Bytes that continue a letter pass even without room, or the last letter would be cut in
        // half.
        for (; end < kept.size() && (ContinuesLetter(kept[end]) || room > 0); ++end)
            if (!ContinuesLetter(kept[end])) --room;
        kept.resize(end);
    }
    // Only when nothing goes and nothing comes; a selection is still erased when all of the new
    // text was dropped.
    if (from == to && kept.empty()) return;
    _value.replace(from, to - from, kept);
    _caret = _anchor = from + kept.size();
    _blink = 0;
    Restyle();
    Changed.Run(std::string(_value));
}

void TextField::OnTyped(const std::string& text) {
    Replace(std::min(_caret, _anchor), std::max(_caret, _anchor), text);
}

void TextField::MoveCaret(size_t to, bool selects) {
    _caret = to;
    if (!selects) _anchor = to;
    // Shows the caret at once, as the lit part of the blink comes first.
    _blink = 0;
}

bool TextField::OnKey(const KeyEvent& key) {
    size_t low = std::min(_caret, _anchor), high = std::max(_caret, _anchor);
    auto* device = Scope().Find<Device>();
    auto erase = [&](int direction) {
        // Without a selection the other end is one letter away; at the ends of the value it is the
        // caret itself, and Replace does nothing.
        size_t other = low == high ? Step(_caret, direction) : low == _caret ? high : low;
        Replace(std::min(_caret, other), std::max(_caret, other), "");
    };
    if (key.control) {
        if (key.key == Key::A) Select(0, _value.size());
        if (key.key == Key::V && device) OnTyped(device->Clipboard());
        if ((key.key == Key::C || key.key == Key::X) && device && low < high && !_password) {
            device->SetClipboard(std::string(Selection()));
            if (key.key == Key::X) erase(0);
        }
        return true;
    }
    switch (key.key) {
        case Key::Left:
            // Without shift, a selection collapses to its near edge instead of the caret moving a
            // letter.
            MoveCaret(low < high && !key.shift ? low : Step(_caret, -1), key.shift);
            return true;
        case Key::Right:
            MoveCaret(low < high && !key.shift ? high : Step(_caret, 1), key.shift);
            return true;
        case Key::Home:
            MoveCaret(0, key.shift);
            return true;
        case Key::End:
            MoveCaret(_value.size(), key.shift);
            return true;
        case Key::Backspace:
            erase(-1);
            return true;
        case Key::Delete:
            erase(1);
            return true;
        case Key::Enter:
            if (_multiline && key.shift)
                OnTyped("\n");
            else
                Submitted.Run(std::string(_value));
            return true;
        case Key::Back:
            _ui.input->Select(nullptr);
            return true;
        default:
            return key.key >= Key::A || key.key == Key::Space;
    }
}

size_t TextField::PositionAt(const Touch& touch) {
    glm::vec2 at = Transform().ToLocal(touch.position);
    // Local y grows upwards and the layout's downwards, hence the sign. The scroll is added
    // because Draw takes it away.
    return FromShown(Layout().PositionAt(glm::vec2(at.x, -at.y) - ContentArea().Min() + _scroll));
}
// Drops the selection and sets the anchor; OnDrag then moves only the caret, which selects from
// there.
void TextField::OnPress(const Touch& touch) { MoveCaret(PositionAt(touch), false); }

glm::vec2 TextField::Measure(float width) {
    glm::vec2 size = Control::Measure(width);
    if (!_multiline && !IsEmpty())  // as wide as when it was empty
        size.x = std::ceil(TextLayout(Text(), _style.text).PreferredSize().x) + _style.padding.x +
                 _style.padding.z;
    // Keeps room for a line even without letters: size 40 with padding of 10 above and below gives
    // at least 68.
    size.y = std::max(size.y, _style.text.size * 1.2f + _style.padding.y + _style.padding.w);
    return size;
}

void TextField::Draw(Painter& painter) {
    DrawBox(painter);
    bool selected = IsSelected();
    Rect area = ContentArea();
    if (selected)
        painter.Outline(Transform().PaintArea(), _style.accent, _style.outlineWidth + 1, _style.radius);
    const TextLayout& text = Layout();
    Rect caret = text.Caret(IsEmpty() ? 0 : ToShown(_caret));
    // What is longer than the box follows the caret.
    glm::vec2 over = glm::vec2(4, 0) - area.Size(), first = glm::min(text.Bounds().Min(), glm::vec2(0));
    glm::vec2 last = glm::max(first, glm::max(text.Bounds().Max(), caret.Max()) + over);
    // Scrolls no further than the caret needs: with its right edge at 300 in a box 200 wide, at
    // least 104, which leaves 4 for its width.
    _scroll = glm::min(glm::max(_scroll, caret.Max() + over), caret.Min());
    // The clamp pulls the text back after erasing, so no needless gap stays behind it. A field
    // that isn't selected shows its start.
    _scroll = selected ? glm::clamp(_scroll, first, last) : first;
    auto scope = painter.Save();
    painter.Clip(area);
    glm::vec2 origin = area.Min() - _scroll;
    if (selected && _anchor != _caret) {
        Rect from = text.Caret(ToShown(std::min(_anchor, _caret))),
             to = text.Caret(ToShown(std::max(_anchor, _caret)));
        Color color = _style.accent;
        color.a *= 0.25f;
        // One band for each line: the first starts at the selection's start, the last ends at its
        // end, those between are full width. The 1 added to the end allows for rounding; the step
        // of at least 1 ends the loop even if the height is 0.
        for (float y = from.y; y <= to.y + 1; y += std::max(from.height, 1.f)) {
            float left = y == from.y ? from.x : 0, right = y + from.height > to.y + 1 ? to.x : area.width;
            painter.Rectangle(Rect{left, y, right - left, from.height}.Moved(origin), color);
        }
    }
    if (IsEmpty()) painter.Alpha(0.5f);
    painter.Text(text, origin);
    if (!selected) return;
    _blink = std::fmod(_blink + Loop().clock.realDelta, 1.f);
    if (_blink < 0.6f)
        painter.Rectangle(Rect{caret.x, caret.y, 4, caret.height}.Moved(origin), _style.accent, 2);
}

}  // namespace Engine
