/*
 * Creates the session objects that the chosen type calls for, after ending those of an earlier
 * call.
 */
#include "sightframe/networking/helpers/SightframeConstructionHelper.h"

namespace Sightframe {

void SightframeConstructionHelper::Create() {
    Destroy();
    using enum SightframeObjectType;
    if (SightframeObject == Multipeer)
        _networking = std::make_unique<NativeMultipeerNetworking>(Scope());
    else
        _session = NativeARSession::Create(Scope());
    if (SightframeObject == ARMultipeer)
        std::tie(_networking, _arNetworking) = NativeARNetworking::Open(Scope(), *_session);
}

void SightframeConstructionHelper::Destroy() {
    // Ends things in reverse order of creation: the AR networking was opened on the other two. A
    // connected session leaves before it is freed.
    _arNetworking = nullptr;
    if (_networking && _networking->Connected()) _networking->Leave();
    _networking = nullptr;
    _session = nullptr;
}

}  // namespace Sightframe
