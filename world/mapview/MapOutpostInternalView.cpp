/*
 * Shows one settlement on a sheet that stays in place while closed, transparent, below the screen
 * and deaf to touches. Init fills and opens it, and may be called again for another settlement;
 * BackPressed closes it.
 */
#include "world/mapview/MapOutpostInternalView.h"

#include "engine/text/Format.h"
#include "engine/ui/Tweens.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/Epoch.h"

namespace Orvex {

static constexpr glm::vec2 kBelow{0, -1650};

void MapOutpostInternalView::OnCreate() {
    _canvasGroup = Host().GetOrAdd<CanvasGroup>();
    _canvasGroup->SetAlpha(0);
    _canvasGroup->SetBlocksTouches(false);
    _panelPivot->Transform().SetAnchoredPosition(kBelow);
    _backBtn->Clicked.Add(*this, &MapOutpostInternalView::BackPressed);
}

void MapOutpostInternalView::Init(const Inventory::SettlementPlayerDataProto& settlement) {
    _txtTitle->SetText(settlement.title());
    // The invariant culture keeps a point in the decimals, so they can't be confused with the
    // comma between the two numbers.
    _txtLatLon->SetText(Format(Culture::Invariant(), "[{0} , {1}]",
                               float(settlement.location().lat_degrees()),
                               float(settlement.location().lon_degrees())));
    _txtDescription->SetText(settlement.description());
    _txtTime->SetText(
        Format("{0:d} {0:t}", Utils::Epoch::FromEpochTime(settlement.outpost_info().timestamp()).ToLocal()));
    _outpostImage->Show(settlement.outpost_info().active());
    _poiImage->Show(!settlement.image_url().empty());
    if (!settlement.image_url().empty()) _poiImage->LoadImage(settlement.image_url());
    _canvasGroup->SetBlocksTouches(true);
    Fade(*_canvasGroup, 1, 0.5f);
    MoveAnchored(*_panelPivot, {}, 0.5f).SetEase(Ease::OutBack);
}

void MapOutpostInternalView::BackPressed() {
    // Touches are let through at once, before the sheet has left. The fade waits out the half
    // second of the slide, otherwise the sheet would vanish before it is down.
    _canvasGroup->SetBlocksTouches(false);
    MoveAnchored(*_panelPivot, kBelow, 0.5f).SetEase(Ease::InBack);
    Fade(*_canvasGroup, 0, 0.5f).SetDelay(0.5f);
}

}  // namespace Orvex
