/*
 * Lets listeners keep their handlers here while the session behind them comes and goes. Bind hooks
 * the listed events of a session to their namesakes here, under an owner made for that binding
 * alone. Unbind ends that owner, so a later Bind can start afresh with another session.
 */
#include "sightframe/networking/MultipeerNetworkingAccessor.h"

namespace Sightframe {

MultipeerNetworkingAccessor::MultipeerNetworkingAccessor()
    : NetworkingEvents([this] {
          // Looks at _networking when it is called, so the answer follows Bind and Unbind; with no
          // session the list is empty.
          return _networking ? std::vector{_networking.Get()} : std::vector<IMultipeerNetworking*>();
      }) {}

template <class List>
void MultipeerNetworkingAccessor::Forward(List NetworkingEvents::*event) {
    (*_networking.*event).Add(*_bond, [this, event](auto&&... args) { (this->*event).Run(args...); });
}

void MultipeerNetworkingAccessor::Bind(IMultipeerNetworking& networking) {
    if (_networking) throw std::logic_error("Accessor is already bound to a networking instance!");
    _networking = networking;
    _bond = std::make_unique<Owner>();
    Forward(&NetworkingEvents::DidInitialize);
    Forward(&NetworkingEvents::DidConnect);
    Forward(&NetworkingEvents::ConnectionDidFailWithError);
    Forward(&NetworkingEvents::WillDisconnect);
    Forward(&NetworkingEvents::DidReceiveDataFromPeer);
    Forward(&NetworkingEvents::DidReceiveDataFromPeerWithProtocol);
    Forward(&NetworkingEvents::DidAddPeer);
    Forward(&NetworkingEvents::DidRemovePeer);
    Forward(&NetworkingEvents::DidUpdatePersistentKeyValue);
    Forward(&NetworkingEvents::WillDeinitialize);
}

void MultipeerNetworkingAccessor::Unbind() {
    if (_bond) _bond->EndOwned();
    _networking = nullptr;
}

}  // namespace Sightframe
