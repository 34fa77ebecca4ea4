#pragma once

#include "engine/device/Device.h"

namespace Sightframe {
using namespace Engine;

// Keeps the screen lit and drawn so many times a second; puts back what was before.
class ScreenKeeper {
public:
    ScreenKeeper(Device& device, int frameRate)
        : _device(device), _frameRate(device.FrameRate()), _staysAwake(device.StaysAwake()) {
        device.SetFrameRate(frameRate);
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
