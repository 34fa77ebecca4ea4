/*
 * Shows a number with the texture that the board's kit has for it.
 */
#include "settlement/harvest/ChitUi.h"

#include "settlement/scene/BoardKit.h"

namespace Orvex {

void ChitUi::SetValue(int value) {
    constexpr int kHighest = 12;
    // Kept unclamped: after 15, Value() returns 15 while the picture shows 12.
    _value = value;
    SetTexture(_kit->Number(std::clamp(value, BoardKit::kWild, kHighest))->GetTexture("_MainTex"));
}

}  // namespace Orvex
