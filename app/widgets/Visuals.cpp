#include "app/widgets/Visuals.h"

#include "app/localization/LocalizationManager.h"
#include "engine/core/Log.h"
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
const RarityLook kRarities[] = {
    {Rgb(0xD6D5DE), "rank1", "DDA4B7DE10E14445366494F0A76E1435"},
    {Rgb(0x599B48), "rank2", "07B92BEC022D993B4258F6A3DAE029AC"},
    {Rgb(0x468EB8), "rank3", "B052B0150BD3E428ACADE3223AC2E5E2"},
    {Rgb(0xA47ECA), "rank4", "D0AAF413EA3C98B4488B0E80E2C716F1"},
    {Rgb(0xDF903C), "rank5", "CDD0E73CB8DC2AA3BBE7D44A9FB93AF0"},
};
const RarityLook* LookOf(Rarity::Rarity rarity) {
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
    if (ShowPlayerFaction && _playerApi) Dress(_playerApi->PlayerFaction());
}
template class FactionElement<Picture>;
template class FactionElement<Panel>;
template class FactionElement<Label>;

void FactionImage::Dress(FactionColor faction) {
    SetIcon(FactionColors::Icon(faction));
    SetColor(FactionColors::Get(faction));
}

void FactionActivateObject::OnCreate() { SetFaction(Faction::UNSET_FACTION); }
void FactionActivateObject::SetFaction(FactionColor faction) {
    _red->Show(faction == Faction::RED);
    _blue->Show(faction == Faction::BLUE);
    _yellow->Show(faction == Faction::YELLOW);
}

void RarityText::SetRarity(Rarity::Rarity rarity, bool firstCharUpperCaseOnly) {
    if (const RarityLook* look = LookOf(rarity)) SetTextKey(std::string(look->nameKey));
    if (firstCharUpperCaseOnly) SetText(Utils::FirstCharTitleCase(Text()));
}

void RarityImage::SetRarity(Rarity::Rarity rarity, bool singleRank) {
    const RarityLook* look = LookOf(rarity);
    if (!look) return;
    SetIcon(singleRank && rarity != Rarity::COMMON ? "star" : look->icon);
    SetColor(look->color);
}

void HexResourceImage::SetResourceType(Resource::ResourceType resourceType) {
    static constexpr std::string_view kIcons[] = {"", "grain", "lumber", "wool", "brick", "ore", "search"};
    SetIcon(size_t(resourceType) < std::size(kIcons) ? kIcons[resourceType] : "");
}

}  // namespace Orvex::UI
