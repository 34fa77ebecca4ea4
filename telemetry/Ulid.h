#pragma once

#include <random>
#include <string>

namespace Corvane::Platform::Analytics::Telemetry {

// Ids of 26 letters and digits, unlike any other and in the order of their times.
class UlidSource {
public:
    std::string Next(int64_t unixTimeMs);

private:
    std::mt19937_64 _random{std::random_device{}()};
};

}  // namespace Corvane::Platform::Analytics::Telemetry
