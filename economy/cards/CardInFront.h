#pragma once

#include "economy/cards/LiftedCard.h"

namespace Orvex {

class CardApi;
class TurningModel;

// What a showcase does with the card in its middle: the first one grows out of what the player has tapped,
// and goes back there; and whatever it builds is seen from all sides.
class CardInFront : public Component {
public:
    // While that is still in sight.
    void RememberEntry();
    Task<> Grow(CardView& card, const char* sound);
    void Shrink(CardView& card, float seconds, const char* sound);

    // `id`: of the card that the view shows; empty when it is no card.
    void Turn(CardView& view, const std::string& id);

private:
    Rect _entry;         // on the screen
    std::string _grown;  // the card that came out of it
    std::optional<LiftedCard> _lifted;
    void StopTurning();
    Ref<CardView> _turning;
    Ref<TurningModel> _model;
    std::string _shown, _picture;  // what it shows, and how while it stands still
    Inject<BuildingMappings> _buildings;
    Inject<MonumentMappings> _monuments{"MonumentIcons"};
    Inject<CardApi> _cards;
    Inject<IPlayerApi> _playerApi;
    Inject<SoundManager> _sound;
};

}  // namespace Orvex
