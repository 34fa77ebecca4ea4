/*
 * Drives sessions of the AuthManager through sign-in answers and pushed plugin events and compares
 * the whole list of events that they report. Run starts a session on the bridge, whose server
 * chooses its answer by the token's text, then steps frames, pushes events and steps again. The
 * later tests look at what crosses from one session to the next: a suspended account, credentials
 * that come late, and a listener that restarts the session while events are being reported.
 */
#include "platform/plugin/AuthManager.h"

#include "platform/plugin/tests/Bridge.h"

namespace Corvane::Platform::Mimeo {
namespace {

using enum AuthEvent;
using Native = NativeChannelAuthEvent;

class AuthManagerTest : public testing::Test {
protected:
    AuthManagerTest() {
        bridge.client.AuthManager.AuthEvents.Add([this](AuthEvent event) { events.push_back(event); });
    }
    // The list is emptied before the start, not after the last stop, so an event that an earlier
    // StopSession has still to deliver comes first in the new list.
    std::vector<AuthEvent> Run(std::shared_ptr<TokenSource> source, SessionOptions options = {},
                               const std::vector<Native>& pushed = {}) {
        events.clear();
        bridge.client.AuthManager.StartSession("localhost/plfe", source, options);
        bridge.Step(5);
        for (const Native event : pushed) bridge.plugin.PushAuthEvent(event);
        bridge.Step(5);
        return events;
    }

    Bridge bridge;
    std::vector<AuthEvent> events;
};

using Events = std::vector<AuthEvent>;

TEST_F(AuthManagerTest, ReportsHowASessionFares) {
    const auto failed = Native::AuthTokenRequestFailed;
    // "more" follows the two events that open each of these sessions, and "running" tells whether
    // the manager still has a source at the end. Failed token requests are borne three times; the
    // fourth ends the session with Unauthorized and SessionStopped.
    const struct {
        std::optional<std::string> token;
        std::vector<Native> pushed;
        Events more;
        bool running;
    } cases[] = {
        {"ann", {}, {Authorized}, true},
        {"ann", {Native::AuthTokenRequested, Native::GotAuthToken}, {Authorized}, true},
        {"ann", {failed, failed, failed}, {Authorized}, true},
        {"ann", {failed, failed, failed, failed}, {Authorized, Unauthorized, SessionStopped}, false},
        {"ann", {Native::SessionFailed}, {Authorized, Unauthorized}, true},
        {"ann", {Native::SessionTerminated, Native::GotAuthToken}, {Authorized, SessionStopped}, false},
        {"unknown", {}, {UserNotFound}, true},
        {"expired", {}, {Unauthorized, SessionStopped}, false},
        {std::nullopt, {}, {Unauthorized, SessionStopped}, false},
    };
    for (size_t i = 0; i < std::size(cases); ++i) {
        SCOPED_TRACE(i);
        const auto& [token, pushed, more, running] = cases[i];
        Events expected{SessionStarted, AuthorizationPending};
        expected.insert(expected.end(), more.begin(), more.end());
        // Without PreventAccountCreation the server would let "unknown" in instead of answering
        // UserNotFound.
        EXPECT_EQ(Run(std::make_shared<TokenSource>(token), {.PreventAccountCreation = true}, pushed),
                  expected);
        EXPECT_EQ(!!bridge.client.AuthManager.AuthSource(), running);
        bridge.client.AuthManager.StopSession();
        // Lets the stop be reported now; otherwise SessionStopped would head the next case's list.
        bridge.Step(2);
    }
}

TEST_F(AuthManagerTest, ADeadEndIsReportedToEveryLaterSession) {
    const auto banned = std::make_shared<TokenSource>("banned");
    EXPECT_EQ(Run(banned), (Events{SessionStarted, AuthorizationPending, AccessSuspended, SessionStopped}));
    EXPECT_TRUE(banned->cleared);
    const auto other = std::make_shared<TokenSource>("ann");
    // The suspension outlasts its session: a good token isn't even asked for, so
    // AuthorizationPending is missing here.
    EXPECT_EQ(Run(other), (Events{SessionStarted, AccessSuspended, SessionStopped}));
    EXPECT_EQ(other->asked, 0);
}

TEST_F(AuthManagerTest, LateCredentialsDoNotReachTheNextSession) {
    struct SlowSource : TokenSource {
        using TokenSource::TokenSource;
        // Keeps the callback instead of answering, which holds the session at AuthorizationPending
        // until the test calls it.
        void GetCredentials(Callback callback) override { waiting = std::move(callback); }
        Callback waiting;
    };
    const auto slow = std::make_shared<SlowSource>("old");
    Run(slow);
    bridge.client.AuthManager.StopSession();
    const auto next = std::make_shared<SlowSource>("new");
    EXPECT_EQ(Run(next), (Events{SessionStopped, SessionStarted, AuthorizationPending}));
    // An answer without a token ends a session that takes it, so the next session still having its
    // source shows that this one was dropped.
    slow->waiting(std::nullopt);
    bridge.Step(3);
    EXPECT_EQ(bridge.client.AuthManager.AuthSource(), next);
    next->waiting("new");
    bridge.Step(3);
    EXPECT_EQ(events.back(), Authorized);
}

TEST_F(AuthManagerTest, LateReportsDoNotReachTheNextSession) {
    AuthManager& manager = bridge.client.AuthManager;
    manager.AuthEvents.Add([&, changed = false](AuthEvent) mutable {
        // Acts on the first event alone; otherwise the restarted session's events would each start
        // another one.
        if (std::exchange(changed, true)) return;
        manager.StopSession();
        manager.StartSession("localhost/plfe", std::make_shared<TokenSource>("bob"));
    });
    // "ann" gets no further than SessionStarted; the pending and authorized events are those of
    // "bob".
    EXPECT_EQ(Run(std::make_shared<TokenSource>("ann")),
              (Events{SessionStarted, SessionStopped, SessionStarted, AuthorizationPending, Authorized}));
}

}  // namespace
}  // namespace Corvane::Platform::Mimeo
