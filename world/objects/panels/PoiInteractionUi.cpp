#include "world/objects/panels/PoiInteractionUi.h"

#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/objects/FabledHarvests.h"
#include "world/objects/MapObjects.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static const ShownBy<PoiInteractionUi> kPoiInteraction{"PoiInteractionUi", ScreenEntry::Visible};

void PoiInteractionUi::OnCreate() {
    PoiPanel::OnCreate();
    OnTap(_exploreButton, &PoiInteractionUi::Explore);
    OnTap(_useTotemButton, &PoiInteractionUi::UseTotem);
    OnTap(_fabledHarvestButton, [this] {
        Fire(OpenScreenSignal{.Screen = "FabledHarvestJoinViewUI", .PrevScreen = Id(), .With = _entity});
    });
}

void PoiInteractionUi::OnOpen(const OpenScreenSignal& signal) {
    if (const auto* entity = std::any_cast<MapEntity>(&signal.With)) {
        _entity = *entity;
        if (_entity->has_static_object()) ShowPlace(_entity->static_object());
    }
    _inRange = IsInRange();
    Update();
}

// Not while the totem is under way.
void PoiInteractionUi::OnUpdate() {
    if (_entity && !IsBusy() && std::exchange(_inRange, IsInRange()) != _inRange) Update();
}

bool PoiInteractionUi::IsInRange() const {
    const IPoiEnterable* place = _entity ? _mapObjects->FindEnterable(_entity->id()) : nullptr;
    return place && place->InRange();
}
bool PoiInteractionUi::HasEnough() const { return _inventory->Balances().totem() >= _gmt->TotemMoveCost(); }

void PoiInteractionUi::Refresh() {
    const bool canSend = !_inRange && _totems->IsTotemTutorialCompleteAndReady();
    _title->SetTextKey(_inRange  ? "You are there!"
                       : canSend ? "Too far away. Send your totem?"
                                 : "Too far away. Walk there to look at it.");
    _exploreButton->Show(_inRange);
    _useTotemButton->Show(canSend);
    _useTotemButton->SetTextKey(HasEnough() ? "Send totem" : "Get tokens");
    ShowCost(canSend ? _gmt->TotemMoveCost() : 0, !canSend || HasEnough());
    _fabledHarvestButton->Show(!_inRange && ScreenEntry::Find("FabledHarvestJoinViewUI") &&
                               _fabledHarvests->CanEnter(_entity->static_object()));
}

void PoiInteractionUi::Explore() {
    Leave();
    if (IPoiEnterable* place = _mapObjects->FindEnterable(_entity->id())) place->EnterPoi();
}

// Once the totem is there, the place opens by itself.
Task<> PoiInteractionUi::UseTotem() {
    if (!HasEnough()) {
        Leave();
        Fire(OpenScreenSignal{.Screen = "IapShop", .IapSkuId = "general:minigames"});
        co_return;
    }
    const bool sent = co_await Ask(_totems->PlaceTotem(_entity->id()));
    if (sent) Leave();
}

}  // namespace Orvex
