/*
 * Builds and runs the stage for dice games: an island of tiles with sea, pieces, walls, a camera
 * and the throwing hand. OnCreate makes the board, hand and cameras, and Lay then fills _map and
 * _tiles, from which the rest is worked out. Settle needs that map, and Frame, Middle and Fence
 * need the tiles. Frame places the hand and sets how far it throws; Fence measures from that hand
 * and sets the range anew, so it comes after Frame.
 */
#include "minigames/island/DiceStage.h"

#include "app/widgets/ModelShapes.h"
#include "dice/ThrownDie.h"
#include "engine/core/Euler.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/Shapes.h"
#include "engine/ui/CameraTouchLayer.h"
#include "minigames/dicetoss/BoardPieces.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "runtime/math/Random.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/player/PlayerProfileManager.h"
#include "settlement/scene/BoardCamera.h"
#include "settlement/scene/BoardKit.h"
#include "world/WorldSignals.h"
#include "world/looks/TeamColor.h"
#include "world/scene/Stage.h"

namespace Orvex {

void DiceStage::OnCreate() {
    Host().SetLocalPosition({0, 2000, 0});  // high above whatever else is there
    Host().Add<Stage>();
    Host().Add<DiceMinigameAudioController>();
    Host().Create<Light>().Host().SetLocalRotation(FromEuler({55, 30, 0}));
    // The board is not moved within the stage, so the places of tiles, camera and hand can be
    // reckoned with each other directly.
    _board = Host().AddChild("Board");
    _hand = Host().AddChild("Hand").Add<ThrowController>();
    _hand->SetThrowGravity(-60);
    _hand->SetThrowHeight(8);
    _hand->torque = 9;

    _view = Host().Create<BoardCamera>();
    _view->panRadius = 1e6f;
    _view->Host().Add<CameraTouchLayer>().MoveToFront();
    // Both camera parts share one lens: _view works out the resting pose in Frame, and _eye takes
    // it over from there.
    _eye = Host().Create<DiceMinigameCameraController>();
    _eye->mode = _mode;
    _eye->camera = _view->Lens();
    _eye->worldPivot = _board;
    Fire(MiniGameStarted{});
}
// MiniGameEnded answers the MiniGameStarted of OnCreate, so the two come in pairs over the life of
// a stage.
void DiceStage::OnDestroy() {
    _skip->StopSkipping();
    Fire(MiniGameEnded{});
}

// The first five kinds of land count from 1, so Main takes resources[0] and R4 resources[4]. Sea
// must not be passed in, as its 0 would wrap around in the subtraction; ForEachLand leaves it out.
static DiceMinigameResourceType Kind(HexCell cell, std::span<const DiceMinigameResourceType> resources) {
    switch (cell) {
        case HexCell::Desert:
            return DiceMinigameResourceType::Desert;
        case HexCell::Gold:
            return DiceMinigameResourceType::Gold;
        case HexCell::Research:
            return DiceMinigameResourceType::RP;
        default:
            return size_t(cell) <= resources.size() ? resources[size_t(cell) - 1]
                                                    : DiceMinigameResourceType::None;
    }
}

void DiceStage::Lay(HexMap map, DiceMinigameResourceType main) {
    using enum DiceMinigameResourceType;
    std::vector resources{Brick, Lumber, Wool, Grain, Ore};
    Shuffle(resources);
    // Brings the main resource to the first place, where Main cells look it up, and keeps the
    // others shuffled. Wool, Ore, Brick, Grain, Lumber with Grain as main becomes Grain, Ore,
    // Brick, Wool, Lumber. The main one must be among these five.
    std::swap(resources[0], *std::ranges::find(resources, main));
    _map = std::move(map);
    // Changed in the stage's own map and before any tile is made, so that Settle too finds sea
    // there and plans nothing on it.
    if (_profile->HasExceededDailyGoldEarning())
        std::ranges::replace(_map.cells, HexCell::Gold, HexCell::Sea);
    _map.ForEachLand([&](HexCell cell, const glm::vec3& place) {
        auto& tile = _board->Create<DiceMinigameOrvex>();
        tile.Host().SetLocalPosition(place);
        tile.Setup(Kind(cell, resources));
        _tiles.emplace_back(tile);
    });
    auto& water = _board->Create<DiceMinigameWater>();
    _kit->Show(water.Host(), _kit->Model("dice sea", [] {
        return Shapes::Box({900, 0.5f, 900}).Paint(Rgb(0x4FA9D8));
    }));
    auto& volume = water.Host().Add<Collider>();
    volume.SetBox({900, 1, 900});
    // As a trigger the water notices dice but doesn't hold them up.
    volume.SetTrigger(true);
    // The visible box is 0.5 high around its middle, so this puts the surface at height 0.
    water.Host().SetLocalPosition({0, -0.25f, 0});
}

Node& DiceStage::Build(const IslandPlan::Piece& piece, std::shared_ptr<Mesh> mesh, const glm::vec3& size) {
    Node& node = _board->AddChild("Piece");
    node.SetLocalPosition(piece.place + glm::vec3(0, BoardModels::kTileTop, 0));
    node.SetLocalRotation(FromEuler({0, piece.angle, 0}));
    _kit->Show(node, std::move(mesh), Faction::FactionColor(piece.team + 1));
    // The box is raised by half its height, so that it stands on the tile and doesn't sink into
    // it.
    node.Add<Collider>().SetBox(size, {0, size.y / 2, 0});
    // Kinematic pieces stay where they are when dice hit them, until Bump sets them free.
    node.Add<RigidBody>().SetKinematic(true);
    return node;
}

void DiceStage::Settle(int houses) {
    const IslandPlan plan = IslandPlan::Draw(_map, houses);
    for (const auto& road : plan.roads) {
        // The colour is painted into the mesh, so each team needs a name of its own here.
        const auto mesh = _kit->Model("dice road" + std::to_string(road.team), [&] {
            const Color color = TeamColor(Faction::FactionColor(road.team + 1));
            return std::move(Shapes::Box({6, 1.6f, 1.6f}).Paint(color));  // half sunk
        });
        Build(road, mesh, {6, 0.8f, 1.6f}).Add<DiceMinigameRoad>();
    }
    for (const auto& house : plan.houses)
        Build(house, _kit->Building("house", 1), {3, 3, 3})
            .Add<DiceMinigameHouse>()
            .Host()
            .SetLocalScale(glm::vec3(1.5f));
    if (!plan.robber) return;
    auto& robber = _board->Create<DiceMinigameRobber>();
    robber.Host().SetLocalPosition(*plan.robber + glm::vec3(0, BoardModels::kTileTop, 0));
    _kit->Show(robber.Host(), _kit->Model("robber", &ModelShapes::Robber));
}

// Frees the pieces before the tiles rise, since a kinematic body would not be thrown by them and a
// sleeping one might not notice. They stay free afterwards. Without tiles the pieces are still
// freed, but no sound is asked for.
void DiceStage::Bump(std::span<DiceMinigameOrvex* const> tiles) {
    constexpr float kHeight = 1.75f;
    for (RigidBody* body : _board->GetAllInChildren<RigidBody>()) {
        body->SetKinematic(false);
        body->useGravity = true;
        body->WakeUp();
    }
    for (DiceMinigameOrvex* tile : tiles)
        MoveLocalBy(tile->Host(), {0, kHeight, 0}, 0.1f).SetEase(Ease::InOutBounce);
    if (!tiles.empty()) Fire(DiceSounds::BoardBumpSignal{});
}

void DiceStage::Frame(float pitch, float low, float high) {
    constexpr float kAcross = 7.5f, kHandHeight = 0.17f;  // dice in a row on the screen, and where they wait
    std::vector<glm::vec3> edge;
    for (const auto& tile : _tiles)
        for (const float side : {-9.f, 9.f}) {
            edge.push_back(tile->Host().LocalPosition() + glm::vec3(side, 0, 0));
            edge.push_back(tile->Host().LocalPosition() + glm::vec3(0, 0, side));
        }
    Camera& lens = _view->Lens();
    // The angle has to be set before the island is framed, and the hand's distance below depends
    // on it as well.
    if (_mode == Mode::FabledHarvest) lens.fieldOfView = 60;  // what its intro ends with
    _view->Frame(edge, {.pitch = pitch, .low = {0.02f, low}, .high = {0.98f, high}}, 0);
    const glm::vec3 eye = _eye->restPosition = _view->Host().LocalPosition();
    const glm::quat way = _eye->restRotation = _view->Host().LocalRotation();
    const float tall = std::tan(glm::radians(lens.fieldOfView) / 2);
    // The distance at which 7.5 dice fill the width of the screen. With a field of view of 60
    // degrees, an aspect of 0.5 and dice 2 wide, that is 15 / 0.577, about 26.
    const float near = 2 * ThrownDie::kHalf * kAcross / (2 * tall * lens.Aspect());
    // Height 0.17 of the screen is 2 * 0.17 - 1 = -0.66 of the way from its middle to its edge,
    // hence below the line of sight.
    const glm::vec3 hand = eye + way * glm::vec3(0, (2 * kHandHeight - 1) * tall, 1) * near;
    _hand->Host().SetLocalPosition(hand);
    _eye->trackOffset = (eye - Middle()) * 0.85f;  // it only leans in, so that the hand stays in sight
    const auto [first, last] = std::ranges::minmax(edge, {}, &glm::vec3::z);
    Reach(first.z - hand.z, last.z - hand.z);
}

// A short flick goes to the near end and a long one to the far end. Nobody's thumb crosses the whole screen.
void DiceStage::Reach(float near, float far) {
    constexpr float kShort = 0.1f, kLong = 0.42f;  // of the screen's diagonal
    const float whole = (far - near) / (kLong - kShort);
    // Extends the line through both flicks to the whole diagonal. For land from 20 to 52 away,
    // whole is 32 / 0.32 = 100 and the range 10 to 110: a flick of 0.1 gives 20, one of 0.42 gives
    // 52.
    _hand->Targets().SetThrowRange(near - kShort * whole, near + (1 - kShort) * whole);
}

glm::vec3 DiceStage::Middle() const {
    glm::vec3 sum(0);
    for (const auto& tile : _tiles) sum += tile->Host().LocalPosition();
    // Without tiles this is the origin, and nothing is divided by zero.
    return _tiles.empty() ? sum : sum / float(_tiles.size());
}

void DiceStage::Fence(float radius) {
    constexpr float kLow = 12, kHigh = 600;
    for (int side = 0; side < 6; ++side) {
        // Dice come in over the near ones.
        const float height = side == 0 || side == 1 || side == 5 ? kHigh : kLow;
        Node& node = _board->AddChild("Fence");
        node.SetLocalPosition(Middle());
        node.SetLocalRotation(FromEuler({0, 60.f * float(side), 0}));
        auto& wall = node.Add<Collider>();
        // The inner face is exactly radius away, as the wall is 4 thick and centred 2 further out.
        // Each wall is longer than a side of the hexagon, about 1.15 times the radius, so they
        // overlap at the corners and leave no gap.
        wall.SetBox({2 * radius, height, 4}, {0, height / 2, radius + 2});
        wall.SetMaterial(0.4f, 0.4f);
    }
    // One die's width is kept from the walls. With a radius of 30, dice 2 wide and the middle 60
    // away, throws reach from 32 to 88.
    const float away = Middle().z - _hand->Host().LocalPosition().z, inside = radius - 2 * ThrownDie::kHalf;
    Reach(away - inside, away + inside);
    _hand->Targets().maxAngle = 90;  // whatever the swipe allows, the walls keep it
}

}  // namespace Orvex
