/*
 * Dresses elements in the colour and icon of a faction, a rarity or a resource. Factions and
 * rarities take theirs from two tables, reached through the LookOf functions. A faction without an
 * entry gets a clear colour and no icon; a rarity without one gives null, and each caller decides
 * what to do then.
 */
#include "app/widgets/Visuals.h"

#include "app/localization/LocalizationManager.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/render/Particles.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "runtime/text/FirstChar.h"
#include "services/player/IPlayer.h"

namespace Orvex::UI {

namespace {

struct FactionLook {
    Color color;
    std::string_view icon;
};
// The reference stays valid after the call, since both the table and the fallback are static.
const FactionLook& LookOf(FactionColor faction) {
    static const FactionLook kNone{kClear, ""};
    static const std::map<int, FactionLook> kLooks{{Faction::RED, {Rgb(0xBF0000), "wolf"}},
                                                   {Faction::BLUE, {Rgb(0x0C66D3), "bear"}},
                                                   {Faction::YELLOW, {Rgb(0xFFAD1D), "eagle"}}};
    const auto found = kLooks.find(faction);
    return found == kLooks.end() ? kNone : found->second;
}

struct RarityLook {
    Color color;
    std::string_view icon, nameKey;
};
// The rarity's number is the index, so the rows must keep the order of the enum. The first row
// also lends its colour to unknown rarities.
const RarityLook kRarities[] = {
    {Rgb(0xD6D5DE), "rank1", "DDA4B7DE10E14445366494F0A76E1435"},
    {Rgb(0x599B48), "rank2", "07B92BEC022D993B4258F6A3DAE029AC"},
    {Rgb(0x468EB8), "rank3", "B052B0150BD3E428ACADE3223AC2E5E2"},
    {Rgb(0xA47ECA), "rank4", "D0AAF413EA3C98B4488B0E80E2C716F1"},
    {Rgb(0xDF903C), "rank5", "CDD0E73CB8DC2AA3BBE7D44A9FB93AF0"},
};
const RarityLook* LookOf(Rarity::Rarity rarity) {
    // The cast turns a negative number into a huge one, so one comparison guards both ends: 4
    // gives the last row, 5 and -1 give null.
    return size_t(rarity) < std::size(kRarities) ? &kRarities[rarity] : nullptr;
}

}  // namespace

Color FactionColors::Get(FactionColor faction) { return LookOf(faction).color; }
std::string_view FactionColors::Icon(FactionColor faction) { return LookOf(faction).icon; }

Color RarityColors::GetRarityColor(Rarity::Rarity rarity) {
    if (const RarityLook* look = LookOf(rarity)) return look->color;
    Log::Error("Color for Rarity [" + std::to_string(rarity) + "] does not exists in Orvix.UI.RarityColors.");
    return kRarities[0].color;
}

template <class Base>
void FactionElement<Base>::OnEnable() {
    Base::OnEnable();
    if (!ShowPlayerFaction || !_playerApi) return;
    SetFaction(_playerApi->PlayerFaction());
    // SetFaction has just cleared this. Set again, it lets the next enabling take the player's
    // faction anew.
    ShowPlayerFaction = true;
}
// The body above is not in the header, so each base in use needs its line here to link.
template class FactionElement<Picture>;
template class FactionElement<Panel>;
template class FactionElement<Label>;

void FactionImage::Dress(FactionColor faction) {
    SetIcon(FactionColors::Icon(faction));
    SetColor(FactionColors::Get(faction));
}

void FactionActivateObject::SetFaction(FactionColor faction) {
    _faction = faction;
    const std::pair<FactionImage*, FactionColor> parts[] = {
        {_red.Get(), Faction::RED}, {_blue.Get(), Faction::BLUE}, {_yellow.Get(), Faction::YELLOW}};
    for (auto [part, own] : parts) {
        // Giving a part its own faction also stops it from following the player's. A faction
        // outside these three hides all of them.
        part->SetFaction(own);
        part->Show(own == faction);
    }
}

void MeterFillUIVFXConfig::Initialize(FactionColor faction) {
    _faction = faction;
    // Two fifths of the way to white: a channel of 0.5 becomes 0.5 * 0.6 + 0.4 = 0.7. Without a
    // faction colour the tint is plain white.
    const Color own = FactionColors::Get(faction),
                tint = own == kClear ? kWhite : glm::mix(own, kWhite, 0.4f);
    for (auto* glare : Host().GetAllInChildren<Picture>()) glare->SetColor(tint);
    if (auto* sparks = Host().GetInChildren<Particles>(true))
        sparks->colorOverLife = Gradient({{glm::vec3(kWhite), 0}, {glm::vec3(tint), 0.3f}}, {{1, 0}, {0, 1}});
}

void RarityText::SetRarity(Rarity::Rarity rarity, bool firstCharUpperCaseOnly) {
    _firstCharUpperCaseOnly = firstCharUpperCaseOnly;
    if (const RarityLook* look = LookOf(rarity)) SetTextKey(std::string(look->nameKey));
    // Needed even when the key stays the same, because the flag alone changes what ShownText
    // returns.
    Restyle();
}
std::string RarityText::ShownText() const {
    return _firstCharUpperCaseOnly ? Utils::FirstCharTitleCase(Text()) : Text();
}

void RarityImage::SetRarity(Rarity::Rarity rarity, bool singleRank) {
    const RarityLook* look = LookOf(rarity);
    if (!look) return;
    // In single rank the colour alone tells the higher rarities apart; common keeps its own icon.
    SetIcon(singleRank && rarity != Rarity::COMMON ? "star" : look->icon);
    SetColor(look->color);
}

void HexResourceImage::SetResourceType(Resource::ResourceType resourceType) {
    static constexpr std::string_view kIcons[] = {"", "grain", "lumber", "wool", "brick", "ore", "search"};
    SetIcon(size_t(resourceType) < std::size(kIcons) ? kIcons[resourceType] : "");
}

}  // namespace Orvex::UI
