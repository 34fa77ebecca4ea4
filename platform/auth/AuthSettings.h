#pragma once

#include <filesystem>
#include <string>

namespace Corvane::Platform::Auth {

// How this build of the game signs players in.
struct AuthSettings {
    explicit AuthSettings(const std::filesystem::path& file);

    // For what is stored on devices: 32 and 16 bytes. With others, nothing stored so far can be read.
    std::string encryptionKey, encryptionVector;

    std::string googleClientId;

    struct {
        std::string clientId, clientSecret;
        std::string singleSignOnCredential;  // another client's, as Base64
        std::string apiAddress, redirectAddress;
    } superAwesome;
};

}  // namespace Corvane::Platform::Auth
