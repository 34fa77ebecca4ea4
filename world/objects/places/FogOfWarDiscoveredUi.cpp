#include "world/objects/places/FogOfWarDiscoveredUi.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/media/CommonSkipButton.h"
#include "world/objects/MapEntity.h"
#include "world/objects/panels/PoiBannerUi.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

static const ShownBy<FogOfWarDiscoveredUi> kDiscovered{"FogOfWarDiscovered"};

void FogOfWarDiscoveredUi::OnCreate() { OnTap(_skipButton, &FogOfWarDiscoveredUi::OnSkipReveal); }

void FogOfWarDiscoveredUi::OnOpen(const OpenScreenSignal& signal) {
    const auto entity = std::any_cast<MapEntity>(signal.With);
    _discovered->SetTextKey(entity->static_object().has_settlement_info() ? "Settlement discovered!"
                                                                          : "Place discovered!");
    Fire(GPSInRangeSignal{entity, [this] { Fire(ShowPOIInfo{}); }});
}

void FogOfWarDiscoveredUi::OnSkipReveal() {
    _skipButton->SetInteractable(false);
    Fire(ShowPOIInfo{.Show = false});
    if (!_totems->IsTotemModeActivated()) _skip->ForceBeginSkipping();
}

}  // namespace Orvex
