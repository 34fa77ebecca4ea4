#pragma once

#include "protocol/Forward.h"

namespace Orvex {

// The tutorial step that is completed by what such an event tells of.
template <class Event>
extern const char* const kFirstTimeStep;

#define FIRST_TIME(Event, step) \
    template <>                 \
    inline constexpr const char* kFirstTimeStep<Ledgerline::Proto::Event##TelemetryProto> = step;
FIRST_TIME(DiscoverFirstSettlement, "FIRST_SETTLEMENT_DISCOVERED")
FIRST_TIME(DiscoverFirstResource, "FIRST_RESOURCE_CENTER_DISCOVERED")
FIRST_TIME(TappedFirstShrub, "FIRST_SHRUB_TAP")
FIRST_TIME(FirstParkPlay, "FIRST_PARK_PLAY_TILE")
FIRST_TIME(PlayedFirstMiniGame, "FIRST_MINIGAME_PLAYED_START")
FIRST_TIME(CompletedFirstQuest, "FIRST_COLLECTED_QUEST_REWARD")
FIRST_TIME(BuiltFirstBuilding, "FIRST_BUILDING_CONTRIBUTION")
#undef FIRST_TIME

}  // namespace Orvex
