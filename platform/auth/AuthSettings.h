#pragma once

#include <filesystem>
#include <string>

namespace Corvane::Platform::Auth {

// How this build of the game signs players in.
struct AuthSettings {
    explicit AuthSettings(const std::filesystem::path& file);

    // For what is stored on devices: 32 and 16 bytes. With others, nothing stored so far can be read.
    std::string EncryptionKey, EncryptionVector;

    std::string GoogleClientId;

    struct {
        std::string ClientId, ClientSecret;
        std::string SingleSignOnCredential;  // another client's, as Base64
        std::string ApiAddress, RedirectAddress;
    } SuperAwesome;
};

}  // namespace Corvane::Platform::Auth
