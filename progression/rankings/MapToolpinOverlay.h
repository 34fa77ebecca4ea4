/*
 * Declares the panel that tells about one chosen pin and offers the ways to it. A screen hands it
 * a pin with SetPoiInfo, listens to Asked for what the player wants, and reads Pin to learn which
 * place is meant. While a deed is under way the screen holds the buttons with SetBusy.
 */
#pragma once

#include "app/widgets/UITimer.h"
#include "app/widgets/UrlImageLoader.h"
#include "engine/motion/Tween.h"
#include "progression/rankings/PinOffer.h"
#include "progression/rankings/StrategyMapPin.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class GPSProvider;
class InventoryManager;
class Map;
class PlayerInventoryUpdate;
class RegionMapApi;
struct IPoiDepletedTimer;
class TotemsController;

// What a pin stands for, and the ways there. Its screen does what the player asks for.
class MapToolpinOverlay : public Component {
public:
    enum class Deed { Explore, OpenOwn, Discover, SendTotem, GetTokens, Navigate, Close };
    // Runs with the deed that holds at the moment of the tap, after the latest offer.
    HandlerList<Deed> Asked;

    void SetPoiInfo(const StrategyMapPin::Settings& pin);
    // Works everything out anew for the same pin, and does nothing while the panel is hidden.
    void Refresh();
    // What leads there; null for nothing.
    Button* Offered() const;
    const StrategyMapPin::Settings& Pin() const { return _pin; }
    void Hide();
    void SetBusy(bool busy);

    void OnCreate() override;

private:
    PinOffer::Situation Look() const;
    void ShowOffer(const PinOffer::Situation& now);
    void ShowPlace();
    void ShowTimes();

    Slot<Element> _panel{this, "panel"};
    Slot<Picture> _picture{this, "picture"};
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Slot<Label> _name{this, "name"}, _kind{this, "kind"}, _distance{this, "distance"}, _hint{this, "hint"},
        _cost{this, "cost"};
    Slot<UI::UITimer> _cooldown{this, "cooldown"}, _harvest{this, "harvest"};
    Slot<Label> _region{this, "region"}, _difficulty{this, "difficulty"};
    Slot<Button> _closeButton{this, "closeButton"}, _exploreButton{this, "exploreButton"},
        _totemButton{this, "totemButton"}, _directionsButton{this, "directionsButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<GPSProvider> _reach;
    Inject<InventoryManager> _inventoryManager;
    Inject<IPoiDepletedTimer> _depleted;
    Inject<Map> _map;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<RegionMapApi> _regions;
    Inject<TotemsController> _totems;
    // A copy, so the panel does not depend on the pin's owner keeping it.
    StrategyMapPin::Settings _pin;
    // Made from the latest Situation; the buttons and Offered both go by it.
    PinOffer _offer;
};

}  // namespace Orvex
