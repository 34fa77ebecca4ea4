#include "progression/rankings/FactionScore.h"

#include "app/widgets/FactionVisuals.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

void FactionScore::Show(Faction::FactionColor faction, int64_t score) {
    const Theme& theme = *_ui.theme;
    SetFill(UI::FactionColors::Get(theme, faction));
    SetIcon(UI::FactionColors::Icon(faction));
    SetText(Format("{0:N0}", score));
    SetColor(UI::FactionColors::On(theme, faction));
}

}  // namespace Orvex
