#pragma once

#include "sightframe/kit/records/Record.h"

namespace Sightframe {

// How bright it is around the phone.
struct ARLightEstimate {
    float ambientIntensity = 0;
    float ambientColorTemperature = 0;  // which our engine doesn't know
    std::vector<float> colorCorrection;
    EngineMemory::Share held;

    static constexpr std::string_view kName = "Sightframe.AR.LightEstimate.ARLightEstimate+Serialized";
    static void Fields(auto field, auto& self) {
        field("ambientColorTemperature", self.ambientColorTemperature);
        field("ambientIntensity", self.ambientIntensity);
        field("colorCorrection", self.colorCorrection);
    }
};

}  // namespace Sightframe
