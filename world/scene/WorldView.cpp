/*
 * Builds the world below the scene and watches over the location service. The factory makes a node
 * with a scope of its own, puts the view and then the parts into it, and tells the others last.
 */
#include "world/scene/WorldView.h"

#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/text/Format.h"
#include "rpc/RpcSignals.h"
#include "runtime/data/Layers.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void WorldView::Factory::Create() {
    // Further calls do nothing while _world is set.
    if (_world) return;
    _world = _scene->AddChild("World", std::make_unique<Container>(Loop(), &Scope()));
    // Registered before the parts are created, so that they can inject it.
    _world->Scope().Instance(_world->Add<WorldView>());
    Scope().Get<WorldParts>().Create(*_world);
    Fire(MimeoSetupSignal{});
}

void WorldView::OnCreate() {
    // What fingers find where nothing stands.
    Node& ground = Host().AddChild("Ground");
    ground.SetLayer(Layers::Terrain);
    constexpr float kWide = 20000;
    // A box of height 1 with its middle at -0.5 has its top at y = 0, level with the map.
    ground.Add<Collider>().SetBox({kWide, 1, kWide}, {0, -0.5f, 0});

    On(&WorldView::OnActionStatus);
}

void WorldView::OnActionStatus(const MimeoActionStatusSignal& signal) {
    if (signal.Type != StatusType::LocationServices) return;
    Log::Warning(Format("[{0}] {1} LocationServices {2}", Loop().clock.frame, Host().Name(),
                        signal.Success ? "restored" : "lost"));
    WarningUi* shown = _warnings->Find(WarningType::LocationServices);
    if (signal.Success && shown) shown->Host().Destroy();
    // While a warning about the connection is up, none about the location is added.
    if (!signal.Success && !shown && !_warnings->Find(WarningType::InternetConnection))
        _warnings->Create(WarningType::LocationServices);
}

}  // namespace Orvex
