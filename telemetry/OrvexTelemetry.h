#pragma once

#include "engine/core/HandlerList.h"
#include "engine/core/Scoped.h"
#include "runtime/Epoch.h"
#include "telemetry/FirstTimes.h"
#include "telemetry/Shop.h"

namespace Orvex {

using Corvane::Platform::Analytics::Telemetry::ITelemetryRecorder;
using Corvane::Platform::Analytics::Telemetry::Shop;

// The game's way to telemetry. What happened is one line, whether or not the player lets us know of it:
//
//   Inject<OrvexTelemetry> _telemetry;
//   _telemetry->RecordLevel<CollectedDailyRewardTelemetryProto>();
//   _telemetry->Record<AddedFriendTelemetryProto>(
//       [&](auto& event) { event.set_current_friend_count(count); });
//
// The events are in telemetry/Events.h.
class OrvexTelemetry : public Service {
public:
    // 1 until the player's stats have told.
    int32_t PlayerLevel = 1;

    template <class Event, std::invocable<Event&> Fill>
    void Record(Fill&& fill) {
        if (!_recorder || !_recorder->IsEnabled()) return;
        Event event;
        fill(event);
        _recorder->RecordEvent(event);
    }
    // An event that tells the player's level.
    template <class Event>
    void RecordLevel() {
        Record<Event>([&](auto& event) { event.set_current_level(PlayerLevel); });
    }
    // One that tells the time.
    template <class Event>
    void RecordTime() {
        Record<Event>([&](auto& event) { event.set_timestamp(Utils::Epoch::Current()); });
    }
    // One that each player has only once, with the level.
    template <class Event>
    void RecordFirst() {
        bool isFirst = false;
        CompletingStep(kFirstTimeStep<Event>, isFirst);
        if (isFirst) RecordLevel<Event>();
    }
    // Whoever knows the player's tutorial steps completes that one and says whether it is new.
    HandlerList<const std::string&, bool&> CompletingStep;

    // A page of the store; without an id the store as a whole.
    void RecordShopEvent(bool isOpening, const std::string& screenId);
    enum class ShopItemEventType { Enter, Quit, Confirm };
    // An item that is sold for gold.
    void RecordShopItemEvent(const std::string& itemId, int32_t goldPrice, ShopItemEventType eventType,
                             int32_t remainingGoldBalance);

    void OnCreate() override;

private:
    Inject<ITelemetryRecorder> _recorder{Need::Optional};
    Inject<Shop> _shop{Need::Optional};
    bool _hasStarted = false;
};

}  // namespace Orvex
