#pragma once

#include "engine/core/Node.h"
#include "engine/ui/Element.h"
#include "world/effects/Effects.h"

namespace Orvex {

class CommonSkipButton;

// Small victory points: a coin for each flies to the score, beside which the ranking shows for as long.
class MinorVpCollectionVFX : public Component {
public:
    FlightTarget Target{.viewport = {0.5f, 0.9f}};
    Ref<Element> Rankings;

    // Ends when the coins have landed. More can follow meanwhile.
    Task<> Play(int vpCount);

    void OnDestroy() override { EndSkipping(); }

private:
    void EndSkipping();
    void ShowRankings(bool shown);

    Inject<Effects> _effects;
    Ref<CommonSkipButton> _skip;  // while it is offered
    int _flying = 0;
    bool _isRankingsShowing = false;
};

}  // namespace Orvex
