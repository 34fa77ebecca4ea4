#pragma once

#include "engine/core/Names.h"
#include "engine/render/Mesh.h"
#include "protocol/Forward.h"

// What stands on the map. Range 0 of a mesh has its own colours, range 1 takes those of a faction.
//
// A hexagon is a place, a disc is somebody, and what hangs above the ground is there to be taken.
namespace Orvex::MapModels {

using Resource::ResourceType;

// The tile below a place. In reach it lies on a step and wears a rim of light.
constexpr float kPlaceRadius = 7;  // a totem stands 10 from its middle
constexpr float kTileHeight = 1.5f, kStepHeight = 1.3f;
Mesh Tile(uint32_t top, float radius = kPlaceRadius);
Mesh Step(float radius = kPlaceRadius);
Mesh Rim(float radius = kPlaceRadius);

// A resource center is a heap of pieces. The same pieces fly when the player hits it.
struct Piece {
    glm::vec3 at;
    glm::vec3 turn{0};  // degrees
};
Mesh PieceOf(ResourceType resource);
glm::vec3 PieceSize(ResourceType resource);
std::vector<Piece> HeapOf(ResourceType resource);
Mesh Center(ResourceType resource);
uint32_t GroundOf(ResourceType resource);
// Stands on a place that rests, its face to the south: a quad of that size at that height shows how long.
constexpr float kSignFace = 6, kSignHeight = 6.4f;
Mesh Sign();

Mesh Fog();                 // around what the player hasn't seen yet
Mesh Pin(bool settlement);  // above it
Mesh Lock();                // above what isn't open to the player yet

Mesh Community(int level);  // 1 to 5
Mesh HomeTown();
Mesh Camp();  // of a solo settlement

Mesh Shrub();
Mesh Bundle(ResourceType resource, int level);  // 1 to 3
Mesh Scroll();
Mesh TreasureMap();
Mesh Card();
Mesh Cards(int count);  // as a fan

constexpr float kParkTileRadius = 5.4f;
Mesh ParkTile(ResourceType resource);  // footsteps for none
Mesh HarvestedParkTile();
Mesh Rainbow();  // half a ring, upright over what gives plenty

enum Animal { Wolf = 1, Bear, Eagle };  // in the order of the factions
Mesh Disc();                            // below somebody, in the faction's colour
Mesh Totem(Animal animal);
Mesh Bird();
Mesh Wing();   // its right one, hinged at the origin
Mesh Dream();  // rises from one that sleeps

}  // namespace Orvex::MapModels
