#pragma once

#include "economy/cards/CardTakers.h"
#include "engine/core/Node.h"
#include "rpc/gamemaster/KnownIds.h"
#include "world/objects/MapEntity.h"

// Time for a first lesson about something on the map. Whoever teaches listens, and then goes on with that
// thing; without a teacher the player just uses it, and knows it from then on.
namespace Orvex {

class FogOfWarPoi;
class MapPickup;

// How the server calls the first harvest of a resource center and the first shrub, for those who know the old
// story.
inline constexpr const char *kFirstHarvest = "RC_TUTORIAL", *kFirstShrub = "SHRUB_ENCOUNTERED";
inline const std::vector<std::string> kFirstHarvestQuests = {Known::Quests.FirstResourceCenter,
                                                             Known::Quests.FirstSettlement};

// The player goes to a first resource center, which still lies under fog, or opens it.
struct FogTutorialDue {
    Ref<FogOfWarPoi> Fog;
};
struct HarvestTutorialDue {
    MapEntity Center;
};
struct ShrubTutorialDue {
    Ref<MapPickup> Shrub;  // none when a quest begins with the lesson
};
struct ParkTutorialDue {
    Ref<Node> Tile;
};
struct TotemTutorialDue {};  // in totem mode

}  // namespace Orvex
