/*
 * Brings pushed actions from the plugin's thread to the main thread and hands them to the channel
 * of their method. Deliver first parses the whole batch into the channels and then calls the
 * handlers, so these get their actions together.
 */
#include "platform/plugin/ActionManager.h"

#include "platform/plugin/LogApi.h"
#include "platform/plugin/Tasks.h"

namespace Corvane::Platform::Mimeo {

bool ActionManager::ReportOtherType(int32_t method) {
    LogApi::Log(LogLevel::Error, "", "Differing types for method {0}", method);
    return false;
}

void ActionManager::Receive(const void* record) {
    if (!record) return;
    const auto& event = *static_cast<const MarshallableDownstreamActionEventParams*>(record);
    std::vector<Pushed> actions;
    for (int32_t i = 0; event.actions && i < event.actionCount; ++i) {
        const auto& [method, id, payload, size] = event.actions[i];
        // A null payload of size 0 is an empty message; a negative size or missing bytes drop the
        // action. The bytes are copied because delivery may come after this call.
        if (size >= 0 && (payload || size == 0))
            actions.push_back({method, id, std::string(static_cast<const char*>(payload), size)});
    }
    if (!actions.empty()) RunOnMain([this, actions = std::move(actions)] { Deliver(actions); });
}

void ActionManager::Deliver(const std::vector<Pushed>& actions) {
    std::vector<Channel*> touched;  // in the order of their first action
    for (const auto& [method, id, payload] : actions) {
        const auto found = _channels.find(method);
        if (found == _channels.end()) {
            LogApi::Log(LogLevel::Warning, "", "No listeners for method {0}", method);
        } else if (!found->second->Add(payload, id)) {
            LogApi::Log(LogLevel::Warning, "", "Unable to parse action for method {0}", method);
        } else if (std::find(touched.begin(), touched.end(), found->second.get()) == touched.end()) {
            touched.push_back(found->second.get());
        }
    }
    // Actions for the methods 7, 9 and 7 give two deliveries, the first with both actions of 7.
    for (Channel* channel : touched) LogApi::Guard("", [&] { channel->Deliver(); });
}

}  // namespace Corvane::Platform::Mimeo
