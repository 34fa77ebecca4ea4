#pragma once

#include "sightframe/networking/NativeMultipeerNetworking.h"
#include "sightframe/remote/RemoteConnection.h"

namespace Sightframe {

// On the phone: makes the sessions that a desk asks for, does there what it says and tells it what it hears.
class PlayerMultipeerNetworking : public Service {
public:
    HandlerList<NativeMultipeerNetworking&> AnyDidInitialize, AnyWillDeinitialize;

    // Null when the desk has not asked for one on that stage.
    NativeMultipeerNetworking* Find(const Guid& stageIdentifier) const;

    void OnCreate() override;
    void OnDestroy() override { _sessions.clear(); }

private:
    struct Session {
        Session(Container& scope, const ServerConfiguration& configuration, const Guid& stage)
            : native(scope, configuration, stage) {}
        NativeMultipeerNetworking native;
        Owner ears;  // both for the desk and for the session
    };
    void Begin(const ServerConfiguration& configuration, const Guid& stage);
    void End(const Guid& stage);
    void Obey(Session& session);
    void Report(Session& session);

    Inject<RemoteConnection> _link;
    Inject<MultipeerNetworking> _hub;                 // has to outlive the sessions
    std::vector<std::unique_ptr<Session>> _sessions;  // the oldest first
};

}  // namespace Sightframe
