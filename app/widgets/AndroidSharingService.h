#pragma once

#include "engine/core/Scoped.h"

namespace Engine {
class Device;
class Node;
}  // namespace Engine

namespace Orvex {

class ToastDisplay;

// Hands a text to others and tells the player so.
class AndroidSharingService : public Service {
public:
    void ShareText(const std::string& text, std::string toastText);

private:
    Inject<Device> _device;
    Inject<Node> _scene;
    Ref<ToastDisplay> _toast;
};

}  // namespace Orvex
