#pragma once

#include "protocol/Forward.h"
#include "world/hud/Toaster.h"

namespace Orvex {

struct FlightOrders;

// New tiles have grown. It stays, with its confetti, until the player closes it.
class ToasterGrowComplete : public Component {
public:
    HandlerList<> Closed;  // by the player

    // So many more plots of that resource; `confetti` are the orders of the rain that it ends.
    void ShowToast(Resource::ResourceType resource, int diceNumber, int plots,
                   std::shared_ptr<FlightOrders> confetti);

    void OnCreate() override;
    void OnDisable() override { EndConfetti(); }

private:
    void EndConfetti();

    Slot<Toaster> _toast{this, "toast"};
    Slot<Button> _closeButton{this, "closeButton"};
    std::shared_ptr<FlightOrders> _confetti;
};

}  // namespace Orvex
