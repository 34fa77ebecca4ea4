/*
 * Declares the screen that takes a player from opening a resource center to having harvested it.
 * Opening stores the place and starts a game on it; updates then compare the present obstacle with
 * the stored one and rebuild the view when they differ, until a swipe hands over to a harvest that
 * runs across frames.
 */
#pragma once

#include "app/screens/Screen.h"
#include "economy/boosts/BoostBar.h"
#include "world/objects/MapEntity.h"
#include "world/objects/places/ResourceCenterDevCard.h"
#include "world/objects/places/SwipeHint.h"
#include "world/objects/totems/TotemFrameOverlayUi.h"

namespace Orvex {

class CameraFocus;
class CameraOrbitController;
class CollectGame;
class CommonSkipButton;
class Deals;
class Effects;
class HarvestApi;
class IPoiDepletedTimer;
class InventoryManager;
class MapObjects;
class PingApi;
class PlayerApi;
class QuestChainController;
class ResourceCenterPOI;
class SoundManager;
class TotemsController;
class WorldRewards;

// An opened resource center. The player swipes through the heap; that harvests it, the box below opens and
// all of it flies into the bag. While that can't be, it says why.
class ResourceCenterController : public ScreenFor<MapEntity> {
public:
    void OnCreate() override;
    void OnOpen(const MapEntity& entity) override;
    void OnReturn() override {}
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    // What keeps the player from harvesting; the worst first.
    enum class Obstacle { None, OutOfRange, DailyCap, Cooldown, FullBag };
    // Tests the daily cap, then the cooldown, the range and the bag, which is not the order of the
    // enum values.
    Obstacle GetObstacle() const;
    void SetupView(Obstacle obstacle);
    void OfferBoost();
    std::string Warning(Obstacle obstacle) const;
    Task<> Harvest();
    void ShowActivity();

    Slot<Button> _exitButton{this, "exitButton"}, _boostButton{this, "boostButton"},
        _shopButton{this, "shopButton"}, _skipButton{this, "skipButton"};
    Slot<TotemFrameOverlayUi> _totemFrame{this, "totemFrame"};
    Slot<BoostBar> _boosts{this, "boosts"};
    Slot<Element> _warningPanel{this, "warningPanel"}, _loading{this, "loading"};
    Slot<Label> _warning{this, "warning"};
    Slot<SwipeHint> _swipeHint{this, "swipeHint"};
    Slot<ResourceCenterDevCard> _card{this, "card"};

    Inject<CameraFocus> _camera;
    Inject<CameraOrbitController> _orbit;
    Inject<CommonSkipButton> _skip;
    Inject<Deals> _deals;
    Inject<Effects> _effects;
    Inject<HarvestApi> _harvestApi;
    Inject<IPoiDepletedTimer> _timer;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapObjects> _mapObjects;
    Inject<PingApi> _pingApi;
    Inject<PlayerApi> _playerApi;
    Inject<QuestChainController> _quests;
    Inject<SoundManager> _sound;
    Inject<TotemsController> _totems;
    Inject<WorldRewards> _rewards;

    MapEntity _entity;
    // Both refer to things on the map that don't belong to this screen's own elements, so they are
    // checked before use in OnUpdate and OnDestroy.
    Ref<ResourceCenterPOI> _poi;
    Ref<CollectGame> _game;
    // Empty until OnOpen has found the place. Afterwards it holds the last result of GetObstacle,
    // so that OnUpdate can notice a change.
    std::optional<Obstacle> _obstacle;
    double _nextRipple = 0;
    // Nothing here sets it back: after one swipe the obstacle is no longer polled and further
    // signals are ignored.
    bool _hasSwiped = false;
};

}  // namespace Orvex
