#pragma once

#include "app/login/IWorldViewFactory.h"
#include "app/safety/WarningUi.h"

namespace Orvex {

class GameMasterTemplateUpdate;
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

    // What hides while a mini-game runs; the things on the map stay.
    std::vector<Ref<Node>> minigameDisabledNodes;

private:
    void ShowForMinigame(bool running);
    void OnActionStatus(const MimeoActionStatusSignal& signal);

    Inject<WarningUi::Factory> _warnings;
    Inject<GameMasterTemplateUpdate> _gmt;
    Ref<Label> _watermark;  // where the player is, for those who test
    double _nextPosition = 0;
};

}  // namespace Orvex
