#include "platform/auth/SuperAwesomeAuthProvider.h"

#include <nlohmann/json.hpp>

#include "platform/auth/AuthSettings.h"
#include "platform/auth/LogApi.h"
#include "platform/auth/StoredSecrets.h"
#include "platform/auth/WebUtil.h"
#include "protocol/auth/Token.pb.h"
#include "runtime/text/Base64.h"
#include "runtime/text/Join.h"

namespace Corvane::Platform::Auth {

using nlohmann::json;
using enum SuperAwesomeFailureReason;

namespace {

constexpr const char* kAccountKey = "c869c232-4b43-41c7-9680-70acd4954b6b";
constexpr int kFormatVersion = 1;
constexpr double kRequestTimeout = 10;
constexpr std::chrono::seconds kStoredTokenMargin(20);

// Moments are stored as ticks since the year 1, with a mark for UTC.
constexpr int64_t kUtcMark = int64_t{1} << 62;
const Ticks kYearOne = DateTime::FromDate(1, 1, 1).Reading;

template <class T>
T Member(const json& object, const char* name) {
    const auto found = object.is_object() ? object.find(name) : object.end();
    if constexpr (std::is_same_v<T, bool>) return found != object.end() && found->is_boolean() && *found;
    if constexpr (std::is_integral_v<T>)
        return found != object.end() && found->is_number_integer() ? found->get<T>() : T();
    if constexpr (std::is_same_v<T, std::string>)
        return found != object.end() && found->is_string() ? found->get<T>() : T();
}

std::string Listed(const std::vector<std::string>& permissions) {
    return permissions.empty() ? "-" : Orvex::Utils::Join(",", permissions);
}

}  // namespace

auto SuperAwesomeAuthProvider::Load() const -> Account {
    const json stored = json::parse(_secrets->Get(kAccountKey), nullptr, false);
    if (Member<int>(stored, "formatVersion") != kFormatVersion) return {};
    const Ticks expiration(Member<int64_t>(stored, "expirationTime") & ~kUtcMark);
    return {Member<std::string>(stored, "username"), Member<std::string>(stored, "password"),
            Member<std::string>(stored, "accessToken"), DateTime{kYearOne + expiration},
            Member<bool>(stored, "isMinor")};
}

void SuperAwesomeAuthProvider::Store(const Account& account) const {
    const nlohmann::ordered_json stored{
        {"formatVersion", kFormatVersion},
        {"username", account.username},
        {"password", account.password},
        {"accessToken", account.accessToken},
        {"expirationTime", (account.expirationTime.Reading - kYearOne).count() | kUtcMark},
        {"isMinor", account.isMinor}};
    _secrets->Set(kAccountKey, stored.dump(-1, ' ', false, json::error_handler_t::replace));
}

bool SuperAwesomeAuthProvider::IsMinor() const { return Load().isMinor; }
void SuperAwesomeAuthProvider::SignOut() { _secrets->Set(kAccountKey, ""); }

Task<> SuperAwesomeAuthProvider::SignIn(AuthProviderOptions options) {
    _requiredPermissions = std::move(options.RequiredPermissions);
    Account account{std::move(options.Username), std::move(options.Password)};
    co_await GetToken(std::move(account));
}

Task<std::string> SuperAwesomeAuthProvider::Credentials() { return GetToken(Load()); }

Task<std::string> SuperAwesomeAuthProvider::GetToken(Account account) {
    _lastFailureReason = Unknown;
    std::string problem;
    try {
        if (account.accessToken.empty() ||
            account.expirationTime <= DateTime::UtcNow() + kStoredTokenMargin) {
            co_await Renew(account);
            Store(account);
        }
        Token::SuperAwesomeTokenProto message;
        message.set_token(account.accessToken);
        co_return message.SerializeAsString();
    } catch (const std::exception& failure) {
        problem = failure.what();
    }
    LogApi::Error("SuperAwesome auth error: {0}", problem);
    throw SignInFailure(EnumText(_lastFailureReason), false,
                        _lastFailureReason == Unknown ? std::nullopt : std::optional(_lastFailureReason));
}

Task<> SuperAwesomeAuthProvider::Renew(Account& account) {
    AccessToken token = co_await RequestToken(account, ClientCredential());
    if (Validate(token, account)) co_return;
    token = co_await RequestToken(account, _settings->superAwesome.singleSignOnCredential);
    token = co_await Authorize(token, account);
    if (!Validate(token, account)) throw SignInFailure(EnumText(_lastFailureReason));
}

bool SuperAwesomeAuthProvider::Validate(const AccessToken& token, Account& account) {
    const auto claims = ReadClaims(token.token);
    _lastFailureReason = claims ? InvalidPermissions : Unknown;
    if (!claims) {
        LogApi::Info("Failure to parse SuperAwesome JWT.");
        return false;
    }
    if (!Member<bool>(*claims, "parentVerified")) {
        LogApi::Info("Permission check failed. Parent has not verified child account.");
        return false;
    }
    const bool isMinor = Member<bool>(*claims, "isMinor");
    std::vector<std::string> granted;
    if (const auto found = claims->find("appPermissions"); found != claims->end() && found->is_array())
        for (const json& permission : *found)
            if (permission.is_string()) granted.push_back(permission);
    const bool allGranted = std::ranges::all_of(_requiredPermissions, [&](const std::string& permission) {
        return std::ranges::find(granted, permission) != granted.end();
    });
    if (isMinor && !allGranted) {
        LogApi::Info("Permission check failed. Required: {0}, Granted: {1}", Listed(_requiredPermissions),
                     Listed(granted));
        return false;
    }
    account.accessToken = token.token;
    account.expirationTime = DateTime::UtcNow() + token.lasts;
    account.isMinor = isMinor;
    return true;
}

auto SuperAwesomeAuthProvider::RequestToken(const Account& account, const std::string& credential)
    -> Task<AccessToken> {
    if (account.username.empty() || account.password.empty()) throw SignInFailure("Null credentials.");
    return RequestToken(TokenRequest(credential)
                            .Field("grant_type", "password")
                            .Field("username", account.username)
                            .Field("password", account.password));
}

auto SuperAwesomeAuthProvider::RequestToken(HttpRequest request) -> Task<AccessToken> {
    const HttpReply reply = co_await Send(std::move(request));
    if (reply.status != 200) Refuse(reply.status);
    const json answer = json::parse(reply.body, nullptr, false);
    AccessToken token{Member<std::string>(answer, "access_token"),
                      std::chrono::seconds(Member<int>(answer, "expires_in"))};
    if (token.token.empty()) throw SignInFailure("Empty access token.");
    co_return token;
}

auto SuperAwesomeAuthProvider::Authorize(const AccessToken& token, const Account& account)
    -> Task<AccessToken> {
    HttpRequest request(_settings->superAwesome.apiAddress + "/oauth/authorise");
    request.Header("Authorization: Bearer " + token.token)
        .Field("response_type", "code")
        .Field("redirect_uri", RedirectAddress())
        .Field("client_id", _settings->superAwesome.clientId);
    const HttpReply reply = co_await Send(std::move(request));
    AccessToken authorized;
    if (reply.status == 403) {
        LogApi::Info("Activating user for this app...");
        co_await Activate(token);
        authorized = co_await RequestToken(account, ClientCredential());
        co_return authorized;
    }
    if (reply.status != 200) Refuse(reply.status);
    const json answer = json::parse(reply.body, nullptr, false);
    const auto code = Member<std::string>(answer, "code");
    if (code.empty() || Member<std::string>(answer, "redirectUri").empty())
        throw SignInFailure("Invalid authorization response.");
    authorized = co_await RequestToken(TokenRequest(ClientCredential())
                                           .Field("grant_type", "authorization_code")
                                           .Field("code", code)
                                           .Field("redirect_uri", RedirectAddress()));
    co_return authorized;
}

Task<> SuperAwesomeAuthProvider::Activate(const AccessToken& token) {
    const auto claims = ReadClaims(token.token);
    if (!claims) {
        LogApi::Info("Failure to parse SuperAwesome JWT.");
        Fail(Unknown);
    }
    const auto& settings = _settings->superAwesome;
    const json body{{"appName", settings.clientId}, {"permissions", _requiredPermissions}};
    HttpRequest request(settings.apiAddress + "/v1/users/" +
                        std::to_string(Member<int64_t>(*claims, "userId")) + "/apps");
    request.Header("Authorization: Bearer " + token.token).Body(body.dump(), "application/json");
    const HttpReply reply = co_await Send(std::move(request));
    if (reply.status != 201 && reply.status != 409) {
        LogApi::Warn("Failed to activate this user. Invalid SuperAwesome response code: {0}", reply.status);
        Fail(Unknown);
    }
    LogApi::Info("User has been activated.");
}

Task<HttpReply> SuperAwesomeAuthProvider::Send(HttpRequest request) {
    using enum WebUtil::SendRequestResult;
    auto [result, reply] = co_await WebUtil::SendRequest(*_http, std::move(request), kRequestTimeout);
    if (result == TimedOutError) {
        _lastFailureReason = ServerUnreachable;
        throw SignInFailure("Request timed out.");
    }
    if (result == NetworkError) throw SignInFailure("Request Error: " + reply.error);
    co_return std::move(reply);
}

HttpRequest SuperAwesomeAuthProvider::TokenRequest(const std::string& credential) const {
    const auto& settings = _settings->superAwesome;
    return HttpRequest(settings.apiAddress + "/oauth/token")
        .Header("Authorization: Basic " + credential)
        .Field("client_id", settings.clientId)
        .Field("client_secret", settings.clientSecret);
}

std::string SuperAwesomeAuthProvider::ClientCredential() const {
    return ToBase64(_settings->superAwesome.clientId + ":" + _settings->superAwesome.clientSecret);
}

std::string SuperAwesomeAuthProvider::RedirectAddress() const {
    return _settings->superAwesome.redirectAddress + "/" + _settings->superAwesome.clientId;
}

void SuperAwesomeAuthProvider::Fail(SuperAwesomeFailureReason reason) {
    _lastFailureReason = reason;
    throw SignInFailure(EnumText(reason));
}

void SuperAwesomeAuthProvider::Refuse(int status) {
    LogApi::Warn("Invalid SuperAwesome response code: {0}", status);
    Fail(status / 100 == 4   ? InvalidUsernamePassword
         : status / 100 == 5 ? ServerUnreachable
                             : _lastFailureReason);
}

}  // namespace Corvane::Platform::Auth
