#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// Beside a camera with a target: saves what that shows as a TGA file in the current folder, whenever asked.
class SaveRenderTexToTGA : public Component {
public:
    bool Save = false;
    std::string Filename = "RenderTexture";

    void OnUpdate() override;
    bool SaveTexture();
};

}  // namespace Orvex
