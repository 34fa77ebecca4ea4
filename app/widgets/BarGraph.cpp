#include "app/widgets/BarGraph.h"

#include "app/widgets/FactionVisuals.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

static std::string Abbreviated(int64_t value) {
    if (value > 999999) return Format("{0:N1}m", double(value) * 1e-6);
    if (value > 999) return Format("{0:N1}k", double(value) * 1e-3);
    return Format("{0:N0}", value);
}

void BarGraph::OnCreate() {
    const Theme& theme = *Ui::In(Scope()).theme;
    _red.bar->SetFill(UI::FactionColors::Get(theme, Faction::RED));
    _blue.bar->SetFill(UI::FactionColors::Get(theme, Faction::BLUE));
    _yellow.bar->SetFill(UI::FactionColors::Get(theme, Faction::YELLOW));
    _lockedState->Show(_locked);
}

void BarGraph::RefreshLeaderBoards(const std::map<std::string, int64_t>& factionScores) {
    const std::pair<const char*, Bar*> bars[] = {{"RED", &_red}, {"BLUE", &_blue}, {"YELLOW", &_yellow}};
    const auto score = [&](const char* faction) {
        const auto found = factionScores.find(faction);
        return found == factionScores.end() ? int64_t(0) : found->second;
    };
    int64_t highest = 0;
    for (auto [faction, bar] : bars) highest = std::max(highest, score(faction));

    bool changed = false;
    for (auto [faction, bar] : bars) {
        const int64_t value = score(faction);
        changed |= std::exchange(bar->value, value) != value;
        bar->score->SetText(Abbreviated(value));
        bar->leader->SetAlpha(highest >= 1 && value == highest ? 1 : 0);
        const float fill = highest < 1 ? 0 : float(std::max<int64_t>(value, 0)) / float(highest);
        bar->bar->Transform().SetSize(
            {bar->bar->Transform().Area().width, glm::mix(MinHeight, MaxHeight, fill)});
    }
    _lockedState->Show(_locked = false);
    if (changed) _bars->SetAlpha(0);
    FadeTo(1);
}

void BarGraph::DisplayLockedResult() {
    _lockedState->Show(_locked = true);
    FadeTo(0);
}

void BarGraph::FadeTo(float alpha) {
    _fade.Kill();
    _fade = Fade(*_bars, alpha, 0.33f);
}

}  // namespace Orvex
