/*
 * Converts bytes to Base64 and back through OpenSSL's block functions, which leave sizes and
 * padding to the caller. The variant for addresses goes through the plain one, swapping two
 * characters of the alphabet and dropping or restoring the padding.
 */
#include "runtime/text/Base64.h"

#include <openssl/evp.h>

namespace Corvane {

std::string ToBase64(std::string_view bytes) {
    // Every three bytes begun take four characters: 4 bytes need 8, and one more for the zero. The
    // resize to the returned length cuts that zero off again.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // OpenSSL adds a zero
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                reinterpret_cast<const unsigned char*>(bytes.data()),
                                static_cast<int>(bytes.size())));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    // If nothing but "=" is found, npos + 1 wraps round to 0. An empty text thus has no padding
    // and passes, while "====" has four and is refused.
    const size_t end = text.find_last_not_of('=') + 1, padding = text.size() - end;
    // OpenSSL reads over blanks at both ends and takes padding for zeros anywhere.
    if (text.size() % 4 || padding > 2 || text.substr(0, end).find_first_of("= \t\r\n") != text.npos)
        return std::nullopt;
    std::string bytes(text.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(text.data()),
                        static_cast<int>(text.size())) < 0)
        return std::nullopt;
    // The decoder counts padding as zero bytes: four characters ending in "==" yield three bytes,
    // of which only the first is real.
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string ToBase64Url(std::string_view bytes) {
    std::string text = ToBase64(bytes);
    text.resize(text.find_last_not_of('=') + 1);
    std::replace(text.begin(), text.end(), '+', '-');
    std::replace(text.begin(), text.end(), '/', '_');
    return text;
}

std::optional<std::string> FromBase64Url(std::string_view text) {
    std::string padded(text);
    // Fills up to a multiple of four: 6 characters get two "=". With 5 it would take three, which
    // FromBase64 refuses, as no bytes encode to that length.
    padded.resize((text.size() + 3) / 4 * 4, '=');
    std::replace(padded.begin(), padded.end(), '-', '+');
    std::replace(padded.begin(), padded.end(), '_', '/');
    return FromBase64(padded);
}

}  // namespace Corvane
