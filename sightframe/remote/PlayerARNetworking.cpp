#include "sightframe/remote/PlayerARNetworking.h"

#include "sightframe/remote/ARNetworkingMessages.h"
#include "sightframe/remote/PlayerARSession.h"
#include "sightframe/remote/PlayerMultipeerNetworking.h"

namespace Sightframe {

PlayerARNetworking::PlayerARNetworking()
    : DidReceiveStateFromPeer([this] {
          std::vector<std::tuple<PeerState, const Peer&>> now;
          if (_arNetworking && _arNetworking->LocalPeerState() != PeerState::Unknown)
              now.emplace_back(_arNetworking->LocalPeerState(), *_arNetworking->Networking().Self());
          return now;
      }) {}

void PlayerARNetworking::OnCreate() {
    _link->OnInit.Add(*this, [this] {
        _link->Register<ARNetworkingInitMessage>(*this, [this](const auto& asked) {
            Begin(asked.ConstructFromExistingNetworking, asked.ServerConfiguration, asked.StageIdentifier);
        });
        _link->Register<ARNetworkingDestroyMessage>(*this, [this](const auto&) { EndUntold(); });
    });
    DidReceiveStateFromPeer.Add(*this, [this](PeerState state, const Peer& peer) {
        _link->Send(ARNetworkingDidReceiveStateFromPeerMessage{peer.Identifier, state});
    });
    _session->WillBeReplaced.Add(*this, &PlayerARNetworking::EndUntold);
    // It ends before what it stands on.
    _session->AnyWillDeinitialize.Add(*this, &PlayerARNetworking::End);
    _networkings->AnyWillDeinitialize.Add(*this, [this](NativeMultipeerNetworking& ended) {
        if (_arNetworking && &_arNetworking->Networking() == &ended) End();
    });
}

void PlayerARNetworking::Begin(bool fromExistingNetworking, const ServerConfiguration& configuration,
                               const Guid& stage) {
    IARSession* session = _session->Current();
    if (!session) throw std::logic_error("ARSession must be constructed first!");
    if (session->StageIdentifier != stage)
        throw std::invalid_argument("StageIdentifier must match the ARSession's!");
    EndUntold();
    if (fromExistingNetworking) {
        NativeMultipeerNetworking* networking = _networkings->Find(stage);
        if (!networking) throw std::logic_error("MultipeerNetworking must be constructed first!");
        _arNetworking = std::make_unique<NativeARNetworking>(Scope(), *session, *networking);
    } else {
        std::tie(_ownNetworking, _arNetworking) = NativeARNetworking::Open(Scope(), *session, configuration);
    }
    _ears = Own<Owner>(new Owner);
    _arNetworking->DidReceiveStateFromPeer.Add(*_ears, [this](auto&, PeerState state, const Peer& peer) {
        DidReceiveStateFromPeer.Run(state, peer);
    });
    _arNetworking->DidReceivePoseFromPeer.Add(*_ears, [this](auto&, const glm::mat4& pose, const Peer& peer) {
        _link->Send(ARNetworkingDidReceivePoseFromPeerMessage{peer.Identifier, pose});
    });
    _arNetworking->WillDeinitialize.Add(*_ears,
                                        [this] { _link->Send(ARNetworkingWillDeInitializeMessage()); });
    AnyDidInitialize.Run(*_arNetworking);
}

void PlayerARNetworking::EndUntold() {
    _ears = nullptr;
    End();
}
void PlayerARNetworking::End() {
    if (!_arNetworking) return;
    AnyWillDeinitialize.Run(*_arNetworking);
    _arNetworking = nullptr;
    _ownNetworking = nullptr;
    _ears = nullptr;
}

}  // namespace Sightframe
