#pragma once

#include "engine/core/Owner.h"
#include "engine/render/GpuHandle.h"
#include "sightframe/kit/depth/DepthTexture.h"

namespace Engine {
class Camera;
}

namespace Sightframe {

// Hides from a camera what lies behind real things: before anything is drawn, each point gets the depth of
// what the phone sees there.
class ARMeshOcclusion : public Owner {
public:
    // Green shows the disparities, red and blue where they come from.
    enum class ColorMask : int32_t { None = 0, Disparity = 5, UV = 11, All = 15 };
    friend constexpr std::string_view WireName(ColorMask) {
        return "Sightframe.AR.Depth.Effects.ARMeshOcclusion+ColorMask";
    }

    // The disparities are read anew for each picture. The factor is how much larger than the screen the
    // camera's picture is shown.
    ARMeshOcclusion(Camera& targetCamera, DepthTexture& disparities, float worldScale,
                    float screenScaleFactor = 1);

    bool OcclusionEnabled = true;
    ColorMask DebugColorMask = ColorMask::None;

private:
    void Draw(const Camera& camera);

    DepthTexture& _disparities;
    const float _worldScale, _screenScaleFactor;
    GpuHandle _program, _corners;
};

}  // namespace Sightframe
