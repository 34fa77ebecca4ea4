#pragma once

#include <map>
#include <string>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class HearthlightController;
class InventoryManager;
class OrvexPushNotifications;
class ScreenHistoryManager;
class SocialApi;

// A friend waits for the player at a Fabled Harvest. Whoever shows the invitation takes the marks back.
struct FabledHarvestInviteData {
    bool IsReady = false;                        // it is known when that begins
    bool ForceOpenFromPushNotification = false;  // the player comes from a push message
    std::string POI_ID, GAME_ID, SENDER_ID;
    int64_t StartTime = 0;
};

// Turns push messages and the notifications of the social service into what the player sees in the game. Both
// come from outside: what can't be read is passed over.
class PushNotificationGetter : public Service {
public:
    FabledHarvestInviteData LatestFabledHarvestInviteData;

    // What has arrived since the last time.
    void GetNotifications();

    void OnCreate() override;
    void OnPause(bool paused) override;

private:
    using Values = std::map<std::string, std::string>;
    Task<> Poll();
    Task<> GetInbox();
    Task<> GetFabledHarvestStartTime();
    void TakeInvitation(const Values& values);

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<HearthlightController> _hearthlight;
    Inject<InventoryManager> _inventoryManager;
    Inject<OrvexPushNotifications> _push;
    Inject<ScreenHistoryManager> _screens;
    Inject<SocialApi> _social;
    int64_t _lastMentionMs = 0;
    std::string _invitedTo;  // the last game whose invitation was ready
};

}  // namespace Orvex
