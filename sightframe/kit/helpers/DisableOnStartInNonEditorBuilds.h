#pragma once

#include "engine/core/Node.h"

namespace Sightframe {

// For what only helps whoever builds a scene.
class DisableOnStartInNonEditorBuilds : public Engine::Component {
public:
    void OnStart() override { Host().SetActive(false); }
};

}  // namespace Sightframe
