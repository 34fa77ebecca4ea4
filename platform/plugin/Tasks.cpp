#include "platform/plugin/Tasks.h"

#include "engine/core/FrameLoop.h"

namespace Corvane::Platform::Mimeo {

namespace {
Engine::MainThreadQueue& Queue() {
    static Engine::MainThreadQueue queue;
    return queue;
}
}  // namespace

void RunOnMain(std::function<void()> work) { Queue().Post(std::move(work)); }
void ProcessOnMain(double seconds) { Queue().Run(seconds); }
void DiscardMainTasks() { Queue().Clear(); }

}  // namespace Corvane::Platform::Mimeo
