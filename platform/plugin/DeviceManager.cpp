/*
 * Asks the plugin for location and heading on demand, and passes the location updates it sends on
 * to listeners on the main thread.
 */
#include "platform/plugin/DeviceManager.h"

#include "platform/plugin/LogApi.h"
#include "platform/plugin/Tasks.h"

namespace Corvane::Platform::Mimeo {

Location DeviceManager::CurrentLocation() const {
    Location location{};
    _bindings.Call(&N2NativeBindings::N2MapGetCurrentLocation, &location);
    return location;
}

CompassHeading DeviceManager::CurrentHeading() const {
    CompassHeading heading{};
    _bindings.Call(&N2NativeBindings::N2MapGetCompassHeading, &heading);
    return heading;
}

void DeviceManager::Receive(const void* record) {
    if (!record) return;
    // The record is copied into the task, which may run after the plugin's call has returned.
    RunOnMain([this, location = *static_cast<const Location*>(record)] {
        // Only type and status are logged, not the position.
        LogApi::Log(LogLevel::Info, "", "Location update: type {0}, status {1}", location.LocationType,
                    location.ProviderStatus);
        LogApi::Guard("", [&] { LocationUpdate(location); });
    });
}

}  // namespace Corvane::Platform::Mimeo
