/*
 * Plays one augmented reality treasure hunt as a single coroutine: check the phone, start a
 * session, wait for ground and a tap on it, open the chest, play the gem game, show the results.
 * The session's anchor callbacks run beside it and create the plane that the coroutine polls for.
 * Both ends of the coroutine call GoBack; the stage itself is torn down when the screen is
 * destroyed.
 */
#include "ar/hunt/TreasureHunter.h"

#include "ar/ArStage.h"
#include "ar/hunt/TreasurePlane.h"
#include "ar/hunt/TreasureResults.h"
#include "engine/core/Flow.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/ui/CameraTouchLayer.h"
#include "sightframe/kit/ARCapabilityChecker.h"
#include "world/WorldSignals.h"

namespace Orvex {

using namespace Sightframe;

static const ShownBy<TreasureHunter> kRow{kArTreasureHunter, {.isBusy = true}};
static constexpr const char* kArServices = "https://play.google.com/store/apps/details?id=com.google.ar.core";

void TreasureHunter::OnCreate() { OnTap(_closeButton, &TreasureHunter::GoBack); }

void TreasureHunter::OnOpen(const std::string& poiId) {
    // Opening the screen again while a hunt runs keeps that hunt and ignores the new id.
    if (!_hunt.Running()) _hunt = Hunt(poiId);
}

void TreasureHunter::OnDestroy() {
    // A stage exists only once MiniGameStarted has been fired, so a phone that was turned away
    // gets no MiniGameEnded either.
    if (!_stage) return;
    _stage->Host().Destroy();
    Fire(MiniGameEnded{});
}

// The id is taken by value because the coroutine goes on after OnOpen, and the reference it was
// given, are done.
Task<> TreasureHunter::Hunt(std::string poiId) {
    const auto phone = co_await _phone->CheckCapabilityAndSupport();
    if (!phone.ARReady()) {
        if (phone.SoftwareSupport == ARSoftwareSupport::SupportedNeedsUpdate) _device->OpenUrl(kArServices);
        GoBack();
        co_return;
    }
    Fire(MiniGameStarted{});
    StartSession();
    AddFingers();

    _instructions->SetTextKey("Treasure is buried nearby! Look around for the X that marks the spot!");
    co_await Until([this] { return bool(_plane); });
    ChangeState("WaitingForTap", "You found the X! Now just tap to dig up the treasure chest.");
    do co_await Next(_finger->Pressed);
    while (!IsOnGround(_finger->ScreenPosition()));

    ChangeState("RevealChest", "Get ready! These chests tend to be spring loaded!");
    // Held but not awaited, so the chest opens while the three seconds run. Its awaited moves take
    // 0.5 + 0.7 + 0.4 = 1.6 seconds, which leaves the lid open before the game begins.
    const Task<> chest = _plane->RevealChest(_stage->Head());
    co_await Seconds(3);
    ChangeState("Game", "Look around and find as much gold as you can before it's lost for good!");
    const int gems = co_await _game->Play(_plane->Host());

    ChangeState("Results", "");
    _instructions->Hide();
    _closeButton->Hide();
    co_await Ask<TreasureResults>(*this, gems, poiId);
    GoBack();
}

void TreasureHunter::ChangeState(const char* state, const char* instructions) {
    Log::Info(std::string("changing to ") + state);
    _instructions->SetTextKey(instructions);
}

void TreasureHunter::StartSession() {
    _stage = Host().Root().Create<ArStage>();
    IARSession& session = _stage->Session();
    session.DidAddAnchors.Add(*this, &TreasureHunter::Follow);
    session.DidUpdateAnchors.Add(*this, &TreasureHunter::Follow);
    session.DidRemoveAnchors.Add(*this, &TreasureHunter::Forget);
    ARWorldTrackingConfiguration configuration;
    configuration.lightEstimationEnabled = configuration.isAutoFocusEnabled = true;
    session.Run(configuration);
}

// They find the gems, else the ground.
void TreasureHunter::AddFingers() {
    _stage->Host().Add<TouchLayer>().MoveToFront();
    _finger = _stage->Host().Add<PressGesture>();
    auto& gems = _stage->Head().Add<CameraTouchLayer>();
    gems.layers = Physics::Mask(ArStage::kLayer);
    // Moved to the front after the ground's layer, so that a touch reaches the gems first.
    gems.MoveToFront();
}

void TreasureHunter::Follow(IARSession&, const Anchors& anchors) {
    for (const ARPlaneAnchor& ground : anchors.planes) {
        if (!_plane) {
            Log::Info("Found a plane!");
            _plane = _stage->Host().Create<TreasurePlane>();
        }
        if (!_anchor) _anchor = ground.identifier;
        // Only the followed anchor moves the plane. If A and B arrive together while none is
        // followed, A is taken and B is ignored until Forget clears A.
        if (_anchor == ground.identifier) _plane->RefreshAnchor(ground);
    }
}
// The treasure stays where it was until other ground is known.
void TreasureHunter::Forget(IARSession&, const Anchors& anchors) {
    for (const ARPlaneAnchor& ground : anchors.planes)
        if (_anchor == ground.identifier) _anchor.reset();
}

bool TreasureHunter::IsOnGround(glm::vec2 screenPoint) const {
    const Sightframe::Frame& frame = _stage->Session().CurrentFrame();
    // Without a current frame the tap counts as a miss, and Hunt waits for the next one.
    return frame &&
           !frame->HitTest(Viewport::Of(_stage->Lens()), screenPoint, ARHitTestResultType::ExistingPlane)
                .empty();
}

}  // namespace Orvex
