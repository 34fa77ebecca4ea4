/*
 * Judges from failed calls whether the connection is lost, and keeps a warning up until the server
 * answers again. OnStatus counts the failures and starts Test, which repeats the version check and
 * raises the warning. Restore takes the warning down and clears the counts, and HasInternet only
 * asks whether the warning stands.
 */
#include "app/login/InternetConnectivityCheck.h"

#include "app/login/VersionCheckService.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "rpc/RpcSignals.h"

namespace Orvex {

void InternetConnectivityCheck::OnCreate() { On(&InternetConnectivityCheck::OnStatus); }

void InternetConnectivityCheck::OnStatus(const MimeoActionStatusSignal& signal) {
    constexpr int MIN_NUM_FAILED_TOTAL_CALLS = 3;
    constexpr size_t MIN_NUM_UNIQUE_FAILED_RPCS = 2;
    if (signal.Type != StatusType::InternetServices) return;
    if (signal.Success) {
        if (_internetConnectionWarning) Log::Warning("InternetServices restored");
        // Stopped first, or a test still under way could raise a new warning after Restore.
        _test.Stop();
        return Restore();
    }
    Log::Warning("InternetServices lost");
    ++_failedInternetChecks;
    _failedRPCs.insert(signal.Label);
    // Calls A, A are not enough, but A, B are, and so are A, A, A.
    const bool isSure = _failedInternetChecks >= MIN_NUM_FAILED_TOTAL_CALLS ||
                        _failedRPCs.size() >= MIN_NUM_UNIQUE_FAILED_RPCS;
    if (_test.Running()) return;
    // Without any network a single failure is enough to start the test.
    if (_device->NetworkReachability() == Reachability::None || isSure) _test = Test();
}

// The calls may have failed for other reasons. As long as the warning shows, nobody else may make any.
Task<> InternetConnectivityCheck::Test() {
    constexpr double kTimeout = 10, kPause = 3;  // seconds
    while (true) {
        const auto result = co_await _versionCheckService->RunVersionCheck(kTimeout);
        // Any result but WwwFailure counts as a sign of life, even OutOfDate.
        if (result != VersionCheckService::Result::WwwFailure) co_return Restore();
        // True only until the first failed pass has made the warning, so later passes don't make a
        // second one.
        if (HasInternet()) {
            _internetConnectionWarning = _warnings->Create(WarningType::InternetConnection);
            _internetConnectionWarning->HideOk();
        }
        co_await RealSeconds(kPause);
    }
}

void InternetConnectivityCheck::Restore() {
    _failedInternetChecks = 0;
    _failedRPCs.clear();
    if (_internetConnectionWarning) _internetConnectionWarning->Host().Destroy();
    _internetConnectionWarning = nullptr;
}

}  // namespace Orvex
