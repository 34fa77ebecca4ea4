#pragma once

#include <chrono>

#include "engine/core/Container.h"

namespace Corvane::Platform::Mimeo {
class DeviceManager;
}

namespace Corvane::Platform::Auth {

// Whether players are old enough to play without their parents, where they are.
class AgeGate {
public:
    int MinimumAge() const;
    bool AgeGatePassed(std::chrono::year_month_day birthdate) const;

    // In whole years, today; never below 0.
    static int DateTimeToAge(std::chrono::year_month_day birthdate);

private:
    Inject<Mimeo::DeviceManager> _device;
};

}  // namespace Corvane::Platform::Auth
