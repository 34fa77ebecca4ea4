#include "platform/auth/AuthService.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "engine/net/Http.h"
#include "platform/auth/GoogleAuthProvider.h"
#include "platform/auth/LogApi.h"
#include "platform/auth/TokenProviderService.h"
#include "platform/plugin/MimeoPlugin.h"
#include "protocol/server/World.pb.h"
#include "standins/plugin/Plugin.h"
#include "standins/server/Identity.h"
#include "standins/signin/AccountChooser.h"
#include "standins/signin/KidsAccounts.h"

namespace Corvane::Platform::Auth {
namespace {

using namespace Orvex::StandIns;
using enum AuthEvent;
using Native = Mimeo::NativeChannelAuthEvent;
using Answer = AccountChooser::Answer;

// Lets everybody in under the name that the identity provider vouches for.
class Accounts : public GameServer {
public:
    // The attempt is counted and the token read before anything can refuse, so refused logins
    // count too. A forced answer wins over the account check. A subject that isn't known gets
    // UserNotFound unless the credentials may create an account, and player and provider change
    // only on success.
    SignIn LogIn(const Credentials& credentials, GameClient&) override {
        ++logIns;
        const auto identity = ReadIdentity(credentials.provider, credentials.token);
        if (answer != Native::GotAuthToken) return {answer, {}};
        if (!credentials.mayCreateAccount && !known.contains(identity.subject()))
            return {Native::UserNotFound, {}};
        player = identity.subject();
        provider = credentials.provider;
        known.insert(player);
        return {Native::GotAuthToken, player};
    }
    // Forgets who is playing but not who is known, so the same player can come back later without
    // leave to create an account.
    void LogOut(std::string_view) override { player.clear(); }
    Reply Handle(const Batch&) override { return {}; }
    std::vector<Sighting> Look(std::string_view, const ViewPoint&) override { return {}; }
    std::optional<std::string> MapObject(std::string_view, std::string_view) override { return {}; }

    // Anything but GotAuthToken keeps everybody out. Undefined neither accepts nor refuses, which
    // leaves a login waiting.
    Native answer = Native::GotAuthToken;
    std::string player, provider;
    std::set<std::string> known;
    int logIns = 0;
};

// One run of the game; what is stored on the device and what is outside of it outlast it.
struct Running {
    // The server, the chooser, the kids accounts, the clock and the log are held by reference and
    // must outlive the run. With ownThread off, the plugin has no thread of its own, so tests
    // decide when things happen.
    Running(const std::filesystem::path& folder, Accounts& server, AccountChooser& chooser,
            KidsAccounts& kids, const double& now, std::vector<std::string>& log)
        : plugin(server, position,
                 {.clock = [&now] { return now; },
                  .ownThread = false,
                  .log = [&log](std::string_view line) { log.emplace_back(line); }}) {
        scope.Single<Files>(folder);
        scope.Single<StoredSettings>(folder / "settings.json");
        scope.Single<Http>();
        // Requests are answered by the kids accounts and not by the network. A test may replace
        // this function later to play another kind of failure.
        scope.Get<Http>().standIn = [&kids](const HttpRequest& request) { return kids.Answer(request); };
        chooser.Install(scope);
        client = &Mimeo::MimeoPlugin::Install(scope, {.GetApi = Plugin::GetN2Api});
        service = &AuthService::Install(scope, "localhost/plfe");
    }

    // The order of these members matters: the plugin is given the position and the scope is given
    // the loop, so each has to be declared after what it uses and is destroyed before it.
    PositionSource position{{{0, 52.5, 13.4}}};
    Plugin plugin;
    FrameLoop loop;
    Container scope{loop};
    Mimeo::MimeoPlugin* client;
    AuthService* service;
};

class AuthServiceTest : public testing::Test {
protected:
    // The log handler is set before the first run is built, so that lines written during the
    // installation are caught and searched as well.
    AuthServiceTest() {
        LogApi::SetHandler([this](Mimeo::LogLevel, const std::string& line) { log.push_back(line); });
        kids.accounts["kim"] = {.password = "sunflower", .id = 8};
        Restart();
    }
    // The run ends first, while its log handler, clock and folder are still there. The handler and
    // the stopped clock are static state that would otherwise last into the next test.
    ~AuthServiceTest() override {
        game.reset();
        LogApi::SetHandler(nullptr);
        DateTime::StopClock(std::nullopt);
        std::filesystem::remove_all(folder);
    }

