#pragma once

#include "app/widgets/ListFace.h"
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
    Task<> Delete(InboxItem item);

    Slot<Column> _new{this, "new"}, _archive{this, "archive"};
    Slot<Label> _newTitle{this, "newTitle"}, _noNew{this, "noNew"}, _readTitle{this, "readTitle"};
    Slot<ListFace> _face{this, "face"};  // while there is nothing
    Inject<Inbox> _inbox;
    std::set<std::string> _leaving;  // say that they are deleted
    bool _withLevels = false;
    std::optional<bool> _hasNews;  // whether they came; unknown until then
};

}  // namespace Orvex
