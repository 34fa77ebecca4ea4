/*
 * Gives places on the map their common behaviour: how they look, when they are in reach and what a
 * tap does. RefreshState derives a use from rest, range and lock, and Show rebuilds the model when
 * that changes, asking the subclass for its form and then calling OnShown. Tap filters out
 * unwanted taps, and Approach decides between entering, switching between player and totem, and
 * asking with a panel first. Range signals, entity updates and a timer all lead back to
 * RefreshState.
 */
#include "world/objects/places/Place.h"

#include "app/screens/Screen.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/render/Shapes.h"
#include "engine/ui/Gestures.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/PingApi.h"
#include "runtime/data/Layers.h"
#include "runtime/math/Billboard.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventorySignals.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/camera/WorldTargetController.h"
#include "world/objects/PoiTapDebounce.h"
#include "world/objects/totems/TotemPieceController.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/HideWhenPOIOpens.h"

namespace Orvex {

using namespace MapModels;

// This already calls GetForm and, through the forced refresh, OnShown. A subclass must have ready
// what those two use before it calls this.
void Place::OnCreate() {
    _range = Host().Add<PoiRangeTracker>();
    _range->radius = GetForm().radius;
    _range->EnteredRange.Add(*this, [this] { RefreshState(); });
    _range->LeftRange.Add(*this, [this] { RefreshState(); });

    _ground = Host().AddChild("Ground");
    _ground->SetLayer(Layers::InvalidPlacementObject);
    // The box is 8 high and centred at 4, so it stands on the ground. It has a node of its own and
    // thus survives the models that Show replaces.
    _ground->Add<Collider>().SetBox({kPlaceRadius * 2, 8, kPlaceRadius * 2}, {0, 4, 0});
    Host().Add<TapGesture>().Tapped.Add(*this, &Place::Tap);

    On<StaticMapEntityUpdated>([this](const StaticMapEntityUpdated& signal) {
        // The signal goes out for other entities and for failed requests too; neither may replace
        // this one.
        if (signal.Entity->id() != _entity->id() || !signal.Response.Success()) return;
        _entity = signal.Entity;
        OnEntityUpdated();
        RefreshState();
    });
    On<RequestPoiTap>([this](const RequestPoiTap& signal) {
        if (signal.PoiId == _entity->id() && IsLive()) Tap();
    });
    RefreshState(true);
}

bool Place::InPlayerRange() const { return _range->CalculateInRange(_player->Host().Position()); }

void Place::OnUpdate() {
    if (Loop().clock.gameTime < _nextRefresh) return;
    constexpr double kRefreshSeconds = 0.7;
    // Changes that come with time alone, such as the end of a rest, are noticed here, at most 0.7
    // seconds late plus a frame.
    _nextRefresh = Loop().clock.gameTime + kRefreshSeconds;
    OnEntityUpdated();
    RefreshState();
    PointAtIt();
}

bool Place::IsOnMap() const {
    const std::string screen = _screens->CurrentScreenId();
    return screen == kWorldView || screen == kTotemWorld;
}

// An existing hand is kept, so that the regular calls don't start it over; it goes as soon as one
// condition fails.
void Place::PointAtIt() {
    if (!IsOnMap() || Tutorial::IsRunning() || !NeedsHand())
        _hand.reset();
    else if (!_hand)
        _hand = _modules->Hand(Host(), 1, HandPriority());
}

// Needs the tracker from OnCreate, so it has to be called after that.
void Place::GreetWhoComes() {
    _range->EnteredRange.Add(*this, [this] {
        _sound->PlaySfx("wm_poi_wobble");
        Fire(BoostActivitySignal{Modifier::SCOUT, 2, 1});
    });
}

void Place::RefreshState(bool force) {
    // Compared before Show overwrites _rests, or the beginning of a rest would go unnoticed.
    const bool rests = Rests(), beginsRest = rests && !_rests;
    // Rest comes first: a place that empties at rest counts as Resting even in reach. One that
    // keeps its body goes by range, and a locked one stays Away however near the player is.
    const Use use = rests && EmptiesAtRest() ? Use::Resting : InRange() && !IsLocked() ? Use::Now : Use::Away;
    if (use != _use || rests != _rests || force) Show(use, rests);
    // Show has just made the sign, since the rest state changed. A sign on a bearer is not
    // dropped.
    if (beginsRest && IsLive() && !SignBearer()) DropSign();
    // Progress moves on between redraws, so it is written on each refresh.
    if (_dial) _dial->OwnMaterial().Set("_Progress", RestProgress());
}

static Mesh Dial() { return Shapes::Quad(glm::vec2(kSignFace)); }

// In reach it rises onto a step and wears a rim of light.
void Place::Show(Use use, bool rests) {
    const Use before = std::exchange(_use, use);
    _rests = rests;
    // The sign goes separately because it may hang on a bearer instead of the model.
    if (_sign) _sign->DestroyNow();
    if (_model) _model->DestroyNow();
    const Form form = GetForm();
    Node& model = Host().AddChild("Model");
    _model = model;
    Node& tile = _look->Put(model, form.tile, use);
    if (use == Use::Now) {
        _look->Put(model, _look->Model(&Step, form.radius), use);
        Node& rim = _look->Put(model, _look->Model(&Rim, form.radius), use);
        rim.Get<MeshRenderer>()->SetMaterial(_look->rim);
        rim.Get<MeshRenderer>()->castsShadow = false;
        tile.SetLocalPosition({0, kStepHeight, 0});
        // Just the step from Away to Now is animated. A forced redraw in reach puts the tile at
        // its height at once.
        if (before == Use::Away && IsLive()) {
            tile.SetLocalPosition({});
            MoveLocal(tile, {0, kStepHeight, 0}, 0.4f).SetEase(Ease::OutBack);
        }
    }
    _body = tile.AddChild("Body");
    _body->SetLocalPosition({0, kTileHeight, 0});
    // The body node is there even when it stays empty at rest, so OnShown can still attach things
    // to it.
    if (use != Use::Resting) _look->Put(*_body, form.body, use, form.faction);
    if (rests) ShowSign(tile, form);
    OnShown();
}

void Place::ShowSign(Node& tile, const Form& form) {
    Node* bearer = SignBearer();
    Node& sign = _look->Put(bearer ? *bearer : tile, _look->Model(&Sign), Use::Now);
    if (!bearer) {
        // Alone, the sign takes the middle at full size. Beside a body it moves towards the edge
        // and shrinks: with a radius of 10 it stands at z -6.2.
        const bool isAlone = _use == Use::Resting;
        sign.SetLocalPosition({0, kTileHeight, isAlone ? 0 : -form.radius * 0.62f});
        sign.SetLocalScale(glm::vec3(isAlone ? 1 : 0.58f));
        sign.Add<CameraRotatingBillboard>();
    }
    _sign = sign;
    Node& face = _look->Put(sign, _look->Model(&Dial), Use::Now);
    face.SetLocalPosition({0, kSignHeight, -0.65f});
    _dial = face.Get<MeshRenderer>();
    _dial->SetMaterial(_look->dial);
    _dial->castsShadow = false;
    const auto picture = SignPicture();
    if (!picture) return;
    Node& shown = _look->Put(sign, picture, Use::Now);
    // Slightly farther out than the dial at -0.65, so the picture is in front of it.
    shown.SetLocalPosition({0, kSignHeight, -0.9f});
    shown.SetLocalScale({1.3f, 1.3f, 0.3f});
}

void Place::DropSign() {
    constexpr float kHeight = 50, kSeconds = 1.5f;
    Node& sign = *_sign;
    // Where the sign stands now is where it lands. At an eased t of 0.25 it is 37.5 above that and
    // at half its size; from 0.5 on it has its full size.
    const glm::vec3 size = sign.LocalScale(), place = sign.LocalPosition();
    Animate(sign, kSeconds,
            [&sign, size, place](float t) {
                sign.SetLocalPosition(place + glm::vec3(0, kHeight * (1 - t), 0));
                sign.SetLocalScale(size * std::max(0.01f, std::min(1.f, t * 2)));
            })
        .SetEase(Ease::OutBounce)
        .OnComplete([this] { _sound->PlaySfx("rg_resource_sign_land"); });
}

// Finishes when the screen has closed, or at once if it can't open, so callers can clean up right
// after awaiting it.
Task<> Place::OpenPanel(ScreenId<Orvex::MapEntity> screen) {
    if (!CanOpen(*this, screen)) co_return;
    Fire(screen.With(_entity));
    co_await Until([this, screen] { return !_screens->IsOpen(screen); });
}

// The gate between two taps comes last: a refused one costs nothing.
void Place::Tap() {
    if (_sight->Holds(kPlacing) || Tutorial::IsRunning()) return;
    // A quest's sheet makes way.
    if (ScreenEntry::Of(_screens->CurrentScreenId()).hud == HudState::QuestStatus) Fire(GoBackScreenSignal{});
    if (!IsOnMap() || !CanBeTapped() || !_debounce->IsTappable()) return;
    _hand.reset();
    Approach();
}

// The range is brought up to date first, since it may have changed after the last check. If the
// place is out of reach for the current mode but the other of player and totem is near, the view
// switches; if neither is, a panel asks. In totem mode with the player near as well, the mode is
// left before entering.
void Place::Approach() {
    _range->UpdateRange();
    const bool totemMode = _totems->IsTotemModeActivated(), near = InPlayerRange();
    const TotemPieceController* piece = _totems->MainTotemPieceController();
    const bool totemIsThere = !totemMode && piece && _range->CalculateInRange(piece->Host().Position());
    if (!InRange()) {
        (totemMode && near) || totemIsThere ? SwitchEyes() : AskBeforehand(kPoiInteraction);
    } else if (totemMode && !near && AsksTotem()) {
        AskBeforehand(kTotemInteraction);
    } else {
        if (totemMode && near) _totems->DeactivateTotemMode();
        Enter();
    }
}

Task<> Place::SwitchEyes() {
    _targets->SetTempTarget(Host());
    const bool there = co_await _totems->SmartSwitchTotemMode();
    _targets->SetTempTarget(nullptr);
    if (!there) co_return;
    // The tap that led here has just used the debounce gate, so without this the repeated one
    // would be refused. It goes through Tap again to have all conditions checked after the wait.
    _debounce->ForceTappable();
    Tap();
}

Task<> Place::AskBeforehand(ScreenId<Orvex::MapEntity> screen) {
    _targets->SetTempTarget(Host());
    // The two OnAsked calls form a pair: the closing one comes even if the panel could not open,
    // so a subclass can undo what it did in the first.
    OnAsked(true);
    co_await OpenPanel(screen);
    _targets->SetTempTarget(nullptr);
    OnAsked(false);
}

}  // namespace Orvex
