/*
 * Starts the device's location service, waits for it in two stages, first to leave Initializing
 * and then to be Running, and accepts it only if its position is accurate enough.
 */
#include "app/login/LocationCheck.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace Orvex {

using enum LocationServiceStatus;

Task<LocationServiceStatus> CheckLocationService(Device& device) {
    constexpr float kWorstAccuracy = 4000;  // metres
    LocationService& location = device.location;
    if (!location.enabledByUser) co_return Failed;
    location.Start();
    int left = 5;  // seconds
    // Looks once a second and stops early when the status changes; left reaches 0 only after all
    // five waits.
    for (; location.status == Initializing && left > 0; --left) {
        Log::Write(Log::Level::Verbose,
                   Format("waiting {0} secs for LocationService to finish Initializing", left));
        co_await RealSeconds(1);
    }
    if (left < 1) {
        Log::Write(Log::Level::Verbose, "Location service initialization timeout");
        co_return Failed;
    }
    if (location.status == Failed) co_return Failed;
    // A new allowance of ten waits, whatever the first stage has used. If the service runs after
    // three of them, left is 7 and the check goes on.
    for (left = 10; location.status != Running && left > 0; --left) {
        Log::Write(Log::Level::Verbose,
                   Format("waiting {0} secs for LocationService to be Running (currently: {1}", left,
                          int(location.status)));
        co_await RealSeconds(1);
    }
    if (left < 1) {
        Log::Write(Log::Level::Verbose, "Location service Running check timeout");
        co_return Failed;
    }
    Log::Write(Log::Level::Verbose, Format("horizontalAccuracy:{0}", location.horizontalAccuracy));
    // The number is a radius of error, so larger is worse: 3000 passes and 5000 fails.
    if (location.horizontalAccuracy > kWorstAccuracy) co_return Failed;
    // Read before Stop, as the result must tell how the service was while it ran. The loop above
    // ended with time left, so this is Running.
    const auto status = location.status;
    Log::Write(Log::Level::Verbose,
               Format("Location service status is {0}; stopping Location service", int(status)));
    location.Stop();
    co_return status;
}

}  // namespace Orvex
