/*
 * Fetches and changes the account settings and keeps a copy in _known. Only a successful fetch
 * creates that copy; later changes are merged into it once the server has agreed.
 */
#include "social/crossgame/AccountSettingsService.h"

#include "protocol/social/Social.pb.h"

namespace Orvex {

using Corvane::Platform::Protos::SocialSettings;

bool HasOptedIn(ConsentStatus consent, bool valueIfUnset) {
    // A clear answer wins; valueIfUnset decides only when consent is neither OPT_IN nor OPT_OUT.
    return consent == SocialSettings::OPT_IN || (consent != SocialSettings::OPT_OUT && valueIfUnset);
}
ConsentStatus ToConsentStatus(std::optional<bool> isOptedIn) {
    return !isOptedIn   ? SocialSettings::UNKNOWN
           : *isOptedIn ? SocialSettings::OPT_IN
                        : SocialSettings::OPT_OUT;
}

AccountSettingsService::AccountSettingsService() = default;
AccountSettingsService::~AccountSettingsService() = default;

Task<Answer<AccountSettingsService::Settings>> AccountSettingsService::GetAccountSettings() {
    const auto reply = co_await _social->GetAccountSettings();
    if (!reply) co_return reply.Why();
    if (reply->result() != reply->SUCCESS) co_return Failure{"Failed to get account settings."};
    _known = std::make_unique<Settings>(reply->settings());
    co_return *_known;
}

Task<AnswerTo<SocialAction::SET_ACCOUNT_SETTINGS>> AccountSettingsService::SetAccountSettings(
    Settings changes) {
    auto reply = co_await _social->SetAccountSettings(changes);
    if (reply && reply->result() == reply->SUCCESS) {
        // Without a fetched copy nothing is kept, since the changes alone would pass for the full
        // settings.
        if (_known) _known->MergeFrom(changes);
        // Comes after the merge, so listeners already find the new value in the cache.
        if (changes.online_status_consent()) Fire(ConsentStatusChanged{});
    }
    co_return reply;
}

}  // namespace Orvex
