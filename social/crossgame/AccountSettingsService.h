#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/social/SocialApi.h"

namespace Corvane::Platform::Protos {
enum SocialSettings_ConsentStatus : int;
}

namespace Orvex {

using ConsentStatus = Corvane::Platform::Protos::SocialSettings_ConsentStatus;
bool HasOptedIn(ConsentStatus consent, bool valueIfUnset);
ConsentStatus ToConsentStatus(std::optional<bool> isOptedIn);

// What the player shows others, in all of the maker's games, and the name by which they invite people.
class AccountSettingsService : public Service {
public:
    using Settings = Corvane::Platform::Protos::AccountSettingsProto;
    AccountSettingsService();
    ~AccountSettingsService() override;

    Task<Answer<Settings>> GetAccountSettings();
    // Changes what isn't empty there. The reply may be a refusal.
    Task<AnswerTo<SocialAction::SET_ACCOUNT_SETTINGS>> SetAccountSettings(Settings changes);
    // What the server has told or agreed to; null until then.
    const Settings* CachedAccountSettings() const { return _known.get(); }

private:
    Inject<SocialApi> _social;
    std::unique_ptr<Settings> _known;
};

}  // namespace Orvex
