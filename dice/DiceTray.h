#pragma once

#include "dice/Dice.h"
#include "dice/DiceTarget.h"
#include "engine/render/MeshRenderer.h"

namespace Engine {
class ModelKit;
}

namespace Orvex {

class CommonSkipButton;
class DiceMinigameCameraController;

// What dice fall onto.
enum class DiceGround : uint8_t {
    Tray,  // with a rim around it, and a gold coin in it
    Floor  // somebody else shows it: flat, and as far as they roll
};

// Two dice and where they are thrown, in front of whoever looks along the node's forward axis. As long as it
// is there, time and gravity are those of dice.
class DiceTray : public Component {
public:
    explicit DiceTray(DiceGround ground = DiceGround::Tray) : _ground(ground) {}

    struct Roll {
        int First = 0, Second = 0;
        bool HitGold = false;  // when all that had been thrown lay still, one of them was on the coin
        int Total() const { return First + Second; }
    };

    HandlerList<> GoldHit;

    // It comes down from where the player looks up to, and goes back there with all that lies in it.
    void Enter();
    Task<> Leave();
    // The dice fall into the player's reach.
    void ShowDice();
    // That camera follows them.
    void FollowWith(Camera& camera);
    // For today there is enough gold.
    void TakeCoin();
    DiceTarget& Coin() const { return *_coin; }  // of a tray
    ThrowController& Throws() const { return *_throws; }

    bool IsThrown() const { return std::ranges::any_of(_dice, &Dice::IsThrown, &Ref<Dice>::operator*); }
    bool IsSettled() const { return _settled == _dice.size(); }
    // For the player to throw what still lies there.
    bool IsWaiting() const {
        return std::ranges::all_of(_dice,
                                   [](const auto& die) { return die->IsThrown() == die->IsSettled(); }) &&
               !IsSettled();
    }
    Roll Read() const;
    // Puts them down.
    void SetFaces(int first, int second);

    // What has to be in sight.
    std::vector<glm::vec3> Extent() const;
    Dice& Die(size_t index) const { return *_dice.at(index); }
    // The one picked up last, until a throw.
    Dice* LeadDice() const { return _lead.Get(); }

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void AddTray();
    void AddWall(float turn, const glm::vec3& size, const glm::vec3& center);
    void AddDice();
    void PickUp();
    void CheckDiceSettled();

    const DiceGround _ground;
    Inject<ModelKit> _kit;
    Inject<CommonSkipButton> _skip;
    std::array<Ref<Dice>, 2> _dice;
    Ref<Dice> _lead;
    Ref<DiceTarget> _coin;
    Ref<ThrowController> _throws;
    Ref<DiceMinigameCameraController> _camera;
    size_t _settled = 0;
    bool _hitGold = false;
};

}  // namespace Orvex
