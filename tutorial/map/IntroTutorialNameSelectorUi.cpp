/*
 * Asks for a nickname until one is saved. Each round of Run goes from the input through a check on
 * the device and a confirmation to the server, and a failure or a change of mind leads back to the
 * input. Warn keeps the error line in step with the latest result.
 */
#include "tutorial/map/IntroTutorialNameSelectorUi.h"

#include "app/localization/LocalizationManager.h"
#include "avatar/creation/NicknameRules.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "services/Choices.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

Task<> IntroTutorialNameSelectorUi::Run() {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    Warn("");
    _inputField->Focus();
    // Each round sets all three panels anew, because the last one may have ended with any of them
    // showing.
    for (bool isSaved = false; !isSaved;) {
        _nameSelectorPanel->Show();
        _confirmModal->Hide();
        _busy->Hide();
        co_await Choice(*_saveButton);
        const std::string name = _inputField->Value();
        if (!ValidName(name)) continue;
        _txtConfirmName->SetText(texts.Format("Confirm that you want to be known as \"{0}\" in-game.", name));
        _nameSelectorPanel->Hide();
        _confirmModal->Show();
        // The answer is the address of the tapped button. Cancel leaves isSaved false, and the
        // loop starts over.
        const Button* answer = co_await Choice(*_confirmSaveButton, *_confirmCancelButton);
        if (answer == &*_confirmSaveButton) isSaved = co_await Save(name);
    }
}

void IntroTutorialNameSelectorUi::Warn(const char* text) {
    _txtError->SetTextKey(text);
    // An empty text hides the line, so a valid name also clears the last warning.
    _txtError->Show(*text);
}

bool IntroTutorialNameSelectorUi::ValidName(const std::string& name) {
    std::string warning = NicknameWarning(name, "", "", true);
    // Replaces whatever the general rules said about an empty name.
    if (name.empty()) warning = "Please enter a name.";
    // As the server marks names that can't stay.
    if (name.starts_with("(") || name.starts_with("InvNm")) warning = "Nickname is invalid, try again.";
    Warn(warning.c_str());
    return warning.empty();
}

Task<bool> IntroTutorialNameSelectorUi::Save(std::string name) {
    using Reply = Rpc::SetPlayerNicknameResponseProto;
    _confirmModal->Hide();
    _busy->Show();
    // Holds its own copy of the name, so it doesn't lean on this function's variable.
    const auto send = [&players = *_playerApi, name] { return players.ChangeNickname(name); };
    const auto reply = co_await _choices->Send("name", send);
    // Fetches the player anew before Run can end, so that what follows finds the new name.
    if (reply.Success()) co_await _playerApi->GetPlayer(true);
    if (reply.Success()) co_return true;
    // A reply without a result counts as 0 instead of being read.
    const int result = reply.Result() ? int(reply->result()) : 0;
    Warn(result == Reply::INVALID            ? "This name can't be used. Please try another."
         : result == Reply::TOO_MANY_CHANGES ? "You have changed your name too often. Please wait a while."
                                             : "The name could not be saved. Please try again.");
    co_return false;
}

}  // namespace Orvex
