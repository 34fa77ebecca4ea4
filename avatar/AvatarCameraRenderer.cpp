/*
 * Frames a person for a camera from a table with one row per mode. SetCameraMode places the
 * camera's node from a row and StandFor places the figure from the same row, so the two match when
 * both get the same mode. OnJoin fetches the camera that the other methods use without a check, so
 * it has to run before them.
 */
#include "avatar/AvatarCameraRenderer.h"

#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"

namespace Orvex {

namespace {

struct Placement {
    CameraMode mode;
    glm::vec3 position, rotation;
    float orthographicSize;
    // Rows that leave out the last two values keep the figure at its parent's origin in full size.
    glm::vec3 figure{0};
    float figureScale = 1;
};
constexpr Placement kPlacements[] = {
    {CameraMode::LockupView, {-0.15f, 6.65f, 8}, {0, -180, 0}, 1, {-0.15f, 3.7f, 0}, 0.5f},
    {CameraMode::SettlementDice, {-1.7f, 4.85f, 8}, {11.5f, -189, 0}, 5},
    {CameraMode::SettlementDiceSitting, {2.65f, 9, 8}, {11.6f, -157.3f, 0}, 5, {0, 4, 0}},
    {CameraMode::SeasonEnd, {3, 5.4f, 9.69f}, {10, -159.8f, 0}, 5},
    {CameraMode::SeasonEndV2, {3, 5.4f, 9.69f}, {10, -159.8f, 0}, 4.5f},
    {CameraMode::FriendsInfoView, {3, 5.4f, 9.69f}, {10, -159.8f, 0}, 1.65f, {-0.55f, 0.2f, 0}, 0.62f},
};
const Placement* Find(CameraMode mode) {
    const auto found = std::ranges::find(kPlacements, mode, &Placement::mode);
    return found == std::end(kPlacements) ? nullptr : found;
}

}  // namespace

void AvatarCameraRenderer::OnJoin() {
    _camera = Host().GetOrAdd<Camera>();
    _camera->orthographic = true;
    _camera->clear = Camera::Clear::Color;
    _camera->background = kClear;
    _camera->shadows = false;
}

void AvatarCameraRenderer::OnCreate() {
    if (_startCameraMode) SetCameraMode(*_startCameraMode);
}

void AvatarCameraRenderer::SetCameraMode(CameraMode mode) {
    Log::Info("AvatarCameraRenderer: " + std::string(EnumName(mode)));
    // A value without a name changes nothing, while a named mode without a row, such as Off, goes
    // on and disables the camera.
    if (EnumName(mode).empty()) return;
    const Placement* placement = Find(mode);
    _camera->SetEnabled(placement);
    if (!placement) return;
    Host().SetLocalPosition(placement->position);
    Host().SetLocalRotation(FromEuler(placement->rotation));
    _camera->orthographicSize = placement->orthographicSize;
}

void AvatarCameraRenderer::StandFor(CameraMode mode, Node& figure) {
    if (const Placement* placement = Find(mode)) {
        figure.SetLocalPosition(placement->figure);
        figure.SetLocalScale(glm::vec3(placement->figureScale));
    }
}

std::shared_ptr<Texture> AvatarCameraRenderer::CreateRenderTexture(int width, int height) {
    // Camera and component share the texture. A second call replaces it in both, but whoever took
    // the former one keeps that.
    return _renderTexture = _camera->target = Texture::CreateTarget({width, height});
}

void AvatarCameraRenderer::ReleaseRenderTexture() {
    // Its room on the card goes; the camera still has something to draw into.
    if (_renderTexture) CreateRenderTexture(_renderTexture->Size().x, _renderTexture->Size().y);
}

}  // namespace Orvex
