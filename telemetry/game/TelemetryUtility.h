#pragma once

#include "engine/core/HandlerList.h"
#include "engine/core/Scoped.h"
#include "protocol/Forward.h"

namespace Orvex {

class OrvexTelemetry;

// How the player is doing. No folder knows all of it.
struct PlayerState {
    std::string Faction, Nickname;
    int32_t Level = 0;
    float NextLevelProgress = 0;  // from 0 to 1
    bool OnboardingComplete = false;
    int32_t Gold = 0, TotemTokens = 0, TradeBoxes = 0;
    std::string BuildableBuilding;  // a title
    bool HasMinigameCards = false, CanCraftBuilding = false, CanUnlockBuilding = false;
    bool CanCollectDailyReward = false, HasCompletedQuests = false;
    bool HasPersonalTotem = false, HasSentTrade = false;
    bool ResourceCardsFull = false, DevCardsFull = false, HasExceededDailyGoldEarning = false;

    struct Friends {
        int32_t Count = 0;
        std::optional<bool> HasUnopenedGift = {};
    };
    std::optional<Friends> KnownFriends = {};
};

// Telemetry leaves out zeros and empty texts, and so do those who read it: what is known never looks like
// that.
Ledgerline::Proto::UserAttributesProto AttributesOf(const PlayerState& player);

// Records how the player is doing, at most every 7 seconds, and the moments when something is full.
class TelemetryUtility : public Service {
public:
    // Asked whenever the attributes are recorded; each fills in what it knows:
    //   _attributes->Asked.Add(*this, [this](PlayerState& player) { player.Gold = _balances.gold(); });
    HandlerList<PlayerState&> Asked;

    // Nothing is recorded before all four have been called. Without friends when nobody knows them.
    void OnFriendListUpdated(std::optional<PlayerState::Friends> friends);
    const std::optional<PlayerState::Friends>& KnownFriends() const { return _friends; }
    void OnPlayerStatsUpdated(int32_t level);
    void OnCurrencyUpdated();
    void OnInventoryUpdated();

    void ForceRecordAttributes() { Record(Ask()); }
    // One of each, for whoever looks after the receiving end.
    void TestRecordEvents();

private:
    PlayerState Ask();
    void Record(const PlayerState& player);
    void RecordAttributesAndEvents();

    Inject<OrvexTelemetry> _telemetry;
    std::optional<PlayerState::Friends> _friends;
    bool _friendsReady = false, _statsReady = false, _currenciesReady = false, _inventoryReady = false;
    bool _firstUpdate = true;
    double _nextUpdateTime = 0;  // game time
    bool _resourceCardsFull = false, _devCardsFull = false, _goldExceeded = false;
};

}  // namespace Orvex
