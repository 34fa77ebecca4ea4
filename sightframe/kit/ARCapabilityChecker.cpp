/*
 * Asks the engine what the phone can do, keeps the answer as the last one and logs a reason when
 * something stands in the way. The engine replies through a callback, which is wrapped here so
 * that callers can await it. The reason comes from the hardware part first and from the software
 * part after that.
 */
#include "sightframe/kit/ARCapabilityChecker.h"

#include "engine/core/Log.h"
#include "sightframe/kit/Told.h"

namespace Sightframe {

static const char* Reason(const ARCapabilityChecker::Answer& answer) {
    using enum ARHardwareCapability;
    using enum ARSoftwareSupport;
    // Software is looked at only once the hardware is Capable: NotCapable with Supported still
    // gives the first message.
    switch (answer.HardwareCapability) {
        case NotCapable:
            return "Sightframe: Device not capable of world tracking!";
        case CheckFailedWithError:
            return "Sightframe: Unable to check for compatibility due to some error! Check logs for ARCore "
                   "issues.";
        case CheckFailedWithTimeout:
            return "Sightframe: Unable to check for compatibility due to network timeout! Make sure you are "
                   "connected "
                   "to the Internet and try again later!";
        case Capable:
            break;
        default:
            throw std::out_of_range("hardwareCapability");
    }
    switch (answer.SoftwareSupport) {
        // Null means that nothing is in the way, so nothing is logged.
        case Supported:
            return nullptr;
        case SupportedNeedsUpdate:
            return "Your current ARCore service version is out of date or not installed! Please head to the "
                   "Play Store "
                   "and update to enjoy this feature.";
        case NotSupported:
            return "You're current Android system version is not supported! Please upgrade to a version "
                   "supported by "
                   "ArCore.";
    }
    throw std::out_of_range("softwareSupport");
}

Task<ARCapabilityChecker::Answer> ARCapabilityChecker::CheckCapabilityAndSupport() {
    // Without an engine the defaults stand, NotCapable and NotSupported, so ARReady() is false.
    if (!_engine) co_return _last = {};
    auto ask = [this](std::function<void(Answer)> tell) {
        // The callback holds its own copy of tell, as it may run after ask has returned.
        _engine->CheckCapabilityAndSupport([tell](auto hardware, auto software) {
            tell({hardware, software});
        });
    };
    _last = co_await Told<Answer>(Loop(), ask);
    if (const char* reason = Reason(_last)) Log::Info(reason);
    co_return _last;
}

}  // namespace Sightframe
