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
    // The handler takes the bytes. When settings have come before, all listeners get them again.
    template <class... Handler>
    void ListenToMapSettings(Handler&&... handler) {
        _onMapSettingsUpdated.Add(std::forward<Handler>(handler)...);
        Replay();
    }
    // The handler takes the parsed message.
    template <class Message, class F>
    void ListenTo(F handler) {
        ListenToMapSettings([handler = std::move(handler)](const std::string& bytes) mutable {
            const auto settings = Orvex::ParseMessage<Message>(bytes);
            if (!settings) throw std::runtime_error("malformed map settings");
            handler(*settings);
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
