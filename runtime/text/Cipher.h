#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Corvane {

// AES-256 in CBC mode; the key has 32 bytes, the vector 16. None when the text can't be decrypted with them.
std::optional<std::string> RunCipher(std::string_view text, std::string_view key, std::string_view vector,
                                     bool encrypt);

}  // namespace Corvane
