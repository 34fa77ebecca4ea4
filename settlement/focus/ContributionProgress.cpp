/*
 * Draws a progress bar with level, icon and the player's own contributions. The setters are
 * independent of each other, but each SetProgress also starts the glow anew.
 */
#include "settlement/focus/ContributionProgress.h"

#include "economy/Goods.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

void ContributionProgress::OnCreate() {
    _playerName->SetText(_playerApi->Player().nickname());
    _glow->Hide();
}

void ContributionProgress::SetLevel(int level) { _level->SetText(NumberText(level)); }

void ContributionProgress::SetContributions(int amount) {
    _player->Element::Show(amount >= 0);
    _contributions->SetText(NumberText(amount));
}

void ContributionProgress::SetProgress(float ratio) {
    // Squeezes 0 to 1 into 0.1 to 1: a ratio of 0 fills 0.1, 0.5 fills 0.55 and 1 fills 1. Nothing
    // is clamped here.
    _fill->SetValue(ratio * 0.9f + 0.1f);
    // Without this, the Hide at the end of an earlier run would cut off the new glow.
    _shine.Kill();
    _glow->Show();
    _glow->SetAlpha(0);
    _shine = Sequence(*this)
                 .Interval(0.1f)
                 .Append(Fade(*_glow, 1, 0.2f))
                 .Interval(1.1f)
                 .Append(Fade(*_glow, 0, 1))
                 .Call([this] { _glow->Hide(); })
                 .Run();
}

void ContributionProgress::SetIcon(const Building::BuildingProto* building) {
    _icon->Show(building);
    if (!building) return;
    const auto look = _buildings->find(building->id());
    // A building without a look or sprite leaves the picture as it was last set, though shown.
    if (look != _buildings->end() && !look->second.RenderedSprite.empty())
        _icon->SetIcon(look->second.RenderedSprite);
}
void ContributionProgress::SetIcon(std::string_view sprite) {
    _icon->Show();
    _icon->SetIcon(sprite);
}

}  // namespace Orvex
