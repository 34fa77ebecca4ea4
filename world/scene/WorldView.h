#pragma once

#include "app/login/IWorldViewFactory.h"
#include "app/safety/WarningUi.h"

namespace Orvex {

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

private:
    void OnActionStatus(const MimeoActionStatusSignal& signal);

    Inject<WarningUi::Factory> _warnings;
};

}  // namespace Orvex
