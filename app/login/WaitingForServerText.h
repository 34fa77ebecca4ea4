#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Says that the server has not answered yet, with dots that pass by.
class WaitingForServerText : public Label {
public:
    void Failed(std::string msg);
    void Reset();

    void OnStart() override { Reset(); }

private:
    Task<> Wait();
    Task<> _waiting;
};

}  // namespace Orvex
