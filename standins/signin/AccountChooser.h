#pragma once

#include "engine/core/Container.h"
#include "engine/device/StoredSettings.h"
#include "platform/auth/SignInClients.h"

namespace Orvex::StandIns {

namespace Auth = Corvane::Platform::Auth;

// Google and Facebook on this machine, with the player in front of their dialogs. Every name is an account.
class AccountChooser {
public:
    enum class Answer { Choose, Cancel, Fail, Wait };

    // The file remembers who is signed in.
    explicit AccountChooser(std::filesystem::path file) : _signedIn(std::move(file)) {}

    // For the game's scope; this outlives it.
    void Install(Container& scope);

    // What happens to dialogs, also to one that is open.
    Answer answer = Answer::Choose;
    std::string account = "ann";
    std::chrono::seconds tokenLife{3600};
    int dialogs = 0;  // shown so far

    std::string SignedIn(std::string_view provider) const { return _signedIn.GetString(provider); }
    void SignOut(std::string_view provider);

private:
    class Google;
    class Facebook;

    Task<Auth::SignInReply> Ask(std::string provider);
    std::string Token(const std::string& account, DateTime expiration) const;

    StoredSettings _signedIn;
    std::shared_ptr<Google> _google;
    std::shared_ptr<Facebook> _facebook;
};

}  // namespace Orvex::StandIns
