/*
 * Runs the page where a nickname is entered. OnOpen fills the fields and notes whether the player
 * is a newcomer. Save checks the input with NicknameWarning, then sends a changed name through
 * Choices or hands an unchanged one to NewGame. Either way success fires NicknameSavedSignal and
 * goes back, while a failure keeps the page open.
 */
#include "avatar/creation/NameSelector.h"

#include "avatar/NewGame.h"
#include "avatar/creation/NicknameRules.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "services/Choices.h"
#include "services/inventory/InventoryApi.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static const ShownBy<NameSelector> kRow{kNameSelector,
                                        {.behind = Behind::Screen, .title = "Name", .icon = "person"}};

void NameSelector::OnCreate() {
    OnTap(_saveButton, &NameSelector::Save);
    OnTap(_cancelButton, &NameSelector::GoBack);
}

void NameSelector::OnOpen(const Choosing& when) {
    _tutorial = when == Choosing::FirstTime;
    _inventoryApi->AddPlayerCompletedTutorialStep("INTRO_TUTORIAL_NAME_START");
    _initialName = _playerApi->Player().nickname();
    // Without a nickname of the player's own the field starts empty, yet _initialName keeps
    // whatever the record holds for the comparison in Save.
    _inputField->SetValue(_playerApi->HasNickname() ? _initialName : "");
    _inputField->Focus();
    _confirmInputField->Show(!_tutorial);
    _cancelButton->Show(!_tutorial);
    ShowWarning("");
}

void NameSelector::OnBackKey() {
    if (!_tutorial) GoBack();
}

void NameSelector::ShowWarning(const std::string& text) {
    _warning->SetTextKey(text);
    _warning->Show(!text.empty());
}

Task<> NameSelector::Save() {
    const std::string name = _inputField->Value();
    const std::string warning = NicknameWarning(name, _confirmInputField->Value(), _initialName, _tutorial);
    ShowWarning(warning);
    if (!warning.empty()) co_return;
    // Only newcomers get here with an unchanged name; for others NicknameWarning has already
    // refused it.
    if (name == _initialName) {
        _newGame->SaveName(name);
    } else {
        _saveButton->SetInteractable(false);
        _cancelButton->SetInteractable(false);
        // Also when this page is gone by then.
        const auto send = [&players = *_playerApi, name]() -> Task<ResponseTo<Method::SET_PLAYER_NICKNAME>> {
            // Works on its captures alone, the API by reference and the name by copy, and so
            // doesn't need the page.
            const auto reply = co_await players.ChangeNickname(name);
            if (reply.Success()) co_await players.GetPlayer();
            co_return reply;
        };
        const auto reply = co_await _choices->Send("name", send);
        // Comes before the check for success, so that the buttons work again after a failure too.
        _saveButton->SetInteractable(true);
        _cancelButton->SetInteractable(true);
        if (!reply.Success()) {
            using Reply = Rpc::SetPlayerNicknameResponseProto;
            // Without a result there is no verdict on the name, so no warning is set here.
            if (reply.Result())
                ShowWarning(reply->result() == Reply::INVALID
                                ? "This nickname is invalid, please choose another."
                            : reply->result() == Reply::TOO_MANY_CHANGES
                                ? "Your nickname has been changed too many times."
                                : "This nickname is unavailable, please try another.");
            co_return;
        }
        // A further Save on this page then compares with the name just accepted.
        _initialName = name;
    }
    Fire(NicknameSavedSignal{});
    GoBack();
}

}  // namespace Orvex
