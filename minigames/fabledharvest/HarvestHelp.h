#pragma once

#include "app/screens/Dialog.h"
#include "app/widgets/Carousel.h"
#include "economy/cards/CardView.h"
#include "minigames/fabledharvest/HarvestClock.h"

namespace Orvex {

class DevCardCollection;
class HearthlightController;

// Tells how Fabled Harvests go, page by page, beginning with what this one brings.
class HarvestHelp : public Dialog {
public:
    Task<> Run(const FabledHarvest::FabledHarvestEventProto& event);

private:
    void Show(int page);

    Slot<Carousel> _pages{this, "pages"};
    Slot<HarvestClock> _time{this, "time"};
    Slot<Row> _marks{this, "marks"};
    Slot<Button> _leftButton{this, "leftButton"}, _rightButton{this, "rightButton"},
        _closeButton{this, "closeButton"};
    Inject<DevCardCollection> _cards;
    Inject<HearthlightController> _hearthlight;
};

// Leads to its page.
class HarvestHelpMark : public Component {
public:
    Slot<Button> button{this, "button"};
    Slot<Panel> dot{this, "dot"};
};

// With a picture, or the card that can be won.
class HarvestHelpPage : public Component {
public:
    void Show(const Card::CardProto* card, const char* picture, const char* text);

private:
    Slot<CardView> _card{this, "card"};
    Slot<Picture> _picture{this, "picture"};
    Slot<Label> _text{this, "text"};
};

}  // namespace Orvex
