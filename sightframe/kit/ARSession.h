#pragma once

#include "engine/core/Component.h"
#include "sightframe/kit/ARFrame.h"
#include "sightframe/kit/Engine.h"
#include "sightframe/kit/Replayed.h"

namespace Sightframe {

class IARSession;

enum class ARSessionState : int32_t { None, Running, Paused, Failed };
constexpr std::string_view WireName(ARSessionState) { return "Sightframe.AR.ARSessionState"; }

// A question that comes from another thread, and is put there to everybody who is registered: nothing of the
// scene may be touched. A handler may add and remove.
class Question {
public:
    int Add(std::function<bool()> handler);
    void Remove(int id);
    // Whether anybody says yes.
    bool Ask() const;

private:
    mutable std::recursive_mutex _lock;
    std::map<int, std::function<bool()>> _handlers;
    int _last = 0;
};

// Everything that a session tells. Each session has them, and the hub has them once more for whichever
// session there is.
struct SessionEvents {
    explicit SessionEvents(std::function<IARSession*()> current);

    Replayed<IARSession&> DidInitialize, DidRun, DidPause;
    HandlerList<IARSession&> WillDeinitialize, WasInterrupted, InterruptionEnded;
    HandlerList<IARSession&, const Frame&> DidUpdateFrame;
    HandlerList<IARSession&, const Anchors&> DidAddAnchors, DidUpdateAnchors, DidRemoveAnchors;
    HandlerList<IARSession&, const Maps&> DidAddMaps, DidUpdateMaps;
    HandlerList<IARSession&, const ARCamera&> CameraDidChangeTrackingState;
    HandlerList<IARSession&, ARError> DidFailWithError;
    const std::shared_ptr<Question> ShouldAttemptRelocalization = std::make_shared<Question>();
};

// Where those listen who don't own the session. There is at most one at a time.
class ARSession : public Service, public SessionEvents {
public:
    ARSession();
    IARSession* Current() const { return _current; }

    // Whether the last run of a session asked for depth.
    bool UsingMonoDepth = false;

private:
    friend class IARSession;
    IARSession* _current = nullptr;
};

// What the phone sees and finds, until it ends with its owner.
class IARSession : public Owner, public SessionEvents {
public:
    ~IARSession() override;

    const Guid StageIdentifier;
    float WorldScale = 1;  // for all that is told from then on
    ARSessionState State() const { return _state; }
    // Of the last run.
    const std::optional<ARWorldTrackingConfiguration>& Configuration() const { return _configuration; }
    // Also while it runs, from its next picture of depth on.
    void SetDepthPointCloudEnabled(bool enabled) {
        if (_configuration) _configuration->DepthPointCloudEnabled = enabled;
    }
    void SetDepthWalkablePlaneEnabled(bool enabled) {
        if (_configuration) _configuration->DepthWalkablePlaneEnabled = enabled;
    }
    const Frame& CurrentFrame() const { return _frame; }  // null before the first, and when it is paused

    virtual void Run(const ARWorldTrackingConfiguration& configuration,
                     RunOptions options = RunOptions::None) = 0;
    virtual void Pause() = 0;
    virtual void AddAnchor(const ARAnchor& anchor) = 0;
    virtual void RemoveAnchor(const ARAnchor& anchor) = 0;
    // All zero while it is not known.
    virtual ModelParams MonoDepthModelParams() = 0;

protected:
    // Raises a failure while there is another session.
    IARSession(ARSession& hub, const Guid& stageIdentifier);

    // First to those who listen to this session, then to those of the hub.
    template <class... Args>
    void Tell(HandlerList<IARSession&, Args...> SessionEvents::*event, std::type_identity_t<Args>... args) {
        Tell(this->*event, _hub.*event, args...);
    }
    void Tell(Replayed<IARSession&> SessionEvents::*event) { Tell(this->*event, _hub.*event); }
    // Says that it ends. The first thing in the destructor of whoever derives from this.
    void Leave();

    void HasRun(const ARWorldTrackingConfiguration& configuration);
    void HasPaused();
    void HasFailed(ARError error);

    ARSession& _hub;
    std::optional<ARWorldTrackingConfiguration> _configuration;
    Frame _frame;

private:
    template <class... Args>
    void Tell(HandlerList<IARSession&, Args...>& own, HandlerList<IARSession&, Args...>& everybodys,
              std::type_identity_t<Args>... args) {
        const Ref<IARSession> self = *this;
        const ARSession& hub = _hub;
        own.Run(*this, args...);
        if (self && hub._current == this) everybodys.Run(*this, args...);
    }

    ARSessionState _state = ARSessionState::None;
};

}  // namespace Sightframe
