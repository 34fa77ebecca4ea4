#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "engine/render/Color.h"

namespace Orvex {

class EnvironmentController;
class GameMasterTemplateUpdate;
class Map;

// How the light of one time of day looks.
struct AtmosphereSettings {
    Color skyTop, skyHorizon, ambientSky, ambientGround, sunlight;
    float intensity;
    static AtmosphereSettings Lerp(const AtmosphereSettings& from, const AtmosphereSettings& to,
                                   float amount);
};

// The light on the map follows the real sun there, as long as the server wants day and night; else it is
// always day.
class AtmosphereSystem : public Component {
public:
    // 0.001 with the sun overhead, 0.5 at the horizon, 1 straight below.
    static float TimeOfDay(float sunAltitude);
    // The last look that has begun by then.
    static size_t LookAt(float timeOfDay);
    static const AtmosphereSettings& Look(size_t index);

    void OnStart() override;
    void OnUpdate() override;

private:
    void Follow(bool atOnce);
    void Apply(const AtmosphereSettings& settings);

    Inject<EnvironmentController> _environment;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<Map> _map;
    AtmosphereSettings _shown;
    double _nextLook = 0;
    size_t _look = 0;
    Tween _transition;
};

}  // namespace Orvex
