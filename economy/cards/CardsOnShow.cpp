/*
 * Puts a row of cards before the player for as long as a ShownCards lives. Its constructor adds a
 * canvas of its own under the root and lets CardsOnShow fill it; its destructor removes the canvas
 * with all cards.
 */
#include "economy/cards/CardsOnShow.h"

#include "economy/cards/CardView.h"
#include "services/inventory/CardApi.h"

namespace Orvex {

void CardsOnShow::Show(std::initializer_list<const char*> ids) {
    constexpr float kWidth = 300, kApart = 0.05f;
    float delay = 0;
    for (const char* id : ids) {
        const Card::CardProto* card = _catalogue->GetCardProtoById(id);
        // An unknown id is left out and takes no delay, so the others still pop up 0.05 seconds
        // apart: at 0, 0.05, 0.1.
        if (!card) continue;
        auto& view = _cards->Host().Create<CardView>();
        view.Show(*card);
        view.Host().AsRect()->SetWidth(kWidth);
        view.Host().SetLocalScale(glm::vec3(0.8f));
        Scale(view.Host(), glm::vec3(1), 0.35f).SetEase(Ease::OutBack).SetDelay(delay);
        delay += kApart;
    }
}

ShownCards::ShownCards(Node& anywhere, std::initializer_list<const char*> ids) {
    constexpr int kBelowTheGuide = 90;
    _canvas = anywhere.Root().AddChild("ShownCards");
    _canvas->Add<Canvas>().SetOrder(kBelowTheGuide);
    _canvas->Add<CardsOnShow>().Show(ids);
}

}  // namespace Orvex
