#pragma once

#include "app/screens/Screen.h"

namespace Orvex {

// The last thing to be seen: what was said makes way, and a land rises into view behind the farewell.
class FinalScreen : public Screen {
public:
    void OnCreate() override;

private:
    Task<> Scroll();

    Slot<Element> _background{this, "background"};
    Slot<Label> _before{this, "before"}, _after{this, "after"};
    Slot<Picture> _picture{this, "picture"}, _land{this, "land"};
    Slot<Button> _scrollButton{this, "scrollButton"}, _closeButton{this, "closeButton"};
};

}  // namespace Orvex
