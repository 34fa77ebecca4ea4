/*
 * Mirrors the plugin's map objects in a store keyed by guid and tells listeners what changed,
 * scene by scene. ProcessEvents lets the plugin call back into OnEvent, Allocate and Release;
 * payloads arrive in buffers lent to the plugin, Translate has them parsed, and Mark notes the
 * kinds of change. EndScene sorts the noted entries into channels by message type and queues a
 * delivery for each channel that got any. The static callbacks find their manager through
 * _reporting, which is set only while ProcessEvents or FindEntities runs.
 */
#include "platform/plugin/GameEntityManager.h"

#include <google/protobuf/message.h>

#include "engine/core/TypeName.h"
#include "platform/plugin/LogApi.h"
#include "platform/plugin/Tasks.h"

namespace Corvane::Platform::Mimeo {

namespace {
constexpr int32_t kLargestPayload = 16 << 20;
}  // namespace

GameEntityManager* GameEntityManager::_reporting = nullptr;

class GameEntityManager::Reporting {
public:
    // Remembers the outer manager and puts it back at the end, so a nested call does not cut off
    // the callbacks of the one around it.
    explicit Reporting(GameEntityManager& manager) : _outer(std::exchange(_reporting, &manager)) {}
    ~Reporting() { _reporting = _outer; }

private:
    GameEntityManager* _outer;
};

GameEntityManager::GameEntityManager(const Bindings& bindings, GameEntityParser parser)
    : _bindings(bindings), _parser(std::move(parser)) {
    // So that the plugin reports everything anew.
    _bindings.Call(&N2NativeBindings::N2MapClearCache);
}

int32_t GameEntityManager::ProcessEvents() {
    const Reporting reporting(*this);
    int32_t left = 0;
    _bindings.Call(&N2NativeBindings::N2ServerProcessEvents, OnEvent, Allocate, Release, &left);
    return left;
}

std::vector<std::string> GameEntityManager::FindEntities(int32_t viewId) {
    const Reporting reporting(*this);
    _bindings.Call(&N2NativeBindings::N2GameFindEntitiesInView, viewId);
    return std::exchange(_inView, {});
}

GameEntity GameEntityManager::Find(std::string_view guid, const std::type_info& type) const {
    const auto found = _store.find(guid);
    if (found == _store.end() || found->second.deleted) return nullptr;
    const GameEntity& entity = found->second.entity;
    // The exact match of the dynamic type is what makes the unchecked cast in the public Find
    // valid.
    return entity && typeid(*entity) == type ? entity : nullptr;
}

GameEntityManager::Channel& GameEntityManager::ChannelOf(const std::type_info& type) {
    for (const auto& channel : _channels)
        if (channel->type == type) return *channel;
    return *_channels.emplace_back(std::make_unique<Channel>(type));
}

// The plugin's buffers are named by their place, so that a wrong handle does no harm.
void GameEntityManager::Allocate(int32_t size, void** data, void** handle) {
    *data = *handle = nullptr;
    // Both out values stay null on refusal; the largest size lent is 16777216 bytes.
    if (!_reporting || size < 0 || size > kLargestPayload) return;
    auto& buffers = _reporting->_buffers;
    size_t index = 0;
    while (index < buffers.size() && buffers[index]->taken) ++index;
    // Buffers are held by pointer because a growing vector would move the inline bytes of a short
    // string while the plugin still has their address.
    if (index == buffers.size()) buffers.push_back(std::make_unique<Buffer>());
    buffers[index]->taken = true;
    buffers[index]->bytes.resize(size);
    *data = buffers[index]->bytes.data();
    *handle = reinterpret_cast<void*>(index + 1);
}

GameEntityManager::Buffer* GameEntityManager::TakenBuffer(void* handle) {
    // Handles are index plus one: with two buffers, 1 and 2 can be valid, while 0 and 3 give null,
    // as does a buffer already handed back.
    const size_t place = reinterpret_cast<uintptr_t>(handle);
    if (place == 0 || place > _buffers.size()) return nullptr;
    Buffer* buffer = _buffers[place - 1].get();
    return buffer->taken ? buffer : nullptr;
}

void GameEntityManager::Release(void* handle) {
    if (Buffer* buffer = _reporting ? _reporting->TakenBuffer(handle) : nullptr) buffer->taken = false;
}

void GameEntityManager::OnEvent(GameEvent event, const void* record) {
    if (_reporting) LogApi::Guard("", [&] { _reporting->Handle(event, record); });
}

void GameEntityManager::Handle(GameEvent event, const void* record) {
    using enum GameEvent;
    if (event == SCENE_BEGIN) return BeginScene();
    if (event == SCENE_END) return EndScene();
    if (event < GAME_ENTITY_TRANSLATE || event > GAME_ENTITY_IN_VIEW || !record) return;

    // The guid is read before the kinds are told apart, so each record in this range must begin
    // like GameEntityParams.
    const char* name = static_cast<const GameEntityParams*>(record)->guid;
    if (!name) return;
    const std::string_view guid = name;
    switch (event) {
        case GAME_ENTITY_TRANSLATE:
            return Translate(*static_cast<const GameEntityTranslateParams*>(record));
        case GAME_ENTITY_VISIBLE:
            return Mark(guid, GameEventType::Visible);
        case GAME_ENTITY_UPDATE:
            return Mark(guid, GameEventType::Updated);
        case GAME_ENTITY_HIDDEN:
            return Mark(guid, GameEventType::Hidden);
        case GAME_ENTITY_IN_VIEW:
            _inView.emplace_back(guid);
            return;
        case GAME_ENTITY_DELETE:
            if (const auto found = _store.find(guid); found != _store.end()) {
                // An entry without a message is not marked deleted, so a first payload can still
                // fill it. One that is marked takes no further payload until it is disposed of.
                found->second.deleted = bool(found->second.entity);
                Mark(guid, GameEventType::Deleted);
            }
            return;
        case GAME_ENTITY_DISPOSE:
            if (const auto found = _store.find(guid); found != _store.end()) {
                // _touched points into the store, so these pointers must go before the entry does.
                for (auto& touched : _touched) std::erase(touched, &*found);
                _store.erase(found);
            }
            return;
        default:
            return;
    }
}

void GameEntityManager::Translate(const GameEntityTranslateParams& event) {
    Buffer* buffer = TakenBuffer(event.entityData);
    const std::string_view guid = event.guid;
    auto found = _store.find(guid);
    if (found == _store.end()) found = _store.try_emplace(std::string(guid)).first;
    Entry& entry = found->second;
    // With 200 stored, an event stamped 200 or 150 is skipped and 201 is parsed; a first message
    // is taken whatever its stamp.
    if (!entry.deleted && (!entry.entity || entry.serverTimestamp < event.serverTimestamp)) {
        GameEntity entity;
        LogApi::Guard("", [&] { entity = _parser(guid, buffer ? buffer->bytes : std::string_view()); });
        if (entity) {
            entry.entity = std::move(entity);
            entry.serverTimestamp = event.serverTimestamp;
        } else {
            LogApi::Log(LogLevel::Error, "", "Malformed game entity {0}", event.guid);
        }
    }
    if (buffer) buffer->taken = false;
}

void GameEntityManager::Mark(std::string_view guid, GameEventType kind) {
    auto found = _store.find(guid);
    if (found == _store.end()) {
        LogApi::Log(LogLevel::Error, "", "Game entity doesn't exist");
        found = _store.try_emplace(std::string(guid)).first;  // it may follow in this scene
    }
    // One bit per kind keeps an entry from standing twice in the same list: with Visible as 1 the
    // mask is 2, and a second Visible finds it set.
    const auto bit = static_cast<uint8_t>(1 << static_cast<int>(kind));
    if (found->second.kinds & bit) return;
    found->second.kinds |= bit;
    _touched[static_cast<int>(kind)].push_back(&*found);
}

void GameEntityManager::BeginScene() {
    for (auto& touched : _touched) {
        for (Stored* stored : touched) stored->second.kinds = 0;
        touched.clear();
    }
}

void GameEntityManager::EndScene() {
    using enum GameEventType;
    for (const GameEventType kind : {Visible, Updated, Hidden, Deleted}) {
        for (const Stored* stored : _touched[static_cast<int>(kind)]) {
            const auto& [guid, entry] = *stored;
            // An entry that never got a readable payload is left out; a deleted one is reported
            // solely as Deleted, with its last message.
            if (!entry.entity || (entry.deleted && kind != Deleted)) continue;
            const std::type_info& type = typeid(*entry.entity);
            const auto channel = std::find_if(_channels.begin(), _channels.end(),
                                              [&](const auto& candidate) { return candidate->type == type; });
            if (channel == _channels.end())
                LogApi::Log(LogLevel::Warning, "", "No factory found to entity type {0}",
                            Engine::ShortTypeName(type));
            else
                (*channel)->Add(guid, kind, entry.entity);
        }
    }
    for (const auto& channel : _channels) {
        // The task holds raw pointers to a channel and delivery that the manager owns, so it must
        // not outlive the manager.
        if (Delivery* delivery = std::exchange(channel->collecting, nullptr))
            RunOnMain([channel = channel.get(), delivery] { channel->Deliver(*delivery); });
    }
}

void GameEntityManager::Channel::Add(const std::string& guid, GameEventType kind, const GameEntity& entity) {
    if (!collecting) {
        // A delivery still waiting for the main thread is left alone; a scene that ends meanwhile
        // gets another one.
        const auto idle = std::find_if(deliveries.begin(), deliveries.end(),
                                       [](const auto& delivery) { return !delivery->waiting; });
        collecting = idle != deliveries.end() ? idle->get()
                                              : deliveries.emplace_back(std::make_unique<Delivery>()).get();
        collecting->waiting = true;
    }
    auto& [updates, count, waiting] = *collecting;
    // Slots from count on are leftovers kept for their string memory: with count 2 and five slots,
    // the third update overwrites slot 2.
    if (count == updates.size()) updates.emplace_back();
    GameEntityUpdate& update = updates[count++];
    update.Guid = guid;
    update.UpdateType = kind;
    update.Entity = entity;
    LogApi::Log(LogLevel::Info, "", "API entity event: {0}, {1}", guid, kind);
}

void GameEntityManager::Channel::Deliver(Delivery& delivery) {
    const std::span updates(delivery.updates.data(), delivery.count);
    LogApi::Guard("", [&] { handlers(updates); });
    // Messages are let go at once while the slots stay for reuse. The guard above lets this run
    // even when a handler throws.
    for (GameEntityUpdate& update : updates) update.Entity = nullptr;
    delivery.count = 0;
    delivery.waiting = false;
}

}  // namespace Corvane::Platform::Mimeo
