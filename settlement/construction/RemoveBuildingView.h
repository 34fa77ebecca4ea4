/*
 * A screen opened for one plot, whose index it keeps from OnOpen() until the player confirms the
 * removal.
 */
#pragma once

#include "app/screens/Screen.h"
#include "settlement/board/Hex.h"

namespace Orvex {

class BuildingCardSuggestionList;
class CardView;
class SettlementActions;

// Asks whether a building shall go. Its card comes back.
class RemoveBuildingView : public ScreenFor<HexVertIndex> {
public:
    void OnCreate() override;
    void OnOpen(const HexVertIndex& plot) override;
    // Goes through Leave() like the close button, so the key can't close the screen during a
    // running action either.
    void OnBackKey() override { Leave(); }

private:
    Task<> Remove();
    void Leave();

    Slot<Panel> _panel{this, "panel"}, _refund{this, "refund"};
    Slot<CardView> _card{this, "card"};
    Slot<Button> _closeButton{this, "closeButton"}, _removeCardButton{this, "removeCardButton"};
    Inject<BuildingCardSuggestionList> _list;
    Inject<SettlementActions> _actions;
    HexVertIndex _plot;
};

}  // namespace Orvex
