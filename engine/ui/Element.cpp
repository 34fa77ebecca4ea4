/*
 * Ties a UI component to the rectangle of its node: on joining it enters itself there and takes
 * the style of its kind, and on destruction it leaves again. Both invalidate the rectangle.
 */
#include "engine/ui/Element.h"

#include "engine/ui/Style.h"
#include "engine/ui/Ui.h"

namespace Engine {

Element::Element() : _ui(Ui::In(Scope())) {}

Element::~Element() {
    if (!_rect) return;
    std::erase(_rect->_elements, this);
    _rect->Invalidate();
}

void Element::OnJoin() {
    _rect = Host().GetOrAdd<RectTransform>();
    _rect->_elements.push_back(this);
    _rect->Invalidate();
    // Kind() is virtual and would not reach the derived class from the constructor, so the style
    // waits until here. An empty kind applies none.
    if (*Kind()) SetStyle(_ui.theme->Find(Kind()));
}

void Element::SetStyle(std::string_view names) {
    std::string all = Kind();
    SetStyle(_ui.theme->Find(all.append(" ").append(names)));
}
void Element::SetStyle(const Style& style) { Transform().Apply(style); }

}  // namespace Engine
