/*
 * Keeps several texts at one font size, worked out on enabling and again in each late update that
 * finds a changed text. The greatest letter count so far picks the size from a table; without a
 * table the smallest size among the texts is taken.
 */
#include "runtime/media/TextSizeGroup.h"

#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "engine/text/Format.h"

namespace Orvex {

void TextSizeGroup::OnLateUpdate() {
    if (std::any_of(Texts.begin(), Texts.end(), [](auto& text) { return text && text->IsChanged(); }))
        UpdateFontSize();
}

void TextSizeGroup::UpdateFontSize() {
    float smallest = std::numeric_limits<float>::max();
    for (auto& text : Texts) {
        if (!text) continue;
        // Isn't reset between calls, so a text that gets shorter doesn't bring a larger size back.
        _maxCharacterCount = std::max(_maxCharacterCount, CountLetters(text->Text()));
        if (Sizes.empty()) smallest = std::min(smallest, text->GetStyle().text.size);
    }
    for (const auto& constraint : Sizes) smallest = std::min(smallest, constraint.FontSize);
    // The first match wins, so counts should ascend. With {10, 40} and {20, 30}, 15 letters get
    // size 30.
    const auto fits = std::find_if(Sizes.begin(), Sizes.end(), [&](auto& constraint) {
        return constraint.CharacterCount >= _maxCharacterCount;
    });
    for (auto& text : Texts)
        if (text) text->SetFontSize(fits == Sizes.end() ? smallest : fits->FontSize);
}

void TextSizeGroup::AddCurrentSize() {
    std::vector<SizeConstraints> present = Sizes;
    if (Sizes.empty())
        for (const auto& text : Texts)
            if (text) present.push_back({CountLetters(text->Text()), text->GetStyle().text.size});
    SizeConstraints largest{0, 0};
    for (const auto& [count, size] : present)
        largest = {std::max(largest.CharacterCount, count), std::max(largest.FontSize, size)};
    const auto known = std::ranges::find(Sizes, largest.CharacterCount, &SizeConstraints::CharacterCount);
    // Only an empty table gets a new entry; otherwise the largest count comes from the table
    // itself and is found.
    if (known == Sizes.end())
        Sizes.push_back(largest);
    else
        known->FontSize = largest.FontSize;
}

void TextSizeGroup::PrintTextInfo() const {
    for (const auto& text : Texts)
        if (text)
            Log::Info(Format("{0} | Font Size: {1} | Font Length: {2}", text->Text(),
                             text->GetStyle().text.size, CountLetters(text->Text())));
}

}  // namespace Orvex
