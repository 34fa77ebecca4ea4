#include "platform/auth/AuthSettings.h"

#include <nlohmann/json.hpp>

#include "engine/device/Json.h"
#include "runtime/text/Base64.h"

namespace Corvane::Platform::Auth {

AuthSettings::AuthSettings(const std::filesystem::path& file) {
    const nlohmann::json settings = Engine::LoadJson(file);
    const auto text = [&](const char* path) {
        const nlohmann::json::json_pointer pointer(path);
        return settings.contains(pointer) ? settings[pointer].get<std::string>() : std::string();
    };
    encryptionKey = FromBase64(text("/encryption/key")).value_or("");
    encryptionVector = FromBase64(text("/encryption/vector")).value_or("");
    googleClientId = text("/google/clientId");
    superAwesome = {text("/superAwesome/clientId"), text("/superAwesome/clientSecret"),
                    text("/superAwesome/singleSignOnCredential"), text("/superAwesome/apiAddress"),
                    text("/superAwesome/redirectAddress")};
}

}  // namespace Corvane::Platform::Auth
