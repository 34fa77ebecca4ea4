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
class Dice;

// How well a phone can tell how far away things are.
enum class MonoDepthSupportType : int32_t { None, Software, Native };

// What stands in for a phone's depth while a game is made.
enum class MonoDepthEditorMode : int32_t { NoMonoDepth, UseRemoteApp, UseProxy };

// The dice are as large as on the board: it is the world around the phone that grows. They bounce off all
// that it sees.
class DiceTossARManager : public Service, public IDiceTossARManager {
public:
    MonoDepthSupportType minimum = MonoDepthSupportType::Software;  // none: always the board
    MonoDepthSupportType support = MonoDepthSupportType::None;      // so far no phone says that it has any
    MonoDepthEditorMode CurrentMonoDepthEditorMode = MonoDepthEditorMode::UseRemoteApp;

    bool ShouldUseArDiceToss() const override;
    Task<DiceTray*> Begin() override;
    void Stop() override;

    void OnUpdate() override;

private:
    void StartSession();

    Inject<Node> _scene;
    Inject<Sightframe::ArEngine> _engine;
    Inject<Sightframe::ARCapabilityChecker> _phone;
    Ref<ArStage> _stage;
    Ref<DiceTray> _tray;
    const Dice* _lead = nullptr;
    std::unique_ptr<MonoDepthHelper> _surfaces;
    std::optional<glm::vec3> _ground;
};

}  // namespace Orvex
