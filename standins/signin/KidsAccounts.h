#pragma once

#include <map>

#include "engine/net/Http.h"
#include "platform/auth/AuthSettings.h"

namespace Orvex::StandIns {

// The web interface of the provider of kids' accounts.
class KidsAccounts {
public:
    explicit KidsAccounts(const std::filesystem::path& content) : _settings(content / "auth.json") {}

    // None when the request goes to somebody else.
    std::optional<HttpReply> Answer(const HttpRequest& request);

    struct Account {
        std::string password;
        int id;
        bool isMinor = true, parentVerified = true;
        bool usesGame = false;
        std::vector<std::string> permissions{};  // that the game has
    };
    std::map<std::string, Account> accounts{{"sam", {"sunflower", 7}}};
    int failure = 0;               // an HTTP status for every request
    std::vector<std::string> log;  // the paths asked for

private:
    using Form = std::map<std::string, std::string>;

    HttpReply GiveToken(const HttpRequest& request, const Form& form);
    HttpReply Authorise(const std::string& name, const Form& form);
    HttpReply Activate(const std::string& path, const std::string& name, const HttpRequest& request);

    Corvane::Platform::Auth::AuthSettings _settings;
    std::map<std::string, std::string> _tokens, _codes;  // whose they are
};

}  // namespace Orvex::StandIns
