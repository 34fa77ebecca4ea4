/*
 * Passes a text to the device for sharing and then shows a toast. The toast follows at once and
 * does not depend on any result of the sharing.
 */
#include "app/widgets/AndroidSharingService.h"

#include "app/widgets/ToastDisplay.h"
#include "engine/device/Device.h"
#include "engine/ui/Canvas.h"

namespace Orvex {

void AndroidSharingService::ShareText(const std::string& text, std::string toastText) {
    _device->ShareText(text);
    if (!_toast) {
        Node& node = _scene->AddChild("Sharing");
        // The highest 16-bit order puts the toast above canvases with a lower one.
        node.Add<Canvas>().SetOrder(std::numeric_limits<int16_t>::max());
        _toast = node.Create<ToastDisplay>();
    }
    _toast->ShowToastSuccess(std::move(toastText));
}

}  // namespace Orvex
