#include "world/scene/WorldView.h"

#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/text/Format.h"
#include "engine/ui/Canvas.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/data/Layers.h"
#include "services/player/PlayerApi.h"
#include "world/scene/Map.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void WorldView::Factory::Create() {
    if (_world) return;
    _world = _scene->AddChild("World", std::make_unique<Container>(Loop(), &Scope()));
    _world->Scope().Instance(_world->Add<WorldView>());
    Scope().Get<WorldParts>().Create(*_world);
    Fire(MimeoSetupSignal{});
}

void WorldView::OnCreate() {
    // What fingers find where nothing stands.
    Node& ground = Host().AddChild("Ground");
    ground.SetLayer(Layers::Terrain);
    constexpr float kWide = 20000;
    ground.Add<Collider>().SetBox({kWide, 1, kWide}, {0, -0.5f, 0});

    On(&WorldView::OnActionStatus);

    if (!_gmt->IsFeatureEnabled(FeatureFlags::WATERMARK)) return;
    _watermark = Host().Create<Canvas>().Host().Create<Label>();
    _watermark->SetStyle("small muted");
}

void WorldView::OnUpdate() {
    const double now = Loop().clock.realTime;
    if (!_watermark || now < _nextPosition) return;
    _nextPosition = now + 0.25;
    const LatLng& place = Scope().Get<Map>().LatestPlayerLatLng();
    const std::string& inside = _playerApi->CurrentPoiId;
    _watermark->SetText(!inside.empty() ? inside
                                        : Format(Culture::Invariant(), "{0:0.######}, {1:0.######}",
                                                 place.Latitude, place.Longitude));
}

void WorldView::OnActionStatus(const MimeoActionStatusSignal& signal) {
    if (signal.Type != StatusType::LocationServices) return;
    Log::Warning(Format("[{0}] {1} LocationServices {2}", Loop().clock.frame, Host().Name(),
                        signal.Success ? "restored" : "lost"));
    WarningUi* shown = _warnings->Find(WarningType::LocationServices);
    if (signal.Success && shown) shown->Host().Destroy();
    if (!signal.Success && !shown && !_warnings->Find(WarningType::InternetConnection))
        _warnings->Create(WarningType::LocationServices);
}

}  // namespace Orvex
