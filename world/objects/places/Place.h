#pragma once

#include "world/objects/MapKinds.h"
#include "world/objects/MapLook.h"
#include "world/objects/PoiRangeTracker.h"

namespace Orvex {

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
        bool empties = false;  // nothing stands there while it rests
        float radius = MapModels::kPlaceRadius;
    };
    virtual Form GetForm() = 0;
    virtual bool Rests() { return false; }
    virtual float RestProgress() { return 0; }  // from 0 to 1
    virtual void OnShown() {}                   // anew, in another state
    virtual bool CanBeTapped() { return true; }
    // The player is there, in person or through the totem.
    virtual void Enter() = 0;
    // Whether it costs something to enter through the totem.
    virtual bool AsksTotem() { return true; }
    // A panel about this place has opened, or closed.
    virtual void OnAsked(bool /*opened*/) {}
    // The server has told of it again; asked with the state as well, so that what runs out also ends here.
    virtual void OnEntityUpdated() {}

    Use State() const { return _use; }
    Node& Model() const { return *_model; }    // all of what shows
    Node& Ground() const { return *_ground; }  // what can be tapped, and where nothing else fits
    Node& Body() const { return *_body; }      // below what stands on the tile
    void RefreshState(bool force = false);
    void Tap();
    // Leads the player there: at once, through the eyes of who is near, or with a question before.
    void Approach();
    // Opens a screen about this place, and ends when the player has left it.
    Task<> OpenPanel(std::string screen);
    PoiRangeTracker& Range() const { return *_range; }

    Orvex::MapEntity _entity;
    Inject<MapLook> _look;
    Inject<PlayerAvatarMovementController> _player;
    Inject<ScreenHistoryManager> _screens;
    Inject<PoiTapDebounce> _debounce;
    Inject<Sight> _sight;
    Inject<SoundManager> _sound;
    Inject<TotemsController> _totems;

private:
    Task<> SwitchEyes();
    Task<> AskBeforehand(const char* screen);
    void Show(Use use);
    void ShowSign(Node& tile, const Form& form);
    void DropSign();

    Inject<WorldTargetController> _targets;
    Ref<PoiRangeTracker> _range;
    Ref<Node> _ground, _model, _body, _sign;
    Ref<MeshRenderer> _dial;
    Use _use = Use::Away;
    double _nextRefresh = 0;
};

}  // namespace Orvex
