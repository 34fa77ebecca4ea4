#pragma once

#include <map>

#include "dice/DiceMinigameAudioController.h"
#include "dice/ThrownDie.h"
#include "protocol/Forward.h"

namespace Orvex {

class BoardKit;
class CommonSkipButton;
class DiceMinigameOrvex;
class Effects;
class GameMasterTemplateUpdate;
struct IDiceMinigameGenerator;

// A die that is thrown at the tiles of a board. It comes to rest there or falls into the sea, tells its game,
// and knows what the tiles below it are worth.
class DiceMinigameDiceController : public ThrownDie {
public:
    using Tiles = std::vector<Ref<DiceMinigameOrvex>>;

    // The lower corners of the screen, as parts of it, in which a dragged die turns the board.
    glm::vec2 pivotBounds{0.33f, 0.33f};

    // Nothing happens to it before that. The pivot is that of the board.
    void InitializeForMinigame(IDiceMinigameGenerator& game, Node& worldPivot);
    void DraggedOverDice() { _isDragged |= _game && !IsThrown(); }
    // Its place beside the lead die, while both are dragged.
    void SetLeadDiceOffset(const glm::vec3& offset) { _leadDiceOffset = offset; }

    bool BeingDragged() const { return Now() == State::Held || _isDragged; }
    bool CollidedWithWater() const { return _isInWater; }
    // That it lies on, one for each of their volumes.
    const Tiles& TouchedTiles() const { return _touched; }
    std::vector<DiceMinigameOrvex*> DistinctTiles() const;

    // 2 when the doubled face looks up.
    int GetDiceMultiplier() const;
    // Then "2x" rises from it with a burst, or "2x3" for so many tiles.
    void CelebrateDouble(size_t tiles = 1) const;
    // Of a resource each tile pays what the game's settings say, unless another amount is given.
    Resource::CurrencyProto GetTileRewards(int amountOfResource = 0) const;
    std::vector<Resource::ResourceType> GetResourceTypesFromTiles() const;
    static std::map<DiceMinigameResourceType, int> HexTypeToRewards(const Tiles& tiles);

    void OnCreate() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;

protected:
    void OnPickedUp() override;
    void OnThrown(const glm::vec3& velocity) override;
    void OnHit(const Collider& other, float speed) override;
    void OnDone() override;
    bool CanRest() const override { return !_isInWater; }

private:
    void PivotBoard();
    void OnEntered(const Collider& other);
    void OnLeft(const Collider& other);
    Task<> FallIntoWater();
    Task<> DisplayTileRewards();

    Inject<BoardKit> _kit;
    Inject<CommonSkipButton> _skip;
    Inject<Effects> _effects;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    IDiceMinigameGenerator* _game = nullptr;
    Ref<Node> _model;
    Tiles _touched;
    glm::vec3 _leadDiceOffset{0};
    bool _isDragged = false, _isInWater = false;
};

}  // namespace Orvex
