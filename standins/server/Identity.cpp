#include "standins/server/Identity.h"

#include <nlohmann/json.hpp>

#include "protocol/auth/Token.pb.h"
#include "protocol/server/World.pb.h"
#include "runtime/messages/Message.h"
#include "runtime/text/Base64.h"

namespace Orvex::StandIns {
namespace {

// What a web token says: the second of its three parts. Nobody signs tokens on this machine, so there is no
// signature to check.
nlohmann::json Claims(std::string_view token) {
    const size_t start = token.find('.'), end = token.find('.', start + 1);
    if (end == token.npos) return {};
    const auto claims = Corvane::FromBase64Url(token.substr(start + 1, end - start - 1));
    return nlohmann::json::parse(claims.value_or(""), nullptr, false);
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
