#pragma once

#include "engine/core/Container.h"
#include "platform/auth/AuthSettings.h"

namespace Engine {
class StoredSettings;
}

namespace Corvane::Platform::Auth {

// Short texts under the application's key and vector: AES-256 in CBC mode, as Base64. The same text always
// gives the same result.
class TextEncryption {
public:
    explicit TextEncryption(const AuthSettings& settings);

    std::string EncryptText(std::string_view input) const;
    // None when the text was not encrypted with this key.
    std::optional<std::string> DecryptText(std::string_view input) const;

private:
    std::string _key, _vector;
};

// Stored settings that only the game can read. Changes are saved at once.
class StoredSecrets {
public:
    // Empty when there is none or it can't be read.
    std::string Get(std::string_view key) const;
    // An empty text deletes it.
    void Set(std::string_view key, std::string_view text);

private:
    Inject<StoredSettings> _settings;
    Inject<TextEncryption> _encryption;
};

}  // namespace Corvane::Platform::Auth
