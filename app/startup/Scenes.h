#pragma once

namespace Orvex {

// Changes what the whole game shows. Takes effect at the end of the frame.
class IScenes {
public:
    virtual ~IScenes() = default;
    // In place of the splash: the title, the login and the world.
    virtual void LoadMainScene() = 0;
    // As if the program had just started; whoever logs out ends here.
    virtual void Restart() = 0;
};

}  // namespace Orvex
