#pragma once

#include <string>
#include <string_view>

namespace Orvex::Utils {

// "mIXED" becomes "MIXED", or in title case "Mixed". An empty text raises std::invalid_argument.
std::string FirstCharToUpper(std::string_view text);
std::string FirstCharTitleCase(std::string_view text);

}  // namespace Orvex::Utils
