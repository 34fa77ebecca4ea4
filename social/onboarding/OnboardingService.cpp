/*
 * Reads and extends the list of tutorials a player has completed, which is part of their settings
 * on the server, and decides from it what is still to be shown. Decisions combine that list with
 * the client settings, which say whether a feature is allowed. Nothing is cached, so each question
 * fetches both anew.
 */
#include "social/onboarding/OnboardingService.h"

#include "engine/core/FrameLoop.h"
#include "protocol/social/Social.pb.h"
#include "services/social/SocialApi.h"

namespace Orvex {

Task<Answer<OnboardingService::Settings>> OnboardingService::GetPlayerSettings() {
    auto answer = co_await _social->GetPlayerSettings();
    const auto reply = Accepted(std::move(answer), "Failed to get player settings with result: ");
    if (!reply) co_return reply.Why();
    co_return reply->settings();
}

Task<Answer<std::vector<TutorialType>>> OnboardingService::GetCompletedTutorials() {
    const auto settings = co_await GetPlayerSettings();
    if (!settings) co_return settings.Why();
    std::vector<TutorialType> types;
    for (const int type : settings->completed_tutorials()) types.push_back(TutorialType(type));
    co_return types;
}

// The server keeps the list as a whole: one change waits for the other.
Task<std::string> OnboardingService::CompleteTutorials(std::vector<TutorialType> types) {
    if (types.empty()) co_return "";
    co_await Until([this] { return !_isSaving; });
    // Set with no wait after the check above, so that no other call can slip in between reading
    // and saving and have its additions overwritten.
    _isSaving = true;
    std::string failure;
    const auto known = co_await GetPlayerSettings();
    if (known) {
        Settings settings = *known;
        for (const TutorialType type : types)
            if (!std::ranges::count(settings.completed_tutorials(), int(type)))
                settings.add_completed_tutorials(type);
        // Saves only if something was added. With two known types, one of them and a new one make
        // three and are sent; a known one alone leaves two, and no save is needed.
        if (settings.completed_tutorials_size() > known->completed_tutorials_size()) {
            auto saved = co_await _social->SavePlayerSettings(settings);
            failure = Accepted(std::move(saved), "Failed to save player settings with result: ").Error();
        }
    } else {
        failure = known.Error();
    }
    // Reached after success and failure alike. An early return above it would leave later calls
    // waiting forever.
    _isSaving = false;
    co_return failure;
}

Task<Answer<bool>> OnboardingService::ShowOnboarding(std::vector<SocialFeature> features,
                                                     std::vector<TutorialType> types) {
    auto askingCompleted = GetCompletedTutorials();
    auto askingSettings = _clientSettings->GetClientSettings();
    const auto completed = co_await askingCompleted;
    const auto settings = co_await askingSettings;
    // Either failure is enough. The two texts are joined because one or both may have failed.
    if (!completed || !settings) co_return Failure{completed.Error() + settings.Error()};
    // Without features the first test holds; without types the second fails, and nothing is shown.
    co_return std::ranges::all_of(features, [&](auto feature) { return settings->Allows(feature); }) &&
        std::ranges::any_of(types, [&](auto type) { return !std::ranges::count(*completed, type); });
}

Task<Answer<OnboardingStatus>> OnboardingService::WidgetsToShow(std::vector<Introduction> all, bool isMinor) {
    auto askingCompleted = GetCompletedTutorials();
    auto askingSettings = _clientSettings->GetClientSettings();
    const auto completed = co_await askingCompleted;
    const auto settings = co_await askingSettings;
    if (!completed || !settings) co_return Failure{completed.Error() + settings.Error()};
    OnboardingStatus status;
    for (const Introduction& one : all) {
        // A completed entry ends the first onboarding even if the player is a minor or its feature
        // is no longer allowed. With one of three completed and the others allowed, ToShow has two
        // and IsFirstOnboarding is false.
        if (std::ranges::count(*completed, one.type))
            status.IsFirstOnboarding = false;
        else if ((!isMinor || one.isForMinors) && settings->Allows(one.feature))
            status.ToShow.push_back(one);
    }
    co_return status;
}

}  // namespace Orvex
