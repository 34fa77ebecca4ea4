#pragma once

#include <map>
#include <mutex>

#include "sightframe/networking/ARNetworking.h"

namespace Orvex::StandIns {

// Where devices meet: those that join under the same name are together. The first one is the host. Who sees
// the host's code a few times knows where it stands. Any thread.
class PeerHall : public Sightframe::PeerService {
public:
    static constexpr size_t kMostBytes = 9 << 20;  // of a call
    // Why somebody can't come in.
    enum Refusal : uint32_t { Nameless = 1, AlreadyHere, Lost };

    int LoseEvery = 0;  // which of the unreliable calls: 10 for every tenth

    std::shared_ptr<Line> Open(const Sightframe::ServerConfiguration& configuration, Line hear) override;

private:
    struct Seat {
        Sightframe::Guid id;
        Line hear;
        Sightframe::Bytes room;
        Sightframe::PeerState state{};
    };
    struct Room {
        Sightframe::Guid host;
        std::vector<Seat*> seats;
        std::map<Sightframe::Bytes, Sightframe::Bytes> values;
        bool hasMarker = false;
    };
    void Take(Seat& seat, const Sightframe::PeerCall& call);
    void Join(Seat& seat, const Sightframe::Bytes& name);
    void Leave(Seat& seat);
    void SetState(Room& room, Seat& seat, Sightframe::PeerState state);

    std::recursive_mutex _lock;
    std::map<Sightframe::Bytes, Room> _rooms;
    int _unreliable = 0;
};

}  // namespace Orvex::StandIns
