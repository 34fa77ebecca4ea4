#pragma once

#include "app/screens/Screen.h"
#include "avatar/AvatarSignals.h"

namespace Orvex {

class Choices;
class InventoryApi;
class NewGame;
class PlayerApi;

// The player chooses a nickname. For newcomers there is one field, and no way back without a name.
class NameSelector : public ScreenFor<Choosing> {
public:
    void OnCreate() override;
    void OnOpen(const Choosing& when) override;
    void OnBackKey() override;

private:
    Task<> Save();
    void ShowWarning(const std::string& text);

    Slot<TextField> _inputField{this, "inputField"}, _confirmInputField{this, "confirmInputField"};
    Slot<Label> _warning{this, "warning"};
    Slot<Button> _saveButton{this, "saveButton"}, _cancelButton{this, "cancelButton"};
    Inject<Choices> _choices;
    Inject<PlayerApi> _playerApi;
    Inject<InventoryApi> _inventoryApi;
    Inject<NewGame> _newGame;
    std::string _initialName;
    bool _tutorial = false;
};

}  // namespace Orvex
