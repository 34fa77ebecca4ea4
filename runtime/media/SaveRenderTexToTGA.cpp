/*
 * Writes what a camera's target holds to a TGA file when asked by a flag; the update clears the
 * flag before it saves, so one request makes one attempt and a failure isn't retried.
 */
#include "runtime/media/SaveRenderTexToTGA.h"

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"

namespace Orvex {

void SaveRenderTexToTGA::OnUpdate() {
    if (std::exchange(Save, false) && SaveTexture()) Log::Info(std::filesystem::current_path().string());
}

bool SaveRenderTexToTGA::SaveTexture() {
    const auto* camera = Host().Get<Camera>();
    if (!camera || !camera->target) return false;
    const auto bytes = camera->target->Read().EncodeTga();
    return Files::Write(Filename + ".tga", {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

}  // namespace Orvex
