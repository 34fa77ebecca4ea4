#pragma once

#include "app/screens/ScreenSignals.h"
#include "guide/TutorialHandSequencer.h"
#include "world/looks/MapLook.h"
#include "world/objects/MapKinds.h"
#include "world/objects/PoiRangeTracker.h"

namespace Orvex {

class ModuleSpawner;
class PlayerAvatarMovementController;
class PoiTapDebounce;
class ScreenHistoryManager;
class Sight;
class SoundManager;
class TotemsController;
class WorldTargetController;

// Somewhere on the map that can be entered. It shows whether that is possible now, and takes the taps.
class Place : public Component, public IPoiEnterable {
public:
    explicit Place(Orvex::MapEntity entity) : _entity(std::move(entity)) {}

    const Orvex::MapEntity& MapEntity() const { return _entity; }
    bool InRange() const override { return _range->InRange(); }
    bool InPlayerRange() const override;
    void EnterPoi() override { Approach(); }
    void UseTotem() override { Enter(); }

    void OnCreate() override;
    void OnUpdate() override;

protected:
    struct Form {
        std::shared_ptr<Mesh> tile, body;
        int faction = 0;
        float radius = MapModels::kPlaceRadius;
    };
    virtual Form GetForm() = 0;
    // There is nothing to harvest for a while. A sign tells how long.
    virtual bool Rests() { return false; }
    // Then nothing stands there either, and nobody has a reason to come.
    virtual bool EmptiesAtRest() { return false; }
    virtual float RestProgress() { return 0; }  // from 0 to 1
    // Who holds the sign, if it doesn't stand there by itself.
    virtual Node* SignBearer() { return nullptr; }
    // Stands in the middle of it, two units large.
    virtual std::shared_ptr<Mesh> SignPicture() { return nullptr; }
    virtual void OnShown() {}  // anew, in another state
    virtual bool CanBeTapped() { return true; }
    virtual bool IsLocked() const { return false; }  // until later; being near doesn't help
    // The player is there, in person or through the totem.
    virtual void Enter() = 0;
    // Whether it costs something to enter through the totem.
    virtual bool AsksTotem() { return true; }
    // A panel about this place has opened, or closed.
    virtual void OnAsked(bool /*opened*/) {}
    // The server has told of it again; asked with the state as well, so that what runs out also ends here.
    virtual void OnEntityUpdated() {}
    // The player is to learn that this can be tapped.
    virtual bool NeedsHand() { return false; }
    virtual int HandPriority() const { return TutorialHand::kUsual; }

    Use State() const { return _use; }
    Node& Model() const { return *_model; }          // all of what shows
    Node& Ground() const { return *_ground; }        // what can be tapped, and where nothing else fits
    Node& Body() const { return *_body; }            // below what stands on the tile
    Node* ShownSign() const { return _sign.Get(); }  // while it rests
    void RefreshState(bool force = false);
    // It moves and sounds when somebody comes near.
    void GreetWhoComes();
    void Tap();
    // Leads the player there: at once, through the eyes of who is near, or with a question before.
    virtual void Approach();
    // Opens a screen about this place, and ends when the player has left it.
    Task<> OpenPanel(ScreenId<Orvex::MapEntity> screen);
    PoiRangeTracker& Range() const { return *_range; }

    Orvex::MapEntity _entity;
    Inject<MapLook> _look;
    Inject<ModuleSpawner> _modules;
    Inject<PlayerAvatarMovementController> _player;
    Inject<ScreenHistoryManager> _screens;
    Inject<PoiTapDebounce> _debounce;
    Inject<Sight> _sight;
    Inject<SoundManager> _sound;
    Inject<TotemsController> _totems;

private:
    Task<> SwitchEyes();
    Task<> AskBeforehand(ScreenId<Orvex::MapEntity> screen);
    bool IsOnMap() const;  // the player sees places, and nothing else
    void PointAtIt();
    void Show(Use use, bool rests);
    void ShowSign(Node& tile, const Form& form);
    void DropSign();

    Inject<WorldTargetController> _targets;
    std::optional<TutorialHand> _hand;
    Ref<PoiRangeTracker> _range;
    Ref<Node> _ground, _model, _body, _sign;
    Ref<MeshRenderer> _dial;
    Use _use = Use::Away;
    bool _rests = false;
    double _nextRefresh = 0;
};

}  // namespace Orvex
