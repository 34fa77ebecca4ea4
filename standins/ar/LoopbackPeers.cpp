/*
 * Carries the calls of a PeerHall over TCP on this machine. Opening a line makes a Guest, which
 * connects at each Join, sends its configuration first and then one record for each call, while a
 * thread of its own reads the answers. Connect tries the port and, when nobody answers, has Serve
 * open the hall in this program. There each accepted socket gets a thread that feeds one line of
 * _hall. Whoever ends a connection shuts the socket down first, joins the thread that reads it,
 * and only then closes it.
 */
#include "standins/ar/LoopbackPeers.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <set>

#include "engine/core/Log.h"

namespace Orvex::StandIns {

using namespace Sightframe;

namespace {

// The hall's limit counts only name and data. The 1000 bytes more are for the rest of a record.
constexpr uint32_t kMostBytes = PeerHall::kMostBytes + 1000;

sockaddr_in Address(uint16_t port) {
    return {
        .sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
}
// Small calls go at once, and who doesn't read them is given up.
void Prepare(int socket) {
    const int yes = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    const timeval patience{.tv_sec = 1, .tv_usec = 0};
    setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
}

// --- A record over a socket: its size, then its bytes.
template <class Record>
void Write(int socket, const Record& record) {
    const Bytes bytes = SerializeToArray(record);
    // In the byte order of this machine, which will do as both ends are on it.
    const auto size = static_cast<uint32_t>(bytes.size());
    Bytes all(sizeof size);
    std::memcpy(all.data(), &size, sizeof size);
    all.insert(all.end(), bytes.begin(), bytes.end());
    for (size_t sent = 0; sent < all.size();) {
        const ssize_t now = send(socket, all.data() + sent, all.size() - sent, MSG_NOSIGNAL);
        // Also reached when the other side has read nothing for the second that Prepare allows.
        // Shutting down both directions also wakes the thread that reads this socket, so the
        // connection ends in one place.
        if (now <= 0) return void(shutdown(socket, SHUT_RDWR));
        sent += static_cast<size_t>(now);
    }
}
bool ReadAll(int socket, void* to, size_t size) {
    // MSG_WAITALL waits for the full size, so a shorter count means that the connection ended or
    // failed.
    return size == 0 || recv(socket, to, size, MSG_WAITALL) == static_cast<ssize_t>(size);
}
// None when the other side has gone or says what it must not.
template <class Record>
std::optional<Record> Read(int socket) {
    uint32_t size;
    // Checked before the buffer is made, so a wrong size can't ask for up to 4 GB.
    if (!ReadAll(socket, &size, sizeof size) || size > kMostBytes) return {};
    Bytes bytes(size);
    if (!ReadAll(socket, bytes.data(), size)) return {};
    try {
        return DeserializeFromArray<Record>(bytes);
    } catch (const StreamError& error) {
        Log::Warning(error.what());
        return {};
    }
}

}  // namespace

// A device of this program. Its connection begins anew with each session that it joins.
class LoopbackPeers::Guest {
public:
    Guest(LoopbackPeers& peers, const ServerConfiguration& configuration, Line hear)
        : _peers(peers), _configuration(configuration), _hear(std::move(hear)) {}
    ~Guest() { Hang(); }

    void Say(const PeerCall& call) {
        if (call.kind == PeerCall::Join) {
            // Joins the old reading thread, so Join must not be called from within _hear on that
            // thread.
            Hang();
            _socket = _peers.Connect();
            if (_socket < 0) return _hear({.kind = PeerCall::Failed, .tag = PeerHall::Lost});
            Write(_socket, _configuration);
            _listening = std::thread([this, socket = _socket] { Listen(socket); });
        }
        // After a lost connection _socket stays set until the next Join or the end of the guest.
        // Calls before the first Join are dropped.
        if (_socket >= 0) Write(_socket, call);
    }

private:
    void Listen(int socket) {
        // Who is in the room now, kept so that each can be reported as removed if the connection
        // breaks off.
        std::set<Guid> others;
        while (const auto call = Read<PeerCall>(socket)) {
            if (call->kind == PeerCall::Added) others.insert(call->peers.begin(), call->peers.end());
            if (call->kind == PeerCall::Removed)
                for (const Guid& gone : call->peers) others.erase(gone);
            _hear(*call);
        }
        // When we hang up ourselves nobody is told. Otherwise the others are removed first and
        // Lost comes last.
        if (_hanging) return;
        for (const Guid& other : others) _hear({.kind = PeerCall::Removed, .peers = {other}});
        _hear({.kind = PeerCall::Failed, .tag = PeerHall::Lost});
    }
    void Hang() {
        if (_socket < 0) return;
        _hanging = true;
        shutdown(_socket, SHUT_RDWR);
        // The shutdown has ended the thread's recv. Closing before the join could give the number
        // to a new socket while the thread still reads from it.
        _listening.join();
        close(std::exchange(_socket, -1));
        _hanging = false;
    }

    LoopbackPeers& _peers;
    const ServerConfiguration _configuration;
    const Line _hear;
    int _socket = -1;
    std::atomic<bool> _hanging = false;
    std::thread _listening;
};

std::shared_ptr<PeerService::Line> LoopbackPeers::Open(const ServerConfiguration& configuration, Line hear) {
    auto guest = std::make_shared<Guest>(*this, configuration, std::move(hear));
    // The line owns the guest, so letting go of its last copy hangs up.
    return std::make_shared<Line>([guest](const PeerCall& call) { guest->Say(call); });
}

int LoopbackPeers::Connect() {
    const sockaddr_in address = Address(_port);
    // With no hall yet, the first attempt fails, Serve opens one and the second attempt reaches
    // it. The result of Serve doesn't matter here, since a faster program's hall does as well.
    for (int attempt = 0; attempt < 3; ++attempt) {
        const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        if (connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
            Prepare(socket);
            return socket;
        }
        close(socket);
        Serve();
    }
    return -1;
}

// False when somebody else was faster.
bool LoopbackPeers::Serve() {
    const std::lock_guard lock(_lock);
    if (_listener >= 0) return false;
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), yes = 1;
    // Lets the port be taken again while connections of an earlier hall are still winding down.
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    const sockaddr_in address = Address(_port);
    if (bind(listener, reinterpret_cast<const sockaddr*>(&address), sizeof address) || listen(listener, 8)) {
        close(listener);
        return false;
    }
    _listener = listener;
    _serving = std::thread([this, listener] {
        std::vector<std::pair<int, std::thread>> guests;
        for (int guest; (guest = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
            Prepare(guest);
            guests.emplace_back(guest, [this, guest] {
                const auto configuration = Read<ServerConfiguration>(guest);
                if (!configuration) return void(shutdown(guest, SHUT_RDWR));
                const auto line =
                    _hall.Open(*configuration, [guest](const PeerCall& call) { Write(guest, call); });
                while (const auto call = Read<PeerCall>(guest)) (*line)(*call);
                // Only shut down here. The number stays taken until the loop below closes it, so
                // that loop can't hit somebody else's socket.
                shutdown(guest, SHUT_RDWR);
            });
        }
        for (auto& [guest, thread] : guests) {
            shutdown(guest, SHUT_RDWR);
            thread.join();
            close(guest);
        }
    });
    return true;
}

LoopbackPeers::~LoopbackPeers() {
    if (_listener < 0) return;
    // Makes accept4 fail, which ends the loop in Serve. Its thread then ends those of the guests,
    // all while _hall still exists.
    shutdown(_listener, SHUT_RDWR);
    _serving.join();
    close(_listener);
}

}  // namespace Orvex::StandIns
