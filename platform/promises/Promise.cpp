/*
 * Writes the failure of a platform promise to the log as a warning, with a separate text for
 * cancellation.
 */
#include "platform/promises/Promise.h"

#include "runtime/log/Log.h"

namespace Corvane::Platform::Promises {

using Debugging::Log;

void LogPromiseException(const std::exception_ptr& failure) {
    if (!failure) return Log::Warn("Platform promise failed with exception: {0}", "none");
    try {
        // Rethrowing reveals the type. PromiseCancelledException must be caught first, being a
        // std::exception too.
        std::rethrow_exception(failure);
    } catch (const PromiseCancelledException&) {
        Log::Warn("Platform promise was force cancelled with exception");
    } catch (const std::exception& exception) {
        Log::Warn("Platform promise failed with exception: {0}", exception.what());
    } catch (...) {
        Log::Warn("Platform promise failed with exception: {0}", "unknown");
    }
}

}  // namespace Corvane::Platform::Promises
