#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class BoardKit;
class SettlementCouncil;

// Those who lead the settlement look on, the mayor in the middle.
class DicePodium : public Component {
public:
    void OnCreate() override;

private:
    void ShowCouncil();

    Inject<BoardKit> _kit;
    Inject<SettlementCouncil> _council;
};

}  // namespace Orvex
