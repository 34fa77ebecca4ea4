/*
 * Sorts the device into a performance tier and applies that tier's settings to the scene renderer.
 * The profiles come from a shipped JSON file and must cover all five tiers before anything is
 * applied. Applying sets the pipeline and the shader globals and then tells the listeners of
 * OnTierChanged. Separate helpers choose among asset or object variants when the wanted tier has
 * none.
 */
#include "runtime/media/RenderQuality.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "engine/text/Culture.h"

namespace Orvex {

// Phones that are among the strongest whatever their memory.
static constexpr std::string_view kStrongDevices =
    ",asus z01r_1,asus z01qd_1,asus zenfone 5z,asus rog phone,blackshark shark,essential phone,"
    "google pixel 3,google pixel 3 xl,hisense infinity h12,htc 2pzc100,htc 2q4r400,htc 2q4r300,"
    "htc 2q4r1,htc 2q4r100,htc u11 eyes,htc u11 life,htc 2q4d200,htc u11 plus,htc 2q4d100,"
    "htc u12 plus,huawei p20,huawei p20 pro,huawei hw-01k,huawei clt-al00,huawei clt-alooi,"
    "huawei clt-al01,huawei clt-l04,huawei clt-l09,huawei clt-l29,huawei clt-tl00,"
    "huawei clt-tl01,huawei honor 10,lge g7 thinq,lge v30+,lge v35 thinq,lge v40 thinq,meizu 16th plus,"
    "meizu 16th,motorola moto g6 play,oneplus 5,oneplus a5000,oneplus 6,oneplus a6000,"
    "oneplus a6003,oneplus a6010,oneplus a6013,oppo pafm00,oppo paft00,oppo cph1871,"
    "oppo cph1875,oppo pahm00,razer phone2,samsung gt-n5100,samsung gt-n5105,samsung gt-n5120,"
    "samsung sgh-i467,samsung sgh-i467m,samsung gt-n5110,samsung shw-m500w,samsung sc-01k,"
    "samsung svc37,samsung sm-n950f,samsung sm-n950n,samsung sm-n950xn,samsung sm-n950u,"
    "samsung sm-n9500,samsung sm-n9508,samsung sm-n950w,samsung sm-n950u1,samsung sc-01l,"
    "samsung scv40,samsung sm-n960f,samsung sm-n960n,samsung sm-n9600,samsung sm-n960w,"
    "samsung sm-n960u,samsung sm-n960u1,samsung sc-02j,samsung scv36,samsung sm-g950f,"
    "samsung sm-g950n,samsung sm-g950w,samsung sm-g9500,samsung sm-g9508,samsung sm-g950u,"
    "samsung sm-g950u1,samsung sm-g892a,samsung sm-g892u,samsung sc-03j,samsung scv35,"
    "samsung sm-g955f,samsung sm-g955n,samsung sm-g955w,samsung sm-g9550,samsung sm-g955u,"
    "samsung sm-g955u1,samsung sc-02k,samsung scv38,samsung sm-g960f,samsung sm-g960n,"
    "samsung sm-g9600,samsung sm-g9608,samsung sm-g960w,samsung sm-g960u,samsung sm-g960u1,"
    "samsung sc-03k,samsung scv39,samsung sm-g965f,samsung sm-g965n,samsung sm-g9650,"
    "samsung sm-g965w,samsung sm-g965u,samsung sm-g965u1,samsung sm-g970f,samsung sm-g970n,"
    "samsung sm-g9700,samsung sm-g970w,samsung sm-g970u,samsung sm-g970u1,samsung sm-g9708,"
    "samsung sm-g973f,samsung sm-g973n,samsung sm-g9730,samsung sm-g973w,samsung sm-g973u,"
    "samsung sm-g973u1,samsung sm-g9738,samsung sm-g975f,samsung sm-g975n,samsung sm-g9750,"
    "samsung sm-g975w,samsung sm-g975u,samsung sm-g975u1,samsung sm-g9758,samsung sm-g977f,"
    "samsung sm-g977n,samsung sm-g9770,samsung sm-g977w,samsung sm-g977u,samsung sm-g977u1,"
    "samsung sm-g9778,samsung galaxy s9,samsung galaxy s9+,samsung galaxy s8,"
    "samsung galaxy note9,samsung galaxy note8,samsung galaxy s10e,samsung galaxy s10,"
    "samsung galaxy s10+,samsung galaxy s10 5g,sharp aquosr2,sharp aquosr2 sh-03k,"
    "sharp aquosr2 shv42,sony xperia xz2 premium,sony xperia xz2,sony xperia xz3,"
    "sony xperia xz3 compact,vivo 1805,vivo nex s,xiaomi mi 8 explorer edition,xiamoi mix 2s,"
    "xiaomi poco f1,xiaomi mi 8 ud,xiaomi mi 8,zte a2019g pro,zte a2019 pro,";

PerformanceQualityTier GetPerformanceQualityTier(const Device& device) {
    // The commas make it a match of whole entries: a model "x 1" is not found inside "x 10". The
    // list is in small letters, so the model is lowered first, and it needs its comma at both ends
    // for the first and last entry to match.
    if (kStrongDevices.find("," + ToLower(device.model) + ",") != kStrongDevices.npos)
        return PerformanceQualityTier::Highest;
    // Both limits are exclusive: exactly 4096 is Medium, and exactly 2560 goes on to the question
    // of instancing.
    if (device.memoryMegabytes > 4096) return PerformanceQualityTier::High;
    if (device.memoryMegabytes > 2560) return PerformanceQualityTier::Medium;
    return device.hasInstancing ? PerformanceQualityTier::Low : PerformanceQualityTier::Lowest;
}

// Walks from the tier in steps of 1000 to the first available one, without trying the tier itself.
// The list must not be empty and must rise, since its ends serve as the fallback.
PerformanceQualityTier FindClosestTier(PerformanceQualityTier tier,
                                       std::span<const PerformanceQualityTier> available,
                                       TierMismatchDirection direction) {
    const bool higher = direction == TierMismatchDirection::Higher;
    for (int next = int(tier);;) {
        next += higher ? 1000 : -1000;
        // Past the last step the nearest end is taken, even against the direction: from 3000
        // upwards with 1000 and 2000 available, it tries 4000 and 5000 and then returns 2000.
        if (next <= -1000 || next >= 6000) return higher ? available.back() : available.front();
        if (std::ranges::find(available, PerformanceQualityTier(next)) != available.end())
            return PerformanceQualityTier(next);
    }
}

// Looks from the tier's own variant upwards, and only then below it. The result refers to a
// member, so it lasts no longer than this object.
const std::string& RenderTieredAssetReference::For(PerformanceQualityTier tier) const {
    const std::string* variants[] = {&Lowest, &Low, &Medium, &High, &Highest};
    const auto exists = [](const std::string* variant) { return !variant->empty(); };
    // 3000 / 1000 - 1 is 2, the place of Medium; the maximum keeps a value under 1000 at the first
    // place.
    const auto own = std::begin(variants) + std::max(int(tier) / 1000 - 1, 0);
    auto found = std::find_if(own, std::end(variants), exists);
    // This begins at the bottom, so the lowest variant wins and not the nearest: for High with
    // just Lowest and Medium set, it is Lowest. With none set at all the search ends at own, and
    // the result is an empty string.
    if (found == std::end(variants)) found = std::find_if(std::begin(variants), own, exists);
    return **found;
}

Node& GetSceneObject(PerformanceQualityTier tier, const TieredSceneObject& variants) {
    // Also keeps an empty list from FindClosestTier, which reads its first or last element.
    if (variants.empty()) throw std::out_of_range("No variant of a tiered object");
    std::vector<PerformanceQualityTier> tiers;
    for (const auto& [known, object] : variants) tiers.push_back(known);
    // A single variant serves every tier; among several the search decides.
    if (!variants.contains(tier)) tier = tiers.size() == 1 ? tiers[0] : FindClosestTier(tier, tiers);
    const Ref<Node>& object = variants.at(tier);
    // A tier can be listed and yet have no object; that is an error and does not lead to another
    // variant.
    if (!object) throw std::out_of_range("A tiered object lacks its variant " + EnumText(tier));
    return *object;
}

// Called by the JSON library through argument-dependent lookup, so it has to stay in the namespace
// of RenderQualitySetting. Without "pipeline" the asset is left unset, and a default one is used
// on applying; missing members of it get a scale of 1 and both effects on.
static void from_json(const nlohmann::json& json, RenderQualitySetting& setting) {
    if (json.contains("pipeline")) {
        const nlohmann::json& pipeline = json["pipeline"];
        setting.PipelineAsset = {pipeline.value("renderScale", 1.f), pipeline.value("antiAlias", true),
                                 pipeline.value("shadows", true)};
    }
    // A missing or unknown name gives the highest material quality.
    setting.Hex4MaterialQuality =
        ParseEnum<MaterialQuality>(json.value("materials", "")).value_or(MaterialQuality::HIGHEST);
}

void RenderQualityService::OnCreate() {
    const auto* files = Scope().Find<Files>();
    // Without files or a device no profile is loaded and the renderer is left untouched.
    if (!files || !Scope().Find<Device>()) return;
    Log::Guard("render quality", [&] {
        _renderQualityProfiles = LoadJson(files->Shipped() / "quality.json").get<RenderQualityProfiles>();
    });
    using enum PerformanceQualityTier;
    // One missing tier is enough to apply nothing, whichever tier this device has.
    for (const auto tier : {Lowest, Low, Medium, High, Highest})
        if (!_renderQualityProfiles.contains(tier))
            return Log::Error("RenderQualityService._renderQualityProfiles FAILED TO VALIDATE");
    SetCurrentRenderQualities();
}

void RenderQualityService::SetCurrentRenderQualities() {
    const auto tier = GetPerformanceQualityTier(Scope().Get<Device>());
    const auto profile = _renderQualityProfiles.find(tier);
    if (profile == _renderQualityProfiles.end()) return;
    // The exchange lets the first call through even if the tier equals the initial _tier; later
    // calls with the same tier end here. It comes after the profile check, so a call without a
    // profile doesn't count as applied.
    if (std::exchange(_applied, true) && tier == _tier) return;
    _tier = tier;
    _setting = profile->second;
    auto& scene = Scope().GetOrAdd<SceneRenderer>();
    scene.globals.Set("_MaximumLod", float(tier));
    scene.pipeline = _setting.PipelineAsset.value_or(RenderPipelineAsset());
    // Every quality is written, 1 for the chosen one and 0 for the rest, so that the keyword of an
    // earlier tier is switched off.
    for (const EnumEntry& quality : EnumEntries(MaterialQuality())) {
        const std::string keyword = "QUALITY_" + std::string(quality.Name);
        const bool on = MaterialQuality(quality.Value) == _setting.Hex4MaterialQuality;
        scene.globals.Set(std::string_view(keyword), on ? 1.f : 0.f);
        if (on) Log::Info("Render " + keyword + " Enabled");
    }
    // Last, so that listeners find the new tier, setting and globals in place.
    OnTierChanged.Run();
}

}  // namespace Orvex
