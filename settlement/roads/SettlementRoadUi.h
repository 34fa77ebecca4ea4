#pragma once

#include "app/widgets/UrlImageLoader.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "runtime/math/LatLng.h"

namespace Orvex {

class CameraOrbitController;
class IPlayerApi;
class Map;
class PlayerInventoryUpdate;

// A road on the screen, drawn from its left end to its right one. Touches on it count.
class RoadLine : public Button {
public:
    Color ground = kClear, dashes = kClear, highlight{1, 1, 1, 0};
    float groundWidth = 30, dashWidth = 10, highlightWidth = 60;
    float sparks = 0;  // fly off along it, from 0 to 1

    const char* Kind() const override { return ""; }
    // Around the middle of its parent.
    void Connect(glm::vec2 from, glm::vec2 to);
    void Draw(Painter& painter) override;
};

// The way from a settlement to a neighbour, as the player's faction has it: a built road, one that could be
// built, or one to a place where the player has never been. It follows the camera.
class SettlementRoadUi : public Component {
public:
    // Without the neighbour's picture where many roads are to be seen.
    void Init(const LatLng& from, const Rpc::NearbySettlementProto& neighbour);
    const Rpc::NearbySettlementProto& Neighbour() const { return _neighbour; }
    RectTransform& NeighbourPlace() const { return _poi->Transform(); }
    const Sprite* POIImage() const { return _poiImage->Shown(); }

    bool IsDiscovered() const { return _discovered; }
    bool IsConstructed() const;
    // Of the faction's road, in seconds; 0 when there never was one.
    int64_t DecayTime() const { return _decayTime; }
    void SetDecayTime(int64_t time);

    float roomBelow = 740;  // that something else covers
    HandlerList<> Clicked;
    void Select(bool selected);
    Task<> AnimateCelebrate();

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    void Dress();

    Slot<RoadLine> _line{this, "line"};
    Slot<Picture> _warningIcon{this, "warningIcon"};
    Slot<Button> _poi{this, "poi"};
    Slot<UI::UrlImageLoader> _poiImage{this, "poiImage"};
    Slot<Label> _poiName{this, "poiName"};
    Inject<CameraOrbitController> _camera;
    Inject<Map> _map;
    Inject<IPlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;

    Rpc::NearbySettlementProto _neighbour;
    LatLng _from;
    int64_t _decayTime = 0;
    bool _discovered = false, _selected = false;
    Tween _fade;
};

}  // namespace Orvex
