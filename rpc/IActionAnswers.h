#pragma once

#include "platform/plugin/RpcManager.h"

namespace Orvex {

// Whoever is bound as this gets all calls of that scope, in place of the server.
class IActionAnswers {
public:
    virtual ~IActionAnswers() = default;
    virtual void Answer(const Corvane::Platform::Mimeo::ActionRequest& action) = 0;
};

}  // namespace Orvex
