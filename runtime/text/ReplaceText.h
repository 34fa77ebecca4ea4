#pragma once

#include <string>
#include <string_view>

namespace Orvex::Utils {

// Every place, from the front; what a replacement brings in is not searched again.
void ReplaceAll(std::string& text, std::string_view oldValue, std::string_view newValue);
// Replaces the old value as written, in capitals and in title case; other spellings stay.
std::string ReplaceIgnoringCase(std::string text, std::string_view oldValue, std::string_view newValue);

}  // namespace Orvex::Utils
