#pragma once

#include <array>

#include <glm/vec3.hpp>

#include "engine/core/Names.h"
#include "engine/text/EnumNames.h"

// The body that every figure has. It looks along +z, stands on y = 0 and is 7.4 high.
namespace Orvex::Body {

NAMED_ENUM(Joint, uint8_t, Root, Hips, Belly, Chest, Head, ArmL, ElbowL, ArmR, ElbowR, LegL, KneeL, LegR,
           KneeR, Eyes, Mouth, Tail)
inline constexpr int kJoints = 16;

// Where the meshes are made: the place of each joint in a person that stands straight.
using Places = std::array<glm::vec3, kJoints>;
inline constexpr Places kRest{{{0, 0, 0},
                               {0, 2.1f, 0},
                               {0, 2.75f, 0},
                               {0, 3.4f, 0},
                               {0, 4.5f, 0},
                               {-0.8f, 3.95f, 0},
                               {-0.8f, 3.2f, 0},
                               {0.8f, 3.95f, 0},
                               {0.8f, 3.2f, 0},
                               {-0.44f, 2.05f, 0},
                               {-0.44f, 1.15f, 0},
                               {0.44f, 2.05f, 0},
                               {0.44f, 1.15f, 0},
                               {0, 5.72f, 0},
                               {0, 5.2f, 0},
                               {0, 4.1f, -0.6f}}};
inline constexpr Joint kParents[kJoints] = {Joint::Root,  Joint::Root,  Joint::Hips, Joint::Belly,
                                            Joint::Chest, Joint::Chest, Joint::ArmL, Joint::Chest,
                                            Joint::ArmR,  Joint::Hips,  Joint::LegL, Joint::Hips,
                                            Joint::LegR,  Joint::Head,  Joint::Head, Joint::Chest};

// Where the joints stand: a creature is the same meshes put together another way. `soles` are how far below
// the knees, and the elbows of what walks on four feet, the ground is.
struct Skeleton {
    const char* clips;  // the file with its motions
    Places places;
    float kneeSole, elbowSole = 0;
};
inline constexpr Skeleton kPerson{"AvatarContainer", kRest, 1.15f};
inline constexpr Skeleton kSheep{"Tolka",
                                 {{{0, 0, 0},
                                   {0, 1.9f, -0.75f},
                                   {0, 1.9f, -0.2f},
                                   {0, 1.95f, 0.5f},
                                   {0, 2.25f, 1.0f},
                                   {-0.5f, 1.25f, 0.6f},
                                   {-0.5f, 0.5f, 0.6f},
                                   {0.5f, 1.25f, 0.6f},
                                   {0.5f, 0.5f, 0.6f},
                                   {-0.5f, 1.3f, -0.95f},
                                   {-0.5f, 0.4f, -0.95f},
                                   {0.5f, 1.3f, -0.95f},
                                   {0.5f, 0.4f, -0.95f},
                                   {0, 3.47f, 1.0f},
                                   {0, 2.95f, 1.0f},
                                   {0, 2.1f, -1.9f}}},
                                 0.25f,
                                 0.4f};

// The head: pieces on it count from its middle.
inline constexpr glm::vec3 kHead{0, 5.85f, 0.06f}, kHeadSize{1.42f, 1.34f, 1.3f};

}  // namespace Orvex::Body
