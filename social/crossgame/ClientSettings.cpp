/*
 * Turns the server's feature flag reply into ClientSettings and keeps the last good one for the
 * service. GetClientSettings asks the server and stores the result in _known; AreFeaturesEnabled
 * answers from that copy and asks only when there is none or the caller insists. A failed request
 * leaves _known as it was.
 */
#include "social/crossgame/ClientSettings.h"

#include "engine/core/Log.h"
#include "protocol/social/SocialV2.pb.h"
#include "services/social/SocialApi.h"
#include "social/crossgame/SocialTexts.h"

namespace Orvex {

ClientSettings::ClientSettings(const Corvane::Platform::Protos::GetClientFeatureFlagsResponse& reply) {
    const auto& features = reply.feature_flags().cross_game_social_settings();
    const auto& all = reply.global_settings().cross_game_social_settings();
    AppLink = features.app_link();
    IsCodeNameSettingEnabled = all.corvane_profile_codename_opt_out_enabled();
    for (const int feature : features.disabled_features()) {
        // An unrecognized number is logged but still kept in the list.
        DisabledFeatures.push_back(SocialFeature(feature));
        if (EnumName(SocialFeature(feature)).empty())
            Log::Error("Unrecognized feature type enum returned from the server " + std::to_string(feature));
    }
    const auto& excluded = all.disabled_outgoing_game_invite_app_key();
    ExcludedOutgoingInviteAppKeys.assign(excluded.begin(), excluded.end());
    UnreleasedAppKeys.assign(all.unreleased_app_key().begin(), all.unreleased_app_key().end());
    // Zero or less, which is also what an unset number reads as, keeps the default: a page size of
    // 0 stays 20, while 50 replaces it.
    const auto take = [](auto& value, auto told) {
        if (told > 0) value = told;
    };
    take(ContactListSyncPageSize, all.contact_list_sync_page_size());
    take(MaxConcurrentRpcs, all.contact_list_concurrent_rpc_size());
    take(ContactListSyncInterval, all.contact_list_sync_interval_ms());
}

Task<Answer<ClientSettings>> ClientSettingsService::GetClientSettings() {
    const auto reply = co_await _social->GetFeatureFlags(_locale->CountryCode());
    if (!reply) co_return reply.Why();
    _known.emplace(*reply);
    co_return *_known;
}

Task<Answer<bool>> ClientSettingsService::AreFeaturesEnabled(std::vector<SocialFeature> features,
                                                             bool forceRefresh) {
    if (!_known || forceRefresh) {
        const auto settings = co_await GetClientSettings();
        if (!settings) co_return settings.Why();
    }
    // With no features asked for this is true, and one disabled feature is enough for false.
    co_return std::ranges::all_of(features,
                                  [this](SocialFeature feature) { return _known->Allows(feature); });
}

}  // namespace Orvex
