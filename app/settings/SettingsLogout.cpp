/*
 * Clears what this device keeps of the player and starts the game over. A sign-in revoked from
 * outside takes the same path, after a notice whose button calls Logout.
 */
#include "app/settings/SettingsLogout.h"

#include "app/login/AgeGateUi.h"
#include "app/screens/UiGenericConfirmation.h"
#include "app/startup/Scenes.h"
#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "platform/auth/AuthService.h"
#include "platform/auth/GoogleAuthProvider.h"
#include "rpc/CrashReporter.h"

namespace Orvex {

void SettingsLogout::OnCreate() {
    // Whoever is still on the way in hears of it from the login.
    _authService->OnAuthorizationRevoked.Add(*this, [this] {
        if (!AuthReady) return;
        Fire(GenericConfirmationSignal{.TitleText = "Signed out",
                                       .DescriptionText = "You have been signed out of the game. Please sign "
                                                          "in again.",
                                       .PrimaryButtonText = "Sign in",
                                       .OnPrimaryClick = [this] { Logout(); }});
    });
}

void SettingsLogout::Logout() {
    // Read before DeleteAll, which would take the answer along, and written back before Save.
    const int age = _settings->GetInt(PLAYERPREF_AGEGATE);
    _settings->DeleteAll();
    _settings->SetInt(PLAYERPREF_AGEGATE, age);
    _settings->Save();
    Log::Guard("ClearGoogleAuth error ", [&] { Corvane::Platform::Auth::ClearGoogleAuth(Scope()); });
    Log::Guard("_authService logout ", [&] { _authService->Logout(); });
    SetCrashUserId("");
    // Comes last, so that the new start finds the settings already emptied and the logout already
    // asked for.
    _scenes->Restart();
}

}  // namespace Orvex
