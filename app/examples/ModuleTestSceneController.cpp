/*
 * Each press of the test button starts the next of four coroutines, in a fixed order, and logs a
 * line when that one has finished.
 */
#include "app/examples/ModuleTestSceneController.h"

#include "engine/core/Flow.h"
#include "engine/core/Log.h"

namespace Orvex {

void ModuleTestSceneController::OnCreate() {
    _moduleButton->Hide();
    _testButton->Clicked.Add(*this, &ModuleTestSceneController::RunNext);
}

Task<> ModuleTestSceneController::RunNext() {
    static constexpr Task<> (ModuleTestSceneController::*kFlows[])() = {
        &ModuleTestSceneController::OneAfterTheOther, &ModuleTestSceneController::SideBySide,
        &ModuleTestSceneController::MadeWhenItIsDue, &ModuleTestSceneController::UntilPressed};
    // _next moves on before the flow is awaited, and the remainder brings the fifth press back to
    // the first flow.
    const auto flow = kFlows[_next++ % std::size(kFlows)];
    co_await (this->*flow)();
    Log::Info("Testing of the module is completed");
}

Task<> ModuleTestSceneController::OneAfterTheOther() {
    co_await Delay(2);
    co_await Delay(1);
}

Task<> ModuleTestSceneController::SideBySide() {
    Task<> longer = Delay(2), shorter = Delay(1);
    // Both delays are already running here, so the two awaits take about 2 seconds together, not
    // the 3 of OneAfterTheOther.
    co_await shorter;
    co_await longer;
}

// What Generate returns is the length of the delay: 1 second to make it, then 0.5 to wait.
Task<> ModuleTestSceneController::MadeWhenItIsDue() { co_await Delay(co_await Generate()); }

Task<float> ModuleTestSceneController::Generate() {
    Log::Info("Generating a Module");
    co_await Seconds(1);
    co_return 0.5f;
}

Task<> ModuleTestSceneController::UntilPressed() {
    _moduleButton->Show();
    co_await Next(_moduleButton->Clicked);
    _moduleButton->Hide();
}

}  // namespace Orvex
