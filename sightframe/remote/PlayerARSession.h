#pragma once

#include "sightframe/kit/NativeARSession.h"
#include "sightframe/remote/RemoteConnection.h"

namespace Sightframe {

// On the phone: runs the AR session that a desk asks for, and tells it all that comes of it.
class PlayerARSession : public Service {
public:
    HandlerList<IARSession&> AnyDidInitialize, AnyWillDeinitialize;
    HandlerList<> WillBeReplaced;  // a desk begins anew, and knows nothing of what was here
    IARSession* Current() const { return _session.get(); }

    void OnCreate() override;
    void OnDestroy() override { _session = nullptr; }

private:
    void Begin(const Guid& stageIdentifier, bool useImageCompression);
    void End();
    void Obey();
    void Report();
    void ReportFrame(const ARFrame& frame);

    Inject<RemoteConnection> _link;
    Inject<ARSession> _hub;
    Own<NativeARSession> _session;
    Own<Owner> _ears;  // both for the desk and for the session
    LazySerializer _frames;
    bool _useImageCompression = true, _hasSentModelParams = false;
};

}  // namespace Sightframe
