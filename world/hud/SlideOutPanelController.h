#pragma once

#include "app/screens/Screen.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class HelpDeskManager;

// The side menu of the map: the ways that are needed now and then. They fly in one after the other.
class SlideOutPanelController : public Screen {
public:
    void OnCreate() override;

private:
    Button& AddEntry(const char* icon, const char* title, std::function<void()> action);
    Task<> FlyIn();

    Slot<Column> _nodes{this, "nodes"};
    Slot<Button> _closeButton{this, "closeButton"}, _getSupportButton{this, "getSupportButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HelpDeskManager> _helpDesk;
    std::vector<Ref<Button>> _entries;
};

}  // namespace Orvex
