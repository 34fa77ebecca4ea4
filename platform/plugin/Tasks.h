#pragma once

#include <functional>

namespace Corvane::Platform::Mimeo {

// Work for the main thread, from any thread. It is done in the order of the calls, some of it in every frame,
// but not while the application is paused.
void RunOnMain(std::function<void()> work);

// For the plugin's frame: runs waiting work for at most that long.
void ProcessOnMain(double seconds);
// For the plugin's end: what still waits is dropped.
void DiscardMainTasks();

}  // namespace Corvane::Platform::Mimeo
