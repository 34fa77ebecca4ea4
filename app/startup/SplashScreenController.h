#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Shows its slides one after the other and goes.
class SplashScreenController : public Component {
public:
    float Delay = 1.2f;  // seconds that a slide stays

    void OnCreate() override;

private:
    Task<> Play();
    Slot<Element> _makerSlide{this, "makerSlide"};
    Slot<Panel> _cover{this, "cover"};
};

}  // namespace Orvex
