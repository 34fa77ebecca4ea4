/*
 * Builds 26-character ids, ten digits of time before sixteen random ones, so ids of different
 * milliseconds sort by time.
 */
#include "telemetry/Ulid.h"

namespace Corvane::Platform::Analytics::Telemetry {

std::string UlidSource::Next(int64_t unixTimeMs) {
    static constexpr char kDigits[] = "0123456789ABCDEFGHJKMNPQRSTVWXYZ";
    std::string text(26, '0');
    const auto write = [&](size_t first, size_t count, uint64_t value) {
        // Writes five bits per digit from the right: 33 ends in 11, with zeros before it.
        for (size_t i = first + count; i-- > first; value >>= 5) text[i] = kDigits[value & 31];
    };
    write(0, 10, uint64_t(unixTimeMs) & 0xFFFF'FFFF'FFFF);
    write(10, 8, _random());
    write(18, 8, _random());
    return text;
}

}  // namespace Corvane::Platform::Analytics::Telemetry
