#pragma once

#include "avatar/model/Figure.h"

namespace Orvex {

// Tolka, the guide's sheep.
class Sheep : public Figure {
public:
    Sheep() : Figure(true, Body::kSheep) {}
    void OnCreate() override;
};

}  // namespace Orvex
