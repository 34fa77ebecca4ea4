/*
 * Reads the island layouts that ship with the game and draws by chance where houses, roads and the
 * robber go. Draw first gathers the free corners and edges of the land as points on the board. It
 * then starts from a random corner, walks along free edges and takes away what it has used, so
 * that later pieces find only what is left. The plan is only positions, angles and teams;
 * DiceStage::Settle turns it into models.
 */
#include "minigames/island/IslandPlan.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "runtime/math/Random.h"

namespace Orvex {

std::vector<IslandLevel> ReadIslands(const Engine::Files& files, const char* purpose) {
    std::vector<IslandLevel> levels;
    const nlohmann::json all = Engine::LoadJson(files.Shipped() / "islands.json");
    // An unknown purpose gives an empty list, while a level without a map throws. The rows are
    // joined because Parse takes the whole map as one text.
    for (const auto& level : all.value(purpose, nlohmann::json::array())) {
        std::string map;
        for (const auto& rows : level.at("map")) map += rows.get<std::string>();
        levels.push_back({HexMap::Parse(map), level.value("houses", 2)});
    }
    return levels;
}

namespace {

constexpr float kSide = 10;                                      // of a tile
constexpr glm::vec3 kUpLeft{-5, 0, 8.6f}, kUpRight{5, 0, 8.6f};  // from its middle to its corners
constexpr int kTeams = 3;

// Corners and edges are free until something stands there.
struct Free {
    std::vector<glm::vec3> corners, edges;

    explicit Free(const HexMap& map) {
        for (int x = 0; x < map.side; ++x)
            for (int y = 0; y < map.side; ++y)
                if (map.At(x, y) != HexCell::Sea) Add(map, x, y);
        std::ranges::sort(corners, {}, [](const glm::vec3& at) { return std::pair(at.x, at.z); });
    }

    void Add(const HexMap& map, int x, int y) {
        const auto isLand = [&](int column, int row) { return map.At(column, row) != HexCell::Sea; };
        const int shift = x % 2;  // every other column stands half a tile higher
        const glm::vec3 middle = map.Place(x, y);
        const bool above = isLand(x, y - 1), left = isLand(x - 1, y - shift),
                   right = isLand(x + 1, y - shift);
        // Only corners where three land tiles meet count, none on the coast. Each is the upper
        // left or upper right corner of just one tile, so none is listed twice.
        if (above && left) corners.push_back(middle + kUpLeft);
        if (above && right) corners.push_back(middle + kUpRight);
        // Those that two tiles share belong to the one below or to the left.
        edges.insert(edges.end(), {middle + glm::vec3(0, 0, 8.6f), middle + glm::vec3(7.5f, 0, 4.3f),
                                   middle + glm::vec3(7.5f, 0, -4.3f)});
        if (!isLand(x, y + 1)) edges.push_back(middle + glm::vec3(0, 0, -8.6f));
        if (!isLand(x - 1, y + 1 - shift)) edges.push_back(middle + glm::vec3(-7.5f, 0, -4.3f));
        if (!left) edges.push_back(middle + glm::vec3(-7.5f, 0, 4.3f));
    }
};

// With the neighbouring corners, where no other house may stand.
void TakeCorner(std::vector<glm::vec3>& corners, const glm::vec3& taken) {
    // Neighbouring corners are about 10 apart and go, the next ones about 17 and stay. The taken
    // corner goes too, at distance 0.
    std::erase_if(corners,
                  [&](const glm::vec3& corner) { return glm::distance(corner, taken) < 1.2f * kSide; });
}

}  // namespace

IslandPlan IslandPlan::Draw(const HexMap& map, int houses) {
    constexpr int kMostRoads = 5;
    IslandPlan plan;
    Free free(map);
    // The position is passed by value, because it may come out of free.corners, which TakeCorner
    // changes.
    const auto build = [&](glm::vec3 at, int team) {
        plan.houses.push_back({at, 45.f * float(OrvRandom::Range(0, 8)), team});
        TakeCorner(free.corners, at);
    };
    for (int i = 0; i < houses && !free.corners.empty(); ++i) {
        glm::vec3 at = PickRandom(free.corners);
        build(at, i % kTeams);
        bool goesOn = true;
        for (int left = OrvRandom::Range(2, kMostRoads + 1); left > 0 && goesOn; --left) {
            std::vector<glm::vec3> ways;
            // The middle of an edge that touches this corner is about 5 away, those of other edges
            // more than 6.
            std::ranges::copy_if(free.edges, std::back_inserter(ways), [&](const glm::vec3& edge) {
                return glm::distance(edge, at) < 0.6f * kSide;
            });
            goesOn = !ways.empty();
            if (!goesOn) break;
            const glm::vec3 way = PickRandom(ways), along = way - at;
            // Turns the road's long x axis along the edge: a step of (2.5, 0, 4.3) gives about -60
            // degrees.
            plan.roads.push_back({way, glm::degrees(std::atan2(-along.z, along.x)), i % kTeams});
            std::erase(free.edges, way);
            // Mirrors the corner at the middle of the edge to reach its other end: from (0, 0, 0)
            // over (2.5, 0, 4.3) to (5, 0, 8.6).
            at = 2.f * way - at;
        }
        const auto end = std::ranges::find_if(
            free.corners, [&](const glm::vec3& corner) { return glm::distance(corner, at) < 1; });
        // A second house of the same team closes the road only if the walk didn't run out of edges
        // and its last corner is still free.
        if (goesOn && end != free.corners.end()) build(*end, i % kTeams);
    }
    std::vector<glm::vec3> deserts;
    map.ForEachLand([&](HexCell cell, const glm::vec3& place) {
        if (cell == HexCell::Desert) deserts.push_back(place);
    });
    // On an island without desert the robber stays unset, and Settle then leaves it out.
    if (!deserts.empty()) plan.robber = PickRandom(deserts);
    return plan;
}

}  // namespace Orvex
