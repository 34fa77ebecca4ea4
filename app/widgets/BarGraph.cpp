/*
 * Turns faction scores into bar heights, numbers, a mark for the leader and medals.
 * RefreshLeaderBoards and ShowCounting both go through Fill, which also ends the locked state; the
 * first fades the bars in, the second shows them at once. DisplayLockedResult fades them out and
 * leaves their values alone.
 */
#include "app/widgets/BarGraph.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

// 12,345 becomes 12.3 in the localized pattern for thousands. Negative scores pass both tests and
// are written out in full.
std::string BarGraph::Abbreviated(int64_t value) const {
    if (value > 999999) return _texts->Format("{0}M", Format("{0:N1}", double(value) * 1e-6));
    if (value > 999) return _texts->Format("{0}k", Format("{0:N1}", double(value) * 1e-3));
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
    // Starting at 0 makes an empty map, or one without a positive score, count as no points yet.
    int64_t highest = 0;
    for (const auto& [faction, score] : factionScores) highest = std::max(highest, score);
    // Changed scores fade in from nothing, while unchanged ones go on from the alpha they have.
    // Bars start at -1, so a first score of 0 counts as a change.
    if (Fill(factionScores, highest)) _bars->SetAlpha(0);
    FadeTo(1);
}

void BarGraph::ShowCounting(const std::map<std::string, int64_t>& reached, int64_t highest) {
    // A fade still running would go on changing the alpha set next.
    _fade.Kill();
    _bars->SetAlpha(1);
    Fill(reached, highest, true);
}

bool BarGraph::Fill(const std::map<std::string, int64_t>& factionScores, int64_t highest, bool inFull) {
    bool changed = false;
    for (auto [faction, bar] : {std::pair("RED", &_red), {"BLUE", &_blue}, {"YELLOW", &_yellow}}) {
        const auto found = factionScores.find(faction);
        // A faction missing from the map counts as 0.
        const int64_t value = found == factionScores.end() ? 0 : found->second;
        changed |= std::exchange(bar->value, value) != value;
        bar->score->SetText(highest < 1 ? "" : inFull ? Format("{0:N0}", value) : Abbreviated(value));
        // Equal leaders all get the mark. While counting, it appears once a bar reaches the final
        // highest score.
        bar->bar->SetIcon(highest >= 1 && value == highest ? "vp" : "");
        // Half the highest score gives 28 + 0.5 * 292 = 174 with the default heights. Negative
        // scores are held at the lowest height.
        const float fill = highest < 1 ? 0 : float(std::max<int64_t>(value, 0)) / float(highest);
        bar->bar->Transform().SetHeight(glm::mix(MinHeight, MaxHeight, fill));
    }
    ShowPlaces(highest);
    _lockedState->Show(_locked = false);
    return changed;
}

// Nobody has one before the first point, nor while they are counted.
void BarGraph::ShowPlaces(int64_t highest) {
    static constexpr const char* kMedals[] = {"gold", "silver", "bronze"};
    std::array bars{&_red, &_blue, &_yellow};
    std::ranges::stable_sort(bars, std::greater(), &Bar::value);
    // During the count the top bar is still below the highest score, which keeps the medals
    // hidden.
    const bool isKnown = highest >= 1 && bars[0]->value == highest;
    for (size_t i = 0, place = 0; i < bars.size(); ++i) {
        // The place moves on only when a score is lower than the one that set it, so 10, 10, 5
        // gives gold, gold, bronze.
        if (bars[i]->value < bars[place]->value) place = i;
        bars[i]->place->SetColor(Ui::In(Scope()).theme->FindColor(kMedals[place]).value_or(kWhite));
        bars[i]->place->SetAlpha(isKnown ? 1 : 0);
    }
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
