/*
 * Slides a button in while the map is seen from far away, and out otherwise; a press closes it and
 * opens the roads screen. The controller asks for one or the other on every update, and _isOpened
 * lets only a change start a slide.
 */
#include "settlement/roads/RoadViewCameraController.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Tweens.h"
#include "protocol/player/Feature.pb.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerProfileManager.h"
#include "settlement/SettlementSignals.h"
#include "world/camera/CameraOrbitController.h"

namespace Orvex {

static constexpr float kFarAway = 0.9f;  // of the way that the camera can go
static constexpr glm::vec2 kOutside{-200, 0}, kInside{24, 0};

void RoadViewConfirmationDialogue::OnCreate() {
    _confirmButton->Clicked.Add(*this, [this] {
        CloseDialogue();
        Fire(OpenScreenSignal{kWorldRoadView});
    });
    _confirmButton->Transform().SetAnchoredPosition(kOutside);
    _confirmButton->Hide();
}

void RoadViewConfirmationDialogue::OpenDialogue() {
    // Asked again on each update until it opens, so the button comes as soon as the gate does.
    if (!_isOpened && Scope().Get<PlayerProfileManager>().IsOpen(Gate::Roads)) Slide(true);
}
void RoadViewConfirmationDialogue::CloseDialogue() {
    if (_isOpened) Slide(false);
}
void RoadViewConfirmationDialogue::Slide(bool in) {
    _isOpened = in;
    _confirmButton->Show();
    // On the way out the button stops taking presses at once, though it stays visible for another
    // half second.
    _confirmButton->SetInteractable(in);
    // Without this, the end of an earlier slide out could hide a button that is coming back in.
    _slide.Kill();
    _slide = MoveAnchored(*_confirmButton, in ? kInside : kOutside, 0.5f)
                 .SetEase(in ? Ease::OutBack : Ease::InBack)
                 .OnComplete([this, in] { _confirmButton->Show(in); });
}

void RoadViewCameraController::OnCreate() {
    Node& canvas = Host().AddChild("RoadView");
    canvas.Add<Canvas>().SetOrder(5);
    _dialogue = canvas.Create<RoadViewConfirmationDialogue>();
    On<OpenScreenSignal>(
        [this](const OpenScreenSignal& signal) { _isWorldView = signal.Screen == kWorldView; });
}

void RoadViewCameraController::OnUpdate() {
    if (_isWorldView && _camera->PercentZoom() >= kFarAway)
        _dialogue->OpenDialogue();
    else
        _dialogue->CloseDialogue();
}

}  // namespace Orvex
