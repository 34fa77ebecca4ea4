#include "runtime/media/TextSizeGroup.h"

#include "engine/text/Culture.h"

namespace Orvex {

void TextSizeGroup::OnLateUpdate() {
    if (std::any_of(Texts.begin(), Texts.end(), [](auto& text) { return text && text->IsChanged(); }))
        UpdateFontSize();
}

void TextSizeGroup::UpdateFontSize() {
    float smallest = std::numeric_limits<float>::max();
    for (auto& text : Texts) {
        if (!text) continue;
        _maxCharacterCount = std::max(_maxCharacterCount, CountLetters(text->Text()));
        if (Sizes.empty()) smallest = std::min(smallest, text->GetStyle().text.size);
    }
    for (const auto& constraint : Sizes) smallest = std::min(smallest, constraint.FontSize);
    const auto fits = std::find_if(Sizes.begin(), Sizes.end(), [&](auto& constraint) {
        return constraint.CharacterCount >= _maxCharacterCount;
    });
    for (auto& text : Texts)
        if (text) text->SetFontSize(fits == Sizes.end() ? smallest : fits->FontSize);
}

}  // namespace Orvex
