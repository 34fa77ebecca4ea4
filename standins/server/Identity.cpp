#include "standins/server/Identity.h"

#include <openssl/evp.h>
#include <nlohmann/json.hpp>

#include "protocol/auth/Token.pb.h"
#include "protocol/server/World.pb.h"
#include "runtime/messages/Message.h"

namespace Orvex::StandIns {
namespace {

// What a web token says: the second of its three parts, in the alphabet for addresses. Nobody signs tokens on
// this machine, so there is no signature to check.
nlohmann::json Claims(std::string_view token) {
    const size_t start = token.find('.'), end = token.find('.', start + 1);
    if (end == token.npos) return {};
    std::string part(token.substr(start + 1, end - start - 1));
    std::replace(part.begin(), part.end(), '-', '+');
    std::replace(part.begin(), part.end(), '_', '/');
    const size_t length = part.size() * 3 / 4;
    part.resize((part.size() + 3) / 4 * 4, '=');
    std::string json(part.size(), '\0');
    if (EVP_DecodeBlock(reinterpret_cast<unsigned char*>(json.data()),
                        reinterpret_cast<const unsigned char*>(part.data()),
                        static_cast<int>(part.size())) < 0)
        return {};
    json.resize(length);
    return nlohmann::json::parse(json, nullptr, false);
}

}  // namespace

Identity ReadIdentity(std::string_view provider, std::string_view token) {
    Identity identity;
    identity.set_provider(std::string(provider));
    // The token messages of all providers are alike.
    Corvane::Platform::Auth::Token::GoogleToken message;
    if (!ParseMessage(token, message)) return identity;
    identity.set_subject(message.id_token());
    if (const nlohmann::json claims = Claims(message.id_token()); claims.is_object()) {
        const auto text = [&](const char* name) {
            const auto found = claims.find(name);
            return found != claims.end() && found->is_string() ? found->get<std::string>() : std::string();
        };
        identity.set_subject(text("sub"));
        identity.set_email(text("email"));
    }
    return identity;
}

std::string FindAccount(const World& world, const Identity& identity) {
    for (const auto& [id, account] : world.accounts())
        for (const Identity& known : account.identities())
            if (known.provider() == identity.provider() && known.subject() == identity.subject()) return id;
    return {};
}

}  // namespace Orvex::StandIns
