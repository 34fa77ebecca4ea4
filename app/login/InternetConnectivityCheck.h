#pragma once

#include <set>

#include "app/safety/WarningUi.h"

namespace Engine {
class Device;
}

namespace Orvex {

struct MimeoActionStatusSignal;
class VersionCheckService;

// Looks after the connection while the player is in the world, and warns as long as the server is out of
// reach.
class InternetConnectivityCheck : public Service {
public:
    bool HasInternet() const { return !_internetConnectionWarning; }

    void OnCreate() override;

private:
    void OnStatus(const MimeoActionStatusSignal& signal);
    Task<> Test();
    void Restore();

    Inject<Device> _device;
    Inject<VersionCheckService> _versionCheckService;
    Inject<WarningUi::Factory> _warnings;
    Ref<WarningUi> _internetConnectionWarning;
    Task<> _test;
    int _failedInternetChecks = 0;
    std::set<std::string> _failedRPCs;
};

}  // namespace Orvex
