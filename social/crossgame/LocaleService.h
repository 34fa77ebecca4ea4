#pragma once

#include "engine/core/Scoped.h"

namespace Corvane::Platform::Mimeo {
class DeviceManager;
}
namespace Engine {
class Device;
struct Culture;
}  // namespace Engine

namespace Orvex {

// The language and the country of the device, whatever the game is set to. Testers may say something else.
class LocaleService : public Service {
public:
    std::string debugLanguage, debugCountryCode, debugTimezone;

    // "German", and "de". Some codes are older than those of today.
    std::string Language() const;
    std::string LanguageCode() const;
    std::string CountryCode() const;  // "US" when nobody knows
    std::string Timezone() const;
    std::string LanguageCountryCode() const { return LanguageCode() + "-" + CountryCode(); }
    // Stays what it was when it was first asked for.
    const Culture& CurrentCultureInfo();

private:
    Inject<Device> _device;
    Inject<Corvane::Platform::Mimeo::DeviceManager> _deviceManager{Need::Optional};
    const Culture* _cultureInfo = nullptr;
};

}  // namespace Orvex
