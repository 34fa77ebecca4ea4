/*
 * Draws into a fresh target, a multiple of the screen in size, and saves that as a PNG under a
 * random name.
 */
#include "runtime/media/Screenshot.h"

#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/text/Format.h"
#include "runtime/math/Random.h"

namespace Orvex {

std::filesystem::path TakeScreenshot(const std::filesystem::path& desktop, glm::ivec2 screen,
                                     const std::function<void(Texture&)>& draw,
                                     const ScreenshotSettings& settings) {
    const auto folder = desktop / "CorvaneScreenShooter";
    // A failure isn't reported here; it shows when the picture can't be saved.
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    std::filesystem::path file;
    // Draws another number while the name is taken, so that no earlier picture is overwritten.
    do file = folder / (settings.NamePrefix + Format("_ScreenShot_{0:x8}.png", uint32_t(SharedRandom()())));
    while (std::filesystem::exists(file));

    // With a Size of 2, a screen of 1920 by 1080 gives 3840 by 2160.
    const auto picture = Texture::CreateTarget(screen * settings.Size);
    draw(*picture);
    if (!picture->Read().SavePng(file)) {
        Log::Error("Can't write " + file.string());
        return {};
    }
    Log::Info("Screenshot Saved as: " + file.string());
    return file;
}

}  // namespace Orvex
