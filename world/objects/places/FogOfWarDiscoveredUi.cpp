/*
 * Tells whether a settlement or another place was discovered, and asks for its banner with a range
 * signal whose callback fires ShowPOIInfo.
 */
#include "world/objects/places/FogOfWarDiscoveredUi.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/media/CommonSkipButton.h"
#include "world/WorldSignals.h"
#include "world/objects/panels/PoiBannerUi.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

static const ShownBy<FogOfWarDiscoveredUi> kRow{kFogOfWarDiscovered, {.behind = Behind::World}};

void FogOfWarDiscoveredUi::OnCreate() { OnTap(_skipButton, &FogOfWarDiscoveredUi::OnSkipReveal); }

void FogOfWarDiscoveredUi::OnOpen(const MapEntity& entity) {
    // Without an entity there is nothing to announce, so the screen leaves at once.
    if (!entity) return GoBack();
    _discovered->SetTextKey(entity->static_object().has_settlement_info() ? "Settlement discovered!"
                                                                          : "Place discovered!");
    Fire(GPSInRangeSignal{entity, [this] { Fire(ShowPOIInfo{}); }});
}

void FogOfWarDiscoveredUi::OnSkipReveal() {
    // One tap is enough: the button goes dead, and in totem mode just the banner is hidden,
    // without any skipping.
    _skipButton->SetInteractable(false);
    Fire(ShowPOIInfo{.Show = false});
    if (!_totems->IsTotemModeActivated()) _skip->ForceBeginSkipping();
}

}  // namespace Orvex
