#include "app/widgets/FactionVisuals.h"

#include "engine/core/Node.h"
#include "protocol/gamemaster/HexFaction.pb.h"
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

}  // namespace

Color FactionColors::Get(FactionColor faction) { return LookOf(faction).color; }
std::string_view FactionColors::Icon(FactionColor faction) { return LookOf(faction).icon; }

template <class Base>
void FactionElement<Base>::OnEnable() {
    Base::OnEnable();
    if (!ShowPlayerFaction || !_playerApi) return;
    SetFaction(_playerApi->PlayerFaction());
    ShowPlayerFaction = true;
}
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
        part->SetFaction(own);
        part->Show(own == faction);
    }
}

}  // namespace Orvex::UI
