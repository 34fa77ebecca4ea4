#pragma once

#include "dice/DiceMinigameAudioController.h"
#include "dice/DiceMinigameCameraController.h"
#include "dice/ThrowController.h"
#include "engine/render/Mesh.h"
#include "minigames/island/IslandPlan.h"

namespace Orvex {

class BoardCamera;
class BoardKit;
class CommonSkipButton;
class DiceMinigameOrvex;
class PlayerProfileManager;

// What games with dice are played on: an island in the sea, far above the map, with a light, a camera, sounds
// and the player's hand before it. As long as it is there the game has the world to itself.
//   auto& stage = Host().Root().Create<DiceStage>(DiceStage::Mode::DailyDice);
//   stage.Lay(map, DiceMinigameResourceType::Grain);
//   stage.Frame(56, 0.3f, 0.88f);
class DiceStage : public Component {
public:
    using Mode = DiceMinigameCameraController::Mode;
    using Tiles = std::vector<Ref<DiceMinigameOrvex>>;
    static constexpr float kApart = 9;  // from one die in the hand to the next

    explicit DiceStage(Mode mode) : _mode(mode) {}

    // The four other resources are spread by chance. Who has earned all the gold of a day finds sea there.
    void Lay(HexMap map, DiceMinigameResourceType main);
    // Roads begin at so many houses.
    void Settle(int houses);
    // All that stands or lies on the island jumps with these tiles.
    void Bump(std::span<DiceMinigameOrvex* const> tiles);
    // Seen from that steeply above, so that the island fills the screen between these parts of its height.
    // The hand is below it, near enough for a finger, and reaches all of the land.
    void Frame(float pitch, float low, float high);
    // No die leaves the land that far around the middle.
    void Fence(float radius);
    glm::vec3 Middle() const;  // of the land, on the board

    Node& Board() const { return *_board; }
    ThrowController& Hand() const { return *_hand; }
    DiceMinigameCameraController& Eye() const { return *_eye; }
    const Tiles& Land() const { return _tiles; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    Node& Build(const IslandPlan::Piece& piece, std::shared_ptr<Mesh> mesh, const glm::vec3& size);
    void Reach(float near, float far);

    Inject<BoardKit> _kit;
    Inject<PlayerProfileManager> _profile;
    Inject<CommonSkipButton> _skip;
    const Mode _mode;
    HexMap _map;
    Ref<Node> _board;
    Ref<ThrowController> _hand;
    Ref<BoardCamera> _view;
    Ref<DiceMinigameCameraController> _eye;
    Tiles _tiles;
};

}  // namespace Orvex
