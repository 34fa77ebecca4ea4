#pragma once

#include "app/login/IWorldViewFactory.h"
#include "app/safety/WarningUi.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class PlayerApi;
struct MimeoActionStatusSignal;

// The world around the player: the top of its scene.
class WorldView : public Component {
public:
    // Makes it, once.
    class Factory : public Service, public IWorldViewFactory {
    public:
        void Create() override;

    private:
        Inject<Node> _scene;
        Ref<Node> _world;
    };

    void OnCreate() override;
    void OnUpdate() override;

private:
    void OnActionStatus(const MimeoActionStatusSignal& signal);

    Inject<WarningUi::Factory> _warnings;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<PlayerApi> _playerApi;
    Ref<Label> _watermark;  // where the player is, for those who test
    double _nextPosition = 0;
};

}  // namespace Orvex
