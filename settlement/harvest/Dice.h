#pragma once

#include "engine/core/Node.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Color.h"
#include "settlement/harvest/DiceThrow.h"

namespace Orvex {

class BoardKit;
class SoundManager;

// A die that waits to be thrown, flies, and comes to rest.
class Dice : public Component {
public:
    static constexpr float kHalf = 2;  // of its edge

    void SetColors(const Color& body, const Color& pips);
    void Throw(const ThrowData& data, glm::vec3 spin);
    bool IsThrown() const { return _thrown; }
    bool IsSettled() const { return _settled; }
    // The face that looks up, from 1 to 6.
    int GetResults() const;
    // Lies there with that face up.
    void SetFace(int face, glm::vec3 place);

    void OnCreate() override;
    void OnFixedUpdate() override;

private:
    Inject<BoardKit> _kit;
    Inject<SoundManager> _sound;
    Ref<RigidBody> _body;
    Ref<Node> _model;
    float _sinceThrow = 0, _resting = 0;
    bool _thrown = false, _touched = false, _settled = false;
};

}  // namespace Orvex
