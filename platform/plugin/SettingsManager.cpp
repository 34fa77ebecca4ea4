/*
 * Copies each settings record that the plugin delivers and hands the copy to the main thread,
 * which caches it, so that the listeners can be served again later.
 */
#include "platform/plugin/SettingsManager.h"

#include "platform/plugin/LogApi.h"
#include "platform/plugin/Tasks.h"

namespace Corvane::Platform::Mimeo {

void SettingsManager::Receive(const void* record) {
    if (!record) return;
    const auto& [payload, size] = *static_cast<const MarshallableClientSettingsUpdatedEventParams*>(record);
    // An empty update is valid even with a null pointer and is cached like any other.
    if (size < 0 || (size > 0 && !payload)) return;
    // The bytes are copied before the return, so the queued work doesn't need the record's memory.
    RunOnMain([this, bytes = std::string(static_cast<const char*>(payload), size)]() mutable {
        LogApi::Log(LogLevel::Info, "", "Received map settings update: {0}", bytes.size());
        _cachedMapSettings = std::move(bytes);
        _onMapSettingsUpdated(*_cachedMapSettings);
    });
}

void SettingsManager::Replay() {
    RunOnMain([this] {
        if (_cachedMapSettings) _onMapSettingsUpdated(*_cachedMapSettings);
    });
}

}  // namespace Corvane::Platform::Mimeo
