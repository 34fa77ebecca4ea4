/*
 * Holds the behaviour of several small text widgets: links that open and light up, replaced text,
 * a pulse, a toast and a dropdown for parts of a date. The animated ones keep their tweens as
 * members, and a new run first ends what the former left behind. The widgets share no state with
 * each other.
 */
#include "app/widgets/TextWidgets.h"

#include "engine/device/Device.h"
#include "engine/text/Culture.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/scheduler/Epoch.h"
#include "runtime/text/ReplaceText.h"

namespace Orvex {

void TextLinkSupport::OnClick(const Touch& touch) {
    const std::string link(LinkAt(touch.position));
    if (!link.empty()) Scope().Get<Device>().OpenUrl(link);
}

void TextLinkSupport::OnLateUpdate() {
    if (!IsPressed()) return Highlight("");
    for (const Touch& touch : _ui.input->Touches())
        if (touch.id == _finger) Highlight(LinkAt(touch.position));
}

void TextLinkSupport::Highlight(std::string_view link) {
    if (link == _highlighted) return;
    _highlighted = link;
    Restyle();
    if (link.empty() || !DoesColorChangeOnHover) return;
    const TextLayout& layout = Layout();
    for (const auto& glyph : layout.Glyphs())
        if (layout.LinkAt(glyph.origin + glm::vec2(glyph.advance / 2, -glyph.size / 4)) == _highlighted)
            SetCharacterColor(glyph.position, HoverColor);
}

std::string FormatReplacer::ShownText() const {
    std::string text = Text();
    // Each pair works on the result of those before it, so the order matters: with "a" to "b" and
    // then "b" to "c", an "a" ends as "c".
    for (const auto& [match, replacement] : Replacements) Utils::ReplaceAll(text, match, replacement);
    return text;
}

void TextPulser::Show(float glow) {
    _glow = glow;
    if (auto* text = Host().Get<Graphic>()) {
        text->SetColor(glm::mix(_startColor, LerpColor, glow));
        text->SetFontSize(_startSize + GrowAmount * glow);
    }
}

void TextPulser::DoAnimate(float singlePulse) {
    const auto* text = Host().Get<Graphic>();
    if (!text || _pulse.Running()) return;
    _return.Complete();
    _startSize = text->GetStyle().text.size;
    _startColor = text->GetColor();
    _pulse = Animate(*this, singlePulse, [this](float t) { Show(t); });
    _pulse.SetEase(Ease::InQuad).SetLoops(-1, Engine::Loop::Yoyo);
}

void TextPulser::StopAnimation() {
    if (!_pulse.Running()) return;
    _pulse.Kill();
    // Starts from the glow last shown, not from the peak, so the text does not jump when the pulse
    // is cut short.
    _return = Animate(*this, _glow, 0.f, 1, [this](float glow) { Show(glow); });
}

void ToastDisplay::Show(std::string text, std::string_view style) {
    _toastText->SetStyle(style);
    _toastText->SetText(std::move(text));
    _toastText->Show();
    // Without this, the sequence of an earlier toast would go on and its last step would hide the
    // new text.
    _slide.Kill();
    _toastText->Transform().SetAnchoredPosition({0, HidePositionY});
    _slide = Sequence(*this)
                 .Append(MoveAnchored(*_toastText, {0, ShowPositionY}, 1))
                 .Interval(4)
                 .Append(MoveAnchored(*_toastText, {0, HidePositionY}, 1))
                 .Call([this] { _toastText->Hide(); })
                 .Run();
}

void ScrollableDropdown::SetType(DropdownType type) {
    std::vector<std::string> options{"–"};  // nothing chosen yet
    // Number counts from these two, so they must match the order of the options below. Entry 0 is
    // the dash, entry 1 stands for _first.
    _first = _step = 1;
    if (type == DropdownType::Month) {
        const auto& months = Culture::Current().Calendar().ShortMonths;
        options.insert(options.end(), months.begin(), months.end());
    } else if (type == DropdownType::Day) {
        for (int day = 1; day <= 31; ++day) options.push_back(std::to_string(day));
    } else {
        _first = int(DateTime::Now().Calendar().year()) - 5;
        // The years run backwards. In 2024 they go from 2019 down to 1925, 95 in all, and entry 3
        // gives 2019 - 1 * (3 - 1) = 2017.
        _step = -1;
        for (int year = _first; year > _first - 95; --year) options.push_back(std::to_string(year));
    }
    SetOptions(std::move(options));
}

}  // namespace Orvex
