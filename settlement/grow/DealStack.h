#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class ResourceCardUi;

// Deals the player's pile of one resource: card after card leaves it, grows, turns and fades on its way, and
// the pile has one less. Stands with the pile's ResourceCardUi or above it.
class DealStack : public Component {
public:
    // What a card gains on its way, and the degrees that it turns by.
    glm::vec3 maxScale{2, 2, 2}, eulerOffset{0, 0, 180};

    struct Deal {
        glm::vec2 to{0};  // in the pile's own space
        float seconds = 1;
        int cards = -1;    // below 0: as many as the pile's price
        int inStack = -1;  // below 0: as many as it shows
        Ease ease = Ease::Linear;
        bool inSequence = false;  // one after the other; else together, each a little later
        bool fadesOut = true;
    };
    Tween DealStackTo(const Deal& deal);
    // The pile stands there again and follows the player's balance.
    void Reset();

    int GetCost() const;
    int GetCardCount() const;

    void OnCreate() override;

private:
    void DealCard(Sequence& sequence, const Deal& deal, const Picture& card, float seconds, int order);
    Picture& CloneCard(const Picture& card);
    void DecreaseStack();

    Ref<ResourceCardUi> _resourceCardUi;
    std::array<Ref<Picture>, 3> _pile;  // from the middle one down, the top one last
    std::vector<Ref<Node>> _temporaryCards;
    Tween _dealing;
};

}  // namespace Orvex
