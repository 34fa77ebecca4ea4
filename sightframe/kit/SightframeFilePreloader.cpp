#include "sightframe/kit/SightframeFilePreloader.h"

namespace Sightframe {

SightframeFilePreloader::SightframeFilePreloader(ArEngine& engine, std::initializer_list<Features> features)
    : _addresses(engine), _engine(engine.OpenFilePreloader()) {
    for (const Features feature : features) AddFeature(feature);
}

std::string SightframeFilePreloader::FeatureAsString(Features feature) const {
    switch (feature) {
        case Features::MONODEPTH:
            return _addresses.GetMonodepthUrl();
        case Features::DBOW:
            return _addresses.GetDbowUrl();
    }
    throw std::out_of_range("feature");
}

}  // namespace Sightframe
