/*
 * Writes an avatar as JSON and then a cut-out of the camera's target as a PNG with the same base
 * name. A successful JSON write queues the picture, and the next late update starts it.
 */
#include "runtime/media/ProfileTextureScreenshotCapture.h"

#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/messages/Message.h"

namespace Orvex {

void ProfileTextureScreenshotCapture::QueueScreenshot(const Inventory::AvatarProto& avatar) {
    const std::string json = MessageJson(avatar, true);
    // Equal JSON gives equal names, so a repeat overwrites its files; std::hash promises this only
    // within one run.
    _image = _files->Data() / "NpcProfiles" / std::to_string(std::hash<std::string>()(json));
    _screenshotQueued = Files::Write(_image.replace_extension("json"), json);
    _image.replace_extension("png");
}

void ProfileTextureScreenshotCapture::OnLateUpdate() {
    // Before the first avatar there is no path, and F9 does nothing.
    const bool asked = Ui::In(Scope()).input->WasPressed(Key::F9) && !_image.empty();
    if (std::exchange(_screenshotQueued, false) || asked) TakeScreenShot();
}

Task<> ProfileTextureScreenshotCapture::TakeScreenShot() {
    co_await EndOfFrame();
    if (!Camera || !Camera->target) co_return;
    Camera->Render();
    const glm::ivec2 size(CaptureWidth, CaptureHeight);
    // A target 512 wide and a capture of 128 begin at 192, plus the offset; YOffset counts the
    // other way.
    const Image picture =
        Camera->target->Read((Camera->target->Size() - size) / 2 + glm::ivec2(XOffset, -YOffset), size);
    if (!picture.SavePng(_image)) Log::Error("Can't write " + _image.string());
}

}  // namespace Orvex
