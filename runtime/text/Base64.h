#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Corvane {

std::string ToBase64(std::string_view bytes);
// None when the text is not Base64.
std::optional<std::string> FromBase64(std::string_view text);

// The alphabet for addresses and web tokens, without padding.
std::string ToBase64Url(std::string_view bytes);
std::optional<std::string> FromBase64Url(std::string_view text);

}  // namespace Corvane
