#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Shows what the services log over the whole screen. Asks for a code first if there is one.
class OpenDebugPanel : public Component {
public:
    std::string EntryCode;
    void Open();

    void OnCreate() override;

private:
    void Show();
    Slot<Panel> _question{this, "question"};
    Slot<TextField> _code{this, "code"};
    Slot<Button> _okButton{this, "okButton"};
    Ref<Node> _panel;
};

}  // namespace Orvex
