#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "protocol/Forward.h"
#include "runtime/math/FirstOrNull.h"
#include "runtime/messages/Message.h"
#include "standins/plugin/GameServer.h"

namespace google::protobuf {
class Descriptor;
}

namespace Orvex::StandIns {

class Content;
class MapObject;
class Person;
class Player;
class World;

// Milliseconds since 1970.
using ServerClock = std::function<int64_t()>;

// The rules of the game, and the one place that holds what is true in it.
class GameWorld {
public:
    // Reads the rules from `content` and goes on with the game in `file`, if there is one.
    GameWorld(std::filesystem::path content, std::filesystem::path file, ServerClock clock);
    ~GameWorld();

    // False when a file of the two could not be read. The log names the file and the line.
    bool Ready() const { return _ready; }

    const Content& Rules() const { return *_rules; }
    // For tests: nothing may be added or removed.
    Content& MutableRules() { return *_rules; }
    // The settings of this type ("GamePropertiesProto").
    template <class T>
    const T& Settings() const {
        const auto found = _settings.find(T::descriptor());
        return found == _settings.end() ? T::default_instance() : static_cast<const T&>(*found->second);
    }
    // A card, a quest, a loot package ... of the rules; null when there is none.
    template <class T>
    const T* Rule(std::string_view id) const {
        return static_cast<const T*>(FindRule(*T::descriptor(), id));
    }
    // Key and text, by the language's name.
    const std::map<std::string, std::string>& Texts(const std::string& language) const;

    const World& State() const { return *_state; }
    // For what nobody takes back: actions use Edit.
    World& MutableState() { return *_state; }

    // An entry of one of the world's maps, new if there is none, for an action to change:
    //   world.Edit(&World::mutable_chat, channelId).add_listeners(player.Id);
    template <class Map>
    auto& Edit(Map* (World::*entries)(), const std::string& id) {
        Map& map = *(_state.get()->*entries)();
        const auto known = map.find(id);
        if (known == map.end())
            OnRefusal([&map, id] { map.erase(id); });
        else
            OnRefusal([&map, id, before = known->second] { map[id] = before; });
        return map[id];
    }
    // A refused action takes back what it has done so far, the latest first.
    void OnRefusal(std::function<void()> undo) { _undo.push_back(std::move(undo)); }
    // What happened so far stays, even if the action is refused after all.
    void Keep() { _undo.clear(); }
    void EndAction(bool refused);

    // Map objects; null when there is none. Whoever edits one lets all clients see it anew.
    const MapObject* Place(const std::string& id) const;
    MapObject* EditPlace(const std::string& id);
    // A new one, or one that moves.
    MapObject& Put(const std::string& id, const Coordinates::Point& place);

    int64_t Now() const { return _clock(); }
    int64_t Seconds() const { return _clock() / 1000; }
    int64_t Today() const;  // when the day of the game began
    // Later than every change before it.
    int64_t NextChange();
    std::string NewId();
    // One of so many numbers, from 0. The file keeps the chance as well, so no game can be tried again.
    int Draw(int count);

    // Where those stand who play here, or everybody: the rest of the world plays as well.
    enum class Where { Here, Everywhere };
    Leaderboard::FactionScoreProto ScoresOf(const std::string& season, Where where) const;
    // 1 for the faction that leads that season. Equals stand in the order red, blue, yellow.
    uint32_t PlaceOf(int faction, const std::string& season, Where where = Where::Here) const;
    // The running season, or the one that many seasons later. In the break behind it, it is over.
    Season::SeasonProto SeasonAfter(int seasons = 0) const;
    bool IsSeasonRunning() const;
    // The season of that id; another one when there is none.
    Season::SeasonProto SeasonOf(const std::string& id) const;
    // The last one whose results are final.
    Season::SeasonProto EndedSeason() const;
    // As if the world had begun at another time: the running season keeps its id.
    void EndSeasonIn(int64_t seconds);

    // Who plays at the moment, by account.
    struct Visitor {
        GameClient* client = nullptr;
        ViewPoint view{};
        int grantedDice = 0;  // of the day, of which they know and which they haven't thrown
    };
    std::map<std::string, Visitor, std::less<>> Visitors;
    // Whoever signs in with Google by that name has an account: as it stands in the content, or of somebody
    // who has got through everything.
    void WelcomeOldHand(const std::string& name);
    // Acts on somebody, here or not; on nobody when there is no such account.
    void With(const std::string& account, const std::function<void(Player&)>& act);
    // Whoever lives here acts within so many seconds: somebody waits for them. Nothing happens to others.
    void Wake(const std::string& account, int seconds);
    // What a client must hear at once.
    void Push(const std::string& account, int32_t method, const Message& message);

    // Where the present clients download content.
    std::function<std::vector<std::string>()> ContentUrls = [] { return std::vector<std::string>(); };

    // Whose phones get messages, by their tokens.
    std::map<std::string, std::string> Phones;
    // What lies on the phones until its player taps it, the latest last.
    struct PushMessage {
        std::string token;
        std::map<std::string, std::string> data;
    };
    std::vector<PushMessage> PushMessages;
    // Whose pages the web app may show, by their tokens.
    std::map<std::string, std::string> WebTokens;
    // What some actions end with, whatever the rules say, by the type of their reply: to try how clients take
    // it.
    std::map<std::string, int, std::less<>> Outcomes;
    // What clients have reported of their players, a line for each event or metric.
    std::vector<std::string> Telemetry;

    // Writes the file when something has changed.
    void Save();

private:
    const Message* FindRule(const google::protobuf::Descriptor& type, std::string_view id) const;
    bool ReadRules(const std::filesystem::path& content);
    void Translate(const std::filesystem::path& file);
    void Begin();
    void MoveIn(const Person& person);

    const std::filesystem::path _file;
    const ServerClock _clock;
    std::unique_ptr<Content> _rules;
    std::unique_ptr<World> _state;
    std::unordered_map<const google::protobuf::Descriptor*, const Message*> _settings;
    std::map<std::pair<const google::protobuf::Descriptor*, std::string>, const Message*, std::less<>> _byId;
    std::map<std::string, std::map<std::string, std::string>> _texts;
    std::vector<std::function<void()>> _undo;
    std::string _saved;
    bool _ready;
};

// Pointers to the values by their keys. Protobuf's own order is another one at each start, and a game without
// a window goes the same way each time.
template <class Map>
auto InOrder(const Map& map) {
    std::map<typename Map::key_type, const typename Map::mapped_type*> ordered;
    for (const auto& [key, value] : map) ordered.emplace(key, &value);
    return ordered;
}

template <class Map>
auto ValueOr(const Map& map, const typename Map::key_type& key) {
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

}  // namespace Orvex::StandIns
