#pragma once

#include "engine/render/MeshRenderer.h"
#include "settlement/harvest/Dice.h"

namespace Orvex {

// Two dice and where they are thrown, in front of whoever looks along the node's forward axis. As long as it
// is there, things fall as dice do.
class DiceTray : public Component {
public:
    struct Roll {
        int First = 0, Second = 0;
        bool HitGold = false;  // one of them lies on the coin
        int Total() const { return First + Second; }
    };

    // For today there is enough gold.
    void TakeCoin();
    void Throw(const SwipeData& swipe);
    bool IsThrown() const { return _dice[0]->IsThrown(); }
    bool IsSettled() const { return _dice[0]->IsSettled() && _dice[1]->IsSettled(); }
    Roll Read() const;
    // Puts them down.
    void SetFaces(int first, int second);

    // What has to be in sight.
    std::vector<glm::vec3> Extent() const;
    Dice& Die(size_t index) const { return *_dice.at(index); }

    void OnCreate() override;
    void OnDestroy() override;

private:
    void AddWalls();
    void PlaceCoin();

    Inject<BoardKit> _kit;
    Inject<Physics> _physics;
    std::array<Ref<Dice>, 2> _dice;
    Ref<Node> _coin;
    glm::vec3 _gravityBefore{0};
};

}  // namespace Orvex
