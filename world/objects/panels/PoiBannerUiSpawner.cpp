/*
 * Answers range and show signals with a single place banner. Entering a range creates or reuses it
 * and fills it in, a show request opens, shows or hides it, and leaving the range destroys it. The
 * canvas is made on first need and kept for later banners.
 */
#include "world/objects/panels/PoiBannerUiSpawner.h"

#include "engine/ui/Canvas.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "world/objects/panels/PoiBannerUi.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

void PoiBannerUiSpawner::OnCreate() {
    On(&PoiBannerUiSpawner::OnEnter);
    On<GPSOutOfRangeSignal>(&PoiBannerUiSpawner::OnLeave);
    On(&PoiBannerUiSpawner::OnShowInfo);
}

void PoiBannerUiSpawner::OnEnter(const GPSInRangeSignal& signal) {
    if (_current) {
        // When one range follows another without a leave between them, the old banner is hidden
        // before it gets the new place's data.
        _current->Hide();
    } else {
        if (!_canvas) {
            _canvas = _scene->AddChild("PoiBanner");
            _canvas->Add<Canvas>().SetOrder(5);
        }
        _current = _canvas->Create<PoiBannerUi>();
    }
    _current->Initialize(signal.Place->static_object());
    if (signal.Finished) signal.Finished();
}

void PoiBannerUiSpawner::OnLeave() {
    // The member is emptied first, so a show request during the way out finds no banner and the
    // next entry makes a new one.
    if (const Ref<PoiBannerUi> banner = std::exchange(_current, nullptr)) banner->HideAndDestroy();
}

void PoiBannerUiSpawner::OnShowInfo(const ShowPOIInfo& signal) {
    if (!_current) return;
    if (!signal.Show)
        _current->Hide();
    else
        signal.ShowExpandedView ? _current->ShowExpandedView() : _current->Show();
}

}  // namespace Orvex
