/*
 * Writes numbers for display: grouped in thousands, shortened with a unit, or as Roman numerals.
 * The short form divides by its unit and leaves rounding to the full form.
 */
#include "runtime/text/NumberText.h"

#include "engine/text/Format.h"

namespace Orvex::Utils {

std::string FormatNumber(float n, int maxDecimalPlaces) {
    const int places = std::clamp(maxDecimalPlaces, 0, 7);
    const double scale = std::pow(10.0, places);
    // Rounds before formatting so that the tie rule is settled here; the "#" places then drop
    // trailing zeros.
    return Engine::FormatValue(std::nearbyint(n * scale) / scale, "#,##0." + std::string(places, '#'));
}

std::string FormatNumberAbbreviated(float n, int maxDecimalPlaces) {
    // The largest unit must come first, or 2,000,000 would already match the thousands.
    for (auto [unit, suffix] : {std::pair(1e9f, 'B'), {1e6f, 'M'}, {1e3f, 'k'}})
        if (n >= unit) return FormatNumber(n / unit, maxDecimalPlaces) + suffix;
    return FormatNumber(n, maxDecimalPlaces);
}

std::string ToRoman(int number) {
    // Sorted downwards with the subtractive pairs in between, so taking the largest that fits is
    // enough: 1994 gives M, CM, XC, IV.
    static constexpr std::pair<int, std::string_view> kNumerals[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string text;
    number = std::min(number, 3999);
    for (auto [value, numeral] : kNumerals)
        for (; number >= value; number -= value) text += numeral;
    return text;
}

}  // namespace Orvex::Utils
