#pragma once

#include "sightframe/networking/NativeARNetworking.h"
#include "sightframe/remote/RemoteConnection.h"

namespace Sightframe {

class PlayerARSession;
class PlayerMultipeerNetworking;

// On the phone: tells a desk where the others are, once it has both sessions that this takes.
class PlayerARNetworking : public Service {
public:
    HandlerList<IARNetworking&> AnyDidInitialize, AnyWillDeinitialize;
    IARNetworking* Current() const { return _arNetworking.get(); }
    // Who comes late hears at once how well this phone knows where it is.
    Replayed<PeerState, const Peer&> DidReceiveStateFromPeer;

    PlayerARNetworking();
    void OnCreate() override;
    void OnDestroy() override { End(); }

private:
    void Begin(bool fromExistingNetworking, const ServerConfiguration& configuration, const Guid& stage);
    void End();
    void EndUntold();  // the desk knows, or is another one by now

    Inject<RemoteConnection> _link;
    Inject<ARNetworking> _hub;  // has to outlive the sessions
    Inject<PlayerARSession> _session;
    Inject<PlayerMultipeerNetworking> _networkings;
    std::unique_ptr<NativeMultipeerNetworking> _ownNetworking;
    std::unique_ptr<NativeARNetworking> _arNetworking;
    Own<Owner> _ears;
};

}  // namespace Sightframe
