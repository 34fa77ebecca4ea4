#pragma once

#include "engine/ui/Graphic.h"
#include "protocol/Forward.h"

namespace Orvex {

// The points of one faction, in its colour and with its animal.
class FactionScore : public Label {
public:
    void Show(Faction::FactionColor faction, int64_t score);
    using Label::Show;
};

// Who they are; hidden for none.
class FactionName : public Label {
public:
    void Show(Faction::FactionColor faction);
    using Label::Show;
};

}  // namespace Orvex
