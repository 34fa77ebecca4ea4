#include "app/screens/Screen.h"
#include "progression/almanac/AlmanacDisplayUi.h"
#include "protocol/player/Card.pb.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

// What there is to be found, and what the player has found of it.
class AlmanacUiController : public Screen {
    void OnCreate() override {
        OnTap(_closeButton, &AlmanacUiController::GoBack);
        _cards->Selected.Add(*this, [this](const Card::CardProto& card) { Open(kAlmanacCard, {card.id()}); });
    }
    void OnOpen() override { _cards->ShowAll(); }

    Slot<Button> _closeButton{this, "closeButton"};
    Slot<AlmanacDisplayUi> _cards{this, "cards"};
};
static const ShownBy<AlmanacUiController> kRow{kAlmanac, {.title = "Almanac", .icon = "almanac"}};

}  // namespace Orvex
