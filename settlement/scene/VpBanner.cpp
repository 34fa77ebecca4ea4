/*
 * Shows the victory points of three factions, a label for each, as the settlement's model has
 * them. Enter lets the scores drop in; Leave fades them out and destroys the node, so nothing may
 * use the banner afterwards.
 */
#include "settlement/scene/VpBanner.h"

#include "engine/ui/Tweens.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "settlement/board/SettlementModel.h"

namespace Orvex {

Label* VpBanner::ScoreOf(Faction::FactionColor faction) const {
    switch (faction) {
        case Faction::RED:
            return &*_red;
        case Faction::BLUE:
            return &*_blue;
        case Faction::YELLOW:
            return &*_yellow;
        default:
            return nullptr;
    }
}

void VpBanner::UpdateScores() {
    for (const Faction::FactionColor faction : {Faction::RED, Faction::BLUE, Faction::YELLOW})
        ScoreOf(faction)->SetText(std::to_string(_model->VictoryPoints(faction)));
}
void VpBanner::IncrementScore(Faction::FactionColor faction) {
    // Counts on from the text shown, which must be a number. The next UpdateScores replaces it
    // with the model's score.
    if (Label* score = ScoreOf(faction)) score->SetText(std::to_string(std::stoll(score->Text()) + 1));
}

void VpBanner::Enter(Faction::FactionColor faction, int64_t score) {
    constexpr float kBelowTitle = 184, kAbove = 200, kSeconds = 0.5f;
    UpdateScores();
    // Comes after UpdateScores, which would otherwise overwrite the given score.
    if (Label* own = ScoreOf(faction)) own->SetText(std::to_string(score));
    Host().AsRect()->Place("top");
    Host().AsRect()->SetAnchoredPosition({0, -kBelowTitle});
    _scores->SetAlpha(0);
    Fade(*_scores, 1, kSeconds);
    const glm::vec2 place = _scores->Transform().AnchoredPosition();
    // Starts 200 above its place and slides back to it while it fades in.
    _scores->Transform().SetAnchoredPosition(place + glm::vec2(0, kAbove));
    MoveAnchored(*_scores, place, kSeconds).SetEase(Ease::OutCubic);
}
Task<> VpBanner::Leave() {
    co_await Fade(*_scores, 0, 0.5f);
    Host().Destroy();
}

}  // namespace Orvex
