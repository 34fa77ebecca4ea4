/*
 * Colours an indicator by the state that this device's own networking reports, and ignores the
 * states of other peers.
 */
#include "sightframe/networking/helpers/ARNetworkingStateVisualizer.h"

namespace Sightframe {

void ARNetworkingStateVisualizer::OnCreate() {
    _hub->DidReceiveStateFromPeer.Add(
        *this, [this](IARNetworking& networking, PeerState state, const Peer& peer) {
            static const Color kGray(0.5f, 0.5f, 0.5f, 1), kYellow(1, 235 / 255.f, 4 / 255.f, 1);
            // The state is the index, so the order here has to follow the values of PeerState: a
            // state of 5 gives green.
            static const std::array kColors{kGray,               // unknown
                                            kGray,               // initializing
                                            kYellow,             // waits for the others
                                            Color(0, 0, 1, 1),   // localizing
                                            Color(1, 0, 1, 1),   // stabilizing
                                            Color(0, 1, 0, 1),   // stable
                                            kYellow,             // limited
                                            Color(1, 0, 0, 1)};  // failed
            // A state beyond the table leaves the last colour in place instead of reading past the
            // end.
            if (peer != networking.Networking().Self() || size_t(state) >= kColors.size()) return;
            _syncIndicator->SetFill(kColors[size_t(state)]);
        });
}

}  // namespace Sightframe
