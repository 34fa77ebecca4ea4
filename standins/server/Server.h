#pragma once

#include "standins/plugin/GameServer.h"
#include "standins/server/GameWorld.h"

namespace Orvex::StandIns {

class Player;

// The game server of a world that lives on this machine.
class Server : public GameServer {
public:
    Server(std::filesystem::path content, std::filesystem::path file, ServerClock clock);

    SignIn LogIn(const Credentials& credentials, GameClient& client) override;
    void LogOut(std::string_view account) override;
    Reply Handle(const Batch& batch) override;
    std::vector<Sighting> Look(std::string_view account, const ViewPoint& view) override;
    std::optional<std::string> MapObject(std::string_view account, std::string_view guid) override;

    // The answer to the "client_upgrade" request that clients post before they sign in.
    std::string ClientUpgrade(std::string_view request) const;

    // Any situation can be prepared here; see also PlayedGame::With.
    GameWorld& World() { return _world; }

    // For trouble: calls that always fail, those whose answers get lost on the way, and what whoever signs in
    // is told in place of a welcome.
    std::set<int32_t> refused, unanswered;
    NativeChannelAuthEvent verdict = NativeChannelAuthEvent::GotAuthToken;

private:
    // Residents act, and the file is saved.
    void GoOn();

    GameWorld _world;
    int64_t _nextSave = 0;
};

}  // namespace Orvex::StandIns
