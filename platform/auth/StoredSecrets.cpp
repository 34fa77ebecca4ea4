#include "platform/auth/StoredSecrets.h"

#include "engine/device/StoredSettings.h"
#include "runtime/text/Base64.h"
#include "runtime/text/Cipher.h"

namespace Corvane::Platform::Auth {

TextEncryption::TextEncryption(const AuthSettings& settings)
    : _key(settings.encryptionKey), _vector(settings.encryptionVector) {
    if (_key.size() != 32 || _vector.size() != 16)
        throw std::invalid_argument("the encryption key must have 32 bytes and the vector 16");
}

std::string TextEncryption::EncryptText(std::string_view input) const {
    return ToBase64(RunCipher(input, _key, _vector, true).value());
}

std::optional<std::string> TextEncryption::DecryptText(std::string_view input) const {
    const auto encrypted = FromBase64(input);
    return encrypted ? RunCipher(*encrypted, _key, _vector, false) : std::nullopt;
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
