#pragma once

#include "economy/cards/CardView.h"
#include "guide/InFront.h"

namespace Orvex {

// A card in front of all others, wherever it moves, as long as this lives. Then it is back in its place.
class [[nodiscard]] LiftedCard {
public:
    explicit LiftedCard(CardView& card);
    LiftedCard(const LiftedCard&) = delete;
    ~LiftedCard();

    struct Pose {
        glm::vec2 place{0};  // from its own
        float size = 1;
    };
    // In the middle of that area, as large as fits into it.
    Pose Over(const Rect& screen) const;
    void Put(const Pose& pose) const;
    Tween MoveTo(const Pose& pose, float seconds, Ease ease) const;

private:
    Ref<Button> _card;
    const InFront _front;
};

}  // namespace Orvex
