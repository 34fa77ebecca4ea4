/*
 * Sends the player's safety and terms requests, one RPC per method, with the arguments copied into
 * the request by a small filler. The reply with outstanding warnings is also kept in
 * LastOutstandingWarningsResponse, and acknowledging or dismissing leaves that field as it is.
 */
#include "services/SafetyApi.h"

#include "protocol/platform/Warnings.pb.h"
#include "protocol/player/PlayerRpc.pb.h"

namespace Orvex {

SafetyApi::WarningsResponse SafetyApi::GetOutstandingWarnings() {
    // The stored reply changes when the answer arrives, not when the call is made, so until then
    // readers still see the previous one.
    return Call<PlatformClientAction::GET_OUTSTANDING_WARNINGS>().Then(
        *this,
        [](SafetyApi& self, const auto& response) { self.LastOutstandingWarningsResponse = response; });
}

ResponseTo<PlatformClientAction::ACKNOWLEDGE_WARNINGS> SafetyApi::AcknowledgeOutstandingWarnings(
    std::span<const PlatformWarningType> warningTypes) {
    // Types go out in the order given, duplicates included.
    return Call<PlatformClientAction::ACKNOWLEDGE_WARNINGS>(
        [&](auto& request) { request.mutable_warning()->Add(warningTypes.begin(), warningTypes.end()); });
}

ResponseTo<Method::WARNING_DISMISSED> SafetyApi::ReportDismissedSafetyWarning(
    Safety::WarningType warningType) {
    return Call<Method::WARNING_DISMISSED>([&](auto& request) { request.set_type(warningType); });
}

ResponseTo<Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE> SafetyApi::GetOrUpdateTermsOfService(
    const std::string& tosVersion, const std::string& chatVersion, const std::string& privacyVersion) {
    return Call<Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE>([&](auto& request) {
        request.set_terms_of_service_version(tosVersion);
        request.set_chat_terms_of_service_version(chatVersion);
        request.set_privacy_policy_version(privacyVersion);
    });
}

}  // namespace Orvex
