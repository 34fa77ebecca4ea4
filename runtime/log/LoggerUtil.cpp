/*
 * Passes messages to the registered handlers, or buffers them until one is added. One lock guards
 * the handlers and the buffer, and handlers run outside it, so they may log, add or remove
 * handlers themselves.
 */
#include "runtime/log/LoggerUtil.h"

#include "engine/core/Log.h"

namespace CorvaneLabs::Orvex {

namespace {

struct State {
    std::mutex Lock;
    std::map<uint64_t, std::shared_ptr<const LoggerUtil::Handler>> Handlers;  // in the order of adding
    std::deque<std::string> Unheard;
    uint64_t LastId = 0;
};

State& Shared() {
    static State& state = *new State;
    return state;
}

}  // namespace

void LoggerUtil::Log(std::string_view message) {
    std::vector<std::shared_ptr<const Handler>> handlers;
    bool full = false;
    {
        State& state = Shared();
        std::scoped_lock hold(state.Lock);
        for (const auto& [id, handler] : state.Handlers) handlers.push_back(handler);
        if (handlers.empty()) {
            state.Unheard.emplace_back(message);
            // Equal only when the 100th message arrives: the next makes 101 and is trimmed back to
            // 100, so the warning comes once until the buffer is emptied.
            full = state.Unheard.size() == MAX_BUFFER_SIZE;
            if (state.Unheard.size() > MAX_BUFFER_SIZE) state.Unheard.pop_front();
        }
    }
    for (const auto& handler : handlers) (*handler)(message);
    if (!handlers.empty()) return;
    Engine::Log::Info(message);
    if (full)
        Engine::Log::Warning(
            "Reached maximum logger buffer. Did you forget to include a logger in your scene?");
}

uint64_t LoggerUtil::AddLogEvent(Handler handler) {
    const auto shared = std::make_shared<const Handler>(std::move(handler));
    std::deque<std::string> unheard;
    uint64_t id;
    {
        State& state = Shared();
        std::scoped_lock hold(state.Lock);
        state.Handlers.emplace(id = ++state.LastId, shared);
        // Taken under the same lock as the adding, so a message is either replayed here or
        // delivered live, not both and not neither.
        unheard.swap(state.Unheard);
    }
    for (const std::string& message : unheard) (*shared)(message);
    return id;
}

void LoggerUtil::RemoveLogEvent(uint64_t id) {
    std::scoped_lock hold(Shared().Lock);
    // Ids start at 1, so 0 removes nothing.
    Shared().Handlers.erase(id);
}

}  // namespace CorvaneLabs::Orvex
