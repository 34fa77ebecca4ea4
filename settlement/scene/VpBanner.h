#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class SettlementModel;

// The victory points of the factions that share the open settlement.
class VpBanner : public Component {
public:
    void UpdateScores();
    // One more, before the server tells of it.
    void IncrementScore(Faction::FactionColor faction);
    // Null for none of the three.
    Label* ScoreOf(Faction::FactionColor faction) const;

    // For a while before everything else: the scores drop in, and later fade away for good. Points of that
    // faction are still to come.
    void Enter(Faction::FactionColor faction, int64_t score);
    Task<> Leave();

private:
    Slot<CanvasGroup> _scores{this, "scores"};
    Slot<Label> _red{this, "red"}, _blue{this, "blue"}, _yellow{this, "yellow"};
    Inject<SettlementModel> _model;
};

}  // namespace Orvex
