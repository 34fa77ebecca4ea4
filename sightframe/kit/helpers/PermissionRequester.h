/*
 * Asks for the listed permissions when the component starts and, if wanted, again at each update,
 * through a manager that skips those already granted.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/device/Device.h"

namespace Sightframe {
using namespace Engine;

// The values are indices into the name table in RequestPermission, so both must change together.
enum class SightframePermission : int32_t {
    Camera,
    Microphone,
    FineLocation,
    CoarseLocation,
    ExternalStorageRead,
    ExternalStorageWrite,
};

struct PermissionManager {
    static void RequestPermission(Device& device, SightframePermission permission);
};

// Asks the player for what a scene needs.
class PermissionRequester : public Component {
public:
    std::vector<SightframePermission> permissions;
    bool requestOnUpdate = false;  // again and again

    void RequestPermissions();
    void OnStart() override { RequestPermissions(); }
    void OnUpdate() override {
        if (requestOnUpdate) RequestPermissions();
    }

private:
    Inject<Device> _device;
};

}  // namespace Sightframe
