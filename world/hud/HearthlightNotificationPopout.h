#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class HearthlightController;

// Something has happened in the social app: the map tells of it, and leads there.
struct HearthlightNews {
    std::string Message, InitialRoute;
};

// A round button that opens to a line of text, closes again and ends itself. A tap leads to what it tells of.
class HearthlightNotificationPopout : public Component {
public:
    void Show(const HearthlightNews& news);
    void OnCreate() override;

private:
    Task<> PlayNotificationAnimation();

    Slot<CanvasGroup> _group{this, "group"};
    Slot<Button> _hearthlightButton{this, "hearthlightButton"};
    Slot<Label> _notificationText{this, "notificationText"};
    Inject<HearthlightController> _hearthlight;
    std::string _initialRoute;
};

}  // namespace Orvex
