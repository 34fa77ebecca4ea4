#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/social/Answer.h"
#include "social/crossgame/ClientSettings.h"

namespace Corvane::Platform::Protos {
class PlayerSettingsProto;
enum SocialSettings_TutorialType : int;
}  // namespace Corvane::Platform::Protos

namespace Orvex {

class SocialApi;
using TutorialType = Corvane::Platform::Protos::SocialSettings_TutorialType;

// Something that players are told of once.
struct Introduction {
    TutorialType type;
    SocialFeature feature;  // without which it is pointless
    bool isForMinors = true;
};
// Those that a player hasn't seen, and whether they have seen none yet.
struct OnboardingStatus {
    bool IsFirstOnboarding = true;
    std::vector<Introduction> ToShow;
};

// What players have been introduced to, in all of the maker's games.
class OnboardingService : public Service {
public:
    Task<Answer<std::vector<TutorialType>>> GetCompletedTutorials();
    // Adds them to those of before; ends with nothing, or with why it failed.
    Task<std::string> CompleteTutorials(std::vector<TutorialType> types);

    // Whether all features are there and one of these is new to the player.
    Task<Answer<bool>> ShowOnboarding(std::vector<SocialFeature> features, std::vector<TutorialType> types);
    Task<Answer<OnboardingStatus>> WidgetsToShow(std::vector<Introduction> all, bool isMinor);

private:
    using Settings = Corvane::Platform::Protos::PlayerSettingsProto;
    Task<Answer<Settings>> GetPlayerSettings();

    Inject<ClientSettingsService> _clientSettings;
    Inject<SocialApi> _social;
    bool _isSaving = false;
};

}  // namespace Orvex
