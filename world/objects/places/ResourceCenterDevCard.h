#pragma once

#include "economy/cards/CardView.h"
#include "engine/core/Task.h"

namespace Orvex {

class CardApi;
class Effects;
class IBottomLockupController;
class ModuleSpawner;

// A card that was won in a resource center lies face down until the player taps it. Then it turns over and
// goes into the bag.
class ResourceCenterDevCard : public Component {
public:
    // By its id. Ends when it is in the bag.
    Task<> Collect(std::string id);

private:
    Slot<Element> _place{this, "place"};
    Slot<CardView> _card{this, "card"};
    Inject<CardApi> _cards;
    Inject<Effects> _effects;
    Inject<IBottomLockupController> _hud;
    Inject<ModuleSpawner> _modules;
};

}  // namespace Orvex
