#include "world/scene/Watermark.h"

#include "engine/text/Format.h"
#include "engine/ui/Canvas.h"
#include "maps/MapTiles.h"
#include "platform/plugin/DeviceManager.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/scene/Map.h"

namespace Orvex {

void Watermark::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(-11); }  // behind the buttons around the map

void Watermark::OnCreate() {
    _phone->Show(_gameMaster->IsFeatureEnabled(FeatureFlags::WATERMARK));  // for those who test
    const auto show = [this](const std::string& copyright) {
        _copyright->SetText(copyright);
        _copyright->Show(!copyright.empty());
    };
    _tiles->copyrightUpdated.Add(*this, show);
    // The text that is current already is shown at once, without waiting for the next update.
    show(_tiles->CurrentCopyright());
}

void Watermark::OnUpdate() {
    const double now = Loop().clock.realTime;
    if (now < _nextPosition) return;
    // Counted from now and not from the last due time, so a long pause isn't followed by a burst
    // of updates.
    _nextPosition = now + 0.25;
    _print->Show(_map->Host().ActiveInHierarchy());  // not over other screens
    const LatLng& place = _map->LatestPlayerLatLng();
    const std::string& inside = _playerApi->CurrentPoiId;
    // Inside a place its id stands instead of the coordinates, which have up to six decimals and a
    // point in any language.
    _position->SetText(!inside.empty() ? inside
                                       : Format(Culture::Invariant(), "{0:0.######}, {1:0.######}",
                                                place.Latitude, place.Longitude));
    const auto phone = _device->CurrentLocation();
    _phone->SetText(Format(Culture::Invariant(), "[ {0} , {1} ]", phone.LatitudeDeg, phone.LongitudeDeg));
}

}  // namespace Orvex
