/*
 * Moves and scales the frame of a card relative to its parent, so that the zero pose is its own
 * place, and returns it there on destruction.
 */
#include "economy/cards/LiftedCard.h"

namespace Orvex {

LiftedCard::LiftedCard(CardView& card) : _card(*card.frame), _front(*card.frame, 9) {
    _card->Host().GetOrAdd<CanvasGroup>().SetIgnoresParents(true);  // while its screen comes and goes
}
LiftedCard::~LiftedCard() {
    if (!_card) return;
    _card->Host().Get<CanvasGroup>()->SetIgnoresParents(false);
    Put({});
}

LiftedCard::Pose LiftedCard::Over(const Rect& screen) const {
    const RectTransform& home = *_card->Host().Parent()->AsRect();
    const Rect at = home.WorldArea();
    // Turns screen lengths into the parent's units: 200 units shown 100 wide give 2. For the size
    // the tighter side decides: an area of 180 by 300 over 100 by 150 gives 1.8, not 2.
    const float unit = home.Width() / std::max(at.width, 1.f);
    return {(screen.Center() - at.Center()) * unit,
            std::min(screen.width / std::max(at.width, 1.f), screen.height / std::max(at.height, 1.f))};
}

void LiftedCard::Put(const Pose& pose) const {
    _card->Transform().SetAnchoredPosition(pose.place);
    _card->Host().SetLocalScale(glm::vec3(pose.size));
}

Tween LiftedCard::MoveTo(const Pose& pose, float seconds, Ease ease) const {
    MoveAnchored(*_card, pose.place, seconds).SetEase(ease);
    return Scale(_card->Host(), glm::vec3(pose.size), seconds).SetEase(ease);
}

}  // namespace Orvex
