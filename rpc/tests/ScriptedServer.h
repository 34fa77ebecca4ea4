/*
 * Plays the server side for a client under test. On stores an answer per method, Step moves the
 * clock and the frames, and the plugin hands each batch to Handle, which looks up the answers and
 * notes the method numbers. The plugin has no thread of its own, so the test decides when things
 * happen. Finish steps until one response has ended, and Record collects signals into a vector of
 * the test's, which must live as long as they can fire.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/Container.h"
#include "engine/core/FrameLoop.h"
#include "platform/plugin/AuthManager.h"
#include "rpc/Call.h"
#include "rpc/MimeoInstaller.h"
#include "runtime/messages/Message.h"
#include "standins/plugin/Plugin.h"

namespace Orvex {

// A signed-in client before a server whose answers are given call by call.
class ScriptedServer : public StandIns::GameServer {
public:
    ScriptedServer() {
        InstallMimeo(scope, StandIns::Plugin::GetN2Api, "localhost/plfe");
        scope.CreateEager();
        scope.Get<Corvane::Platform::Mimeo::AuthManager>().StartSession("localhost/plfe",
                                                                        std::make_shared<Credentials>());
        // Ten frames let the sign-in end before the test makes its first call.
        Step(10);
    }

    template <auto Id>
    void On(std::function<void(const RequestOf<Id>&, ReplyOf<Id>&)> answer) {
        // Keyed by number alone, so a later On for the same call replaces the earlier one.
        _answers[int(Id)] = [answer = std::move(answer)](std::string_view payload) {
            ReplyOf<Id> reply;
            answer(*ParseMessage<RequestOf<Id>>(payload), reply);
            return reply.SerializeAsString();
        };
    }
    // The same answer to every request.
    template <auto Id>
    void On(ReplyOf<Id> reply) {
        On<Id>([reply = std::move(reply)](const auto&, auto& given) { given = reply; });
    }

    void Step(int frames = 1, double seconds = 0.05) {
        for (; frames > 0; --frames) {
            // The plugin reads this clock, so it moves before the frame that will look at it.
            now += seconds;
            loop.Step(seconds);
        }
    }
    template <class Response>
    Response Finish(Response response) {
        // 1000 frames of 0.05 s are 50 s; a call that never ends then fails the test instead of
        // hanging it.
        for (int frame = 0; response.InProgress() && frame < 1000; ++frame) Step();
        EXPECT_FALSE(response.InProgress()) << response.Label();
        return response;
    }
    template <class Signal>
    void Record(std::vector<Signal>& fired) {
        scope.SignalsFor<Signal>().template Handlers<Signal>().Add(
            [&fired](const Signal& signal) { fired.push_back(signal); });
    }

    StandIns::SignIn LogIn(const StandIns::Credentials&, StandIns::GameClient&) override {
        return {StandIns::NativeChannelAuthEvent::GotAuthToken, "player"};
    }
    void LogOut(std::string_view) override {}
    StandIns::Reply Handle(const StandIns::Batch& batch) override {
        batches.emplace_back();
        StandIns::Reply reply;
        for (const auto& action : batch.actions) {
            batches.back().push_back(action.method);
            const auto answer = _answers.find(action.method);
            // One payload for each action, in the same order. An empty one parses as a message
            // with all fields unset.
            reply.payloads.push_back(answer == _answers.end() ? "" : answer->second(action.payload));
        }
        return reply;
    }
    std::vector<StandIns::Sighting> Look(std::string_view, const StandIns::ViewPoint&) override { return {}; }
    std::optional<std::string> MapObject(std::string_view, std::string_view) override { return std::nullopt; }

    std::vector<std::vector<int32_t>> batches;
    double now = 0;

private:
    struct Credentials : Corvane::Platform::Mimeo::IAuthSource {
        std::string AuthenticationProviderId() const override { return "google"; }
        std::string AccountName() const override { return ""; }
        void GetCredentials(Callback callback) override { callback("token"); }
        void ClearCredentials() override {}
    };

    std::map<int32_t, std::function<std::string(std::string_view)>> _answers;
    StandIns::PositionSource _position{{{0, 52, 13}}};

public:
    // Order of declaration counts: the plugin takes _position, declared above it, and on
    // destruction the scope goes first, then the loop it was given, then the plugin.
    StandIns::Plugin plugin{*this, _position, {.clock = [this] { return now; }, .ownThread = false}};
    FrameLoop loop;
    Container scope{loop};
};

}  // namespace Orvex
