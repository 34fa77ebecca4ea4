#pragma once

#include <filesystem>
#include <map>
#include <optional>

namespace Engine {
struct HttpReply;
struct HttpRequest;
}  // namespace Engine

namespace Orvex::StandIns {

class GameWorld;

// The social app's own server: who brings a web token of the game server is let in.
class SocialApp {
public:
    SocialApp(GameWorld& world, const std::filesystem::path& content) : _world(world), _content(content) {}
    // None when the request goes to somebody else.
    std::optional<Engine::HttpReply> Answer(const Engine::HttpRequest& request);

    // Where players were last, and the phones that get messages, by player.
    std::map<std::string, std::string> places, phones;

private:
    Engine::HttpReply Page() const;

    GameWorld& _world;
    const std::filesystem::path _content;
    std::string _player;  // who has signed in
};

}  // namespace Orvex::StandIns
