#pragma once

#include "social/contacts/CrossGameSocialService.h"

namespace Orvex {

class AccountSettingsService;
class AppInfoList;
class OnboardingService;
class SocialTexts;

struct OnboardingResult {
    bool IsOptedInToVisibility = false, IsOnboardingAccepted = false;
};

// Leads from the first question to the list of contacts, or to the end of it at any step.
class AddressBookManager : public Service {
public:
    // Whoever has asked these questions already passes on the answers.
    Task<> Run(Scoped& host, Referral referral, std::optional<OnboardingResult> answers = {});

private:
    Task<bool> SaveVisibility(bool isVisible);
    Task<bool> MayReadContacts(Scoped& host);

    Inject<AccountSettingsService> _accountSettings;
    Inject<AppInfoList> _apps;
    Inject<CrossGameSocialService> _social;
    Inject<NativeRequestService> _phone;
    Inject<OnboardingService> _onboarding;
    Inject<SocialTexts> _texts;
};

}  // namespace Orvex
