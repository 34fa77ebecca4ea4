#pragma once

#include "protocol/Forward.h"
#include "world/effects/Effects.h"

namespace Engine {
class Theme;
}

// Each is played by its name: `JuiceVFX burst{.at = place}; co_await Play(*_effects, std::move(burst));`
namespace Orvex {

// What the confetti is for.
enum class FocusType : uint8_t {
    Unset,
    Monument,
    Building,
    Townhall,
    LumberTile,
    BrickTile,
    OreTile,
    GrainTile,
    WoolTile
};
// The share of each colour is what lies between its key's time and the one before.
Gradient ConfettiColors(const Theme& theme, FocusType type, Faction::FactionColor faction,
                        Rarity::Rarity rarity);

// It rains until `seconds` are over or the orders say that there is to be no more.
struct ConfettiRainVFX {
    glm::vec3 over{0};
    FocusType type = FocusType::Unset;
    Faction::FactionColor faction{};
    Rarity::Rarity rarity{};
    float seconds = 3;
    std::shared_ptr<const FlightOrders> orders;
};
Task<> Play(Effects& stage, ConfettiRainVFX rain);

// One resource card after the other falls onto the place; sparks fly where it lands.
struct FallingCardsVFX {
    glm::vec3 onto{0};
    Faction::FactionColor faction{};
    int generic = 0, lumber = 0, brick = 0, grain = 0, wool = 0, ore = 0;
    float addedHeight = 0, cardScale = 1;
    int layer = 0;                      // for the cameras that should see the cards
    std::function<void()> landed = {};  // for each
};
Task<> Play(Effects& stage, FallingCardsVFX cards);

// As from a hammer. Small ones make no sound.
struct ActionSparksVFX {
    glm::vec3 at{0};
    Faction::FactionColor faction{};
    float size = 1;
};
Task<> Play(Effects& stage, ActionSparksVFX sparks);

// A flash, dust and confetti: something pays out.
struct JuiceVFX {
    glm::vec3 at{0};
    float size = 1;
};
Task<> Play(Effects& stage, JuiceVFX burst);

// A short text or an icon that rises from a place of the world and fades.
struct FlytextVFX {
    glm::vec3 at{0};
    std::string text, icon = {};
};
Task<> Play(Effects& stage, FlytextVFX flytext);

}  // namespace Orvex
