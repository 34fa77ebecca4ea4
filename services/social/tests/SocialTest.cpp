/*
 * Runs the social services against a scripted server and checks both what they return and what
 * they sent. Proxy requests are recorded in the fixture, so a test can tell a failure that came
 * back from one that never left. Tasks advance only as the server is stepped, which Finish does
 * until they are done.
 */
#include "platform/plugin/AuthManager.h"
#include "protocol/platform/Notifications.pb.h"
#include "protocol/platform/Proxy.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "rpc/calls/Platform.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/tests/ScriptedServer.h"
#include "services/Install.h"
#include "services/social/SocialApi.h"
#include "services/social/SocialPushNotificationApi.h"
#include "telemetry/marketing/ClientLibraries.h"

namespace Orvex {
namespace {

using namespace Corvane::Platform::Protos;

struct SocialTest : testing::Test {
    ScriptedServer server;
    // Must stay below server, since members are initialised in the order of declaration and this
    // one uses the server's scope.
    SocialApi& social = [this]() -> SocialApi& {
        server.scope.Single<GameMasterTemplateUpdate>();
        InstallServices(server.scope);
        return server.scope.Get<SocialApi>();
    }();
    std::vector<Com::Corvaneproject::Platform::ProxyRequestProto> requests;

    // What the social service answers, whatever it is asked.
    void Answer(const Message& answer) {
        // The message is turned into bytes here, once. Changing it afterwards has no effect until
        // Answer is called again.
        server.On<PlatformClientAction::PROXY_SOCIAL_ACTION>(
            [this, payload = MessageBytes(answer)](const auto& request, auto& reply) {
                requests.push_back(request);
                reply.set_status(reply.COMPLETED_AND_REASSIGNED);
                reply.set_payload(payload);
            });
    }
    template <class T>
    T Finish(Task<T> task) {
        // The bound keeps a task that never ends from hanging the run.
        for (int i = 0; i < 1000 && !task.Done(); ++i) server.Step();
        return task.Take();
    }
};

TEST_F(SocialTest, SpeaksThroughTheGameServer) {
    GetFriendsListOutProto friends;
    friends.set_result(friends.SUCCESS);
    friends.add_friend_();
    Answer(friends);
    int heard = 0;
    // Adds up friends, not signals. With one friend in the reply, a second signal would make it 2.
    server.scope.SignalsFor<FriendListUpdated>().Handlers<FriendListUpdated>().Add(
        [&](const FriendListUpdated& signal) { heard += signal.Friends.friend__size(); });
    EXPECT_EQ(Finish(social.GetFriendCount()), 1);
    EXPECT_EQ(heard, 1);
    EXPECT_FALSE(Finish(social.GetCrossGameFriendsList())) << "is not in use";
    // Still the one request from GetFriendCount: the list that isn't in use failed without asking.
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].action(), 10006u);
    EXPECT_EQ(requests[0].host(), server.scope.Get<Corvane::Platform::Mimeo::AuthManager>().ServerHostPort());

    // The message still holds its friend, so heard staying at 1 to the end shows that a refused
    // list isn't announced.
    friends.set_result(friends.ERROR_UNKNOWN);
    Answer(friends);
    EXPECT_TRUE(Finish(social.GetFriendsList())) << "a refusal is an answer";
    // The fault strikes one call; later ones are answered again.
    server.plugin.Misbehave(StandIns::Fault::ServerError);
    EXPECT_FALSE(Finish(social.GetFriendsList()));
    EXPECT_EQ(heard, 1);
}

TEST_F(SocialTest, TellsWhyNothingCame) {
    using Proxy = Com::Corvaneproject::Platform::ProxyResponseProto;
    Proxy::Status status = Proxy::COMPLETED_AND_REASSIGNED;
    GetProfileResponse profile;
    profile.set_result(profile.ERROR_NOT_FRIEND);
    // Status and profile are captured by reference, so each request is answered with their values
    // at that time, and the test can change them between calls.
    server.On<PlatformClientAction::PROXY_SOCIAL_ACTION>([&](const auto& request, auto& reply) {
        requests.push_back(request);
        reply.set_status(status);
        reply.set_assigned_host("elsewhere:1");
        reply.set_payload(MessageBytes(profile));
    });
    // Folds both kinds of bad outcome into one text: a failure keeps its own message, a refused
    // result gets the prefix, and an accepted answer gives an empty string.
    const auto ask = [&] {
        return Accepted(Finish(social.GetFriendProfile("ada")), "Failed to get profile with result: ")
            .Error();
    };
    EXPECT_EQ(ask(), "Failed to get profile with result: ERROR_NOT_FRIEND");
    profile.set_result(profile.SUCCESS);
    EXPECT_EQ(ask(), "");
    // The first reply had assigned elsewhere:1, which the second request must not follow.
    EXPECT_EQ(requests.at(1).host(), requests.at(0).host()) << "the game stays at its own server";
    status = Proxy::RATE_LIMITED;
    EXPECT_EQ(ask(), "SendProxyRequest failed: RATE_LIMITED");
    // The exception path: the call breaks down, so the status, still RATE_LIMITED, is never looked
    // at.
    server.plugin.Misbehave(StandIns::Fault::ServerError);
    EXPECT_EQ(ask(), "Request failed: ServerError. Action id: 5012");

    status = Proxy::ACCESS_DENIED;
    EXPECT_EQ(ask(), "SendProxyRequest failed; player is banned from social: ACCESS_DENIED");
    // The request goes out although the last one was denied, because GameSocialService forgets the
    // ban before it asks.
    status = Proxy::COMPLETED;
    EXPECT_EQ(ask(), "") << "the ban has ended";
}

