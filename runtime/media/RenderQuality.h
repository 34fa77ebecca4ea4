#pragma once

#include <string>

#include "engine/core/Scoped.h"

namespace Engine {
class Device;
}

namespace Orvex {

// How strong the device is.
enum class PerformanceQualityTier {
    Unset = 0,
    Lowest = 1000,
    Low = 2000,
    Medium = 3000,
    High = 4000,
    Highest = 5000
};

PerformanceQualityTier GetPerformanceQualityTier(const Device& device);

// Content that exists in several variants, as paths under content/; any of them may be missing.
struct RenderTieredAssetReference {
    std::string Highest, High, Medium, Low, Lowest;

    // The variant of that tier, or of the next higher one that has any, or else the lowest. Empty if all are.
    const std::string& For(PerformanceQualityTier tier) const;
};

// Fits the drawing to the device, once, and picks content for it.
class RenderQualityService : public Service {
public:
    PerformanceQualityTier CurrentPerformanceQualityTier() const { return _tier; }
    const std::string& GetAssetReference(const RenderTieredAssetReference& assets) const {
        return assets.For(_tier);
    }

    void OnCreate() override;

private:
    PerformanceQualityTier _tier = PerformanceQualityTier::Highest;
};

}  // namespace Orvex
