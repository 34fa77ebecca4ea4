#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "social/onboarding/OnboardingPages.h"
#include "social/onboarding/OnboardingService.h"

namespace Orvex {

class SocialTexts;

// What a player is told about one of the features. Texts are keys.
struct FeatureIntroduction : Introduction {
    std::string picture, title, text;
};
std::vector<FeatureIntroduction> AllIntroductions();

// The features that a player hasn't heard of yet. It stays until the server knows that they have.
class InitialOnboarding : public Dialog {
public:
    Task<> Run(bool isFirstOnboarding, std::vector<FeatureIntroduction> shown);

private:
    Slot<Label> _title{this, "title"}, _rollout{this, "rollout"}, _error{this, "error"};
    Slot<Column> _features{this, "features"};
    Slot<Button> _continueButton{this, "continueButton"};
    Inject<OnboardingService> _onboarding;
    Inject<SocialTexts> _texts;
};
// False when there was nothing to show. Minors see less.
Task<Answer<bool>> IntroduceFeatures(Scoped& host, bool isMinor,
                                     std::vector<FeatureIntroduction> all = AllIntroductions());

// The first page tells of it, the second asks.
std::vector<OnboardingPage> OnlineStatusPages();
std::vector<OnboardingPage> OnlineStatusQuestion();
// Whether others may see that the player is here, as the server has it now. The pages come once, the question
// alone as often as it is put.
Task<Answer<std::optional<bool>>> IntroduceOnlineStatus(
    Scoped& host, std::vector<OnboardingPage> pages = OnlineStatusPages());
Task<Answer<bool>> AskForOnlineStatus(Scoped& host,
                                      std::vector<OnboardingPage> pages = OnlineStatusQuestion());

}  // namespace Orvex
