#pragma once

#include "engine/core/Node.h"
#include "world/WorldSignals.h"

namespace Orvex {

// Why things on the map are out of sight. Each reason ends by itself; what shows has none.
enum HideReason : int {
    kPlaceOpen = 1,  // the player looks into a place
    kGroup = 2,      // all things of its group, such as while the player travels too fast
    kPlacing = 4,    // the player puts something on the map
    kTotemMode = 8,
    kMiniGame = 16,
    kFar = 32,         // the camera is too far away for small things
    kStage = 64,       // a scene is played on the map
    kOverspeed = 128,  // the server says that the player moves too fast
};

// Knows the reasons that hold at the moment.
class Sight : public Service {
public:
    void OnCreate() override;

    bool Holds(int reasons) const { return _reasons & reasons; }
    int GroupsHidden() const { return _groups; }
    // What stays in sight although a place is open: that place.
    const Node* Opened() const { return _opened.Get(); }
    void SetFar(bool far) { Set(kFar, far); }
    HandlerList<> Changed;

private:
    template <class Begin, class End>
    void Watch(int reason) {
        On<Begin>([this, reason] { Set(reason, true); });
        On<End>([this, reason] { Set(reason, false); });
    }
    void Set(int reason, bool holds);

    int _reasons = 0, _groups = 0;
    Ref<Node> _opened;
};

// Takes a thing on the map out of sight as long as there is a reason that it minds.
class HideWhenPOIOpens : public Component {
public:
    // From the creator, before the first frame.
    int minds = kPlaceOpen | kGroup | kStage;
    int PoiType = ShowPoiTypeMask::Default;
    Ref<Node> Target;  // what disappears; else the node itself

    // Somebody's own reason.
    void Hide() { _hidden = true, Refresh(); }
    void Show() { _hidden = false, Refresh(); }

    void Refresh();
    void OnCreate() override;
    void OnStart() override { Refresh(); }

private:
    Inject<Sight> _sight;
    bool _hidden = false;
};

}  // namespace Orvex
