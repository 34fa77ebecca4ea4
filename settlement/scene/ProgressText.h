#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

namespace Orvex {

// On a label that tells what the player waits for: up to three dots come and go behind its text.
class ProgressText : public Component {
public:
    void OnCreate() override { Count(); }

private:
    Task<> Count();
};

}  // namespace Orvex
