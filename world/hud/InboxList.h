#pragma once

#include "app/widgets/SwipeButton.h"
#include "engine/ui/Widgets.h"
#include "world/hud/Inbox.h"

namespace Orvex {

// A letter or a post in a list. One that is done can be swiped aside and deleted.
class InboxRow : public Component {
public:
    void Show(const InboxItem& item, const Letter& letter);
    Slot<SwipeButton> openButton{this, "openButton"};
    Slot<Button> deleteButton{this, "deleteButton"};
};

// What is new, and below it what the player is done with.
class InboxList : public Component {
public:
    HandlerList<const std::string&> Selected;  // its id
    // Those about a new level too.
    void ShowLevels() { _withLevels = true; }
    void Refresh();

    void OnCreate() override;
    void OnEnable() override;

private:
    void Fill(Column& list, const std::vector<InboxItem>& items);
    Task<> Load();

    Slot<Column> _new{this, "new"}, _archive{this, "archive"};
    Slot<Label> _noNew{this, "noNew"}, _readTitle{this, "readTitle"};
    Inject<Inbox> _inbox;
    bool _withLevels = false;
};

}  // namespace Orvex
