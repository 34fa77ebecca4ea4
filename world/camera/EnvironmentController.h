#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"

namespace Orvex {

class CameraOrbitController;
class Map;
class ScreenHistoryManager;
struct ScreenRow;

// The sun, and how much of the world is there while a screen is open: what nobody sees costs nothing.
class EnvironmentController : public Component {
public:
    void OnCreate() override;

    glm::quat GetSunRotation() const { return _sun->Rotation(); }
    // Turns the sun for a while, until UseDefaultSunRotation gives it back.
    void SetSunRotation(const glm::quat& rotation);
    void UseDefaultSunRotation(float delay = 0);
    void SetDefaultSunRotation(const glm::quat& rotation);

    // For whoever has hidden the world by a screen and shows it again.
    void EnableAllEnvironment();

private:
    void ShowWhatIsSeen();
    void Show(const ScreenRow& row);

    Inject<CameraOrbitController> _camera;
    Inject<Map> _map;
    Inject<ScreenHistoryManager> _history;
    Ref<Node> _sun;
    glm::quat _defaultRotation{};
    bool _overridden = false;
};

}  // namespace Orvex
