#pragma once

#include "ar/dice/MonoDepthHelper.h"
#include "engine/core/Node.h"
#include "settlement/harvest/IDiceTossARManager.h"

namespace Sightframe {
class ARCapabilityChecker;
class ArEngine;
}  // namespace Sightframe

namespace Orvex {

class ArStage;

// How well a phone can tell how far away things are.
enum class MonoDepthSupportType : int32_t { None, Software, Native };

// The dice are as large as on the board: it is the world around the phone that grows. They bounce off all
// that it sees.
class DiceTossARManager : public Service, public IDiceTossARManager {
public:
    MonoDepthSupportType minimum = MonoDepthSupportType::Software;  // none: always the board
    MonoDepthSupportType support = MonoDepthSupportType::None;      // so far no phone says that it has any

    bool ShouldUseArDiceToss() const override;
    Task<DiceTray*> Begin() override;
    void Stop() override;

    void OnUpdate() override;

private:
    Inject<Node> _scene;
    Inject<Sightframe::ArEngine> _engine;
    Inject<Sightframe::ARCapabilityChecker> _phone;
    Ref<ArStage> _stage;
    Ref<DiceTray> _tray;
    std::unique_ptr<MonoDepthHelper> _surfaces;
    std::optional<glm::vec3> _ground;
};

}  // namespace Orvex
