#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

class ModelStudio;

// Draws the game's small models, so that layouts can name them: "picture thumb: mill". Each when it is first
// asked for, one a frame; until then its picture is empty.
class ModelPictures : public Component {
public:
    ModelPictures();
    ~ModelPictures() override;
    void OnUpdate() override;

private:
    std::unique_ptr<ModelStudio> _studio;
};

// One of these models, slowly turning round.
class TurningModel : public Picture {
public:
    TurningModel();
    ~TurningModel() override;
    // False when there is none of that name.
    bool Turn(const std::string& model);

    void OnUpdate() override;
    void OnDisable() override;

private:
    std::unique_ptr<ModelStudio> _studio;
    std::string _model;
};

}  // namespace Orvex
