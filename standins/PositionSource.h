#pragma once

#include <filesystem>
#include <mutex>
#include <vector>

namespace Orvex::StandIns {

// Where the player's phone is: on a scripted route, and moved away from it by keys. Any thread.
class PositionSource {
public:
    struct Waypoint {
        double seconds, latitude, longitude;
    };
    struct Position {
        double latitude, longitude, heading;
    };

    // At least one waypoint, in the order of their times; it stays at the last.
    explicit PositionSource(std::vector<Waypoint> route);
    // A waypoint on each line: seconds, latitude and longitude, with blanks between them. # begins a comment.
    static std::vector<Waypoint> ReadRoute(const std::filesystem::path& file);

    // Metres per second, until told otherwise.
    void Steer(double now, double east, double north);
    Position At(double now) const;

private:
    struct Metres {
        double east = 0, north = 0;
    };
    Metres Steered(double now) const;
    Position Place(double now) const;

    std::vector<Waypoint> _route;
    mutable std::mutex _lock;
    Metres _offset, _speed;
    double _steeredSince = 0;
    mutable double _heading = 0;
};

}  // namespace Orvex::StandIns
