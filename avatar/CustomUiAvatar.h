#pragma once

#include "avatar/AvatarCameraRenderer.h"
#include "avatar/AvatarContainer.h"
#include "avatar/AvatarStudio.h"
#include "engine/ui/Graphic.h"

namespace Orvex {

// A picture on a screen in which somebody lives: `Slot<CustomUiAvatar> _avatar{this, "avatar"};`. The figure
// goes when the picture is hidden, unless it is kept.
class CustomUiAvatar : public Picture {
public:
    explicit CustomUiAvatar(glm::vec3 offset = {0, 0, 0}, int side = 512) : _offset(offset), _side(side) {}

    void SetAvatar(const Inventory::AvatarProto& avatar,
                   Faction::FactionColor faction = Faction::FactionColor(0), bool randomIdle = false);
    void SetAvatarScale(float scale);
    void KeepWhileHidden() { _isKept = true; }
    void SetCameraMode(CameraMode mode) { _targetCamera->SetCameraMode(mode); }
    AvatarContainer* CharacterContainer() const { return _container.Get(); }
    // The node of its camera.
    Node& Eye() const { return _targetCamera->Host(); }
    const std::shared_ptr<Texture>& RenderTexture() const { return _targetCamera->CurrentTexture(); }

    void OnJoin() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    AvatarContainer& Build(const Inventory::AvatarProto& avatar, Faction::FactionColor faction,
                           bool randomIdle = false);

private:
    Inject<AvatarStudio> _studio;
    Ref<Node> _rig;
    Ref<AvatarCameraRenderer> _targetCamera;
    Ref<AvatarContainer> _container;
    const glm::vec3 _offset;
    const int _side;  // of what is drawn, in points
    bool _isKept = false;
};

}  // namespace Orvex
