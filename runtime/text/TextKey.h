#pragma once

#include <string>
#include <string_view>

namespace Orvex::Utils {

// The key of an English text: MD5 of its ASCII bytes ("?" for every other character) in upper-case
// hexadecimal.
std::string GenerateTextKey(std::string_view originalText);
// At least 32 characters, the first 32 all capitals or digits.
bool IsTextKey(std::string_view text);

}  // namespace Orvex::Utils
