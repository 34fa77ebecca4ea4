#pragma once

#include "engine/core/Scoped.h"

namespace Engine {
class Node;
}

namespace Orvex {

class SkipButtonView;

// Offers to speed through an animation: a feature calls AllowSkipping when it begins and StopSkipping at its
// end.
class CommonSkipButton : public Service {
public:
    void AllowSkipping() { Offer(); }
    // Game time runs that much faster, for so many real seconds at most.
    void AllowSkipping(float skipSpeed, float failsafeDelay);
    void ForceBeginSkipping();
    void InterruptSkipping();  // may go on being offered
    void StopSkipping();       // time runs as usual again, whoever had changed its speed

    // In front of whatever has come since, other canvases of its order included.
    void ForceSortOrderToTop();

    // While switched off nothing is offered, and the speed of time is left to whoever did that.
    void SetEnabled(bool enabled);
    bool Enabled() const { return _enabled; }

    bool IsSkipping() const { return _isSkipping; }
    // The speed of thrown dice.
    float DiceTossSpeed() const { return 1.25f; }

    void OnUpdate() override;
    void OnDestroy() override;

private:
    static constexpr float kSkipSpeed = 100, kFailsafeDelay = 1;

    void Offer();
    void BeginSkipping();

    Inject<Node> _scene;
    Ref<SkipButtonView> _view;
    bool _enabled = true, _isSkipping = false;
    double _startSkipTimestamp = 0;
    float _skipSpeed = kSkipSpeed, _failsafeDelay = kFailsafeDelay;
};

}  // namespace Orvex
