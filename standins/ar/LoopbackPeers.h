#pragma once

#include <thread>

#include "standins/ar/PeerHall.h"

namespace Orvex::StandIns {

// The same hall for several programs on this machine. Whoever comes first opens it; when that one ends,
// the others are told that their connection is lost, and the first of them to join again opens the next.
class LoopbackPeers : public Sightframe::PeerService {
public:
    explicit LoopbackPeers(uint16_t port, int loseEvery = 0) : _port(port) { _hall.LoseEvery = loseEvery; }
    ~LoopbackPeers() override;

    std::shared_ptr<Line> Open(const Sightframe::ServerConfiguration& configuration, Line hear) override;

private:
    class Guest;
    int Connect();  // opens the hall when there is none
    bool Serve();

    const uint16_t _port;
    PeerHall _hall;
    std::mutex _lock;
    int _listener = -1;
    std::thread _serving;
};

}  // namespace Orvex::StandIns
