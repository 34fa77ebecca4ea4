#include "world/scene/WorldView.h"

#include "engine/core/Euler.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "rpc/RpcSignals.h"
#include "runtime/data/Layers.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void WorldView::Factory::Create() {
    if (_world) return;
    _world = _scene->AddChild("World", std::make_unique<Container>(Loop(), &Scope()));
    _world->Add<WorldView>();
    Scope().Get<WorldParts>().Create(*_world);
    Fire(MimeoSetupSignal{});
}

void WorldView::OnCreate() {
    Node& sun = Host().Create<Light>().Host();
    sun.SetLocalRotation(FromEuler({52, 40, 0}));

    // What fingers find where nothing stands.
    Node& ground = Host().AddChild("Ground");
    ground.SetLayer(Layers::Terrain);
    constexpr float kWide = 20000;
    ground.Add<Collider>().SetBox({kWide, 1, kWide}, {0, -0.5f, 0});
}

}  // namespace Orvex
