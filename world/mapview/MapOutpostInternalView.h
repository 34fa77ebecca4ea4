#pragma once

#include "app/widgets/FactionVisuals.h"
#include "app/widgets/UrlImageLoader.h"
#include "protocol/Forward.h"

namespace Orvex {

// What there is to know about a place on the map of the world, on a sheet that slides up from below.
class MapOutpostInternalView : public Component {
public:
    void Init(const Inventory::SettlementPlayerDataProto& settlement);
    void BackPressed();
    void OnCreate() override;

private:
    Slot<Element> _panelPivot{this, "panelPivot"};
    Slot<Label> _txtTitle{this, "txtTitle"}, _txtLatLon{this, "txtLatLon"},
        _txtDescription{this, "txtDescription"}, _txtTime{this, "txtTime"};
    Slot<UI::UrlImageLoader> _poiImage{this, "poiImage"};
    Slot<UI::FactionImage> _outpostImage{this, "outpostImage"};
    Slot<Button> _backBtn{this, "backBtn"};
    Ref<CanvasGroup> _canvasGroup;
};

}  // namespace Orvex
