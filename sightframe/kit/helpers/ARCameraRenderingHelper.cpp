/*
 * Ties the drawing of the camera picture to the run of a session: Begin gets a feed and hooks it
 * into the camera's drawing, and Stop undoes this on pause, deinitialization or destruction.
 */
#include "sightframe/kit/helpers/ARCameraRenderingHelper.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Node.h"
#include "engine/render/Camera.h"

namespace Sightframe {

void ARCameraRenderingHelper::OnCreate() {
    _camera = Host().GetOrAdd<Camera>();
    _camera->clear = Camera::Clear::Color;
    _hub->DidRun.Add(*this, [this](IARSession& session) { Begin(session); });
    _hub->DidPause.Add(*this, [this] { Stop(); });
    _hub->WillDeinitialize.Add(*this, [this] { Stop(); });
}

void ARCameraRenderingHelper::Begin(IARSession& session) {
    // A further run without a pause keeps the feed it has.
    if (_drawing || !_camera) return;
    _feed = _feeds->GetCameraFeed(session, {.mode = ARCameraFeed::Resolution::Screen});
    _feed->SetCameraToBeUpdated(_camera.Get());
    _screen.emplace(*_device);
    _drawing = Own<Owner>(new Owner);
    _feed->FeedUpdated.Add(*_drawing, [this](ARCameraFeed& feed) {
        // Scales after projecting, by the same zoom that Draw gets, so scene and picture stay
        // aligned.
        _camera->fixedProjection = glm::scale(glm::mat4(1), {zoom, zoom, 1}) * feed.ProjectionTransform();
    });
    _camera->beforeDraw.Add(*_drawing, [this] { _feed->Take(); });
    _camera->cleared.Add(*_drawing, [this] { _feed->Draw(zoom); });
}

void ARCameraRenderingHelper::Stop() {
    // Let go first, since its handlers use _feed. Stop may run repeatedly.
    _drawing = nullptr;
    _screen.reset();
    if (_feed) _feed->SetCameraToBeUpdated(nullptr);
    _feed = {};
}

}  // namespace Sightframe
