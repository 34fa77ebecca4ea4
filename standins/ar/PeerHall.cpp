/*
 * Keeps rooms by name and passes calls between the seats in them. Each opened line owns a seat,
 * and all it says goes through Take, which handles joining and leaving first and ignores the rest
 * unless the seat is in a room. One lock covers rooms, seats and the loss counter, and listeners
 * are called while it is held, so a slow listener holds up everybody.
 */
#include "standins/ar/PeerHall.h"

#include "engine/core/Log.h"

namespace Orvex::StandIns {

using namespace Sightframe;

std::shared_ptr<PeerService::Line> PeerHall::Open(const ServerConfiguration& configuration, Line hear) {
    // Without client metadata the id stays as it is made, and Join refuses a zero id as Nameless.
    auto seat = std::make_shared<Seat>();
    // Whoever comes back is known.
    if (configuration.ClientMetadata) seat->id = Guid::HashOf(AsChars(*configuration.ClientMetadata));
    seat->hear = std::move(hear);
    // The deleter leaves the room before the line goes, so no room keeps a pointer to a seat that
    // is gone.
    return {new Line([this, seat](const PeerCall& call) { Take(*seat, call); }), [this, seat](Line* line) {
                Leave(*seat);
                delete line;
            }};
}

void PeerHall::Take(Seat& seat, const PeerCall& call) {
    // Recursive, because Leave takes the lock again: it is also called from the deleter in Open,
    // which doesn't hold it.
    const std::lock_guard lock(_lock);
    if (call.kind == PeerCall::Leave) return Leave(seat);
    if (call.kind == PeerCall::Join) return Join(seat, call.name);
    const auto found = _rooms.find(seat.room);
    // Leave doesn't clear seat.room, so the name alone doesn't prove that the seat is still in
    // there.
    if (found == _rooms.end() || !std::ranges::count(found->second.seats, &seat)) return;
    Room& room = found->second;
    if (call.name.size() + call.data.size() > kMostBytes)
        return Log::Warning("A call to other devices is too long");
    const bool isHost = seat.id == room.host;
    if (call.kind == PeerCall::Store) {
        // The sender hears its own value too, so all learn of it in the same way.
        room.values[call.name] = call.data;
        for (Seat* other : room.seats)
            other->hear({.kind = PeerCall::Updated, .name = call.name, .data = call.data});
    } else if (call.kind == PeerCall::State) {
        for (const Seat* other : room.seats)
            if (other != &seat && other->state != PeerState::Unknown)
                seat.hear({.kind = PeerCall::State, .tag = uint32_t(other->state), .peers = {other->id}});
        SetState(room, seat, isHost ? PeerState::Initializing : PeerState::WaitingForLocalizationData);
    } else if (call.kind == PeerCall::Marker && isHost) {
        room.hasMarker = true;
        SetState(room, seat, PeerState::Stable);
    } else if (call.kind == PeerCall::Sighting && !isHost && room.hasMarker) {
        // One step for each sighting. The one that reaches Stabilizing goes on to Stable in the
        // same call, and both states are told.
        if (seat.state < PeerState::Stabilizing) SetState(room, seat, PeerState(int32_t(seat.state) + 1));
        if (seat.state == PeerState::Stabilizing) SetState(room, seat, PeerState::Stable);
    } else if (call.kind == PeerCall::Send || call.kind == PeerCall::Pose) {
        const auto kind = call.kind == PeerCall::Pose ? PeerCall::Pose : PeerCall::Received;
        // With LoseEvery at 10, the unreliable calls 10, 20, 30 and so on are lost, counted over
        // all rooms. At 0 the division is never reached.
        if (LoseEvery && !IsReliable(call.transport) && ++_unreliable % LoseEvery == 0) return;
        for (Seat* other : room.seats)
            if (other != &seat && (call.peers.empty() || std::ranges::count(call.peers, other->id)))
                other->hear({.kind = kind,
                             .tag = call.tag,
                             .transport = call.transport,
                             .peers = {seat.id},
                             .data = call.data});
    }
}

void PeerHall::SetState(Room& room, Seat& seat, PeerState state) {
    seat.state = state;
    for (Seat* other : room.seats)
        if (other == &seat || other->state != PeerState::Unknown)
            other->hear({.kind = PeerCall::State, .tag = uint32_t(state), .peers = {seat.id}});
}

void PeerHall::Join(Seat& seat, const Bytes& name) {
    // Comes before the checks, so a refused seat has left its old room as well.
    Leave(seat);
    if (seat.id.IsZero()) return seat.hear({.kind = PeerCall::Failed, .tag = Nameless});
    Room& room = _rooms[name];
    if (std::ranges::count(room.seats, seat.id, &Seat::id))
        return seat.hear({.kind = PeerCall::Failed, .tag = AlreadyHere});
    // The host is an id and isn't passed on when it leaves. Coming back while others are still
    // there makes it host again.
    if (room.seats.empty()) room.host = seat.id;
    seat.room = name;
    seat.state = PeerState::Unknown;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    seat.hear({.kind = PeerCall::Connected,
               .peers = {seat.id, room.host},
               .time = std::chrono::duration_cast<std::chrono::milliseconds>(now).count()});
    for (Seat* other : room.seats) {
        seat.hear({.kind = PeerCall::Added, .peers = {other->id}});
        other->hear({.kind = PeerCall::Added, .peers = {seat.id}});
    }
    // Only now, so that the newcomer isn't told of itself in the loop above.
    room.seats.push_back(&seat);
    for (const auto& [key, value] : room.values)
        seat.hear({.kind = PeerCall::Updated, .name = key, .data = value});
}

void PeerHall::Leave(Seat& seat) {
    const std::lock_guard lock(_lock);
    const auto room = _rooms.find(seat.room);
    if (room == _rooms.end() || !std::erase(room->second.seats, &seat)) return;
    for (Seat* other : room->second.seats) other->hear({.kind = PeerCall::Removed, .peers = {seat.id}});
    // Host, values and marker go with the last seat, so the name begins afresh.
    if (room->second.seats.empty()) _rooms.erase(room);
}

}  // namespace Orvex::StandIns
