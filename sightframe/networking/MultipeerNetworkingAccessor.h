#pragma once

#include "sightframe/networking/MultipeerNetworking.h"

namespace Sightframe {

// For those who listen to a session that may not be there yet, or change.
class MultipeerNetworkingAccessor : public Owner, public NetworkingEvents {
public:
    MultipeerNetworkingAccessor();
    ~MultipeerNetworkingAccessor() override { EndOwned(); }

    IMultipeerNetworking* Networking() const { return _networking.Get(); }
    // Raises a failure when there is one already.
    void Bind(IMultipeerNetworking& networking);
    void Unbind();

private:
    template <class List>
    void Forward(List NetworkingEvents::*event);

    Ref<IMultipeerNetworking> _networking;
    std::unique_ptr<Owner> _bond;
};

}  // namespace Sightframe
