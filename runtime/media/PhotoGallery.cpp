/*
 * Paints a piece of UI into a texture and reads it back as an image, and writes images as PNG
 * files into an album folder under the game's data.
 */
#include "runtime/media/PhotoGallery.h"

#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/paint/Painter.h"
#include "engine/render/Image.h"
#include "engine/render/Texture.h"
#include "engine/ui/RectTransform.h"

namespace Orvex {

Image PaintPicture(RectTransform& part, int width, int height) {
    const auto target = Texture::CreateTarget({width, height});
    const Rect area = part.PaintArea();
    Painter painter;
    painter.Begin(*target, kWhite);
    // Scaling comes first so that the shift is in the area's units: for an area from 50 to 250 and
    // a width of 400, 50 lands at 0 and 250 at 400.
    painter.Scale(glm::vec2(width, height) / area.Size());
    painter.Translate(-area.Min());
    part.Paint(painter, 1);
    painter.End();
    return target->Read();
}

bool PhotoGallery::Save(const Image& picture, const std::string& album, const std::string& name) {
    if (!_device->HasPermission(kPermission)) _device->RequestPermission(kPermission);
    // A request not yet answered counts as a refusal here.
    if (!_device->HasPermission(kPermission)) return false;
    const auto folder = _files->Data() / "Pictures" / album;
    // A folder that can't be made shows when SavePng fails.
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    return picture.SavePng(folder / name);
}

}  // namespace Orvex
