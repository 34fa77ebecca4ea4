/*
 * Keeps what the help desk should know about the player and sends it along when a help page opens.
 * OnCreate lays out the fields, the setters fill them, and LoadURL copies those that may go out
 * and picks the page. The service is optional: without it the setters still work, but signing in
 * and opening pages do nothing. A logout from the game's account signs out here too.
 */
#include "app/support/HelpDeskManager.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "platform/auth/AuthService.h"
#include "runtime/math/FirstOrNull.h"

namespace Orvex {

// Articles of the help desk.
static constexpr const char* SECTION_PUBLISH_ID_BAN_APPEAL = "2035";
static constexpr const char* SECTION_PUBLISH_ID_SIGN_IN = "2036";
static constexpr const char* SECTION_PUBLISH_ID_REPORT_A_BUG = "2037";

// The fields are laid out before the check for the service, because the setters look them up even
// where there is none.
void HelpDeskManager::OnCreate() {
    _customDataFields = {
        {"user_nickname", {"sl", ""}},
        {"user_email_address", {"sl", ""}},
        {"user_level", {"n", "-1"}},
        {"user_isminor", {"b", "false"}},
        {"helpdesk_user_id", {"sl", "0"}},
        {"client_entrypoint",
         {"dd", EntryPoint::LOGGED_IN_MAIN_MENU, EntryPoint::LOGGED_IN_BUG_MENU,
          EntryPoint::LOGGED_IN_BUG_MODAL, EntryPoint::LOGGED_OUT_SIGN_IN, EntryPoint::LOGGED_OUT_BAN}},
        {"client_error_message", {"ml", ""}},
        {"client_error_callstack", {"ml", ""}},
    };
    if (!_service) return;
    // A file without an account gives an empty object, so each setting below falls back to its
    // default instead of throwing.
    const auto account =
        LoadJson(_files->Shipped() / "support.json").value("account", nlohmann::json::object());
    Corvane::Crm::HelpDeskConfig config;
    config.apiKey = account.value("apiKey", "");
    config.domainName = account.value("domainName", "");
    config.androidAppId = account.value("androidAppId", "");
    config.supportNotificationChannelId = account.value("supportNotificationChannelId", "");
    _service->Init(config);
    _authService->OnLogout.Add(*this, &HelpDeskManager::Logout);  // whoever comes next sees nothing of it
    Log::Info("The help desk is there");
}

void HelpDeskManager::OnQuit() {
    if (_service) _service->ApplicationQuitting();
}

// The key must be one that OnCreate lists, since FirstOrNull has nothing to point to for any
// other.
std::vector<std::string>& HelpDeskManager::Field(std::string_view key) {
    return FirstOrNull(_customDataFields, [&](const auto& field) { return field.first == key; })->second;
}

// Replaces the whole list of choices. Callers pass the values alone, and the kind of the field is
// put in front here.
void HelpDeskManager::SetInAppEntryPoint(std::vector<std::string> entryPoints) {
    entryPoints.insert(entryPoints.begin(), "dd");
    Field("client_entrypoint") = std::move(entryPoints);
}

void HelpDeskManager::Login(const std::string& id, const std::string& email) {
    if (!_service) return;
    SetUserEmailAddress(email);
    SetHelpDeskUserId(id);
    _service->Login({.identifier = id, .email = email});
    _loggedIn = true;
    Log::Info("Signed in to the help desk");
}

void HelpDeskManager::Logout() {
    // The exchange clears the flag and tells whether it was set, so a second logout, or one
    // without a login, does nothing.
    if (!std::exchange(_loggedIn, false)) return;
    _service->Logout();
    Log::Info("Signed out of the help desk");
}

void HelpDeskManager::ShowSupport() {
    SetInAppEntryPoint({EntryPoint::LOGGED_IN_MAIN_MENU});
    LoadURL(URL::SUPPORT_PAGE, true);
}

void HelpDeskManager::LoadURL(URL url, bool useCustomData) {
    // These go out only while somebody is signed in to the help desk. The other fields are sent
    // before that too, as for a player who cannot log in.
    static const std::set<std::string_view> kOfPlayers{"user_level", "user_isminor", "helpdesk_user_id"};
    if (!_service) return;
    // Stays empty when the caller wants no custom data, and the page opens all the same.
    Corvane::Crm::IssueFields fields;
    if (useCustomData)
        std::ranges::copy_if(_customDataFields, std::back_inserter(fields), [this](const auto& field) {
            return _loggedIn || !kOfPlayers.contains(field.first);
        });
    switch (url) {
        case URL::CANT_LOGIN_FAQ:
            return _service->ShowSingleFaq(SECTION_PUBLISH_ID_SIGN_IN, true, fields);
        case URL::SUPPORT_PAGE:
            return _service->ShowFaqs(true, fields);
        case URL::BANNED_FAQ:
            return _service->ShowSingleFaq(SECTION_PUBLISH_ID_BAN_APPEAL, true, fields);
        case URL::REPORT_BUG:
            return _service->ShowSingleFaq(SECTION_PUBLISH_ID_REPORT_A_BUG, true, fields);
    }
}

}  // namespace Orvex
