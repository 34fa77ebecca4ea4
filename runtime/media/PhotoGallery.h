#pragma once

#include <string>

#include "engine/core/Scoped.h"

namespace Engine {
class Device;
class Files;
class RectTransform;
struct Image;
}  // namespace Engine

namespace Orvex {

// Part of a screen as a picture of that size, whatever lies around or before it.
Image PaintPicture(RectTransform& part, int width, int height);

// The pictures of the phone's owner. The game asks before it adds one.
class PhotoGallery : public Service {
public:
    static constexpr const char* kPermission = "android.permission.WRITE_EXTERNAL_STORAGE";

    // False without the permission, or when there is no room.
    bool Save(const Image& picture, const std::string& album, const std::string& name);

private:
    Inject<Device> _device;
    Inject<Files> _files;
};

}  // namespace Orvex
