/*
 * Dresses a banner in its faction's colours and animates its height when it is selected, its title
 * and caption when it gets the focus. Each tween is kept and killed before the next one starts, so
 * two of them don't pull at the same value.
 */
#include "tutorial/opening/FactionBanner.h"

#include "app/widgets/FactionVisuals.h"
#include "engine/ui/Tweens.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

static constexpr float kHeight = 520, kChosenHeight = 622;

void FactionBanner::Show(Faction::FactionColor faction, const std::string& caption) {
    const Theme& theme = *Ui::In(Scope()).theme;
    button->SetFill(UI::FactionColors::Get(theme, faction));
    const Color text = *theme.FindColor(faction == Faction::YELLOW ? "text" : "onAccent");
    _emblem->SetColor(text);
    _title->SetColor(text);
    _caption->SetColor(text);
    _emblem->SetIcon(UI::FactionColors::Icon(faction));
    _title->SetText(_localization->GetTeamNameByColor(faction));
    _caption->SetTextKey(caption);
    button->Transform().SetHeight(kHeight);
    _caption->SetAlpha(0);
}

void FactionBanner::SetSelected(bool selected) {
    // Ends here if nothing changes. IsSelected() tells the state asked for, not whether the
    // growing is over.
    if (std::exchange(_selected, selected) == selected) return;
    _growing.Kill();
    // Begins at the present height: deselected halfway, at 570, it shrinks from there to 520.
    _growing = Animate(*this, button->Transform().Height(), selected ? kChosenHeight : kHeight, 0.5f,
                       [this](float height) { button->Transform().SetHeight(height); });
}

void FactionBanner::SetFocus(bool focus) {
    _scaling.Kill();
    _scaling = Scale(_title->Host(), glm::vec3(focus ? 1.5f : 1), 0.3f);
    _fading.Kill();
    _fading = Fade(*_caption, focus ? 1 : 0, 0.3f);
}

}  // namespace Orvex
