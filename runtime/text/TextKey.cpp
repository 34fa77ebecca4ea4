/*
 * Derives the key of a text from its MD5 digest and recognises keys by their form alone. The 16
 * bytes of the digest make the 32 characters that IsTextKey looks for.
 */
#include "runtime/text/TextKey.h"

#include <openssl/evp.h>

#include "engine/core/Log.h"

namespace Orvex::Utils {

std::string GenerateTextKey(std::string_view originalText) {
    std::string ascii;
    ascii.reserve(originalText.size());
    // In UTF-8 the first byte of a longer character is 0xC0 or above and gives one "?"; the bytes
    // that continue it are dropped.
    for (char c : originalText) {
        if (uint8_t(c) < 0x80)
            ascii += c;
        else if ((uint8_t(c) & 0xC0) == 0xC0)
            ascii += '?';
    }
    uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(ascii.data(), ascii.size(), digest, &size, EVP_md5(), nullptr)) {
        Engine::Log::Error("GenerateKey (MD5) failed: \nno such digest");
        // Without a digest the text stands in for its own key, so callers can't count on 32
        // characters.
        return std::string(originalText);
    }
    std::string key;
    key.reserve(2 * size);
    for (unsigned i = 0; i < size; ++i)
        for (int digit : {digest[i] >> 4, digest[i] & 15}) key += "0123456789ABCDEF"[digit];
    return key;
}

bool IsTextKey(std::string_view text) {
    // The length is tested first, as the range of 32 must lie within the text.
    return text.size() >= 32 && std::all_of(text.begin(), text.begin() + 32, [](char c) {
               return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
           });
}

}  // namespace Orvex::Utils
