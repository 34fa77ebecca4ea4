#pragma once

#include "world/objects/places/Place.h"

namespace Orvex {

class BoostsVfxManager;
class FogOfWarReveal;
class GameMasterTemplateUpdate;
class InventoryManager;
class QuestChainController;

// A place that the player hasn't discovered, under fog. Its pin turns to who comes near; in reach a tap
// uncovers it.
class FogOfWarPoi : public Place {
public:
    using Place::Place;

    // Puts fog there instead of the place, unless the player has discovered that.
    static bool Covers(Node& anchor, const Orvex::MapEntity& entity);

    // The guide speaks of it until the player taps it.
    Task<> Introduce();
    void Reveal();
    // The pin goes up, and comes down again when nothing could be uncovered.
    Task<> LiftPin();
    void LowerPin();

    void OnCreate() override;
    void OnUpdate() override;

protected:
    Form GetForm() override;
    void OnShown() override;
    void OnEntityUpdated() override;
    bool CanBeTapped() override { return ShowPOI() && !_revealing.Running(); }
    bool IsLocked() const override { return !ShowPOI(); }
    void Enter() override;
    void OnAsked(bool opened) override;
    bool NeedsHand() override;

private:
    // Who knows the old story has never harvested.
    bool IsFirstCenter() const;
    bool IsSettlement() const;
    // Whether the feature that it belongs to is open to the player.
    bool ShowPOI() const;

    Inject<FogOfWarReveal> _reveal;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<InventoryManager> _inventoryManager;
    Inject<QuestChainController> _quests;
    Ref<BoostsVfxManager> _boosts;
    Ref<Node> _pin;
    Task<> _revealing;
    float _yaw = 0;
    bool _shown = false;
};

}  // namespace Orvex
