/*
 * Tells players about social features they haven't heard of, and asks whether others may see them
 * online. IntroduceFeatures and IntroduceOnlineStatus both ask OnboardingService what is new
 * before they open a dialog, and mark it as completed only after the player has been through it.
 * Failures travel back as answers, except in InitialOnboarding, which shows them and lets the
 * player try again.
 */
#include "social/onboarding/Onboarding.h"

#include "engine/core/Log.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialClientFeatures.pb.h"
#include "social/crossgame/AccountSettingsService.h"
#include "social/crossgame/SocialRow.h"
#include "social/crossgame/SocialTexts.h"

namespace Orvex {

using Corvane::Platform::Protos::SocialSettings;
using Features = Corvane::Platform::Protos::SocialClientFeatures::CrossGameSocialClientSettingsProto;

// --- Features

std::vector<FeatureIntroduction> AllIntroductions() {
    // The inner braces fill the Introduction part: type, feature and whether it is for minors. The
    // false in the last entry makes WidgetsToShow leave it out for minors.
    return {{{SocialSettings::PROFILE, Features::CORVANE_PROFILE},
             "person",
             "onboarding_profile_title",
             "onboarding_profile_description"},
            {{SocialSettings::CROSS_GAME_FRIEND_LIST, Features::CROSS_GAME_FRIEND_LIST},
             "people",
             "onboarding_friends_title",
             "onboarding_friends_description"},
            {{SocialSettings::ADDRESS_BOOK_IMPORT, Features::ADDRESS_BOOK_IMPORT, false},
             "addFriend",
             "onboarding_import_title",
             "onboarding_import_description"}};
}

Task<> InitialOnboarding::Run(bool isFirstOnboarding, std::vector<FeatureIntroduction> shown) {
    _title->SetTextKey(isFirstOnboarding ? "initial_onboarding_title" : "updates_onboarding_title");
    _rollout->Show(!isFirstOnboarding);
    _error->Hide();
    _features->Show<SocialRow>(shown.size(), [&](SocialRow& row, size_t i) {
        row.Show(shown[i].picture, _texts->Text(shown[i].title), _texts->Text(shown[i].text));
    });
    std::vector<TutorialType> types;
    // Just the features on show are marked as completed. One that was left out, such as for a
    // minor, can still be introduced later.
    for (const FeatureIntroduction& one : shown) types.push_back(one.type);
    for (;;) {
        co_await Choice(*_continueButton);
        // Keeps a second tap from counting while the save is under way; a failure enables the
        // button again.
        _continueButton->SetInteractable(false);
        const std::string failure = co_await _onboarding->CompleteTutorials(types);
        // The one way out of the loop: the dialog ends when the save has succeeded.
        if (failure.empty()) co_return;
        Log::Error(failure);
        _error->Show();
        _continueButton->SetInteractable(true);
    }
}

Task<Answer<bool>> IntroduceFeatures(Scoped& host, bool isMinor, std::vector<FeatureIntroduction> all) {
    // Copies just the Introduction part of each entry, which is all that the service needs.
    // Pictures and texts remain in all.
    std::vector<Introduction> known(all.begin(), all.end());
    const auto status = co_await host.Scope().Get<OnboardingService>().WidgetsToShow(known, isMinor);
    if (!status) co_return status.Why();
    // Filters the full entries by type instead of using ToShow itself, which has no pictures or
    // texts. This also keeps their order.
    std::erase_if(all, [&](const FeatureIntroduction& one) {
        return !std::ranges::count(status->ToShow, one.type, &Introduction::type);
    });
    if (all.empty()) {
        Log::Warning("All onboarding items in info completed or unsupported.");
        co_return false;
    }
    co_await Ask<InitialOnboarding>(host, status->IsFirstOnboarding, std::move(all));
    co_return true;
}

// --- The online status

std::vector<OnboardingPage> OnlineStatusPages() {
    return {{.picture = "people", .title = "online_overview_title", .text = "online_overview_description"},
            {.picture = "eye",
             .title = "online_toggle_title",
             .text = "online_toggle_description",
             .note = "online_toggle_privacy",
             .yes = "online_toggle_confirm",
             .no = "online_toggle_decline"}};
}

// Takes the last of the full pages, so the question reads the same in both cases. As a lone page
// it is also the last one, and its first tap is the answer.
std::vector<OnboardingPage> OnlineStatusQuestion() { return {OnlineStatusPages().back()}; }

Task<Answer<bool>> AskForOnlineStatus(Scoped& host, std::vector<OnboardingPage> pages) {
    const auto answer = co_await Ask<OnboardingPages>(host, std::move(pages));
    AccountSettingsService::Settings changes;
    // A no is sent to the server just like a yes, and the caller gets either only after the server
    // has accepted it.
    changes.set_online_status_consent(ToConsentStatus(answer.isYes));
    auto reply = co_await host.Scope().Get<AccountSettingsService>().SetAccountSettings(changes);
    const auto saved = Accepted(std::move(reply), "Failed to set consent status with result ");
    if (!saved) co_return saved.Why();
    co_return answer.isYes;
}

// Has three outcomes: a failure, an empty optional when there was nothing to show, or the player's
// answer. The host is used again after each wait and must outlive the task.
Task<Answer<std::optional<bool>>> IntroduceOnlineStatus(Scoped& host, std::vector<OnboardingPage> pages) {
    static const std::vector<TutorialType> kTypes{SocialSettings::ONLINE_STATUS_OVERVIEW,
                                                  SocialSettings::ONLINE_STATUS_TOGGLE};
    auto& onboarding = host.Scope().Get<OnboardingService>();
    const std::vector<SocialFeature> needed{Features::ONLINE_STATUS};
    // One missing type is enough: a player who has completed the overview but not the toggle gets
    // all the pages again.
    const auto isNew = co_await onboarding.ShowOnboarding(needed, kTypes);
    if (!isNew) co_return isNew.Why();
    if (!*isNew) {
        Log::Warning("All onboarding items in info completed or unsupported");
        co_return std::optional<bool>();
    }
    const auto isSeen = co_await AskForOnlineStatus(host, std::move(pages));
    if (!isSeen) co_return isSeen.Why();
    // Comes after the consent is saved. If that save fails, the types stay open and the pages can
    // come again; if this one fails, the consent is already stored.
    const std::string failure = co_await onboarding.CompleteTutorials(kTypes);
    if (!failure.empty()) co_return Failure{failure};
    co_return std::optional<bool>(*isSeen);
}

}  // namespace Orvex
