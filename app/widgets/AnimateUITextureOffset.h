#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// Fills its element with its picture, which moves on for ever.
class AnimateUITextureOffset : public Picture {
public:
    AnimateUITextureOffset() { SetFit(Fit::Stretch); }
    glm::vec2 TexOffsetSpeed{0, -0.35f};  // widths and heights a second, to the left and down
    void OnUpdate() override;
    void Draw(Painter& painter) override;

private:
    glm::vec2 _offset{0};
};

}  // namespace Orvex
