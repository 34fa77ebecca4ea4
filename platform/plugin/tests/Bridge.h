/*
 * Builds a whole client for a test: a game server, a plugin over it, a frame loop, and a container
 * into which the MimeoPlugin is installed. Tests change the server's objects directly and call
 * Step, which moves the clock and the loop together, so that time passes only as frames do. With
 * ownThread the plugin works on a thread of its own, which is why the clock is atomic and the
 * lines of its log have a lock. What the client logs can be read from Lines and from "handled".
 */
#pragma once

#include <google/protobuf/wrappers.pb.h>
#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "platform/plugin/MimeoPlugin.h"
#include "standins/plugin/Plugin.h"

namespace Corvane::Platform::Mimeo {

using google::protobuf::StringValue;

inline StringValue Text(std::string text) {
    StringValue message;
    message.set_value(std::move(text));
    return message;
}

// Answers every action with its own payload.
class EchoServer : public Orvex::StandIns::GameServer {
public:
    // The token's text chooses the answer. "unknown" is turned away only when no account may be
    // created, and a token not named here is let in.
    Orvex::StandIns::SignIn LogIn(const Orvex::StandIns::Credentials& credentials,
                                  Orvex::StandIns::GameClient&) override {
        if (credentials.token == "unknown" && !credentials.mayCreateAccount)
            return {NativeChannelAuthEvent::UserNotFound, {}};
        if (credentials.token == "expired") return {NativeChannelAuthEvent::AuthTokenRequestFailed, {}};
        if (credentials.token == "banned") return {NativeChannelAuthEvent::AccessSuspended, {}};
        return {NativeChannelAuthEvent::GotAuthToken, std::string(credentials.token)};
    }
    void LogOut(std::string_view) override {}
    Orvex::StandIns::Reply Handle(const Orvex::StandIns::Batch& batch) override {
        ++handled;
        Orvex::StandIns::Reply reply;
        for (const auto& action : batch.actions) reply.payloads.emplace_back(action.payload);
        return reply;
    }
    // Sight depends on the object's flag alone, not on the view. A sighting carries the timestamp
    // but not the text, which MapObject gives.
    std::vector<Orvex::StandIns::Sighting> Look(std::string_view, const ViewPoint&) override {
        std::vector<Orvex::StandIns::Sighting> seen;
        for (const auto& [guid, object] : objects)
            if (object.near) seen.push_back({guid, object.timestamp});
        return seen;
    }
    // No value means that the object is gone. One that is merely not near still has its text, so
    // the two cases can be told apart.
    std::optional<std::string> MapObject(std::string_view, std::string_view guid) override {
        const auto found = objects.find(std::string(guid));
        if (found == objects.end()) return std::nullopt;
        return Text(found->second.text).SerializeAsString();
    }

    struct Object {
        uint64_t timestamp;
        std::string text;
        bool near = true;
    };
    std::map<std::string, Object> objects;
    int handled = 0;  // batches
};

struct TokenSource : IAuthSource {
    explicit TokenSource(std::optional<std::string> token) : token(std::move(token)) {}
    std::string AuthenticationProviderId() const override { return "google"; }
    std::string AccountName() const override { return "player@example.com"; }
    // Calls back before it returns; a token without a value stands for credentials that couldn't
    // be had.
    void GetCredentials(Callback callback) override {
        ++asked;
        callback(token);
    }
    void ClearCredentials() override { cleared = true; }

    std::optional<std::string> token;
    int asked = 0;
    bool cleared = false;
};

// The bridge over a stand-in whose work is done frame by frame, or by its own thread.
class Bridge {
public:
    // A test can pass its own getApi to replace some of the plugin's functions and keep the rest.
    explicit Bridge(bool ownThread = false, GetN2Api getApi = Orvex::StandIns::Plugin::GetN2Api)
        : plugin(server, position,
                 {.clock = [this] { return now.load(); },
                  .ownThread = ownThread,
                  .log =
                      [this](std::string_view line) {
                          std::scoped_lock hold(_lock);
                          _lines.emplace_back(line);
                      }}),
          client(MimeoPlugin::Install(
              scope, {.GetApi = getApi,
                      .ProductName = "Orvex",
                      .ProductVersion = "1.0",
                      .GameEntityParser =
                          [](std::string_view, std::string_view payload) {
                              // A payload that isn't a StringValue gives null, which tells the
                              // client that it can't be used.
                              auto text = std::make_shared<StringValue>();
                              return text->ParseFromArray(payload.data(), payload.size()) ? text : nullptr;
                          },
                      .LogHandler = [this](LogLevel, const std::string& line) { handled.push_back(line); },
                      .DefaultLogLevel = LogLevel::Verbose})) {
        // The plugin's thread knows nothing of the frames' clock, which runs ahead.
        if (ownThread) client.RpcManager.patience = 1e9;
    }

    void Step(int frames = 1) {
        for (; frames > 0; --frames) {
            // The clock moves first, so the frame already sees the new time. Step is its only
            // writer, so the separate read and write lose nothing.
            now = now + 0.1;
            loop.Step(0.1);
        }
    }
    // Frames until that holds, for at most that much game time; the plugin's thread gets its turn in between.
    template <class Condition>
    bool StepUntil(Condition condition, double seconds = 10) {
        // The condition is tested before each frame, so one that holds already costs none. The
        // default of 10 seconds is about 100 frames.
        for (const double end = now + seconds; !condition() && now < end;) {
            Step();
            std::this_thread::yield();
        }
        return condition();
    }
    bool LogIn(std::string token = "secret-token") {
        bool authorized = false;
        // The handler refers to a local variable, so it has to be removed before the return.
        const auto id = client.AuthManager.AuthEvents.Add(
            [&](AuthEvent event) { authorized |= event == AuthEvent::Authorized; });
        client.AuthManager.StartSession("localhost/plfe", std::make_shared<TokenSource>(std::move(token)));
        // The limit is game time, which can run far ahead of a plugin on its own thread, hence the
        // huge number.
        StepUntil([&] { return authorized; }, 1e6);
        client.AuthManager.AuthEvents.Remove(id);
        return authorized;
    }
    // What the client has written into the plugin's log.
    std::vector<std::string> Lines() {
        std::scoped_lock hold(_lock);
        return _lines;
    }
    bool Logged(std::string_view text) {
        const auto lines = Lines();
        return std::any_of(lines.begin(), lines.end(),
                           [&](const auto& line) { return line.find(text) != line.npos; });
    }

private:
    // Declared before the plugin and the client, whose construction may already write log lines,
    // and so destroyed after them.
    std::mutex _lock;
    std::vector<std::string> _lines;

public:
    std::vector<std::string> handled;
    std::atomic<double> now = 0;
    // The order of these members matters. The plugin is built over the server and the position,
    // and the client needs the scope and the loop. On the way out the scope goes before the
    // plugin, so the client can still call it while stopping.
    EchoServer server;
    Orvex::StandIns::PositionSource position{{{0, 52.123456, 13.654321}, {100, 52.2, 13.7}}};
    Orvex::StandIns::Plugin plugin;
    Engine::FrameLoop loop;
    Engine::Container scope{loop};
    MimeoPlugin& client;
};

}  // namespace Corvane::Platform::Mimeo
