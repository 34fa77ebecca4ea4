#pragma once

#include "engine/core/Node.h"
#include "engine/data/InsertionMap.h"
#include "engine/render/SceneRenderer.h"

namespace Engine {
class Device;
}

namespace Orvex {

// How strong the device is.
NAMED_ENUM(PerformanceQualityTier, int32_t, Unset = 0, Lowest = 1000, Low = 2000, Medium = 3000, High = 4000,
           Highest = 5000)
NAMED_ENUM(MaterialQuality, int32_t, HIGHEST, HIGH, MEDIUM, LOW)

PerformanceQualityTier GetPerformanceQualityTier(const Device& device);

enum class TierMismatchDirection { Higher, Lower };
// The next tier in that direction that is available; if none is, the last of them, or for Lower the first.
PerformanceQualityTier FindClosestTier(PerformanceQualityTier tier,
                                       std::span<const PerformanceQualityTier> available,
                                       TierMismatchDirection direction = TierMismatchDirection::Higher);

// Content that exists in several variants, as paths under content/; any of them may be missing.
struct RenderTieredAssetReference {
    std::string Highest, High, Medium, Low, Lowest;

    // The variant of that tier, or of the next higher one that has any, or else the lowest. Empty if all are.
    const std::string& For(PerformanceQualityTier tier) const;
};

// Objects that stand in a scene in several variants.
using TieredSceneObject = InsertionMap<PerformanceQualityTier, Ref<Node>>;
// The variant of that tier or the closest; throws when there is none.
Node& GetSceneObject(PerformanceQualityTier tier, const TieredSceneObject& variants);

struct RenderQualitySetting {
    std::optional<RenderPipelineAsset> PipelineAsset;  // none: the plain one
    MaterialQuality Hex4MaterialQuality = MaterialQuality::HIGHEST;
};
// Has to know every tier from Lowest to Highest.
using RenderQualityProfiles = InsertionMap<PerformanceQualityTier, RenderQualitySetting>;

// Fits the drawing to the device, by content/quality.json, and picks content for it. Shaders learn of it from
// the global properties "QUALITY_HIGHEST" to "QUALITY_LOW" and "_MaximumLod", the number of the tier.
class RenderQualityService : public Service {
public:
    // The highest until something else is known.
    PerformanceQualityTier CurrentPerformanceQualityTier() const { return _tier; }
    const RenderQualitySetting& CurrentRenderQualitySetting() const { return _setting; }
    const std::string& GetAssetReference(const RenderTieredAssetReference& assets) const {
        return assets.For(_tier);
    }
    Node& GetSceneObject(const TieredSceneObject& variants) const {
        return Orvex::GetSceneObject(_tier, variants);
    }
    HandlerList<> OnTierChanged;

    void OnCreate() override;
    // After the device has turned out to be another.
    void SetCurrentRenderQualities();

private:
    RenderQualityProfiles _renderQualityProfiles;
    RenderQualitySetting _setting;
    PerformanceQualityTier _tier = PerformanceQualityTier::Highest;
    bool _applied = false;
};

}  // namespace Orvex
