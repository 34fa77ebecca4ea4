#pragma once

#include "app/screens/ScreenSignals.h"
#include "protocol/Forward.h"
#include "world/hud/SidebarPromotion.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class HelpDeskManager;
class MapMoments;
class OrvexTelemetry;
class PlayerInventoryUpdate;
class ScreenHistoryManager;

inline constexpr ScreenId<int> kLevelUp{"LevelUpView"};  // the level

// What a level brings waits in a letter of its own: that of the level, or of the first one that has any. Null
// once all is taken.
const Inventory::PrivateMessageProto* FindLevelLetter(const PlayerInventoryUpdate& inventory, int level = 0);

// Tells the player of a new level, once they are on the map, if need be in the next game. Whoever puts its
// reward off finds it beside that.
class LevelUpWatch : public SidebarPromotion {
public:
    void OnCreate() override;

private:
    int Level() const;
    void Follow();
    int Pending() const;  // the level that is still to be told of
    void SetPending(int level);
    Task<> TellOfNew();
    Task<> Celebrate(int level);
    Task<> Remind();

    Inject<HelpDeskManager> _helpDesk;
    Inject<MapMoments> _moments;
    Inject<OrvexTelemetry> _telemetry;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _history;
    Inject<StoredSettings> _settings;
    int _level = 0;
};

}  // namespace Orvex
