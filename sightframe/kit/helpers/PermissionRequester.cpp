/*
 * Turns each wanted permission into the platform's name for it and asks the device for those it
 * doesn't have yet.
 */
#include "sightframe/kit/helpers/PermissionRequester.h"

namespace Sightframe {

void PermissionManager::RequestPermission(Device& device, SightframePermission permission) {
    // Indexed by the enum's value, so the order must match SightframePermission: CoarseLocation is
    // 3 and picks the fourth name.
    static constexpr const char* kNames[] = {
        "android.permission.CAMERA",
        "android.permission.RECORD_AUDIO",
        Device::kFineLocation,
        "android.permission.ACCESS_COARSE_LOCATION",
        "android.permission.READ_EXTERNAL_STORAGE",
        "android.permission.WRITE_EXTERNAL_STORAGE",
    };
    const char* name = kNames[size_t(permission)];
    if (!device.HasPermission(name)) device.RequestPermission(name);
}

void PermissionRequester::RequestPermissions() {
    for (const SightframePermission permission : permissions)
        PermissionManager::RequestPermission(*_device, permission);
}

}  // namespace Sightframe
