/*
 * Plays the sign-in of Google and Facebook without either service. Install puts both clients into
 * a scope; their dialogs go through Ask, which waits for the public answer and stores the chosen
 * account under the provider's name. Both clients read that store to learn who is signed in and
 * build their tokens from it, so the two sign-ins are independent of each other and outlast the
 * object in its file.
 */
#include "standins/signin/AccountChooser.h"

#include "engine/core/FrameLoop.h"
#include "standins/signin/UnsignedToken.h"

namespace Orvex::StandIns {

using namespace Auth;

static std::string Email(const std::string& account) { return account + "@example.com"; }

class AccountChooser::Google : public IGoogleSignIn {
public:
    explicit Google(AccountChooser& chooser) : _chooser(chooser) {}

    void SetConfiguration(const GoogleSignInConfiguration& configuration) override {
        // Without both a client id and the wish for a token, User answers every sign-in with an
        // error.
        _configured = !configuration.WebClientId.empty() && configuration.RequestIdToken;
    }
    Task<GoogleSignInReply> SignIn() override {
        const SignInReply reply = co_await _chooser.Ask("google");
        co_return User(reply);
    }
    Task<GoogleSignInReply> SignInSilently() override {
        // Answers a frame later, as a dialog would, but shows none and leaves the count of dialogs
        // alone.
        co_await NextFrame();
        SignInReply reply;
        if (_chooser.answer == Answer::Fail || _chooser.SignedIn("google").empty())
            reply.Error = "SIGN_IN_REQUIRED";
        co_return User(reply);
    }
    void SignOut() override { _chooser.SignOut("google"); }

private:
    GoogleSignInReply User(const SignInReply& reply) const {
        GoogleSignInReply user{reply};
        // A missing configuration replaces any other error. Email and token are filled in only
        // after a success, when the store is sure to be asked for a signed-in account.
        if (!_configured) user.Error = "DEVELOPER_ERROR";
        if (user.Canceled || !user.Error.empty()) return user;
        const std::string account = _chooser.SignedIn("google");
        user.Email = Email(account);
        user.IdToken = _chooser.Token(account, DateTime::UtcNow() + _chooser.tokenLife);
        return user;
    }

    AccountChooser& _chooser;
    bool _configured = false;
};

class AccountChooser::Facebook : public IFacebook {
public:
    explicit Facebook(AccountChooser& chooser) : _chooser(chooser) {}

    bool IsInitialized() const override { return _initialized; }
    Task<> Init() override {
        co_await NextFrame();
        _initialized = true;
        Extend();
    }
    // An account remembered from an earlier run counts only once Init is through.
    bool IsLoggedIn() const override { return _initialized && !_chooser.SignedIn("facebook").empty(); }
    Task<SignInReply> LogInWithReadPermissions(std::vector<std::string>) override {
        SignInReply reply = co_await _chooser.Ask("facebook");
        Extend();
        co_return reply;
    }
    Task<SignInReply> RefreshCurrentAccessToken() override {
        co_await NextFrame();
        SignInReply reply;
        if (_chooser.answer == Answer::Fail || !IsLoggedIn()) reply.Error = "no session";
        Extend();
        co_return reply;
    }
    std::optional<FacebookAccessToken> CurrentAccessToken() const override {
        if (!IsLoggedIn()) return std::nullopt;
        // Built anew at each call but from the stored expiration, so the token stays the same
        // until Extend moves that.
        return FacebookAccessToken{_chooser.Token(_chooser.SignedIn("facebook"), _expiration), _expiration};
    }
    void LogOut() override { _chooser.SignOut("facebook"); }

private:
    void Extend() { _expiration = DateTime::UtcNow() + _chooser.tokenLife; }

    AccountChooser& _chooser;
    bool _initialized = false;
    DateTime _expiration;
};

void AccountChooser::Install(Container& scope) {
    _google = std::make_shared<Google>(*this);
    _facebook = std::make_shared<Facebook>(*this);
    scope.Instance<Google, IGoogleSignIn>(*_google);
    scope.Instance<Facebook, IFacebook>(*_facebook);
}

Task<SignInReply> AccountChooser::Ask(std::string provider) {
    ++dialogs;
    // At least one frame passes even if the answer is ready. Wait keeps the dialog open until
    // somebody changes the answer, and whatever it is then decides.
    do co_await NextFrame();
    while (answer == Answer::Wait);
    SignInReply reply;
    reply.Canceled = answer == Answer::Cancel;
    if (answer == Answer::Fail) reply.Error = "NETWORK_ERROR";
    if (answer == Answer::Choose) {
        // The account is read when the dialog closes, so it too can change while that is open.
        // Cancel and Fail leave an earlier sign-in as it was.
        _signedIn.SetString(provider, account);
        _signedIn.Save();
    }
    co_return reply;
}

void AccountChooser::SignOut(std::string_view provider) {
    _signedIn.DeleteKey(provider);
    _signedIn.Save();
}

std::string AccountChooser::Token(const std::string& account, DateTime expiration) const {
    return UnsignedToken({{"sub", account}, {"email", Email(account)}, {"exp", EpochSeconds(expiration)}});
}

}  // namespace Orvex::StandIns
