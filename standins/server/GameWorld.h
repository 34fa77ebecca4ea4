#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "runtime/math/FirstOrNull.h"

namespace google::protobuf {
class Descriptor;
class Message;
}  // namespace google::protobuf

namespace Orvex::Season {
class SeasonProto;
}

namespace Orvex::StandIns {

using google::protobuf::Message;

class Content;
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
    // The settings of this type ("GamePropertiesProto").
    template <class T>
    const T& Settings() const {
        const auto found = _settings.find(T::descriptor());
        return found == _settings.end() ? T::default_instance() : static_cast<const T&>(*found->second);
    }
    // Key and text, by the language's name.
    const std::map<std::string, std::string>& Texts(const std::string& language) const;

    World& State() { return *_state; }
    int64_t Now() const { return _clock(); }
    int64_t Seconds() const { return _clock() / 1000; }
    // Later than every change before it.
    int64_t NextChange();
    std::string NewId();

    // The running season, or the one that many seasons later.
    Season::SeasonProto SeasonAfter(int seasons = 0) const;

    // Writes the file when something has changed.
    void Save();

private:
    bool ReadRules(const std::filesystem::path& content);

    const std::filesystem::path _file;
    const ServerClock _clock;
    std::unique_ptr<Content> _rules;
    std::unique_ptr<World> _state;
    std::unordered_map<const google::protobuf::Descriptor*, const Message*> _settings;
    std::map<std::string, std::map<std::string, std::string>> _texts;
    std::string _saved;
    bool _ready;
};

// The entry of a list with that id; null when there is none.
template <class List>
auto* FindById(const List& list, std::string_view id) {
    return FirstOrNull(list, [&](const auto& entry) { return entry.id() == id; });
}

}  // namespace Orvex::StandIns
