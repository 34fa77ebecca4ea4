/*
 * Keeps the one current session known to the hub and tells its changes of state. A session enters
 * the hub when it is constructed and leaves it through Leave or its destructor. State is set
 * before listeners are told, so that they see the new one.
 */
#include "sightframe/kit/ARSession.h"

namespace Sightframe {

int Question::Add(std::function<bool()> handler) {
    std::scoped_lock hold(_lock);
    _handlers.emplace(++_last, std::move(handler));
    return _last;
}
void Question::Remove(int id) {
    std::scoped_lock hold(_lock);
    _handlers.erase(id);
}
bool Question::Ask() const {
    // Held while handlers run, so a Remove from another thread waits for them. It is recursive so
    // that a handler can call Add and Remove itself.
    std::scoped_lock hold(_lock);
    bool answer = false;
    // Goes over a copy, since handlers may change the map. Those removed meanwhile are skipped,
    // those added wait for the next question, and a yes doesn't stop the round.
    for (const auto& [id, handler] : std::map(_handlers))
        if (_handlers.contains(id)) answer |= handler();
    return answer;
}

// The session, when it is there and in that state.
static Replayed<IARSession&>::Now While(std::function<IARSession*()> current,
                                        std::optional<ARSessionState> state) {
    return [current, state]() -> std::vector<std::tuple<IARSession&>> {
        IARSession* session = current();
        if (!session || (state && session->State() != *state)) return {};
        return {*session};
    };
}
SessionEvents::SessionEvents(std::function<IARSession*()> current)
    : DidInitialize(While(current, {})),
      DidRun(While(current, ARSessionState::Running)),
      DidPause(While(current, ARSessionState::Paused)) {}

ARSession::ARSession() : SessionEvents([this] { return _current; }) {}

IARSession::IARSession(ARSession& hub, const Guid& stageIdentifier)
    : SessionEvents([this] { return this; }), StageIdentifier(stageIdentifier), _hub(hub) {
    // Thrown before the hub is touched, so the other session stays current.
    if (hub._current) throw std::logic_error("ARSession already initialized!");
    hub._current = this;
}
IARSession::~IARSession() {
    // After Leave the hub may already hold a successor, which must not be cleared.
    if (_hub._current == this) _hub._current = nullptr;
}

void IARSession::Leave() {
    // Must come before the hub is cleared: Tell reaches the hub's listeners only while this
    // session is current.
    Tell(&SessionEvents::WillDeinitialize);
    _hub._current = nullptr;
}

void IARSession::HasRun(const ARWorldTrackingConfiguration& configuration) {
    _hub.UsingMonoDepth = configuration.isDepthEstimationEnabled;
    _state = ARSessionState::Running;
    Tell(&SessionEvents::DidRun);
}
void IARSession::HasPaused() {
    // Cleared first, so that listeners to the pause find no frame.
    _frame = nullptr;
    _state = ARSessionState::Paused;
    Tell(&SessionEvents::DidPause);
}
void IARSession::HasFailed(ARError error) {
    _state = ARSessionState::Failed;
    Tell(&SessionEvents::DidFailWithError, error);
}

}  // namespace Sightframe
