#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Orvex {

// Texts to mark pictures with, and their encryption under a password.
struct WatermarkEncryption {
    static constexpr int iterations = 1000;

    // Base64 of the salt, the vector and the encrypted text; another result each time.
    static std::string Encrypt(std::string_view text, std::string_view password);
    // None for another password or a damaged text.
    static std::optional<std::string> Decrypt(std::string_view text, std::string_view password);

    // The text in disguise, between digits of its digest.
    static std::string BasicHash(std::string_view text, std::string_view delimiter,
                                 std::string_view appVersion);
    static std::string GetSha256Hash(std::string_view text);  // small hex digits; empty for no text

    static std::string GetSalt();  // 32 bytes, none of them zero
    static std::string CreateKey(std::string_view password, std::string_view salt);
};

}  // namespace Orvex
