#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Shows its slides one after the other and goes.
class SplashScreenController : public Component {
public:
    float Delay = 2;  // seconds that a slide stays

    void OnCreate() override;

private:
    Task<> Play();
    Slot<Element> _slides{this, "slides"};
    Slot<Panel> _cover{this, "cover"};
};

}  // namespace Orvex
