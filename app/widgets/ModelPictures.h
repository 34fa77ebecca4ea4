#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// Draws the game's small models, so that layouts can name them: "picture thumb: mill". Each when it is first
// asked for, one a frame; until then its picture is empty.
class ModelPictures : public Component {
public:
    ModelPictures();
    ~ModelPictures() override;
    void OnUpdate() override;

private:
    struct Studio;
    std::unique_ptr<Studio> _studio;
};

}  // namespace Orvex
