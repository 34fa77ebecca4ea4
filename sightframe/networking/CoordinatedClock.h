/*
 * Gives the time in milliseconds together with how far it can be relied on. One clock adds an
 * offset, learned from the service, to the engine's running time; the other reads the device's UTC
 * time and needs no syncing. Callers see both through the same interface and can ask SyncStatus
 * before they compare times between devices.
 */
#pragma once

#include "engine/core/Clock.h"
#include "engine/text/DateTime.h"

namespace Sightframe {

// Neither of the clocks below reports Invalid.
enum class CoordinatedClockTimestampQuality : uint8_t { Invalid, Syncing, Stable };

// The time that all devices of a session agree on.
class ICoordinatedClock {
public:
    virtual ~ICoordinatedClock() = default;
    virtual int64_t CurrentCorrectedTime() const = 0;  // milliseconds
    virtual CoordinatedClockTimestampQuality SyncStatus() const = 0;
};

// The service's time, once it has told it.
class NativeCoordinatedClock : public ICoordinatedClock {
public:
    // Keeps a reference, so the given clock must outlive this one.
    explicit NativeCoordinatedClock(const Engine::Clock& clock) : _clock(clock) {}
    void Synchronize(int64_t time) {
        constexpr int64_t kYear10000 = 253'402'300'800'000;
        // Stores the difference, not the time: told 1,000,000 at an own time of 5,000, it keeps
        // 995,000 and gives 1,001,000 a second later. A refused time leaves the earlier difference
        // in place.
        if (time >= 0 && time < kYear10000) _ahead = time - Own();  // else it is none
    }

    // Before the first accepted time this is the own time alone, with the status Syncing.
    int64_t CurrentCorrectedTime() const override { return Own() + _ahead.value_or(0); }
    CoordinatedClockTimestampQuality SyncStatus() const override {
        return _ahead ? CoordinatedClockTimestampQuality::Stable : CoordinatedClockTimestampQuality::Syncing;
    }

private:
    // Seconds become whole milliseconds; the rest is cut off.
    int64_t Own() const { return static_cast<int64_t>(_clock.realTime * 1000); }
    const Engine::Clock& _clock;
    std::optional<int64_t> _ahead;
};

// The device's own time.
class LocalCoordinatedClock : public ICoordinatedClock {
public:
    int64_t CurrentCorrectedTime() const override {
        return std::chrono::duration_cast<std::chrono::milliseconds>(Engine::DateTime::UtcNow().Reading)
            .count();
    }
    CoordinatedClockTimestampQuality SyncStatus() const override {
        return CoordinatedClockTimestampQuality::Stable;
    }
};

}  // namespace Sightframe
