/*
 * Gives a label the fill, icon and text colour of a faction, then sets a score or the team's name
 * as its text.
 */
#include "progression/rankings/FactionScore.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

static void Dress(Label& label, const Theme& theme, Faction::FactionColor faction) {
    label.SetFill(UI::FactionColors::Get(theme, faction));
    label.SetIcon(UI::FactionColors::Icon(faction));
    label.SetColor(UI::FactionColors::On(theme, faction));
}

void FactionScore::Show(Faction::FactionColor faction, int64_t score) {
    Dress(*this, *_ui.theme, faction);
    SetText(Format("{0:N0}", score));
}

void FactionName::Show(Faction::FactionColor faction) {
    // The bool picks Label's own Show, which the using declaration keeps visible next to this one.
    Show(faction != Faction::UNSET_FACTION);
    Dress(*this, *_ui.theme, faction);
    SetText(Scope().Get<PlatformAPI::LocalizationManager>().GetTeamNameByColor(faction));
}

}  // namespace Orvex
