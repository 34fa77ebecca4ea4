#pragma once

#include <future>

#include "engine/core/FrameLoop.h"

namespace Engine {

// Does something away from the main thread, for a task that waits for its result:
//   auto read = [file] { return Files::Read(file); };
//   const auto bytes = co_await InBackground(Loop(), read);
template <class Work>
Task<std::invoke_result_t<Work&>> InBackground(FrameLoop& loop, Work work) {
    if (loop.workAtOnce) co_return work();
    auto job = std::async(std::launch::async, work);
    while (job.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_await NextFrame();
    co_return job.get();
}

}  // namespace Engine
