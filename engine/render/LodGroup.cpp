/*
 * Picks the first level whose threshold the thing's share of the picture reaches, or the forced
 * one, and switches the level nodes only when that choice changes.
 */
#include "engine/render/LodGroup.h"

#include "engine/render/Camera.h"

namespace Engine {

void LodGroup::ForceLod(int level) {
    _forced = std::min(level, int(levels.size()) - 1);
    OnLateUpdate();
}

int LodGroup::Fitting() const {
    const Camera* camera = Camera::Main(Scope());
    if (!camera) return 0;
    const float tall = size * Host().WorldScale().y;
    const float seen = camera->orthographic
                           ? camera->orthographicSize * 2
                           : 2 * glm::distance(Host().Position(), camera->Host().Position()) *
                                 std::tan(glm::radians(camera->fieldOfView) / 2);
    // Size 2 at distance 10 with a 60 degree view: about 11.5 units are seen, the share is 0.17,
    // so a level with height 0.1 fits.
    for (size_t i = 0; i < levels.size(); ++i)
        if (tall >= levels[i].height * seen) return int(i);
    return int(levels.size());
}

void LodGroup::OnLateUpdate() {
    const int shown = _forced == kAutomatic ? Fitting() : _forced;
    if (shown == std::exchange(_shown, shown)) return;
    for (size_t i = 0; i < levels.size(); ++i)
        if (levels[i].node) levels[i].node->SetActive(int(i) == shown);
}

}  // namespace Engine
