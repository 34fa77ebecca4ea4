/*
 * Finds the icon and colours of a faction and dresses elements in them. When enabled, a
 * FactionElement takes the player's faction, unless SetFaction was called from outside before.
 * FactionActivateObject gives its three images a fixed faction each and shows the one that
 * matches.
 */
#include "app/widgets/FactionVisuals.h"

#include "engine/core/Node.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "services/player/IPlayer.h"

namespace Orvex::UI {

// The theme has a colour of the same name.
std::string_view FactionColors::Icon(FactionColor faction) {
    static constexpr std::string_view kAnimals[] = {"", "wolf", "bear", "eagle"};
    // A number outside the table gives an empty name, even a negative one, which becomes huge as
    // size_t.
    return size_t(faction) < std::size(kAnimals) ? kAnimals[faction] : "";
}
Color FactionColors::Get(const Theme& theme, FactionColor faction) {
    return theme.FindColor(Icon(faction)).value_or(kClear);
}
Color FactionColors::On(const Theme& theme, FactionColor faction) {
    return theme.FindColor(faction == Faction::YELLOW ? "text" : "onAccent").value_or(kWhite);
}

template <class Base>
void FactionElement<Base>::OnEnable() {
    Base::OnEnable();
    if (!ShowPlayerFaction || !_playerApi) return;
    SetFaction(_playerApi->PlayerFaction());
    // SetFaction has just cleared this. Without setting it again, the element would stop following
    // the player after the first time.
    ShowPlayerFaction = true;
}
// The body of OnEnable is only in this file, so each base in use has to be instantiated here.
template class FactionElement<Picture>;
template class FactionElement<Panel>;
template class FactionElement<Label>;

void FactionImage::Dress(FactionColor faction) {
    // The looks count from the first real faction. SetFaction and Configure don't dress for none,
    // so this stays at 0 or above.
    SetIcon(_looks.Icon(size_t(faction) - 1, FactionColors::Icon(faction)));
    SetColor(ColorOf(faction));
}

void FactionItemUI::OnStart() { SetFill(FactionColors::Get(*_ui.theme, _playerApi->PlayerFaction())); }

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
