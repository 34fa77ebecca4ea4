#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "sightframe/kit/Engine.h"

namespace Sightframe {

// Whether this phone can show things in the real world.
class ARCapabilityChecker : public Service {
public:
    struct Answer {
        ARHardwareCapability HardwareCapability = ARHardwareCapability::NotCapable;
        ARSoftwareSupport SoftwareSupport = ARSoftwareSupport::NotSupported;

        bool ARReady() const {
            return HardwareCapability == ARHardwareCapability::Capable &&
                   SoftwareSupport == ARSoftwareSupport::Supported;
        }
    };

    // Asks anew; when the phone isn't ready, the log says why.
    Task<Answer> CheckCapabilityAndSupport();
    // The last answer; asked for when the game starts.
    const Answer& Last() const { return _last; }
    bool ARReady() const { return _last.ARReady(); }

    void OnCreate() override { CheckCapabilityAndSupport(); }

private:
    Inject<ArEngine> _engine{Need::Optional};
    Answer _last;
};

}  // namespace Sightframe
