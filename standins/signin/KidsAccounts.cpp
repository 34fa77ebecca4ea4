/*
 * Answers the web requests for kids' accounts from memory. A request first gets a token, by
 * password or by code; with that token as bearer it can activate the game for the account, and
 * after that ask for a code, which GiveToken takes in place of a password. The maps of tokens and
 * codes lead back to the account's name and tie these steps together.
 */
#include "standins/signin/KidsAccounts.h"

#include <charconv>

#include "standins/signin/UnsignedToken.h"

namespace Orvex::StandIns {

using nlohmann::json;

static std::string Decode(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = text[i];
        // Turns "%40" into "@". An escape cut short by the end of the text stays as it is, since
        // two digits must follow.
        if (byte == '%' && i + 2 < text.size()) {
            std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16);
            i += 2;
        }
        decoded += static_cast<char>(byte);
    }
    return decoded;
}

static std::map<std::string, std::string> ReadForm(std::string_view body) {
    std::map<std::string, std::string> form;
    while (!body.empty()) {
        const std::string_view field = body.substr(0, body.find('&'));
        const size_t equals = std::min(field.find('='), field.size() - 1);
        // Decoded only after the split, so an escaped "&" or "=" within a value doesn't break it
        // apart. A repeated key keeps its last value.
        form[Decode(field.substr(0, equals))] = Decode(field.substr(equals + 1));
        // Takes the "&" along; the last field has none, hence the limit.
        body.remove_prefix(std::min(field.size() + 1, body.size()));
    }
    return form;
}

static bool HasHeader(const HttpRequest& request, const std::string& line) {
    return std::ranges::find(request.headers, line) != request.headers.end();
}

std::optional<HttpReply> KidsAccounts::Answer(const HttpRequest& request) {
    // The slash keeps out hosts whose name merely begins with this address. It stays at the front
    // of the path below.
    if (!request.url.starts_with(_settings.superAwesome.apiAddress + "/")) return std::nullopt;
    const std::string path = request.url.substr(_settings.superAwesome.apiAddress.size());
    // Logged before the failure, so requests that were made to fail are listed too.
    log.push_back(path);
    if (failure) return HttpReply{failure};
    const Form form = ReadForm(request.body.value_or(""));
    if (path == "/oauth/token") return GiveToken(request, form);

    for (const auto& [token, name] : _tokens)
        if (HasHeader(request, "Authorization: Bearer " + token))
            return path == "/oauth/authorise" ? Authorise(name, form) : Activate(path, name, request);
    return HttpReply{401};
}

HttpReply KidsAccounts::GiveToken(const HttpRequest& request, const Form& form) {
    const auto& client = _settings.superAwesome;
    // A field that is absent reads as empty.
    const auto field = [&](const char* key) { return form.contains(key) ? form.at(key) : ""; };
    if (field("client_id") != client.clientId || field("client_secret") != client.clientSecret ||
        (!HasHeader(request, "Authorization: Basic " + client.singleSignOnCredential) &&
         !HasHeader(request, "Authorization: Basic " +
                                 Corvane::ToBase64(client.clientId + ":" + client.clientSecret))))
        return {401};
    const bool byCode = field("grant_type") == "authorization_code";
    // An unknown code yields an empty name, which ends in 400 as long as no account has that name.
    const std::string name = byCode ? _codes[field("code")] : field("username");
    const auto found = accounts.find(name);
    if (found == accounts.end() || (!byCode && found->second.password != field("password"))) return {400};

    constexpr std::chrono::seconds kLife(3600);
    const Account& account = found->second;
    // The claims show the account as it is now. Permissions that Activate grants later appear only
    // in the next token.
    const std::string token = UnsignedToken({{"sub", name},
                                             {"userId", account.id},
                                             {"isMinor", account.isMinor},
                                             {"parentVerified", account.parentVerified},
                                             {"appPermissions", account.permissions},
                                             {"exp", EpochSeconds(DateTime::UtcNow() + kLife)}});
    _tokens[token] = name;
    return {200, json{{"access_token", token}, {"expires_in", kLife.count()}}.dump()};
}

HttpReply KidsAccounts::Authorise(const std::string& name, const Form& form) {
    // Refused until Activate has run for this account.
    if (!accounts[name].usesGame) return {403};
    const std::string code = "code-" + std::to_string(_codes.size() + 1);
    _codes[code] = name;
    return {200, json{{"redirectUri", form.at("redirect_uri")}, {"code", code}}.dump()};
}

HttpReply KidsAccounts::Activate(const std::string& path, const std::string& name,
                                 const HttpRequest& request) {
    Account& account = accounts[name];
    // The path must carry the id of the token's owner, "/v1/users/7/apps" for sam.
    if (path != "/v1/users/" + std::to_string(account.id) + "/apps") return {404};
    // Sets the mark and tells what it was before: a second activation gets 409 and leaves the
    // permissions alone.
    if (std::exchange(account.usesGame, true)) return {409};
    account.permissions = json::parse(*request.body)["permissions"];
    return {201};
}

}  // namespace Orvex::StandIns
