/*
 * Lists the buildings the player tracks, grouped by settlement, and lets the player stop tracking
 * some of them. Opening the screen loads the settlements from the inventory, then asks the tracker
 * for the plots of each one, and ShowPlaces draws the result. _places is the shared state: the
 * rows' toggles write isWanted into it, and EditDone later reads those marks to tell the server.
 * The edit button switches between viewing and editing, and changes are sent only on leaving the
 * edit mode.
 */
#include "settlement/build/BuildingTrackerController.h"

#include "app/localization/LocalizationManager.h"
#include "app/startup/LoadingGraphic.h"
#include "economy/Goods.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "services/settlements/BuildingTrackerApi.h"

namespace Orvex {

static const ShownBy<BuildingTrackerController> kBuildingTracker{"BuildingTracker"};

void BuildingTrackerController::OnCreate() {
    OnTap(_closeButton, &BuildingTrackerController::GoBack);
    OnTap(_editDoneButton, &BuildingTrackerController::EditDone);
    _noTracking->Hide();
    _editDoneButton->Hide();
}

void BuildingTrackerController::OnOpen(const OpenScreenSignal&) { GetTrackedBuildings(); }

Task<> BuildingTrackerController::GetTrackedBuildings() {
    _loading->Show();
    // Gathered in a local list and moved into _places only after the last reply, so _places never
    // holds a half-loaded list. If the inventory request fails the list stays empty.
    std::vector<TrackedPOI> places;
    if (co_await _inventory->RequestInventoryAndPoiCollection())
        for (const auto& tracked : _inventory->Held().All<Inventory::TrackedBuildingSettlementProto>())
            places.push_back(
                {tracked.settlement_id(), tracked.settlement_name(), tracked.settlement_image_url(), {}});
    for (TrackedPOI& place : places) {
        const auto reply = co_await _tracker->GetTrackedBuildings(place.id);
        // A place whose request fails keeps no buildings, and ShowPlaces then drops it.
        if (reply.Success())
            for (const auto& plot : reply->tracked_building()) place.buildings.push_back({plot});
    }
    _places = std::move(places);
    _loading->Hide();
    ShowPlaces();
}

void BuildingTrackerController::ShowPlaces() {
    // Must come before the rows are filled: they keep references to the buildings inside _places,
    // and erasing moves the elements about.
    std::erase_if(_places, [](const TrackedPOI& place) { return place.buildings.empty(); });
    _noTracking->Show(_places.empty());
    _editDoneButton->Show(!_places.empty());
    _editDoneButton->SetTextKey(_isEditing ? "DONE" : "EDIT");
    ShowOwned();
    _content->Show<BuildingTrackerPOI>(_places.size(), [this](BuildingTrackerPOI& card, size_t i) {
        TrackedPOI& place = _places[i];
        card.title->SetText(place.name);
        card.image->Element::Show(!place.url.empty());
        if (!place.url.empty()) card.image->LoadImage(place.url);
        card.buildings->Show<BuildingTrackerBuilding>(
            place.buildings.size(),
            [&](BuildingTrackerBuilding& row, size_t j) { Fill(row, place.buildings[j]); });
    });
}

void BuildingTrackerController::ShowOwned() {
    std::vector<const Good*> goods;
    // Goods that aren't counted in pieces are left out.
    for (const Good& good : AllGoods())
        if (good.inPieces) goods.push_back(&good);
    _owned->Show<Label>(goods.size(), [&](Label& label, size_t i) {
        label.SetStyle("amount");
        label.SetIcon(goods[i]->icon);
        label.SetText(NumberText(Shown(*goods[i], _inventory->Balances())));
    });
}

void BuildingTrackerController::Fill(BuildingTrackerBuilding& row, TrackedBuilding& tracked) {
    const Rpc::BuildPlotProto& plot = tracked.plot;
    const auto looks = _looks->find(plot.building_id());
    row.picture->SetIcon(looks == _looks->end() ? "hammer" : looks->second.RenderedSprite);
    // At least 1, so that a plot requiring 0 contributions doesn't divide by zero. With 3 of 8
    // given the bar stands at 0.375 and the text reads "3/8".
    const int needed = std::max(plot.required_contributions(), 1);
    row.progress->SetValue(float(plot.contributed()) / float(needed));
    row.contributions->SetText(std::to_string(plot.contributed()) + "/" + std::to_string(needed));
    row.track->Element::Show(_isEditing);
    row.track->SetOnWithoutNotify(tracked.isWanted);
    // Fill runs again on every redraw. Without clearing, an earlier handler would go on writing to
    // the building the row showed before.
    row.track->Changed.Clear();
    row.track->Changed.Add(*this, [&tracked](bool on) { tracked.isWanted = on; });

    const auto* building = _buildings->GetBuildingProto(plot.building_id());
    if (!building) return;
    const std::string& key = building->title_loc_key();
    row.title->SetText(_texts->Text(key.empty() ? building->title() : key) + " – " +
                       _texts->Text("A0DB49BA470C1C9AE2128C3470339153") + " " + std::to_string(plot.level()));
    const int count =
        CountAffordable(building->upgrade_cost().resource_bundle(), _inventory->Balances(), needed);
    row.resources->SetText(count < 1 ? _texts->Text("Not enough Resources for a contribution.")
                           : count == 1
                               ? _texts->Text("You have enough Resources for 1 contribution.")
                               : _texts->Format("You have enough Resources for {0} contributions.", count));
}

Task<> BuildingTrackerController::EditDone() {
    // The first tap only turns editing on and redraws; the second turns it off and sends the
    // removals, one place after another, before the redraw.
    _isEditing = !_isEditing;
    if (!_isEditing)
        for (TrackedPOI& place : _places) co_await Untrack(place);
    ShowPlaces();
}

// Those that the player no longer wants go, once the server has agreed.
Task<> BuildingTrackerController::Untrack(TrackedPOI& place) {
    std::vector<TrackedBuilding> kept;
    for (TrackedBuilding& building : place.buildings) {
        bool isGone = false;
        if (!building.isWanted) {
            const auto reply = co_await _tracker->UntrackBuilding(place.id, building.plot.index());
            // A refused or failed request keeps the building in the list. With three buildings,
            // two of them unwanted and one of those refused, two remain.
            isGone = reply.Success();
        }
        // Built anew from the plot alone, so the player's earlier mark isn't carried over.
        if (!isGone) kept.push_back({building.plot});
    }
    place.buildings = std::move(kept);
}

}  // namespace Orvex
