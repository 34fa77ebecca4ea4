#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

class BoardKit;

// A tile's number on a screen, from 1 to 12, or what BoardKit::Number shows in place of one.
class ChitUi : public Picture {
public:
    const char* Kind() const override { return "chit"; }
    // Others show the nearest that there is.
    void SetValue(int value);
    int Value() const { return _value; }

    void OnCreate() override { SetValue(_value); }

private:
    Inject<BoardKit> _kit;
    int _value = 0;
};

}  // namespace Orvex
