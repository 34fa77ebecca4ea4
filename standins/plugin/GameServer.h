#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/plugin/N2Api.h"

namespace Orvex::StandIns {

using Corvane::Platform::Mimeo::NativeChannelAuthEvent;
using Corvane::Platform::Mimeo::RpcStatus;
using Corvane::Platform::Mimeo::ViewPoint;

struct Action {
    int32_t method;
    std::string_view payload;
};

// What one client sends at once.
struct Batch {
    std::string_view account;
    std::span<const Action> actions;
};

// A payload for each action, in their order; none with a failure.
struct Reply {
    RpcStatus status = RpcStatus::Success;
    std::vector<std::string> payloads;
};

struct Credentials {
    std::string_view provider;  // "google", "facebook" or "super_awesome"
    std::string_view token;     // as the provider's token message
    bool mayCreateAccount;
    ViewPoint from{};  // where the phone is, if it tells
};

// GotAuthToken with an account, or the reason why not. After AuthTokenRequestFailed the client is asked
// again.
struct SignIn {
    NativeChannelAuthEvent result = NativeChannelAuthEvent::GotAuthToken;
    std::string account;
};

// A map object that somebody can see. It is sent again whenever its timestamp has grown.
struct Sighting {
    std::string guid;
    uint64_t timestamp;
};

// The server's way to a client that has signed in. Any thread.
class GameClient {
public:
    virtual ~GameClient() = default;
    virtual void Push(int32_t method, std::string payload) = 0;
    virtual void PushSettings(std::string payload) = 0;
    // Such as AuthTokenRequested, when the server wants to see credentials again, or AccessSuspended.
    virtual void PushAuthEvent(NativeChannelAuthEvent event) = 0;
};

// The game server behind the plugin. The plugin calls it from one thread at a time.
class GameServer {
public:
    virtual ~GameServer() = default;

    // The client stays valid until it has signed out.
    virtual SignIn LogIn(const Credentials& credentials, GameClient& client) = 0;
    virtual void LogOut(std::string_view account) = 0;

    virtual Reply Handle(const Batch& batch) = 0;

    virtual std::vector<Sighting> Look(std::string_view account, const ViewPoint& view) = 0;
    // None when the object is gone for good.
    virtual std::optional<std::string> MapObject(std::string_view account, std::string_view guid) = 0;
};

}  // namespace Orvex::StandIns
