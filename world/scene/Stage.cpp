/*
 * Hands the renderer a stage rooted at the host node while enabled, and announces map stages
 * opening and closing.
 */
#include "world/scene/Stage.h"

#include "engine/core/Node.h"
#include "world/WorldSignals.h"

namespace Orvex {

void Stage::OnCreate() { _stage = {&Host(), _renderer->environment}; }

void Stage::OnEnable() {
    _renderer->Add(_stage);
    if (_place == OnMap) Fire(MapStageOpened{});
}
void Stage::OnDisable() {
    _renderer->Remove(_stage);
    if (_place == OnMap) Fire(MapStageClosed{});
}

}  // namespace Orvex
