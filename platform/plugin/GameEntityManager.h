#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <typeinfo>
#include <unordered_map>

#include "engine/core/HandlerList.h"
#include "platform/plugin/Bindings.h"

namespace google::protobuf {
class Message;
}

namespace Corvane::Platform::Mimeo {

using GameEntity = std::shared_ptr<const google::protobuf::Message>;
// Null when the payload is malformed.
using GameEntityParser = std::function<GameEntity(std::string_view guid, std::string_view payload)>;

NAMED_ENUM(GameEventType, int32_t, Unknown, Visible, Updated, Deleted, Hidden)

struct GameEntityUpdate {
    std::string Guid;
    GameEventType UpdateType;
    GameEntity Entity;

    // The type the listener asked for.
    template <class Message>
    std::shared_ptr<const Message> As() const {
        return std::static_pointer_cast<const Message>(Entity);
    }
};

using GameEntityUpdates = std::span<const GameEntityUpdate>;

// The client's copy of the map objects that the plugin reports. Main thread.
class GameEntityManager {
public:
    GameEntityManager(const Bindings& bindings, GameEntityParser parser);

    // The handler takes the GameEntityUpdates of one scene whose message has exactly that type, one frame
    // later; an owner may go before it.
    template <class Message, class... Handler>
    void ListenTo(Handler&&... handler) {
        ChannelOf(typeid(Message)).handlers.Add(std::forward<Handler>(handler)...);
    }

    // Null when it is unknown, deleted or of another type.
    template <class Message>
    std::shared_ptr<const Message> Find(std::string_view guid) const {
        return std::static_pointer_cast<const Message>(Find(guid, typeid(Message)));
    }

    // The objects that the plugin sees in that view now.
    std::vector<std::string> FindEntities(int32_t viewId);

    // Takes what has changed from the plugin; how many changes it has kept for the next call.
    int32_t ProcessEvents();

private:
    struct Entry {
        GameEntity entity;  // null until a first payload could be read
        uint64_t serverTimestamp = 0;
        bool deleted = false;
        uint8_t kinds = 0;  // those it has in this scene
    };
    struct GuidHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    using Store = std::unordered_map<std::string, Entry, GuidHash, std::equal_to<>>;
    using Stored = Store::value_type;

    // Updates on their way to the listeners; the texts keep their memory for the next scene.
    struct Delivery {
        std::vector<GameEntityUpdate> updates;
        size_t count = 0;
        bool waiting = false;
    };
    struct Channel {
        explicit Channel(const std::type_info& type) : type(type) {}
        const std::type_info& type;
        Engine::HandlerList<GameEntityUpdates> handlers;
        std::vector<std::unique_ptr<Delivery>> deliveries;
        Delivery* collecting = nullptr;

        void Add(const std::string& guid, GameEventType kind, const GameEntity& entity);
        void Deliver(Delivery& delivery);
    };
    struct Buffer {
        std::string bytes;
        bool taken = false;
    };

    // Marks the manager that the plugin's callbacks are for: they carry no pointer to it.
    class Reporting;
    static void OnEvent(GameEvent event, const void* record);
    static void Allocate(int32_t size, void** data, void** handle);
    static void Release(void* handle);

    Channel& ChannelOf(const std::type_info& type);
    GameEntity Find(std::string_view guid, const std::type_info& type) const;
    void Handle(GameEvent event, const void* record);
    void Translate(const GameEntityTranslateParams& event);
    void Mark(std::string_view guid, GameEventType kind);
    void BeginScene();
    void EndScene();
    Buffer* TakenBuffer(void* handle);

    static GameEntityManager* _reporting;

    const Bindings& _bindings;
    GameEntityParser _parser;
    Store _store;
    std::vector<Stored*> _touched[5];  // by GameEventType, in the order of the events
    std::vector<std::string> _inView;
    std::vector<std::unique_ptr<Channel>> _channels;
    std::vector<std::unique_ptr<Buffer>> _buffers;
};

}  // namespace Corvane::Platform::Mimeo
