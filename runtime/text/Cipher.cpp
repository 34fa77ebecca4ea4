/*
 * Encrypts or decrypts a whole text in one go, with the same three OpenSSL steps for both
 * directions. The context is freed on every way out.
 */
#include "runtime/text/Cipher.h"

#include <openssl/evp.h>

namespace Corvane {

std::optional<std::string> RunCipher(std::string_view text, std::string_view key, std::string_view vector,
                                     bool encrypt) {
    const auto bytes = [](const auto& text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    // Encrypting pads even a text that fills its last block, so 16 bytes become 32 and the output
    // needs room beyond the input.
    std::string output(text.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    auto* out = reinterpret_cast<unsigned char*>(output.data());
    int size = 0, rest = 0;
    // The sizes come first because OpenSSL gets bare pointers and would read 32 and 16 bytes
    // whatever the views hold. When decrypting, the final step fails if the padding doesn't fit.
    if (key.size() != 32 || vector.size() != 16 ||
        !EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, bytes(key), bytes(vector), encrypt) ||
        !EVP_CipherUpdate(cipher.get(), out, &size, bytes(text), static_cast<int>(text.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), out + size, &rest))
        return std::nullopt;
    output.resize(size + rest);
    return output;
}

}  // namespace Corvane
