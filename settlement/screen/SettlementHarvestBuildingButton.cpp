/*
 * Harvests one building of the settlement at the press of a button. UpdateStatus keeps its
 * building while that is harvestable and otherwise looks for the first that is; SetShowing fades
 * the button, and OnHarvest collects and then updates the status.
 */
#include "settlement/screen/SettlementHarvestBuildingButton.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/harvest/BuildingHarvest.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

void SettlementHarvestBuildingButton::OnCreate() {
    Clicked.Add(*this, [this] { OnHarvest(); });
    SetAlpha(0);
    Hide();
}

// Takes null as well, so an empty reference or a lost building simply makes UpdateStatus search
// again.
bool SettlementHarvestBuildingButton::IsHarvestable(const BoardBuilding* building) const {
    if (!building || !building->Yield().Harvestable()) return false;
    const auto* plan = _buildings->GetBuildingProto(building->BuildingId());
    return plan && !plan->on_tap().empty();
}

void SettlementHarvestBuildingButton::UpdateStatus(bool isAllowed) {
    if (!IsHarvestable(_harvestBuilding.Get())) {
        const auto buildings = _scene->Buildings();
        const auto first = std::ranges::find_if(
            buildings, [this](const BoardBuilding* building) { return IsHarvestable(building); });
        _harvestBuilding = first == buildings.end() ? nullptr : *first;
        UpdateVisuals();
    }
    SetShowing(isAllowed && _harvestBuilding);
}

void SettlementHarvestBuildingButton::UpdateVisuals() {
    if (!_harvestBuilding) return;
    const std::string& id = _harvestBuilding->BuildingId();
    // The proto isn't checked again, because IsHarvestable found one before this building was
    // chosen.
    SetText(_texts->GetTextByKey(_buildings->GetBuildingProto(id)->title_loc_key()));
    const auto look = _buildingMappings->find(id);
    SetIcon(look == _buildingMappings->end() ? "harvest" : look->second.RenderedSprite);
}

void SettlementHarvestBuildingButton::SetShowing(bool showing) {
    // Leaves when nothing changes, so that repeated calls from UpdateStatus don't restart the
    // fade.
    if (std::exchange(_showing, showing) == showing) return;
    _fade.Kill();
    // No presses during a fade; only a completed fade in allows them again.
    SetInteractable(false);
    if (showing) Show();
    _fade = Fade(*this, showing ? 1 : 0, 0.3f).OnComplete([this, showing] {
        SetInteractable(showing);
        Show(showing);
    });
}

// It stays when the bag is too full.
Task<> SettlementHarvestBuildingButton::OnHarvest() {
    if (!_harvestBuilding) co_return;
    Task<> harvest = _harvest->Collect(_harvestBuilding->index);
    if (harvest.Running()) SetShowing(false);
    co_await harvest;
    // Brings the button back if this building or another is still harvestable.
    UpdateStatus(true);
}

}  // namespace Orvex
