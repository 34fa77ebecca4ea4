/*
 * Keeps a short history of positions, newest first, and works out a speed from it. PushFront
 * stores with each sample the step from the one before, and CalcSpeed falls back on that step when
 * its time window holds a single sample.
 */
#include "world/safety/GovernorBuffer.h"

#include "engine/text/Format.h"
#include "runtime/math/Geo.h"

namespace Orvex {

static double Metres(const TimestampedLocation& from, const TimestampedLocation& to) {
    return LatLongToDistance(from.location.Latitude, from.location.Longitude, to.location.Latitude,
                             to.location.Longitude);
}

void GovernorBuffer::PushFront(TimestampedLocation sample, double now) {
    while (!_samples.empty() && _samples.back().secs < now - kMaxLocationAge) _samples.pop_back();
    if (!_samples.empty()) {
        const TimestampedLocation& newest = _samples.front();
        const bool moves = _samples.size() > 1;
        sample.delta_time_s = sample.secs - newest.secs;
        // Once two samples are there, those less than half a second after the newest are dropped.
        if (moves && sample.delta_time_s < kMinDeltaTime) return;
        sample.delta_m = Metres(newest, sample);
        sample.mps = sample.delta_time_s > 0 ? sample.delta_m / sample.delta_time_s : 0;
        if (moves && sample.mps == 0) {  // stands still: one sample is enough
            // The waiting time adds up: a newest sample with a step of 2 seconds, followed 3
            // seconds later by the same place, leaves one with 5. It is read before pop_front,
            // which ends the reference.
            sample.delta_time_s += newest.delta_time_s;
            _samples.pop_front();
        }
    }
    _samples.push_front(sample);
    if (_samples.size() > kMostRecords) _samples.pop_back();
}

double GovernorBuffer::CalcSpeed(double interval, double now) const {
    if (_samples.empty()) return 0;
    size_t count = 0;
    while (count < _samples.size() && _samples[count].secs >= now - interval) ++count;
    const TimestampedLocation& newest = _samples.front();
    // Samples exist but all are too old; an empty buffer gives 0 instead.
    if (count == 0) return -3;
    if (count == 1) return newest.delta_time_s > 0 ? newest.delta_m / newest.delta_time_s : 0;
    const TimestampedLocation& oldest = _samples[count - 1];
    // Divides by the whole interval at least, so a short jump weighs little: 30 metres within 2
    // seconds count as 3 metres per second over 10, not 15.
    return Metres(oldest, newest) / std::max(newest.secs - oldest.secs, interval);
}

std::string GovernorBuffer::ToString() const {
    std::string text = "secs\tdelta_time_s\tdelta_m\tmps\tLatDeg\tLongDeg\tSource\n";
    for (const TimestampedLocation& sample : _samples)
        text += Format("{0:F2}\t{1:F2}\t{2:F2}\t{3:F2}\t{4}\t{5}\t{6}\n", sample.secs, sample.delta_time_s,
                       sample.delta_m, sample.mps, sample.location.Latitude, sample.location.Longitude,
                       EnumText(sample.source));
    return text;
}

}  // namespace Orvex
