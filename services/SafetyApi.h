#pragma once

#include <span>

#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"

namespace Orvex {

using Corvane::Platform::Actions::PlatformWarningType;

// The player's standing, safety notices, and the terms they have accepted.
class SafetyApi : public BasePlatformApi {
public:
    using WarningsResponse = ResponseTo<PlatformClientAction::GET_OUTSTANDING_WARNINGS>;

    // Warnings of the account. Whoever has them acknowledged clears the last reply.
    WarningsResponse GetOutstandingWarnings();
    WarningsResponse LastOutstandingWarningsResponse;

    ResponseTo<PlatformClientAction::ACKNOWLEDGE_WARNINGS> AcknowledgeOutstandingWarnings(
        std::span<const PlatformWarningType> warningTypes);
    ResponseTo<Method::WARNING_DISMISSED> ReportDismissedSafetyWarning(Safety::WarningType warningType);
    // Records the versions that the player has just accepted; the reply tells all that they ever did.
    ResponseTo<Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE> GetOrUpdateTermsOfService(
        const std::string& tosVersion = {}, const std::string& chatVersion = {},
        const std::string& privacyVersion = {});
};

}  // namespace Orvex
