#pragma once

#include <string>

namespace Orvex::Utils {

// For the player, with no more decimals than needed; ties go to the even neighbour.
std::string FormatNumber(float n, int maxDecimalPlaces);
// "1.5k", "2M", "1B"
std::string FormatNumberAbbreviated(float n, int maxDecimalPlaces);
// 1 to 3999; empty below, the last numeral above.
std::string ToRoman(int number);

}  // namespace Orvex::Utils
