#pragma once

#include "app/screens/Screen.h"
#include "ar/hunt/CollectionGame.h"
#include "engine/ui/Gestures.h"
#include "sightframe/kit/ARSession.h"

namespace Engine {
class Device;
}
namespace Sightframe {
class ARCapabilityChecker;
}

namespace Orvex {

class ArStage;
class TreasurePlane;

// Opens with the id of the place where the treasure lies.
inline constexpr ScreenId<std::string> kArTreasureHunter{"ArTreasureHunter"};

// One treasure, from the first look around to its gold.
class TreasureHunter : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& poiId) override;
    void OnDestroy() override;

private:
    Task<> Hunt(std::string poiId);
    void ChangeState(const char* state, const char* instructions);
    void StartSession();
    void AddFingers();
    void Follow(Sightframe::IARSession&, const Sightframe::Anchors& anchors);
    void Forget(Sightframe::IARSession&, const Sightframe::Anchors& anchors);
    bool IsOnGround(glm::vec2 screenPoint) const;

    Slot<Label> _instructions{this, "instructions"};
    Slot<CollectionGame> _game{this, "game"};
    Slot<Button> _closeButton{this, "closeButton"};

    Inject<Engine::Device> _device;
    Inject<Sightframe::ARCapabilityChecker> _phone;

    Ref<ArStage> _stage;
    Ref<PressGesture> _finger;
    Ref<TreasurePlane> _plane;
    std::optional<Sightframe::Guid> _anchor;  // that it follows
    Task<> _hunt;
};

}  // namespace Orvex
