/*
 * Fills the number of the strike into the cheat notice and has the server confirm the
 * acknowledgement before the notice closes. Both steps read the last response about outstanding
 * warnings that SafetyApi holds; a failed request leaves the notice open for another try.
 */
#include "app/safety/WarningUiCheatAck.h"

#include "engine/device/Device.h"
#include "engine/ui/Tweens.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/platform/Warnings.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/text/ReplaceText.h"
#include "services/SafetyApi.h"

namespace Orvex {

static std::vector<PlatformWarningType> Outstanding(const SafetyApi* safety) {
    std::vector<PlatformWarningType> types;
    if (safety && safety->LastOutstandingWarningsResponse.Success())
        for (const auto& warning : safety->LastOutstandingWarningsResponse->outstanding_warning())
            types.push_back(warning.type());
    return types;
}

std::string_view WarningUiCheatAck::StrikeSentence() const {
    int level = 0;
    // The highest strike counts: types 1 and 2 together give level 2, the second strike. Types
    // above STRIKE3 are skipped, as they could index past the sentences; with none left, level 0
    // gives the general sentence.
    for (const auto type : Outstanding(_safetyApi.Get()))
        if (type <= Corvane::Platform::Actions::PLATFORM_WARNING_STRIKE3) level = std::max(level, int(type));
    constexpr std::string_view kSentences[] = {
        "This is a strike against your account.", "This is the first strike against your account.",
        "This is the second strike against your account.", "This is the third strike against your account."};
    return kSentences[level];
}

void WarningUiCheatAck::OnCreate() {
    WarningUi::OnCreate();
    // The base class has just set this text, so its OnCreate must run first.
    std::string text = _warningText->TextKey();
    Utils::ReplaceAll(text, "[STRIKE]", StrikeSentence());
    _warningText->SetTextKey(std::move(text));
    _progress->Hide();
    _error->SetAlpha(0);
    _moreInfoButton->Clicked.Add(*this, [this] {
        Scope().Get<Device>().OpenUrl(_gmt->PrivacyProperties().outstanding_warning_url());
    });
}

Task<> WarningUiCheatAck::Acknowledge() {
    _okButton->SetInteractable(false);
    _okButton->Hide();
    _progress->Show();
    const auto types = Outstanding(_safetyApi.Get());
    const auto reply = co_await _safetyApi->AcknowledgeOutstandingWarnings(types);
    if (reply.Success()) {
        // Cleared before Accept, so handlers of OkSelected don't find the old warnings.
        _safetyApi->LastOutstandingWarningsResponse = {};
        Accept();
        co_return;
    }
    // On failure the button returns at once, while the error stays for 4.5 seconds and then fades
    // over 1.5.
    _okButton->SetInteractable(true);
    _okButton->Show();
    _progress->Hide();
    _error->SetAlpha(1);
    co_await Seconds(4.5);
    Fade(*_error, 0, 1.5f);
}

}  // namespace Orvex
