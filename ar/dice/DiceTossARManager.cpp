/*
 * Runs a dice toss on a real floor. Begin builds a stage, gets the ground from a detected plane or
 * from the proxy, and only then puts the tray there. Each update lets dice in flight bounce off
 * the surfaces seen, until Stop takes the stage down.
 */
#include "ar/dice/DiceTossARManager.h"

#include "ar/ArStage.h"
#include "ar/dice/MonoDepthEditorProxy.h"
#include "dice/DiceTray.h"
#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "sightframe/kit/ARCapabilityChecker.h"
#include "sightframe/kit/MatrixUtils.h"

namespace Orvex {

using namespace Sightframe;

// What the engine needs for depth.
static constexpr const char *kMonoDepthUrl = "https://sightframe.orvex.invalid/monodepth_0_7_3.mlmodel",
                            *kDbowUrl = "https://sightframe.orvex.invalid/dbow_b50_l3.bin";

bool DiceTossARManager::ShouldUseArDiceToss() const {
    // The first test is needed, as None >= None would otherwise let a phone without depth through.
    return minimum != MonoDepthSupportType::None && support >= minimum && _phone->ARReady();
}

void DiceTossARManager::StartSession() {
    _engine->SetDbowUrl(kDbowUrl);
    _engine->SetMonodepthUrl(kMonoDepthUrl);
    if (CurrentMonoDepthEditorMode == MonoDepthEditorMode::UseRemoteApp)
        _surfaces = std::make_unique<MonoDepthHelper>(_stage->Lens());
    IARSession& session = _stage->Session();
    session.DidAddAnchors.Add(*this, [this](IARSession&, const Anchors& anchors) {
        // The first plane found stays the ground; later ones must not move a tray that is in use.
        if (_stage && !_ground && !anchors.planes.empty())
            _ground = MatrixUtils::ToPosition(anchors.planes.front().transform);
    });
    session.DidUpdateFrame.Add(*this, [this](IARSession&, const Sightframe::Frame& frame) {
        if (_surfaces) _surfaces->Follow(*frame);
    });
    ARWorldTrackingConfiguration configuration;
    configuration.isDepthEstimationEnabled = true;
    configuration.depthTargetFrameRate = 20;
    session.Run(configuration);
}

Task<DiceTray*> DiceTossARManager::Begin() {
    constexpr float kBoardUnitsInAMetre = 26;
    _stage = _scene->Create<ArStage>(kBoardUnitsInAMetre);
    if (CurrentMonoDepthEditorMode == MonoDepthEditorMode::UseProxy) {
        auto& proxy = _stage->Host().Create<MonoDepthEditorProxy>(kBoardUnitsInAMetre);
        _stage->Head().SetPosition(proxy.ArCameraParent->Position());
        _stage->Head().SetRotation(proxy.ArCameraParent->Rotation());
        _stage->Lens().clear = Camera::Clear::Sky;
        _ground = proxy.Host().Position();
    } else {
        StartSession();
    }
    co_await Until([this] { return _ground.has_value(); });
    _tray = _stage->Host().Create<DiceTray>(DiceGround::Floor);
    const glm::vec3 ahead = _stage->Head().Forward();
    _tray->Host().SetLocalPosition(*_ground);
    // Only the turn about the upright axis is taken, so the tray stays level however the phone is
    // tilted: looking along +x gives 90 degrees.
    _tray->Host().SetLocalRotation(FromEuler({0, glm::degrees(std::atan2(ahead.x, ahead.z)), 0}));
    co_return _tray.Get();
}

void DiceTossARManager::Stop() {
    // The helper holds a reference to the stage's camera, so it goes before the stage.
    _surfaces = nullptr;
    _ground.reset();
    if (_stage) _stage->Host().Destroy();
    _stage = nullptr;
}

void DiceTossARManager::OnUpdate() {
    if (!_tray) return;
    // The lead of the last update is only compared, not read through, so that a change is logged
    // once.
    const Dice* leadBefore = std::exchange(_lead, _tray->LeadDice());
    for (size_t i = 0; i < 2; ++i) {
        const Dice& die = _tray->Die(i);
        if (&die == _lead && _lead != leadBefore)
            Log::Info("ARSettlementViewDiceController.SetLeadDice -- Dice Index = " + std::to_string(i));
        if (_surfaces && die.IsThrown() && !die.IsSettled())
            _surfaces->CheckAndReactToCollision(die.Body(), 2 * Dice::kHalf);
    }
}

}  // namespace Orvex
