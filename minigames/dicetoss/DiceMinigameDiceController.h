#pragma once

#include <map>

#include "dice/DiceMinigameAudioController.h"
#include "engine/motion/Tween.h"
#include "engine/physics/RigidBody.h"
#include "engine/ui/Gestures.h"
#include "protocol/Forward.h"

namespace Engine {
class Collider;
class DragMover;
class TrailRenderer;
}  // namespace Engine

namespace Orvex {

class BoardKit;
class CommonSkipButton;
class DiceMinigameOrvex;
class Effects;
class GameMasterTemplateUpdate;
struct IDiceMinigameGenerator;
struct SwipeData;
class ThrowController;
struct ThrowData;

// A die that is thrown at the tiles of a board. The player drags and flicks it; it flies, bounces and comes
// to rest or falls into the sea, tells its game, and knows what the tiles below it are worth. It stands in
// something that has a ThrowController.
class DiceMinigameDiceController : public Component {
public:
    using Tiles = std::vector<Ref<DiceMinigameOrvex>>;

    // The lower corners of the screen, as parts of it, in which a dragged die turns the board.
    glm::vec2 pivotBounds{0.33f, 0.33f};

    // Nothing happens to it before that. The pivot is that of the board.
    void InitializeForMinigame(IDiceMinigameGenerator& game, Node& worldPivot);
    void DraggedOverDice() { _isDragged |= _game && !_isThrown; }
    // Its place beside the lead die, while both are dragged.
    void SetLeadDiceOffset(const glm::vec3& offset) { _leadDiceOffset = offset; }

    bool BeingDragged() const { return _isDragged; }
    bool IsFinished() const { return _isFinished; }
    bool CollidedWithWater() const { return _isInWater; }
    RigidBody& Body() const { return *_body; }
    // That it lies on, one for each of their volumes.
    const Tiles& TouchedTiles() const { return _touched; }

    // 2 when the doubled face looks up.
    int GetDiceMultiplier() const;
    // Of a resource each tile pays what the game's settings say, unless another amount is given.
    Resource::CurrencyProto GetTileRewards(int amountOfResource = 0) const;
    std::vector<Resource::ResourceType> GetResourceTypesFromTiles() const;
    static std::map<DiceMinigameResourceType, int> HexTypeToRewards(const Tiles& tiles);

    void OnCreate() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;

private:
    void PrepareForThrow();
    void Roll();
    void OnThrowStarted(const ThrowData& data);
    void OnThrowCompleted();
    Task<> Return();
    void SetHeld(bool isHeld);
    void PivotBoard();
    void OnCollision(const Collider& other);
    void OnEntered(const Collider& other);
    void OnLeft(const Collider& other);
    Task<> FallIntoWater();
    float Height() const;  // above the sea
    void Finish();
    Task<> DisplayTileRewards();
    std::vector<DiceMinigameOrvex*> DistinctTiles() const;

    Inject<BoardKit> _kit;
    Inject<CommonSkipButton> _skip;
    Inject<Effects> _effects;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    IDiceMinigameGenerator* _game = nullptr;
    Ref<Node> _pivot, _model;
    Ref<RigidBody> _body;
    Ref<Collider> _box;
    Ref<TransformGesture> _gesture;
    Ref<DragMover> _mover;
    Ref<TrailRenderer> _trail;
    Ref<ThrowController> _throws;
    Owner _inHand;  // what it hears while it is held
    Tiles _touched;
    glm::vec3 _leadDiceOffset{0}, _startPosition{0};
    Task<> _return;
    float _resting = 0;
    bool _isDragged = false, _isThrown = false, _hasCollided = false, _isScoring = false;
    bool _isFinished = false, _isOut = false, _isInWater = false;
};

}  // namespace Orvex
