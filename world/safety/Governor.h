#pragma once

#include "engine/core/Scoped.h"
#include "world/safety/GovernorBuffer.h"

namespace Orvex {

struct CheatStatusChange;

// Watches how fast the player travels, and tells when it is too fast to play.
class Governor : public Service {
public:
    void OnCreate() override;

    bool Snoozing() const { return _snoozing; }
    bool Driving() const { return _driving; }
    bool ServerOverspeed() const { return _serverOverspeed; }
    bool Overspeed1() const { return _overspeed1; }
    bool Overspeed2() const { return _overspeed2; }
    bool Overspeed3() const { return _overspeed3; }

    void Clear();
    // To the log and the clipboard.
    void DumpLocations();
    // What the plugin tells the server beside each call.
    void SetDebugInfo(const LatLng& place);
    void ClearDebugInfo();

private:
    void OnPlayerPosition(const PlayerPositionUpdated& signal);
    void OnCheatStatus(const CheatStatusChange& signal);
    void Snooze();
    void CheckSpeedLimits();
    template <class Begin, class End>
    void Set(bool& flag, bool value) {
        if (flag == value) return;
        if (!value)
            Fire(End{});
        else if (!_snoozing)
            Fire(Begin{});
        flag = value;
    }
    void SetLevels(bool low, bool middle, bool high);

    GovernorBuffer _samples;
    bool _snoozing = false, _driving = false, _serverOverspeed = false;
    bool _overspeed1 = false, _overspeed2 = false, _overspeed3 = false;
};

}  // namespace Orvex
