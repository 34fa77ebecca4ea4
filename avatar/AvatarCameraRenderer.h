#pragma once

#include "engine/core/Component.h"
#include "engine/text/EnumNames.h"

namespace Engine {
class Camera;
class Texture;
}  // namespace Engine

namespace Orvex {

NAMED_ENUM(CameraMode, int32_t, LockupView, ProfileView, SettlementDice, SettlementDiceSitting, SeasonEnd,
           Off, SeasonEndV2, FriendsInfoView)

// Places the camera of its node in front of somebody, and gives it a picture to draw into.
class AvatarCameraRenderer : public Component {
public:
    explicit AvatarCameraRenderer(std::optional<CameraMode> startCameraMode = {})
        : _startCameraMode(startCameraMode) {}

    // Modes without a place switch the camera off.
    void SetCameraMode(CameraMode mode);
    // Puts somebody beside the camera where that mode looks; it sits lower than others for a dice game.
    static void StandFor(CameraMode mode, Node& figure);

    std::shared_ptr<Texture> CreateRenderTexture(int width, int height);
    void ReleaseRenderTexture();
    const std::shared_ptr<Texture>& CurrentTexture() const { return _renderTexture; }

    void OnJoin() override;
    void OnCreate() override;

private:
    std::optional<CameraMode> _startCameraMode;
    Ref<Camera> _camera;
    std::shared_ptr<Texture> _renderTexture;
};

}  // namespace Orvex
