/*
 * Asks for the player's full name in a SubmitDialog and saves it through AccountSettingsService.
 * AskForFullName itself only prepares the question; the saving happens in question.send, which
 * gets the name that was entered. An empty text from send means saved, other text says what went
 * wrong.
 */
#include "social/crossgame/FullNameInput.h"

#include "protocol/social/Social.pb.h"
#include "social/crossgame/AccountSettingsService.h"
#include "social/crossgame/SocialTexts.h"
#include "social/crossgame/SubmitDialog.h"

namespace Orvex {

Task<std::optional<std::string>> AskForFullName(Scoped& asker, bool inSettings,
                                                std::vector<std::string> contactNames) {
    static constexpr std::string_view kAbout[] = {
        "full_name_input_reference_one_contact", "full_name_input_reference_two_contacts",
        "full_name_input_reference_three_contacts", "full_name_input_reference_multiple_contacts"};
    auto& texts = asker.Scope().Get<SocialTexts>();
    // title, description, yes and no are handed over as keys, while about and placeholder are
    // already looked up here.
    SubmitDialog::Question question{
        .title = "full_name_input_title",
        .description = inSettings ? "name_change_setting_description" : "full_name_input_description",
        .about = texts.FormatNames(kAbout, contactNames),
        .yes = "full_name_input_confirm",
        .no = "corvane_profile_cancel",
        .limit = 50,
        .isName = true,
        .placeholder = texts.Text("full_name_input_placeholder")};
    // The coroutine reads scope from the closure after its await, so the question has to live
    // until a send has ended.
    question.send = [&scope = asker.Scope()](std::string name) -> Task<std::string> {
        Corvane::Platform::Protos::AccountSettingsProto changes;
        changes.set_full_name(name);
        const auto reply = co_await scope.Get<AccountSettingsService>().SetAccountSettings(changes);
        if (reply && reply->result() == reply->SUCCESS) co_return "";
        // No reply at all gets the generic message, as does a failing result other than the
        // inappropriate name.
        const bool isImproper = reply && reply->result() == reply->ERROR_INAPPROPRIATE_NAME;
        co_return scope.Get<SocialTexts>().Text(isImproper ? "inappropriate_receiver_name_error_message"
                                                           : "generic_set_full_name_error_message");
    };
    return Ask<SubmitDialog>(asker, std::move(question));
}

}  // namespace Orvex
