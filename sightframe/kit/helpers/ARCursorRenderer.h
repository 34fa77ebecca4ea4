#pragma once

#include "sightframe/kit/ARSession.h"
#include "sightframe/kit/helpers/Template.h"

namespace Sightframe {

// Keeps a cursor on the surface that the middle of the screen shows, turned to the player.
class ARCursorRenderer : public Component {
public:
    Ref<Engine::Camera> Camera;
    Template CursorObject;

    void OnStart() override;
    void OnDestroy() override;

private:
    void Place(const ARFrame& frame);

    Inject<ARSession> _hub;
    Ref<Node> _spawnedCursorObject;
};

}  // namespace Sightframe
