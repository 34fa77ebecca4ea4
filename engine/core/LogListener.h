#pragma once

#include <memory>

#include "engine/core/Log.h"

namespace Engine::Log {

// Hears every line beside the sink, for as long as it lives.
class Listener {
public:
    explicit Listener(Sink hear);
    ~Listener();
    Listener(const Listener&) = delete;

private:
    const std::shared_ptr<const Sink> _hear;
};

}  // namespace Engine::Log
