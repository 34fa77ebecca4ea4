#pragma once

#include "world/effects/Effects.h"

namespace Orvex {

// Something is to be had here: light glares behind it and sparkles are drawn in, until it bursts.
class JuiceVacuum : public Component {
public:
    explicit JuiceVacuum(float radius = 5) : _radius(radius) {}

    // Pays out, and is gone.
    void Burst();
    void OnCreate() override;

private:
    Inject<Effects> _effects;
    float _radius;
};

}  // namespace Orvex
