/*
 * Builds a lit scene on a layer of its own, with an AR session and a camera node in it. The camera
 * is on the head, so Lens needs OnCreate to have run.
 */
#include "ar/ArStage.h"

#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "sightframe/kit/ARCameraView.h"
#include "world/scene/Stage.h"

namespace Orvex {

Camera& ArStage::Lens() const { return *_head->Get<Camera>(); }

void ArStage::OnCreate() {
    Host().SetLayer(kLayer);
    Environment& look = Host().Add<Stage>().Look();
    look.fog = false;
    look.ambientSky = Rgb(0x8E98A8);
    look.ambientGround = Rgb(0x625A55);
    // Twelve metres in scene units: 312 at a scale of 26.
    look.shadowDistance = 12 * _worldScale;
    auto& sun = Host().Create<Light>();
    sun.Host().SetLocalRotation(FromEuler({46, 52, 0}));
    sun.intensity = 0.7f;
    sun.shadowStrength = 1;
    _session = Sightframe::NativeARSession::Create(Scope());
    _session->WorldScale = _worldScale;
    _head = Host().AddChild("Head");
    _head->Add<Sightframe::ARCameraView>(kLayer);
}

}  // namespace Orvex
