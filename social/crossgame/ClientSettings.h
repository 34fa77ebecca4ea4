#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/social/Answer.h"

namespace Corvane::Platform::Protos {
class GetClientFeatureFlagsResponse;
enum SocialClientFeatures_CrossGameSocialClientSettingsProto_FeatureType : int;
enum SocialClientFeatures_CrossGameSocialClientSettingsProto_AppLinkType : int;
}  // namespace Corvane::Platform::Protos

namespace Orvex {

class LocaleService;
class SocialApi;
using SocialFeature =
    Corvane::Platform::Protos::SocialClientFeatures_CrossGameSocialClientSettingsProto_FeatureType;
using AppLinkType =
    Corvane::Platform::Protos::SocialClientFeatures_CrossGameSocialClientSettingsProto_AppLinkType;

// What the social service lets players of this country see, and how it wants their contacts.
struct ClientSettings {
    ClientSettings() = default;
    explicit ClientSettings(const Corvane::Platform::Protos::GetClientFeatureFlagsResponse& reply);
    bool Allows(SocialFeature feature) const { return !std::ranges::count(DisabledFeatures, feature); }

    AppLinkType AppLink{};  // where other games lead
    bool IsCodeNameSettingEnabled = false;
    std::vector<SocialFeature> DisabledFeatures;
    std::vector<std::string> ExcludedOutgoingInviteAppKeys, UnreleasedAppKeys;
    int ContactListSyncPageSize = 20, MaxConcurrentRpcs = 10;
    int64_t ContactListSyncInterval = 1728000000;  // milliseconds
};

class ClientSettingsService : public Service {
public:
    // Asks the server each time.
    Task<Answer<ClientSettings>> GetClientSettings();
    // The last that came.
    const std::optional<ClientSettings>& CachedClientSettings() const { return _known; }
    Task<Answer<bool>> AreFeaturesEnabled(std::vector<SocialFeature> features, bool forceRefresh = false);

private:
    Inject<LocaleService> _locale;
    Inject<SocialApi> _social;
    std::optional<ClientSettings> _known;
};

}  // namespace Orvex
