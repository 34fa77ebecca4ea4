#pragma once

#include "engine/device/Device.h"
#include "sightframe/kit/ARCameraFeed.h"

namespace Sightframe {
using namespace Engine;

// Keeps the screen lit and drawn as often as it can be; puts back what was before.
class ScreenKeeper {
public:
    explicit ScreenKeeper(Device& device)
        : _device(device), _frameRate(device.FrameRate()), _staysAwake(device.StaysAwake()) {
        device.SetFrameRate(int(ARCameraFeed::FrameRate));
        device.SetStaysAwake(true);
    }
    ScreenKeeper(const ScreenKeeper&) = delete;
    ~ScreenKeeper() {
        _device.SetFrameRate(_frameRate);
        _device.SetStaysAwake(_staysAwake);
    }

private:
    Device& _device;
    const int _frameRate;
    const bool _staysAwake;
};

}  // namespace Sightframe
