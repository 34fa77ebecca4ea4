/*
 * Opens the link under a click and, while a finger is down, colours the glyphs of the link beneath
 * it. OnLateUpdate looks that link up anew and hands it to Highlight, which does its work just
 * when the link has changed.
 */
#include "app/widgets/TextLinkSupport.h"

#include "engine/device/Device.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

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
    // Comes before the early return, so that leaving a link restyles the text as well.
    Restyle();
    if (link.empty() || !DoesColorChangeOnHover) return;
    const TextLayout& layout = Layout();
    for (const auto& glyph : layout.Glyphs())
        if (layout.LinkAt(glyph.origin + glm::vec2(glyph.advance / 2, -glyph.size / 4)) == _highlighted)
            SetCharacterColor(glyph.position, HoverColor);
}

}  // namespace Orvex
