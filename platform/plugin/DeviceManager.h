#pragma once

#include "engine/core/HandlerList.h"
#include "platform/plugin/Bindings.h"

namespace Corvane::Platform::Mimeo {

// Where the device is and how it is set up. Main thread.
class DeviceManager {
public:
    explicit DeviceManager(const Bindings& bindings) : _bindings(bindings) {}

    Engine::HandlerList<const Location&> LocationUpdate;

    // Zeroed while the plugin has none.
    Location CurrentLocation() const;
    CompassHeading CurrentHeading() const;

    std::string CountryCode() const {
        return _bindings.Text(&N2NativeBindings::N2PluginGetDeviceCountryCode);
    }
    std::string LanguageCode() const {
        return _bindings.Text(&N2NativeBindings::N2PluginGetDeviceLanguageCode);
    }
    std::string Timezone() const { return _bindings.Text(&N2NativeBindings::N2PluginGetDeviceTimezone); }

    // On the plugin's thread.
    void Receive(const void* record);

private:
    const Bindings& _bindings;
};

}  // namespace Corvane::Platform::Mimeo
