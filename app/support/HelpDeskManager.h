/*
 * Holds the player's details as lists of text and opens help pages with them. Each setter
 * overwrites the value of one field and leaves its kind in place, and LoadURL sends a copy. Login
 * and Logout keep _loggedIn in step with the service, and that flag decides which fields may go
 * out.
 */
#pragma once

#include "app/support/IHelpDeskService.h"
#include "engine/core/Scoped.h"

namespace Engine {
class Files;
}
namespace Corvane::Platform::Auth {
class AuthService;
}

namespace Orvex {

// The way to the help desk, which learns who asks and from where in the game.
class HelpDeskManager : public Service {
public:
    enum class URL { CANT_LOGIN_FAQ, SUPPORT_PAGE, BANNED_FAQ, REPORT_BUG };
    struct EntryPoint {
        static constexpr const char* LOGGED_IN_MAIN_MENU = "Logged-in_Main-Menu";
        static constexpr const char* LOGGED_IN_BUG_MENU = "Logged-in_Bug-Menu";
        static constexpr const char* LOGGED_IN_BUG_MODAL = "Logged-in_Bug-Modal";
        static constexpr const char* LOGGED_OUT_SIGN_IN = "Logged-out_Sign-in";
        static constexpr const char* LOGGED_OUT_BAN = "Logged-out_Ban";
    };

    void SetNickname(std::string nickname) { Set("user_nickname", std::move(nickname)); }
    void SetUserEmailAddress(std::string email) { Set("user_email_address", std::move(email)); }
    void SetLevel(int level) { Set("user_level", std::to_string(level)); }
    void SetIsMinor(bool isMinor) { Set("user_isminor", isMinor ? "true" : "false"); }
    void SetHelpDeskUserId(std::string id) { Set("helpdesk_user_id", std::move(id)); }
    void SetClientErrorMessage(std::string message) { Set("client_error_message", std::move(message)); }
    void SetClientErrorCallStack(std::string stack) { Set("client_error_callstack", std::move(stack)); }
    void SetInAppEntryPoint(std::vector<std::string> entryPoints);

    // Also stores the email and the id as fields, but without the service it leaves even those
    // alone.
    void Login(const std::string& id, const std::string& email);
    void Logout();
    bool LoggedIn() const { return _loggedIn; }
    void LoadURL(URL url, bool useCustomData);
    // The page for players who are in the game.
    void ShowSupport();

    // None where the game runs without the library.
    Corvane::Crm::IHelpDeskService* Service() const { return _service.Get(); }

    void OnCreate() override;
    void OnQuit() override;

private:
    std::vector<std::string>& Field(std::string_view key);
    // Position 0 holds the kind and 1 the value, so this suits fields with a single value. The
    // entry point has a list of them and needs SetInAppEntryPoint.
    void Set(std::string_view key, std::string value) { Field(key).at(1) = std::move(value); }

    Inject<Files> _files;
    Inject<Corvane::Platform::Auth::AuthService> _authService;
    // Null without the library, so OnCreate, OnQuit, Login and LoadURL check it. Logout relies on
    // _loggedIn, which is set only when there is a service.
    Inject<Corvane::Crm::IHelpDeskService> _service{Need::Optional};
    // A list of pairs rather than a map, so fields are sent in the order OnCreate gives them.
    Corvane::Crm::IssueFields _customDataFields;
    bool _loggedIn = false;
};

}  // namespace Orvex
