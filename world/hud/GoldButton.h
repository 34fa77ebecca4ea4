#pragma once

#include "engine/ui/Control.h"

namespace Orvex {

class PlayerInventoryUpdate;

// Something for gold. It says the price, and looks it when the player has less.
class GoldButton : public Button {
public:
    void SetAmount(int amount);
    int Amount() const { return _amount; }
    bool HasEnough() const;

    void OnCreate() override;

private:
    void Refresh();

    Inject<PlayerInventoryUpdate> _inventory;
    int _amount = 0;
};

// Leads to the rankings and their map, from any screen.
class OpenMapButton : public Button {
public:
    bool FireGoBack = false;  // leaves that screen first
    void OnCreate() override;
};

}  // namespace Orvex