    // The old run has to go before make_unique builds the new one, or two runs would share the
    // folder and the server for a moment. The handlers sit on the service and must be added to
    // each new one, while connections and revoked keep what earlier runs put there.
    void Restart() {
        game.reset();
        game = std::make_unique<Running>(folder, server, chooser, kids, now, log);
        game->service->OnConnected.Add([this](bool connected) { connections.push_back(connected); });
        game->service->OnAuthorizationRevoked.Add([this](const AuthResult& result) { revoked = result; });
    }
    // Moves the fixture's time, the stopped DateTime clock and the frame loop on together by 0.1
    // seconds a frame, so the default of 20 frames makes 2 seconds. The clocks are set before the
    // frame runs, so its code already sees the new time.
    void Step(int frames = 20) {
        for (; frames > 0; --frames) {
            now += 0.1;
            DateTime::StopClock(
                DateTime{std::chrono::duration_cast<Ticks>(std::chrono::duration<double>(now))});
            game->loop.Step(0.1);
        }
    }
    void Push(Native event) {
        game->plugin.PushAuthEvent(event);
        Step();
    }

    // The account goes to the dialog and, with the password, into the login itself, so one helper
    // serves providers with a dialog as well as the kids accounts. It only begins the login; Ended
    // gives it the frames to finish.
    Promise<AuthResult> Start(const std::string& provider, const std::string& account) {
        chooser.account = account;
        return game->service->Login(provider, {account, "sunflower", {"location"}});
    }
    // How the login has ended, if it has.
    std::optional<AuthResult> Ended(const Promise<AuthResult>& login) {
        Step();
        std::optional<AuthResult> result;
        // Then calls back at once on a completed promise, which fills result before it is
        // returned. Without the check, an open promise would keep a callback that refers to this
        // local variable.
        if (login.Completed()) login.Then([&](const AuthResult& ended) { result = ended; });
        return result;
    }
    // The result, the service and the server must agree. A login that reports success while the
    // server still has the former player counts as failed.
    bool LogIn(const std::string& provider, const std::string& account) {
        const auto result = Ended(Start(provider, account));
        return result && result->AuthStatus == Authorized && game->service->IsConnected() &&
               server.player == account;
    }
    // Names no account to the service: the parameter is only compared with the player at the
    // server, so the identity has to come from what was stored.
    bool LogInFromCache(const std::string& account) {
        const auto result = Ended(game->service->LoginWithCachedCredentials());
        return result && result->AuthStatus == Authorized && server.player == account;
    }

    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("orvex-auth-" + std::to_string(getpid()));
    // In seconds. The plugin reads it by reference, so adding to it moves the plugin's clock at
    // once, while DateTime follows with the next Step.
    double now = 1'800'000'000;
    Accounts server;
    AccountChooser chooser{folder / "signed-in.json"};
    KidsAccounts kids{"content"};
    std::vector<std::string> log;
    std::vector<bool> connections;
    std::optional<AuthResult> revoked;
    // Declared last and so destroyed first, as the run refers to the members above.
    std::unique_ptr<Running> game;
};

// Each story begins with sam logged in and may leave the game in any state it likes. Afterwards
// kim must be able to log in, and to come back from the cache after a restart, with every
// provider.
TEST_F(AuthServiceTest, WhateverHappensTheNextLoginWorks) {
    using Provider = const std::string&;
    const std::pair<const char*, std::function<void(Provider)>> stories[] = {
        {"renewal",
         [&](Provider) {
             now += 2 * 3600;
             // Read after the login of sam, so the checks below cover the renewal alone: the
             // server sees one more login and no dialog opens.
             const int before = server.logIns, dialogs = chooser.dialogs;
             Push(Native::AuthTokenRequested);
             EXPECT_EQ(server.logIns, before + 1);
             EXPECT_EQ(chooser.dialogs, dialogs);
             EXPECT_EQ(server.player, "sam");
             EXPECT_TRUE(game->service->IsConnected());
         }},
        {"revocation",
         [&](Provider provider) {
             // A failed session takes away the authorization but not the cached credentials. That
             // is why the provider is still known after the restart and no dialog is needed.
             Push(Native::SessionFailed);
             EXPECT_EQ(revoked->AuthStatus, Unauthorized);
             EXPECT_FALSE(game->service->IsConnected());
             const int dialogs = chooser.dialogs;
             Restart();
             EXPECT_EQ(game->service->CachedAuthProviderId(), provider);
             EXPECT_TRUE(LogInFromCache("sam"));
             EXPECT_EQ(chooser.dialogs, dialogs);
         }},
        {"the server ends the session",
         [&](Provider) {
             Push(Native::SessionTerminated);
             EXPECT_FALSE(game->service->IsConnected());
             EXPECT_TRUE(LogInFromCache("sam"));
         }},
        {"cached login while connected", [&](Provider) { EXPECT_TRUE(LogInFromCache("sam")); }},
        {"cached login while the server is down",
         [&](Provider) {
             Restart();
             // The refusal must leave the cache as it was, or the second cached login could not
             // succeed once the server is back.
             server.answer = Native::SessionFailed;
             EXPECT_EQ(Ended(game->service->LoginWithCachedCredentials())->AuthStatus, Unauthorized);
             server.answer = Native::GotAuthToken;
             EXPECT_TRUE(LogInFromCache("sam"));
         }},
        {"log-out",
         [&](Provider) {
             bool heard = false;
             game->service->OnLogout.Add([&] { heard = true; });
             game->service->Logout();
             Step();
             EXPECT_TRUE(heard && server.player.empty());
             // Unlike a revocation, a log-out empties the cache, so a cached login has nothing to
             // work with and ends as Unauthorized.
             EXPECT_FALSE(game->service->CachedCredentialsExist());
             EXPECT_EQ(Ended(game->service->LoginWithCachedCredentials())->AuthStatus, Unauthorized);
         }},
        {"logs in again as soon as it is logged out",
         [&](Provider provider) {
             std::optional<Promise<AuthResult>> again;
             // Starts the new login from inside the handler, while Logout is still running. The
             // disconnection has to be reported before Logout returns, since the handler is
             // removed right after and again is read below.
             const auto hearing = game->service->OnConnected.Add([&](bool connected) {
                 if (!connected) again = Start(provider, "kim");
             });
             game->service->Logout();
             game->service->OnConnected.Remove(hearing);
             EXPECT_EQ(Ended(*again)->AuthStatus, Authorized);
         }},
        {"logs in again as soon as the provider has refused",
         [&](Provider provider) {
             // Both kinds of refusal are set, since the provider under test may ask through the
             // dialog or through the kids accounts.
             chooser.answer = Answer::Fail;
             kids.failure = 500;
             std::optional<Promise<AuthResult>> again;
             Start(provider, "kim").Then([&] {
                 chooser.answer = Answer::Choose;
                 kids.failure = 0;
                 // The new login begins inside the callback of the one that has just failed, so
                 // the service must be ready for it by then. The check keeps it to a single retry.
                 if (!again) again = Start(provider, "kim");
             });
             Step();
             EXPECT_EQ(Ended(*again)->AuthStatus, Authorized);
         }},
        {"change of account", [&](Provider provider) { EXPECT_TRUE(LogIn(provider, "kim")); }},
        {"cancelled while the server thinks",
         [&](Provider provider) {
             server.answer = Native::Undefined;
             const auto login = Start(provider, "kim");
             EXPECT_FALSE(Ended(login));
             game->service->CancelPendingLogin();
             const auto result = Ended(login);
             // A login cancelled by the game has the status Undefined, whereas one that the player
             // cancels in the dialog ends as Unauthorized.
             EXPECT_TRUE(result->WasCanceled && result->AuthStatus == Undefined);
         }},
        {"logged out while the provider is busy",
         [&](Provider provider) {
             chooser.answer = Answer::Wait;
             const auto login = Start(provider, "kim");
             game->service->Logout();
             EXPECT_EQ(Ended(login)->AuthStatus, Unauthorized);
             // The dialog can answer only now, when its login is already over. The late choice
             // must not bring a player in.
             chooser.answer = Answer::Choose;
             Step();
             EXPECT_EQ(server.player, "");
         }},
        {"refused by the provider",
         [&](Provider provider) {
             chooser.answer = Answer::Fail;
             kids.failure = 500;
             const auto result = Ended(Start(provider, "kim"));
             EXPECT_TRUE(result->AuthStatus == Unauthorized && !result->WasCanceled);
         }},
        {"refused by the server",
         [&](Provider provider) {
             server.answer = Native::UserNotFound;
             EXPECT_EQ(Ended(Start(provider, "kim"))->AuthStatus, UserNotFound);
         }},
        {"overtaken by another login",
         [&](Provider provider) {
             chooser.answer = Answer::Wait;
             const auto first = Start(provider, "kim");
             Step(2);
             // Has to differ from the first provider: facebook follows google, and google follows
             // the other two.
             const std::string other = provider == "google" ? "facebook" : "google";
             const auto second = Start(other, "kim");
             Step(2);
             chooser.answer = Answer::Choose;
             // The overtaken login is not left open. It ends as Authorized too, but the active
             // provider and the one that the server saw are those of the second login.
             EXPECT_EQ(Ended(first)->AuthStatus, Authorized);
             EXPECT_EQ(Ended(second)->AuthStatus, Authorized);
             EXPECT_EQ(game->service->ActiveAuthProviderId(), other);
             EXPECT_EQ(server.provider, other);
         }},
        {"logs in again as soon as a login has failed",
         [&](Provider provider) {
             // Here the server refuses and not the provider, so the failure comes at a later stage
             // than in the similar story above.
             server.answer = Native::SessionFailed;
             std::optional<Promise<AuthResult>> again;
             Start(provider, "kim").Then([&] {
                 server.answer = Native::GotAuthToken;
                 if (!again) again = Start(provider, "kim");
             });
             Step();
             EXPECT_EQ(Ended(*again)->AuthStatus, Authorized);
         }},
        {"a token for another purpose",
         [&](Provider) {
             auto& tokens = game->scope.Get<TokenProviderService>();
             // The list may hold the very provider that sam plays by. Tokens are handed back
             // before the renewal, which must still find sam's session.
             for (const std::string& id : tokens.RegisteredTokenProviders()) {
                 const auto request = tokens.RequestToken(id);
                 Step();
                 request.Then([](const TokenProviderResult& result) {
                     EXPECT_TRUE(result.Success && !result.Token.empty());
                     result.CleanupToken();
                 });
             }
             // Read after the token requests, which may open dialogs of their own; the renewal may
             // not.
             const int dialogs = chooser.dialogs;
             now += 2 * 3600;
             Push(Native::AuthTokenRequested);
             EXPECT_TRUE(game->service->IsConnected());
             EXPECT_EQ(server.player, "sam");
             EXPECT_EQ(chooser.dialogs, dialogs);
         }},
    };
    for (const std::string provider : {"google", "facebook", "super_awesome"}) {
        for (const auto& [name, play] : stories) {
            SCOPED_TRACE(provider + ": " + name);
            EXPECT_TRUE(LogIn(provider, "sam"));
            play(provider);
            // A story may end with refusals still set, and then the login of kim would fail for
            // that reason alone.
            server.answer = Native::GotAuthToken;
            chooser.answer = Answer::Choose;
            kids.failure = 0;
            EXPECT_TRUE(LogIn(provider, "kim"));
            Restart();
            EXPECT_TRUE(LogInFromCache("kim"));
        }
    }

    const auto settings = Files::Read(folder / "settings.json").value();
    EXPECT_EQ(std::filesystem::status(folder / "settings.json").permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    // The settings are searched together with the log lines, so the texts below may appear neither
    // in the log nor on disk.
    log.push_back(settings);
    // An empty log would pass the search without proving anything, so this makes sure that the
    // handler was at work.
    EXPECT_GT(log.size(), 100u);
    for (const std::string& line : log)
        for (const char* secret : {"sunflower", "@example", "eyJ", "plain-hatch"})
            EXPECT_EQ(line.find(secret), line.npos) << line;
}

TEST_F(AuthServiceTest, GoogleCanBeLeftWhilePlayingByAnother) {
    EXPECT_TRUE(LogIn("facebook", "ann"));
    // The chooser still has ann from the login by facebook, so this request signs her in with
    // Google as well. Clearing that must not touch the session, which rests on the other provider.
    game->scope.Get<TokenProviderService>().RequestToken("google");
    Step();
    EXPECT_EQ(chooser.SignedIn("google"), "ann");
    ClearGoogleAuth(game->scope);
    EXPECT_EQ(chooser.SignedIn("google"), "");
    EXPECT_TRUE(game->service->IsConnected());
}

TEST_F(AuthServiceTest, ACancelledDialogEndsTheLoginAsCancelled) {
    chooser.answer = Answer::Cancel;
    for (const char* provider : {"google", "facebook"}) {
        const auto result = Ended(Start(provider, "ann"));
        EXPECT_TRUE(result->WasCanceled && result->AuthStatus == Unauthorized);
        // The chooser still cancels, so the token request has to tell a cancellation from other
        // failures just as the login does.
        const auto request = game->scope.Get<TokenProviderService>().RequestToken(provider);
        Step();
        request.Then([](const TokenProviderResult& token) {
            EXPECT_TRUE(!token.Success && token.WasCanceled);
            token.CleanupToken();
        });
    }
    // No connection was ever made, so a cancelled login must not be reported as a lost one either.
    EXPECT_TRUE(connections.empty());
}

Task<> PlayAs(Owner&, AuthService& service, std::vector<AuthEvent>& ends) {
    AuthResult result = co_await service.Login("super_awesome", {"sam", "sunflower"});
    ends.push_back(result.AuthStatus);
    result = co_await service.LoginWithCachedCredentials();
    ends.push_back(result.AuthStatus);
}

TEST_F(AuthServiceTest, TasksWaitForLogins) {
    std::vector<AuthEvent> ends;
    PlayAs(*game->service, *game->service, ends);
    // Twice the usual frames, because the second login starts only when the first has ended.
    Step(40);
    EXPECT_EQ(ends, (std::vector{Authorized, Authorized}));
}

TEST_F(AuthServiceTest, UnknownProvidersAreRefusedAtOnce) {
    std::string error;
    const auto login = game->service->Login("apple");
    login.Error([&](const std::string& message) { error = message; });
    // No frame has run yet, so the refusal must be there as soon as Login returns.
    EXPECT_EQ(error, "IAuthProvider not found: apple");
    EXPECT_EQ(Ended(login)->AuthStatus, Unauthorized);
    game->scope.Get<TokenProviderService>().RequestToken("apple").Then([&](const TokenProviderResult& token) {
        EXPECT_EQ(token.ErrorMsg, "ITokenProvider not found: apple");
    });
}

TEST_F(AuthServiceTest, ABannedPlayerIsToldSoAtEveryLogin) {
    EXPECT_TRUE(LogIn("google", "ann"));
    Push(Native::AccessSuspended);
    EXPECT_EQ(revoked->AuthStatus, AccessSuspended);
    EXPECT_EQ(Ended(Start("facebook", "bob"))->AuthStatus, AccessSuspended);
    // The refused login of bob adds no entry, as it never connected.
    EXPECT_EQ(connections, (std::vector{true, false}));
}

TEST_F(AuthServiceTest, ARenewalNeverPassesTheSessionToAnotherAccount) {
    EXPECT_TRUE(LogIn("google", "ann"));
    chooser.SignOut("google");  // outside of the game
    // A dialog would now give bob. The renewal has to end in a revocation and not put bob into the
    // session of ann.
    chooser.account = "bob";
    now += 2 * 3600;
    Push(Native::AuthTokenRequested);
    EXPECT_EQ(revoked->AuthStatus, Unauthorized);
    EXPECT_NE(server.player, "bob");
}

TEST_F(AuthServiceTest, KidsAccountsNeedTheirParents) {
    using enum SuperAwesomeFailureReason;
    using Response = std::optional<SuperAwesomeFailureReason>;
    // A failure of 0 lets the kids accounts answer normally, and other values are the status they
    // reply with. The requests are compared as a whole list, so a missing, extra or reordered call
    // fails the case.
    struct Case {
        const char* name;
        const char* password;
        int failure;
        KidsAccounts::Account account;
        AuthEvent status;
        Response response;
        std::vector<std::string> requests;
    };
    const std::string token = "/oauth/token", authorise = "/oauth/authorise", apps = "/v1/users/9/apps";
    // The lists show how much is asked for: a first login takes five requests, an account that
    // already has the location permission needs one, and a login without a password sends none.
    const Case cases[] = {
        {"first time", "pw", 0, {"pw", 9}, Authorized, {}, {token, token, authorise, apps, token}},
        {"known", "pw", 0, {"pw", 9, true, true, true, {"location"}}, Authorized, {}, {token}},
        {"grown up", "pw", 0, {"pw", 9, false}, Authorized, {}, {token}},
        {"permission withdrawn",
         "pw",
         0,
         {"pw", 9, true, true, true},
         Unauthorized,
         InvalidPermissions,
         {token, token, authorise, token}},
        {"no parent",
         "pw",
         0,
         {"pw", 9, true, false},
         Unauthorized,
         InvalidPermissions,
         {token, token, authorise, apps, token}},
        {"wrong password", "no", 0, {"pw", 9}, Unauthorized, InvalidUsernamePassword, {token}},
        {"no password", "", 0, {"pw", 9}, Unauthorized, {}, {}},
        {"provider down", "pw", 503, {"pw", 9}, Unauthorized, ServerUnreachable, {token}},
        {"odd answer", "pw", 302, {"pw", 9}, Unauthorized, {}, {token}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        kids.accounts["lou"] = test.account;
        kids.failure = test.failure;
        // The game and the kids accounts go on from case to case, so the log is emptied to hold
        // the requests of this login alone.
        kids.log.clear();
        const auto result =
            Ended(game->service->Login("super_awesome", {"lou", test.password, {"location"}}));
        ASSERT_TRUE(result);
        EXPECT_EQ(result->AuthStatus, test.status);
        EXPECT_EQ(result->AuthProviderResponse, test.response);
        EXPECT_EQ(kids.log, test.requests);
        // False after a refused login, whatever the account says, since it speaks of the player
        // who is logged in.
        EXPECT_EQ(game->service->IsMinor(), test.status == Authorized && test.account.isMinor);
    }
    // The network doesn't answer at all.
    kids.failure = 0;
    game->scope.Get<Http>().standIn = [](const HttpRequest&) {
        return HttpReply{.error = "no route to host"};
    };
    // A request without any reply gives no reason, whereas the status 503 above gives
    // ServerUnreachable.
    EXPECT_EQ(Ended(Start("super_awesome", "kim"))->AuthProviderResponse, Response());
}

}  // namespace
}  // namespace Corvane::Platform::Auth