TEST_F(SocialTest, OtherGamesGoWhereTheyAreSentUnlessThePlayerIsBanned) {
    // Derives from SocialService directly, so nothing resets the host or the ban between its
    // calls.
    struct Shared : SocialService {
        Task<AnswerTo<SocialAction::GET_CONTACT_LIST_INFO_V2>> Ask() {
            return Send<SocialAction::GET_CONTACT_LIST_INFO_V2>();
        }
    };
    server.scope.Single<Shared>();
    auto& shared = server.scope.Get<Shared>();
    using Proxy = Com::Corvaneproject::Platform::ProxyResponseProto;
    Proxy::Status status = Proxy::ACCESS_DENIED;
    server.On<PlatformClientAction::PROXY_SOCIAL_ACTION>([&](const auto& request, auto& reply) {
        requests.push_back(request);
        reply.set_status(status);
        reply.set_assigned_host("elsewhere:1");
    });
    EXPECT_FALSE(Finish(shared.Ask()));
    EXPECT_TRUE(shared.HasReceivedAccessDeniedError());
    // Refused from memory, with a different text from the first time; the count of requests below
    // stays at 1.
    EXPECT_EQ(Finish(shared.Ask()).Error(), "Player is banned from social");
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].host(), "");
    // Without this the next two calls would fail at once and never reach the server.
    shared.AskAnew();
    status = Proxy::COMPLETED_AND_REASSIGNED;
    // The first of these learns the host from its reply and the second uses it. The denied reply
    // named a host as well, but only a reassignment is taken over.
    Finish(shared.Ask());
    Finish(shared.Ask());
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[2].host(), "elsewhere:1");
}

TEST_F(SocialTest, RemembersWhoHasBeenInvitedToARoom) {
    bool accepts = true;
    server.On<Method::INVITE_TO_FABLED_HARVEST>(
        [&](const auto&, auto& reply) { reply.set_result(accepts ? reply.SUCCESS : reply.UNSET); });
    // Returns the remembered ids joined in their order, so one string shows merging, duplicates
    // and replacement.
    const auto invite = [&](int64_t room, std::vector<std::string> players) {
        server.Finish(social.InviteToFabledHarvest("game", room, "poi", players));
        std::string all;
        for (const std::string& id : social.LastInvitedFabledHarvest().player_ids()) all += id;
        return all;
    };
    EXPECT_EQ(invite(1, {"a", "b"}), "ab");
    // Same room: b is already there and c is added, which gives abc and not abbc.
    EXPECT_EQ(invite(1, {"b", "c"}), "abc");
    accepts = false;
    // Refused, so the list of room 1 stays although room 2 was asked for.
    EXPECT_EQ(invite(2, {"d"}), "abc");
    accepts = true;
    // Accepted now: another room drops a, b and c instead of adding d to them.
    EXPECT_EQ(invite(2, {"d"}), "d");
    EXPECT_EQ(social.LastInvitedFabledHarvestRoomId(), 2);
}

TEST_F(SocialTest, RegistersThisDeviceForPushMessages) {
    struct Push : Corvane::Platform::Marketing::IPushMessaging {
        Task<std::string> GetToken() override { co_return "this device"; }
        void DeleteToken() override {}
    } library;
    // Put into the scope before the service is fetched, so that its optional library can be found.
    server.scope.Instance<Push, Corvane::Platform::Marketing::IPushMessaging>(library);
    Answer(PushNotificationRegistryOutProto());
    auto& push = server.scope.Get<SocialPushNotificationApi>();
    // The empty token makes the service ask the library; the call after it brings its own, and the
    // library's must not replace that.
    EXPECT_TRUE(Finish(push.RegisterPushNotification("")));
    EXPECT_TRUE(Finish(push.UnregisterPushNotification("another")));
    // The token sits two layers deep: the proxy request's payload holds the serialized
    // registration.
    const auto token = [&](int i) {
        return ParseMessage<PushNotificationRegistryProto>(requests.at(i).payload())
            ->gcm_token()
            .registration_id();
    };
    EXPECT_EQ(token(0), "this device");
    EXPECT_EQ(token(1), "another");
}

}  // namespace
}  // namespace Orvex
