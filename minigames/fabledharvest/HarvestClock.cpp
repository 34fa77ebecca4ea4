/*
 * Points the timer at an event's end once the event has begun and at its start before that; the
 * choice is made anew at each call.
 */
#include "minigames/fabledharvest/HarvestClock.h"

#include "protocol/minigames/FabledHarvest.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/minigames/FabledHarvest.h"

namespace Orvex {

void HarvestClock::Follow(const FabledHarvest::FabledHarvestEventProto& event) {
    if (HasEventStarted(event, Utils::Epoch::CurrentLong()))
        SetTimerExpiration(EventEndTime(event, _gameMaster->FabledHarvestProperties()), true);
    else
        SetTimerExpiration(event.start_time_s());
}

}  // namespace Orvex
