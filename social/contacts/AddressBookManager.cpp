/*
 * Takes a player from the first question about contacts to the list of people to invite. Run
 * drives it: it asks whether contacts may find the player, has SaveVisibility store the choice,
 * gets leave to read the address book through MayReadContacts, and then opens the list. A failed
 * call or a declined permission ends it early. Questions are left out when the server already
 * knows the tutorial as completed, the caller brought answers or the phone has given leave before.
 */
#include "social/contacts/AddressBookManager.h"

#include "app/screens/UiGenericConfirmation.h"
#include "engine/core/Log.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "social/contacts/AddressBookImport.h"
#include "social/contacts/ManualPermission.h"
#include "social/crossgame/AccountSettingsService.h"
#include "social/crossgame/AppInfoList.h"
#include "social/crossgame/SocialTexts.h"
#include "social/onboarding/OnboardingPages.h"
#include "social/onboarding/OnboardingService.h"

namespace Orvex {

using Corvane::Platform::Protos::SocialSettings;

Task<> AddressBookManager::Run(Scoped& host, Referral referral, std::optional<OnboardingResult> answers) {
    const std::string more = _apps->ThisGame().ContactHelpArticleLink;
    const OnboardingPage visibility{.picture = "eye",
                                    .title = "abi_visibility_title",
                                    .text = "abi_visibility_description",
                                    .note = "abi_visibility_note",
                                    .setting = "abi_visibility_setting",
                                    .link = more};
    const OnboardingPage rationale{.picture = "people",
                                   .title = "abi_permission_title",
                                   .text = "abi_permission_description",
                                   .note = "abi_permission_privacy",
                                   .yes = "abi_permission_accept",
                                   .no = "abi_permission_decline",
                                   .link = more,
                                   .hasSample = true};

    _social->AskAnew();
    const auto completed = co_await _onboarding->GetCompletedTutorials();
    if (!completed) co_return Log::Error(completed.Error());
    const bool isKnown = std::ranges::count(*completed, SocialSettings::ADDRESS_BOOK_DISCOVERABILITY);
    // Both pages are asked in one dialog: the switch on the first gives the visibility, the button
    // on the second the acceptance. After this, a player who isn't known has answers, which the
    // next step relies on when it reads them.
    if (!isKnown && !answers) {
        std::vector<OnboardingPage> pages{visibility, rationale};
        const auto answer = co_await Ask<OnboardingPages>(host, std::move(pages));
        answers = {answer.isSettingOn, answer.isYes};
    }
    // Saved before the acceptance is looked at, so that a player who won't share the address book
    // still keeps the choice about being found.
    if (!isKnown) {
        const bool isSaved = co_await SaveVisibility(answers->IsOptedInToVisibility);
        if (!isSaved) co_return;
    }
    if (answers && !answers->IsOnboardingAccepted) co_return;

    bool mayRead = co_await _phone->HasReadContactPermission();
    // Only a player who completed the tutorial earlier and came without answers gets here unasked,
    // so the rationale is shown alone.
    if (!mayRead && !answers) {
        std::vector<OnboardingPage> pages{rationale};
        const auto answer = co_await Ask<OnboardingPages>(host, std::move(pages));
        if (!answer.isYes) co_return;
    }
    if (!mayRead) mayRead = co_await MayReadContacts(host);
    if (mayRead) co_await Ask<AddressBookImport>(host, std::move(referral));
}

// Known to be told of, and what the player wants, are saved together.
Task<bool> AddressBookManager::SaveVisibility(bool isVisible) {
    AccountSettingsService::Settings changes;
    changes.set_contact_list_consent(ToConsentStatus(isVisible));
    auto completing = _onboarding->CompleteTutorials({SocialSettings::ADDRESS_BOOK_DISCOVERABILITY});
    auto saving = _accountSettings->SetAccountSettings(changes);
    // Both are awaited before either is judged, so one failure doesn't cut the other short. An
    // empty string means the tutorial was recorded.
    const std::string failure = co_await completing;
    const auto reply = co_await saving;
    if (!failure.empty() || !reply || reply->result() != reply->SUCCESS) {
        Log::Error("What contacts may see isn't saved. " + failure + reply.Error());
        co_return false;
    }
    // With visibility declined there is nobody to tell, and the saved choice is success enough.
    if (!isVisible) co_return true;
    const auto told = co_await _social->NotifyContactListFriends(0);
    co_return bool(told);
}

Task<bool> AddressBookManager::MayReadContacts(Scoped& host) {
    const auto result = co_await _phone->RequestPermission();
    // The phone's own question is used up, so the player is led to the settings. Having gone there
    // doesn't prove anything was switched on, hence the second look at the permission.
    if (result == RequestPermissionResult::AlreadyRequested) {
        const bool hasBeenThere = co_await Ask<ManualPermission>(host, PermissionType::READ_CONTACTS);
        if (!hasBeenThere) co_return false;
        const bool mayRead = co_await _phone->HasReadContactPermission();
        co_return mayRead;
    }
    if (result == RequestPermissionResult::Denied) {
        GenericConfirmationSignal message{
            .TitleText = _texts->Text("confirm_decline_permission_title"),
            .DescriptionText = _texts->Text("confirm_decline_permission_message"),
            .PrimaryButtonText = _texts->Text("confirm_decline_permission_close")};
        co_await Ask<UiGenericConfirmation>(host, std::move(message));
    }
    co_return result == RequestPermissionResult::Granted;
}

}  // namespace Orvex
