#pragma once

#include "app/screens/TabController.h"

namespace Orvex {

// Something to choose: a picture, marked while it is chosen, and with a coin while it is still for sale.
class CharacterCreationContent : public Component {
public:
    Slot<Button> itemButton{this, "itemButton"};
    Slot<Picture> picture{this, "picture"};

    void SetSelected(bool selected) { itemButton->SetStyle(selected ? "item picked" : "item"); }
    bool Premium() const { return _premium->Host().Active(); }
    void SetPremium(bool premium) { _premium->Show(premium); }

private:
    Slot<Picture> _premium{this, "premium"};
};

// What there is to choose for one part of the body.
class CharacterCreationTabUI : public TabUI {
public:
    HandlerList<int> Chosen;

    // `draw(picture, index)` for each.
    void Fill(int count, const std::function<void(Picture&, int)>& draw);
    // Only one is selected; `isPremium(index)` tells which are still for sale.
    void Mark(int selected, const std::function<bool(int)>& isPremium);
    // Chooses one that the player has.
    void RandomItem();

private:
    Slot<Grid> _cells{this, "cells"};
    int _count = 0;
};

class CharacterCreationTabController : public TabController {
public:
    HandlerList<> TabChange, Scrolled;

    void ToggleTab(int index) override;
    void OnScrollDrag() override;
};

}  // namespace Orvex
