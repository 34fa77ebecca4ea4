/*
 * Asks for one animation state at start and another at each enabling, where an empty
 * StartAnimation falls back to EnableAnimation.
 */
#pragma once

#include "engine/core/Component.h"

namespace Orvex {

class PlayAnimationOnStart : public Component {
public:
    std::string StartAnimation, EnableAnimation;  // none when empty
    void OnStart() override { Play(StartAnimation.empty() ? EnableAnimation : StartAnimation); }
    void OnEnable() override { Play(EnableAnimation); }

private:
    void Play(const std::string& state);
};

}  // namespace Orvex
