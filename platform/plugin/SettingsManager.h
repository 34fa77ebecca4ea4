#pragma once

#include <optional>
#include <stdexcept>

#include "engine/core/HandlerList.h"
#include "platform/plugin/Bindings.h"
#include "runtime/messages/Message.h"

namespace Corvane::Platform::Mimeo {

// Settings that the server pushes; so far those of the map. Main thread.
class SettingsManager {
public:
    // The handler takes the bytes; an owner may go before it. When settings have come before, all listeners
    // get them again.
    template <class... Handler>
    void ListenToMapSettings(Handler&&... handler) {
        _onMapSettingsUpdated.Add(std::forward<Handler>(handler)...);
        Replay();
    }
    // The handler takes the parsed message; an owner may go before it.
    template <class Message, class... Handler>
    void ListenTo(Handler&&... handler) {
        const auto listener = std::make_shared<Engine::HandlerList<const Message&>>();
        listener->Add(std::forward<Handler>(handler)...);
        ListenToMapSettings([listener](const std::string& bytes) {
            const auto settings = Orvex::ParseMessage<Message>(bytes);
            if (!settings) throw std::runtime_error("malformed map settings");
            listener->Run(*settings);
        });
    }

    // On the plugin's thread.
    void Receive(const void* record);

private:
    void Replay();

    Engine::HandlerList<const std::string&> _onMapSettingsUpdated;
    std::optional<std::string> _cachedMapSettings;
};

}  // namespace Corvane::Platform::Mimeo
