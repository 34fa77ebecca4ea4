#pragma once

#include "avatar/AvatarSignals.h"
#include "avatar/CustomUiAvatar.h"

namespace Orvex {

class IPlayerApi;
class NewGame;

// The player's own figure in a small picture. It changes with the one on the map.
class LoadUiAvatar : public CustomUiAvatar {
public:
    LoadUiAvatar() : CustomUiAvatar({-0.3f, 0, 0}, 256) {}
    void OnJoin() override;
    void OnCreate() override;
    void OnEnable() override;

private:
    void CreateAvatar(const Inventory::AvatarProto& avatar);

    Inject<IPlayerApi> _playerApi;
    Inject<NewGame> _newGame;
    std::shared_ptr<const Inventory::AvatarProto> _avatar;  // for when the picture shows again
};

}  // namespace Orvex
