#pragma once

#include <optional>

#include "minigames/island/HexMap.h"

namespace Engine {
class Files;
}

namespace Orvex {

struct IslandLevel {
    HexMap map;
    int houses = 2;  // that roads begin at
};
// From content/islands.json, by what they are for.
std::vector<IslandLevel> ReadIslands(const Engine::Files& files, const char* purpose);

// Who has settled on an island: houses where three tiles meet, roads between them, and the robber in a
// desert. Drawn anew for each game.
struct IslandPlan {
    struct Piece {
        glm::vec3 place;
        float angle;  // around the vertical
        int team;     // 0 to 2
    };
    std::vector<Piece> houses, roads;
    std::optional<glm::vec3> robber;

    static IslandPlan Draw(const HexMap& map, int houses);
};

}  // namespace Orvex
