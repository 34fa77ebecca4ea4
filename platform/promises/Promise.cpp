#include "platform/promises/Promise.h"

#include "engine/core/Log.h"

namespace Corvane::Platform::Promises {

void LogPromiseException(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const PromiseCancelledException&) {
        Engine::Log::Warning("Platform promise was force cancelled with exception");
    } catch (const std::exception& exception) {
        Engine::Log::Warning(std::string("Platform promise failed with exception: ") + exception.what());
    } catch (...) {
        Engine::Log::Warning("Platform promise failed with exception: unknown");
    }
}

}  // namespace Corvane::Platform::Promises
