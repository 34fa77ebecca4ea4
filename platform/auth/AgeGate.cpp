/*
 * Works out a player's age from the birthdate and the device's calendar day, and compares it with
 * the minimum for the device's country.
 */
#include "platform/auth/AgeGate.h"

#include "engine/text/DateTime.h"
#include "platform/auth/LogApi.h"
#include "platform/plugin/DeviceManager.h"

namespace Corvane::Platform::Auth {

static constexpr int kDefaultMinimumAge = 13;
// Countries that differ from the default. With 0 everybody passes, as an age is never below 0.
static constexpr std::pair<std::string_view, int> kMinimumAges[] = {{"KR", 0}};

int AgeGate::MinimumAge() const {
    const std::string country = _device->CountryCode();
    LogApi::Info("Using default device country code: {0}", country);
    for (const auto& [code, age] : kMinimumAges)
        if (code == country) return age;
    LogApi::Info("Using default minimum age: {0}", kDefaultMinimumAge);
    return kDefaultMinimumAge;
}

bool AgeGate::AgeGatePassed(std::chrono::year_month_day birthdate) const {
    return DateTimeToAge(birthdate) >= MinimumAge();
}

int AgeGate::DateTimeToAge(std::chrono::year_month_day birthdate) {
    const auto today = DateTime::Now().Calendar();
    // Month first, then day. Born on 15 June 2010, a player is 12 on 14 June 2023 and 13 a day
    // later.
    const bool hadBirthday =
        std::pair(today.month(), today.day()) >= std::pair(birthdate.month(), birthdate.day());
    return std::max(0, int(today.year()) - int(birthdate.year()) - !hadBirthday);
}

}  // namespace Corvane::Platform::Auth
