#include "standins/PositionSource.h"

#include <fstream>
#include <sstream>

#include "runtime/math/Geo.h"

namespace Orvex::StandIns {

static constexpr double kMetresPerDegree = 111320;

PositionSource::PositionSource(std::vector<Waypoint> route) : _route(std::move(route)) {
    if (_route.empty()) throw std::invalid_argument("a route needs a waypoint");
}

std::vector<PositionSource::Waypoint> PositionSource::ReadRoute(const std::filesystem::path& file) {
    std::ifstream lines(file);
    std::vector<Waypoint> route;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream text(line.substr(0, line.find('#')));
        text.imbue(std::locale::classic());
        if (Waypoint point; text >> point.seconds >> point.latitude >> point.longitude)
            route.push_back(point);
    }
    if (route.empty()) throw std::runtime_error("no route in " + file.string());
    return route;
}

PositionSource::Metres PositionSource::Steered(double now) const {
    const double seconds = now - _steeredSince;
    return {_offset.east + _speed.east * seconds, _offset.north + _speed.north * seconds};
}

void PositionSource::Steer(double now, double east, double north) {
    std::scoped_lock hold(_lock);
    _offset = Steered(now);
    _speed = {east, north};
    _steeredSince = now;
}

PositionSource::Position PositionSource::Place(double now) const {
    const auto next =
        std::find_if(_route.begin(), _route.end(), [&](const auto& point) { return point.seconds > now; });
    const Waypoint& to = next == _route.end() ? _route.back() : *next;
    const Waypoint& from = next == _route.begin() ? to : *std::prev(next);
    const double part = to.seconds > from.seconds ? (now - from.seconds) / (to.seconds - from.seconds) : 0;
    const double latitude = from.latitude + part * (to.latitude - from.latitude);
    const double longitude = from.longitude + part * (to.longitude - from.longitude);
    const Metres steered = Steered(now);
    return {latitude + steered.north / kMetresPerDegree,
            longitude + steered.east / (kMetresPerDegree * std::cos(glm::radians(latitude))), 0};
}

PositionSource::Position PositionSource::At(double now) const {
    std::scoped_lock hold(_lock);
    Position position = Place(now);
    const Position soon = Place(now + 0.1);
    if (soon.latitude != position.latitude || soon.longitude != position.longitude)
        _heading = DegreeBearing(position.latitude, position.longitude, soon.latitude, soon.longitude);
    position.heading = _heading;
    return position;
}

}  // namespace Orvex::StandIns
