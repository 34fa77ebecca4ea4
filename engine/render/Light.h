#pragma once

#include "engine/core/Component.h"
#include "engine/render/Color.h"

namespace Engine {

class SceneRenderer;

// The sun: shines along its node's forward axis on everything. The brightest one that is enabled counts.
class Light : public Component {
public:
    Color color = Rgb(0xFFF3DC);
    float intensity = 0.55f;
    float shadowStrength = 0.4f;  // 0: no shadows

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<SceneRenderer> _scene;
};

}  // namespace Engine
