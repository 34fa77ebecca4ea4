#include "engine/render/TrailRenderer.h"

#include "engine/core/Node.h"

namespace Engine {

void TrailRenderer::Clear() {
    _trail.clear();
    _ages.clear();
    SetPoints({});
}

void TrailRenderer::OnDisable() {
    LineRenderer::OnDisable();
    Clear();
}

void TrailRenderer::OnLateUpdate() {
    if (_trail.empty() && !emitting) return;
    for (float& age : _ages) age += Loop().clock.delta;
    while (!_ages.empty() && _ages.back() > seconds) {
        _ages.pop_back();
        _trail.pop_back();
    }
    if (emitting) {
        // The first point goes along with the node until it is far enough from the second.
        const glm::vec3 now = Host().Position();
        if (_trail.size() < 2 || glm::distance(_trail[0], _trail[1]) >= minDistance) {
            _trail.insert(_trail.begin(), now);
            _ages.insert(_ages.begin(), 0);
        }
        _trail[0] = now;
        _ages[0] = 0;
    }
    SetPoints(_trail);
}

}  // namespace Engine
