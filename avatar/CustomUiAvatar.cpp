/*
 * Shows a live person in a picture on the screen. OnJoin sets up a stage in the studio with a
 * camera that draws into a texture, and Build puts the figure there, so it needs OnJoin first.
 * Showing and hiding the picture switches the whole stage.
 */
#include "avatar/CustomUiAvatar.h"

#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

void CustomUiAvatar::OnJoin() {
    Picture::OnJoin();
    _rig = _studio->AddStage("CustomUiAvatar");
    _rig->SetActive(false);
    _targetCamera = _rig->Create<AvatarCameraRenderer>();
    _targetCamera->CreateRenderTexture(_side, _side);
    // All of somebody of ordinary size, from the front.
    Node& eye = Eye();
    eye.SetLocalPosition({0, 5.2f, 20});
    eye.SetLocalRotation(FromEuler({4, 180, 0}));
    eye.Get<Camera>()->orthographicSize = 4.4f;
}

void CustomUiAvatar::OnEnable() {
    _rig->SetActive(true);
    SetTexture(RenderTexture());
}

void CustomUiAvatar::OnDisable() {
    if (!_rig) return;
    _rig->SetActive(false);
    // A kept figure stays on the inactive stage; otherwise SetAvatar has to be called again after
    // hiding.
    if (_isKept) return;
    if (_container) _container->Host().Destroy();
    _container = nullptr;
}

// Nothing is drawn for a picture that a group above hides.
void CustomUiAvatar::OnUpdate() {
    float alpha = 1;
    // Only the camera's node is switched, so the figure stays active meanwhile.
    Eye().SetActive(Canvas::AllShow(&Transform(), alpha) && alpha > 0);
}

void CustomUiAvatar::OnDestroy() {
    if (_rig) _rig->Destroy();
}

AvatarContainer& CustomUiAvatar::Build(const Inventory::AvatarProto& avatar, Faction::FactionColor faction,
                                       bool randomIdle) {
    // Removed at once, so that the old figure is gone before the new one takes its place.
    if (_container) _container->Host().DestroyNow();
    _container = _rig->Create<AvatarContainer>(true);
    _container->Host().SetLocalPosition(_offset);
    _container->InitCustomizations(avatar, faction, randomIdle);
    return *_container;
}

void CustomUiAvatar::SetAvatar(const Inventory::AvatarProto& avatar, Faction::FactionColor faction,
                               bool randomIdle) {
    Build(avatar, faction, randomIdle);
}

// Applies to the present figure only, so it has to follow each SetAvatar.
void CustomUiAvatar::SetAvatarScale(float scale) {
    if (_container) _container->Host().SetLocalScale(glm::vec3(scale));
}

}  // namespace Orvex
