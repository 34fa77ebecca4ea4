#pragma once

#include "world/objects/places/Place.h"

namespace Orvex {

class BoostsVfxManager;
class IPoiDepletedTimer;
class QuestChainController;
class TapLimiter;

// A heap of one resource that anybody may harvest. Harvested, it is gone for a while, and a sign tells how
// long.
class ResourceCenterPOI : public Place {
public:
    using Place::Place;

    Resource::ResourceType GetResource() const;
    // Larger while somebody's boost promises more.
    float HeapSize() const;
    // While the player is there, what is played with stands in its place.
    void ShowModel(bool show);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    Form GetForm() override;
    bool Rests() override;
    bool EmptiesAtRest() override { return true; }
    float RestProgress() override;
    Node* SignBearer() override;
    std::shared_ptr<Mesh> SignPicture() override;
    void OnShown() override;
    void OnEntityUpdated() override;
    bool CanBeTapped() override { return !_opened; }
    void Enter() override { Visit(); }
    bool AsksTotem() override { return !Rests(); }
    void OnAsked(bool opened) override;

private:
    float SignSize() const;
    Task<> Visit();
    void Leave();

    Inject<IPoiDepletedTimer> _timer;
    Inject<QuestChainController> _quests;
    Inject<TapLimiter> _taps;
    Ref<BoostsVfxManager> _boosts;
    bool _opened = false, _hasModel = true;
};

}  // namespace Orvex
