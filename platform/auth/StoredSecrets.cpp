#include "platform/auth/StoredSecrets.h"

#include <openssl/evp.h>

#include "engine/device/StoredSettings.h"
#include "runtime/text/Base64.h"

namespace Corvane::Platform::Auth {

TextEncryption::TextEncryption(const AuthSettings& settings)
    : _key(settings.EncryptionKey), _vector(settings.EncryptionVector) {
    if (_key.size() != 32 || _vector.size() != 16)
        throw std::invalid_argument("the encryption key must have 32 bytes and the vector 16");
}

std::string TextEncryption::EncryptText(std::string_view input) const {
    return ToBase64(Run(input, true).value());
}

std::optional<std::string> TextEncryption::DecryptText(std::string_view input) const {
    const auto encrypted = FromBase64(input);
    return encrypted ? Run(*encrypted, false) : std::nullopt;
}

std::optional<std::string> TextEncryption::Run(std::string_view input, bool encrypt) const {
    const auto bytes = [](const auto& text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    std::string output(input.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    auto* out = reinterpret_cast<unsigned char*>(output.data());
    int size = 0, rest = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, bytes(_key), bytes(_vector), encrypt) ||
        !EVP_CipherUpdate(cipher.get(), out, &size, bytes(input), static_cast<int>(input.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), out + size, &rest))
        return std::nullopt;
    output.resize(size + rest);
    return output;
}

std::string StoredSecrets::Get(std::string_view key) const {
    const std::string stored = _settings->GetString(key);
    return stored.empty() ? stored : _encryption->DecryptText(stored).value_or("");
}

void StoredSecrets::Set(std::string_view key, std::string_view text) {
    if (text.empty())
        _settings->DeleteKey(key);
    else
        _settings->SetString(key, _encryption->EncryptText(text));
    _settings->Save();
}

}  // namespace Corvane::Platform::Auth
