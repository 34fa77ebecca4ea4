#pragma once

#include <deque>
#include <string>

#include "world/WorldSignals.h"

namespace Orvex {

// Where the player was, and when.
struct TimestampedLocation {
    double secs = 0;  // real time
    Corvane::Platform::Maps::LatLng location;
    PositionSource source{};
    // Since the one before it; 0 for the first.
    double delta_time_s = 0, delta_m = 0, mps = 0;
};

// The newest places of the player, from which the speed follows.
class GovernorBuffer {
public:
    static constexpr size_t kMostRecords = 40;
    static constexpr double kMinDeltaTime = 0.5, kMaxLocationAge = 1200;

    void PushFront(TimestampedLocation sample, double now);
    // Metres per second over the last seconds; less than 0 when nothing is known about them.
    double CalcSpeed(double interval, double now) const;
    void Clear() { _samples.clear(); }
    size_t Count() const { return _samples.size(); }
    const TimestampedLocation& operator[](size_t index) const { return _samples[index]; }  // the newest first
    std::string ToString() const;

private:
    std::deque<TimestampedLocation> _samples;
};

}  // namespace Orvex
