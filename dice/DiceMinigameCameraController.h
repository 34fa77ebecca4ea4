#pragma once

#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"

namespace Engine {
class CanvasGroup;
}

namespace Orvex {

class CommonSkipButton;

// The camera of games with dice: flies in, follows a die that was thrown, swings the board when a die is
// dragged into a lower corner of the screen, and comes to rest again.
class DiceMinigameCameraController : public Component {
public:
    enum class Mode { Unknown, DiceTossMinigame, FabledHarvest, DailyDice, HarvestDice };

    std::function<void()> StartAnimFinished;
    Mode mode = Mode::Unknown;
    Ref<Camera> camera;
    Ref<Node> worldPivot;      // of the board
    Ref<CanvasGroup> curtain;  // before a Fabled Harvest

    float trackSpeed = 1, trackYRatio = 0.5f, pivotSpeed = 45, maxPivotAngle = 50;
    float pivotOffsetDistance = 100, dampSpeed = 5;
    glm::vec3 trackOffset{0, 15, -35};  // from the die that it follows
    // Where the camera is at rest, as seen from its parent.
    glm::vec3 restPosition{0};
    glm::quat restRotation{1, 0, 0, 0};

    void CommonStartAnimation();
    void FabledHarvestStartAnimation(int playerCount);
    // Turns the board by so much of its speed.
    void Pivot(float amount);
    void TrackDie(Node* die, bool tracking);
    void TrackPosition(const glm::vec3& position);
    void UpdateCameraLerpTime(float seconds) { _lerpTime = seconds; }
    void ResetTracking();
    // Back to rest, after so many seconds.
    void ResetPosition(float delay);

    void OnStart() override;
    void OnFixedUpdate() override;

private:
    void EndStartAnimation();
    Task<> Return(float delay);

    Inject<CommonSkipButton> _skip;
    Ref<Node> _die;
    glm::vec3 _position{0}, _angles{0}, _angularVelocity{0};
    float _lerpTime = 0.5f;
    bool _isTracking = false;
    Task<> _reset;
};

}  // namespace Orvex
