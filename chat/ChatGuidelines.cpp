/*
 * Asks the player to accept the chat guidelines and reports how that went. AreAccepted compares
 * the accepted version with the current one and goes through Put when they differ; Put runs the
 * dialog, turns its answer into a signal and returns whether it was "Accept".
 */
#include "chat/ChatGuidelines.h"

#include "engine/device/Device.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/SafetyApi.h"

namespace Orvex {

Task<std::string> AcceptChatGuidelinesUi::Run(bool haveChanged) {
    _newText->Show(!haveChanged);
    _changedText->Show(haveChanged);
    for (;;) {
        const Button* choice = co_await Choice(*_acceptButton, *_linkButton, *_declineButton);
        if (choice == &*_declineButton) co_return std::string("Decline");
        if (choice == &*_acceptButton) break;
        _device->OpenUrl(_gameMaster->ChatGuidelinesUrl());
    }
    // From here on a second acceptance can't be started, and declining is the one tap still waited
    // for.
    _acceptButton->SetInteractable(false);
    const Task<Button*> refusing = Choice(*_declineButton);
    const auto accept = [this] {
        return _safety->GetOrUpdateTermsOfService("", _gameMaster->ChatGuidelinesVersion(), "");
    };
    auto accepting = UntilAnswered(*this, accept);
    co_await Until([&] { return !accepting.Running() || !refusing.Running(); });
    // The player declined before the server answered.
    if (accepting.Running()) co_return std::string("Decline");
    co_return std::string(accepting.Take().Success() ? "Accept" : "Error");
}

Task<bool> ChatGuidelines::AreAccepted() {
    const auto reply = co_await _safety->GetOrUpdateTermsOfService();
    const std::string accepted = reply.Success() ? reply->chat_terms_of_service_version() : "";
    // An empty version doesn't pass, even if both sides are empty.
    if (accepted == _gameMaster->ChatGuidelinesVersion() && !accepted.empty()) co_return true;
    // With "3" accepted and "4" current, the dialog says that the guidelines have changed.
    co_return co_await Put(!accepted.empty());
}

Task<bool> ChatGuidelines::Put(bool haveChanged) {
    const std::string answer = co_await Orvex::Ask<AcceptChatGuidelinesUi>(*this, haveChanged);
    MimeoActionStatusSignal told;
    told.Type = StatusType::ChatTerms;
    // A dialog that ended without an answer counts as declined.
    told.Label = answer.empty() ? "Decline" : answer;
    told.Success = answer == "Accept";
    told.Timestamp = DateTime::Now();
    Fire(told);
    co_return told.Success;
}

}  // namespace Orvex
