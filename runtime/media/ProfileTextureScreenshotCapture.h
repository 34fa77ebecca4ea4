#pragma once

#include "engine/core/Component.h"
#include "engine/device/Files.h"
#include "engine/render/Camera.h"
#include "protocol/Forward.h"

namespace Orvex {

// For those who draw the characters: saves what an avatar is made of and, beside it, the middle of what a
// camera with a target sees. F9 takes the picture again.
class ProfileTextureScreenshotCapture : public Component {
public:
    Ref<Engine::Camera> Camera;
    int XOffset = 0, YOffset = 0;  // of the picture from the middle
    int CaptureWidth = 128, CaptureHeight = 128;

    void QueueScreenshot(const Inventory::AvatarProto& avatar);
    void OnLateUpdate() override;

private:
    Task<> TakeScreenShot();

    Inject<Files> _files;
    std::filesystem::path _image;
    bool _screenshotQueued = false;
};

}  // namespace Orvex
