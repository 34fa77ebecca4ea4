#pragma once

#include "dice/ThrownDie.h"
#include "protocol/Forward.h"

namespace Orvex {

class BoardKit;
class CollectibleCardVisuals;
class CollectibleTokenVisuals;
class SoundManager;

// A die that comes to touch the board inside it is worth several times as much.
class ScoreTarget : public Component {
public:
    explicit ScoreTarget(int times) : _times(times) {}
    int Times() const { return _times; }
    void Celebrate();
    void OnCreate() override;

private:
    Inject<BoardKit> _kit;
    const int _times;
};

// Dice rustle in it.
class DailyDiceTossShrub : public Component {
public:
    void OnCreate() override;

private:
    Inject<BoardKit> _kit;
};

// One of the dice of the day: the face that looks up names what it brings.
class DailyDie : public ThrownDie {
public:
    struct Face {
        const char* icon;
        Resource::ResourceType resource;  // unset on the golden die
        int side;                         // of the golden die, as the server counts them
    };

    explicit DailyDie(bool isGolden) : _isGolden(isGolden) {}

    HandlerList<DailyDie&> Thrown, Done;

    bool IsGolden() const { return _isGolden; }
    const Face& Result() const;
    // 2 or 3 once it has come into a target, of which the first one counts.
    int Times() const { return _times; }
    // What the server gives for it flies to the bag.
    void Collect(const Inventory::RewardsProto& rewards);

    void OnCreate() override;

protected:
    void OnThrown(const glm::vec3&) override { Thrown.Run(*this); }
    void OnHit(const Collider& other, float speed) override;
    void OnDone() override { Done.Run(*this); }

private:
    void AddFaces();
    void LandIn(ScoreTarget& target);

    Inject<BoardKit> _kit;
    Inject<SoundManager> _sound;
    Ref<Node> _model;
    Ref<ScoreTarget> _over;
    Ref<CollectibleTokenVisuals> _tokens;
    Ref<CollectibleCardVisuals> _cards;
    const bool _isGolden;
    int _times = 1;
};

}  // namespace Orvex
