/*
 * Maps a rarity to its colour, icon, name key and frame through one table, and dresses swatches,
 * labels, pictures and particles from it. LookOf gives null for a value outside the table, and its
 * callers each choose their own fallback. Materials come from a separate array on the component.
 */
#include "app/widgets/RarityVisuals.h"

#include "app/localization/LocalizationManager.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "protocol/player/Rarity.pb.h"
#include "runtime/text/FirstChar.h"

namespace Orvex::UI {

namespace {

struct RarityLook {
    std::string_view color, icon, nameKey, frame;  // the colour and the frame are the theme's
};
// The rarity's number is the index, so the rows must keep the order of the enum.
const RarityLook kRarities[] = {{"common", "rank1", "COMMON", "isCommon"},
                                {"uncommon", "rank2", "UNCOMMON", "isUncommon"},
                                {"rare", "rank3", "RARE", "isRare"},
                                {"epic", "rank4", "EPIC", "isEpic"},
                                {"legendary", "rank5", "LEGENDARY", "isLegendary"}};
const RarityLook* LookOf(Rarity::Rarity rarity) {
    // The cast turns a negative value into a huge one, so one comparison refuses both ends.
    return size_t(rarity) < std::size(kRarities) ? &kRarities[rarity] : nullptr;
}

}  // namespace

Color RarityColors::GetRarityColor(const Theme& theme, Rarity::Rarity rarity) {
    const RarityLook* look = LookOf(rarity);
    if (!look)
        Log::Error("Color for Rarity [" + std::to_string(rarity) +
                   "] does not exists in Orvix.UI.RarityColors.");
    // An unknown rarity takes the common colour; a colour name the theme lacks gives kClear.
    return theme.FindColor((look ? look : kRarities)->color).value_or(kClear);
}

std::string RarityColors::Frame(uint32_t rarity) {
    // Too high a rarity takes the last row: 7 becomes index 4, "isLegendary".
    return std::string(kRarities[std::min<size_t>(rarity, std::size(kRarities) - 1)].frame);
}

void RarityText::SetRarity(Rarity::Rarity rarity, bool firstCharUpperCaseOnly) {
    _firstCharUpperCaseOnly = firstCharUpperCaseOnly;
    // An unknown rarity keeps the old text key, though the new casing still applies.
    if (const RarityLook* look = LookOf(rarity)) SetTextKey(std::string(look->nameKey));
    Restyle();
}
std::string RarityText::ShownText() const {
    return _firstCharUpperCaseOnly && !Text().empty() ? Utils::FirstCharTitleCase(Text()) : Text();
}

void RarityColor::Dress(Rarity::Rarity rarity) {
    const Color color = ColorOf(rarity);
    SetFill(color);
    if (auto* particles = Host().Get<Particles>()) particles->startColor = Gradient({{glm::vec3(color), 0}});
}

void RarityImage::Dress(Rarity::Rarity rarity) {
    const RarityLook* look = LookOf(rarity);
    if (!look) return;
    // In single rank whatever is above common shows one star, even where the layout names its own
    // icons; common still uses them.
    SetIcon(_singleRank && rarity != Rarity::COMMON ? "star" : _looks.Icon(size_t(rarity), look->icon));
    SetColor(ColorOf(rarity));
}

void RarityMaterial::SetRarity(Rarity::Rarity rarity) {
    _rarity = rarity;
    auto* renderer = Host().Get<Renderer>();
    // Without a renderer or a material for this rarity the present material stays.
    if (renderer && size_t(rarity) < Materials.size() && Materials[rarity])
        renderer->SetMaterial(Materials[rarity]);
}

}  // namespace Orvex::UI
