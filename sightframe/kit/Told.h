#pragma once

#include "engine/core/FrameLoop.h"

namespace Sightframe {
using namespace Engine;

// Waits for what the engine says, on whichever thread:
//   const auto answer = co_await Told<ModelParams>(Loop(), [&](auto tell) { engine.LoadModel(tell); });
template <class Value>
Task<Value> Told(FrameLoop& loop, std::function<void(std::function<void(Value)>)> ask) {
    const auto told = std::make_shared<std::optional<Value>>();
    ask([told, &queue = loop.posted](Value value) {
        queue.Post([told, value = std::move(value)]() mutable { *told = std::move(value); });
    });
    while (!*told) co_await NextFrame();
    co_return std::move(**told);
}

}  // namespace Sightframe
