#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "protocol/Forward.h"
#include "settlement/board/Hex.h"
#include "settlement/scene/BoardKit.h"

namespace Orvex {

class SettlementScene;
class SettlementModel;

// Something that stands on a board. Its node is named after its place: "[1,0,-1]".
class BoardPiece : public Component {
public:
    // Where it stands, and which way it faces.
    void Rest(const glm::vec3& at, float turn = 0);
    const glm::vec3& RestingPlace() const { return _at; }

    // --- Ways to come and go
    static constexpr float kLeaveSeconds = 0.5f;
    void Grow(float seconds, float delay = 0);
    void Drop(float seconds, Ease ease);
    Task<> Leave(float seconds);  // it is gone then

    // Stands out, above the others.
    virtual void Lift(bool isLifted);

    // Takes a touch of its faction's colour while the player looks at another sector.
    virtual void ShowFocus() {}

    // What it has given leaves it for the player's bag, after that many seconds. One at a time.
    Task<> PlayTokenHarvestSequence(Inventory::RewardsProto rewards, float delay = 0);
    bool IsHarvestSequenceRunning() const { return _isHarvested; }

    virtual void OnTapped() {}

protected:
    static constexpr float kDropHeight = 20, kLiftHeight = 2;

    Inject<BoardKit> _kit;
    Inject<SettlementModel> _model;
    Inject<SettlementScene> _settlement;

private:
    glm::vec3 _at{0};
    Tween _move, _grow;
    bool _isHarvested = false;
};

// One that stands on a face or a vertex.
template <class Index>
class PlacedPiece : public BoardPiece {
public:
    Index index;
};

}  // namespace Orvex
