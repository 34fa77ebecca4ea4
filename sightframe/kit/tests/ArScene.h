/*
 * Builds a yard, a phone in it and a scope with the kit installed, so that a test can run a
 * session, step the loop and look at the newest frame.
 */
#pragma once

#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/ui/Ui.h"
#include "sightframe/kit/Install.h"
#include "sightframe/kit/NativeARSession.h"
#include "standins/ar/ArPhone.h"

namespace Sightframe {

// A scene on a phone in the made-up yard.
struct ArScene {
    ArScene() {
        scope.Single<Device>();
        scope.Single<Ui, LayoutSource>();
        InstallKit(scope);
        phone.Install(scope);
    }
    ~ArScene() {
        session = nullptr;
        root = nullptr;
    }

    // Opens a session and runs it.
    void Run(const ARWorldTrackingConfiguration& configuration = {}) {
        if (!session) session = NativeARSession::Create(scope);
        session->Run(configuration);
    }
    void Step(float seconds = 1 / 30.f) { loop.Step(seconds); }
    void StepFor(float seconds) {
        // Rounds up to whole steps: 0.15 s takes 5 of 1/30 s.
        for (; seconds > 0; seconds -= 1 / 30.f) Step();
    }
    // Needs a session that already has a frame. To keep a frame beyond the next step, hold
    // CurrentFrame() itself.
    const ARFrame& Frame() { return *session->CurrentFrame(); }

    Orvex::StandIns::Yard yard;
    Orvex::StandIns::YardCamera camera{yard};
    Orvex::StandIns::ArPhone phone{camera};
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "scene");
    Own<NativeARSession> session;
};

}  // namespace Sightframe
