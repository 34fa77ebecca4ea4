/*
 * Fills in a tile's number, dots and colour. SetAmount goes through SetChitText, which writes the
 * number and colours both texts; the dots are changed by SetAmount alone.
 */
#include "settlement/harvest/SettlementHexChitUi.h"

#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

void SettlementHexChitUi::SetOn(bool on) {
    _on->Show(on);
    _off->Show(!on);
}

void SettlementHexChitUi::SetAmount(int amount) {
    SetChitText(amount);
    // An amount of 3 gives three dots. Below 0 it must be held at 0, or the cast to size_t would
    // ask for a huge string.
    _dotText->SetText(std::string(size_t(std::max(amount, 0)), '.'));
}

void SettlementHexChitUi::SetChitText(int value) {
    constexpr Color kInk{0.23f, 0.19f, 0.1f, 1}, kOften{1, 0, 0, 1};
    _amountText->SetText(value ? std::to_string(value) : "*");
    // 6 and 8 are red, being the most frequent sums of two dice after 7.
    for (Label* text : {&*_amountText, &*_dotText}) text->SetColor(value == 6 || value == 8 ? kOften : kInk);
}

void SettlementHexChitUi::SetResourceType(Resource::ResourceType resourceType) {
    static constexpr struct {
        Resource::ResourceType type;
        Color color;
    } kColors[] = {{Resource::GRAIN, {0.87f, 0.64f, 0.32f, 1}}, {Resource::LUMBER, {0.34f, 0.75f, 0.35f, 1}},
                   {Resource::WOOL, {0.6f, 0.75f, 0.22f, 1}},   {Resource::BRICK, {0.62f, 0.31f, 0.25f, 1}},
                   {Resource::ORE, {0.52f, 0.48f, 0.45f, 1}},   {Resource::GOLD, {1, 0.82f, 0.16f, 1}}};
    const auto* row = std::ranges::find(kColors, resourceType, [](const auto& known) { return known.type; });
    // A type that is not in the table gets white.
    _hexImage->SetColor(row == std::end(kColors) ? kWhite : row->color);
}

}  // namespace Orvex
