/*
 * Stands in for a device's AR session: a test calls Look, and listeners get a frame as if a camera
 * had made it. Run and Pause report success at once, anchors are ignored, and there is no depth
 * model.
 */
#pragma once

#include "sightframe/kit/ARSession.h"

namespace Sightframe {

// Sees what a test shows it.
class TestARSession : public IARSession {
public:
    TestARSession(Container& scope, const Guid& stage)
        : IARSession(scope.Get<Sightframe::ARSession>(), stage) {}
    ~TestARSession() override {
        Leave();
        EndOwned();
    }

    // Its camera is there, and sees this.
    void Look(const glm::vec3& place, std::optional<ImageBuffer> picture = {}) {
        ARFrame::Serialized seen;
        seen.serializedCamera.transform = glm::mat4(1);
        // glm matrices are stored by column, and the fourth column is the translation: for the
        // place (1, 2, 3) it becomes (1, 2, 3, 1), with no rotation.
        seen.serializedCamera.transform[3] = glm::vec4(place, 1);
        if (picture) {
            const auto& plane = picture->AllPlanes().front();
            seen.serializedCamera.cpuImageResolution = {plane.width, plane.height};
            seen.serializedImageBuffer = picture->SerializeWithCompression(false, 0);
        }
        _frame = std::make_shared<SerializedARFrame>(std::move(seen));
        // Told after _frame is set, so a listener who looks there finds this same frame.
        Tell(&SessionEvents::DidUpdateFrame, _frame);
    }

    void Run(const ARWorldTrackingConfiguration& configuration, RunOptions) override {
        HasRun(configuration);
    }
    void Pause() override { HasPaused(); }
    void AddAnchor(const ARAnchor&) override {}
    void RemoveAnchor(const ARAnchor&) override {}
    ModelParams MonoDepthModelParams() override { return {}; }
};

}  // namespace Sightframe
