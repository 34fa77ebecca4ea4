/*
 * Lists the building sites that the player follows, grouped by settlement, and lets the player
 * stop following some of them. GetTrackedBuildings joins the inventory's list with each
 * settlement's reply into _places, and ShowPlaces draws everything from there. In edit mode the
 * rows only set isWanted; the server is asked when editing ends. The rows' handlers refer to
 * entries of _places, so ShowPlaces has to run after that list has changed.
 */
#include "settlement/construction/BuildingTrackerController.h"

#include "app/localization/LocalizationManager.h"
#include "app/startup/LoadingGraphic.h"
#include "economy/Goods.h"
#include "engine/ui/Tweens.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "services/settlements/BuildingTrackerApi.h"
#include "settlement/board/Hex.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static const ShownBy<BuildingTrackerController> kRow{kBuildingTracker,
                                                     {.title = "Building sites", .icon = "hammer"}};

void BuildingTrackerController::OnCreate() {
    OnTap(_closeButton, &BuildingTrackerController::GoBack);
    OnTap(_editDoneButton, &BuildingTrackerController::EditDone);
    _noTracking->Hide();
    _editDoneButton->Hide();
}

void BuildingTrackerController::OnOpen() { GetTrackedBuildings(); }

Task<> BuildingTrackerController::GetTrackedBuildings() {
    _loading->Show();
    _hasFailed = false;
    std::vector<Inventory::TrackedBuildingSettlementProto> settlements;
    if (co_await _inventory->RequestInventoryAndPoiCollection(true)) {
        const auto held = _inventory->Held().All<Inventory::TrackedBuildingSettlementProto>();
        // Copied out, because the loop below waits for a reply per settlement and shouldn't depend
        // on the inventory staying the same.
        settlements.assign(held.begin(), held.end());
    }
    std::vector<TrackedPOI> places;
    for (const auto& tracked : settlements) {
        TrackedPOI& place = places.emplace_back();
        place.id = tracked.settlement_id();
        place.name = tracked.settlement_name();
        place.url = tracked.settlement_image_url();
        const auto reply = co_await _tracker->GetTrackedBuildings(place.id);
        // A settlement that fails keeps no buildings and drops out in ShowPlaces. The flag then
        // stops an empty list from claiming that nothing is followed.
        _hasFailed |= !reply.Success();
        if (!reply.Success()) continue;
        // The reply lists the plots in the order in which the player has them.
        for (int i = 0; i < std::min(reply->tracked_building_size(), tracked.tracked_building_size()); ++i) {
            // Pairs are made only as far as both lists reach: with 3 plots in the reply and 2 in
            // the inventory, 2 are kept.
            Rpc::BuildPlotProto& plot = place.buildings.emplace_back().plot;
            plot = reply->tracked_building(i);
            *plot.mutable_index() = tracked.tracked_building(i);
        }
    }
    // Swapped in whole after the last reply, so the screen doesn't draw a half-filled list.
    _places = std::move(places);
    _loading->Hide();
    ShowPlaces();
}

void BuildingTrackerController::ShowPlaces() {
    // Also removes a settlement whose last building has just been untracked.
    std::erase_if(_places, [](const TrackedPOI& place) { return place.buildings.empty(); });
    _noTracking->Show(_places.empty() && !_hasFailed);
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
    for (const Good& good : AllGoods())
        if (IsInPieces(good.type)) goods.push_back(&good);
    _owned->Show<Label>(goods.size(), [&](Label& label, size_t i) {
        label.SetStyle("amount");
        label.SetIcon(goods[i]->icon);
        label.SetText(NumberText(Shown(*goods[i], _inventory->Balances())));
    });
}

void BuildingTrackerController::Fill(BuildingTrackerBuilding& row, FollowedBuilding& tracked) {
    const Rpc::BuildPlotProto& plot = tracked.plot;
    const auto looks = _looks->find(plot.building_id());
    row.picture->SetIcon(looks == _looks->end() ? "hammer" : looks->second.RenderedSprite);
    // Set without notice, so that filling a row doesn't run a handler it already has.
    row.track->SetOnWithoutNotify(tracked.isWanted);
    // The same row may be filled again, and an old handler would write to the wrong building.
    row.track->Changed.Clear();
    row.track->Changed.Add(*this, [&tracked](bool on) { tracked.isWanted = on; });
    row.Edit(_isEditing);

    const auto* building = _buildings->GetBuildingProto(plot.building_id());
    // Picture and switch are already set, so a site with unknown building data can still be
    // untracked.
    if (!building) return;
    row.title->SetText(_texts->GetTextByKey(building->title_loc_key(), building->title()) + " – " +
                       _texts->Text("Level") + " " + std::to_string(plot.level()));
    // At the highest level, progress, cost and counter give way to a single sentence.
    const bool isFinished = plot.level() >= building->max_level();
    for (Element* part :
         std::initializer_list<Element*>{&*row.progress, &*row.contributions, &*row.cost, &*row.counter})
        part->Show(!isFinished);
    if (isFinished)
        return row.resources->SetText(
            _texts->Format("This {0} has reached its highest level.", _texts->Text("building")));
    const int needed = building->upgrade_cost().amount();
    // With 3 of 4 contributions the bar stands at 0.75. A need of zero gives an empty bar and
    // avoids the division.
    row.progress->SetValue(needed > 0 ? float(plot.contributed()) / float(needed) : 0);
    row.contributions->SetText(std::to_string(plot.contributed()) + "/" + std::to_string(needed));

    const auto& cost = building->upgrade_cost().resource_bundle();
    const int count = MaxContributionsPossibleForRecipe(_inventory->Balances(), cost);
    ShowPrice(*row.cost, cost, _inventory->Balances());
    row.counter->SetText("x" + std::to_string(count));
    // Comes after the loop that showed all parts, and hides the counter again when the player
    // can't afford even one contribution.
    row.counter->Show(count > 0);
    row.resources->SetText(count < 1 ? _texts->Text("Not enough Resources for a contribution.")
                           : count == 1
                               ? _texts->Text("You have enough Resources for 1 contribution.")
                               : _texts->Format("You have enough Resources for {0} contributions.", count));
}

void BuildingTrackerBuilding::Edit(bool isEditing) {
    // ShowPlaces passes the mode on every refresh, and the animation should run only when it
    // changes.
    if (std::exchange(_isEditing, isEditing) == isEditing) return;
    constexpr float kAside = 150, kSeconds = 0.5f;
    track->Element::Show(isEditing);
    Fade(*contribution, !isEditing, kSeconds);
    // From where it was a moment ago.
    container->Transform().SetAnchoredPosition({isEditing ? -kAside : kAside, 0});
    // Slides to its resting place from 150 to the left when editing starts, and from 150 to the
    // right when it ends.
    MoveAnchored(*container, {0, 0}, kSeconds).SetEase(isEditing ? Ease::OutBack : Ease::OutQuad);
}

// One button serves both ways. The first press opens edit mode and ends at the early return; the
// second leaves it and sends the changes.
Task<> BuildingTrackerController::EditDone() {
    _isEditing = !_isEditing;
    _closeButton->SetInteractable(!_isEditing);
    Fade(*_closeButton, !_isEditing, 0.5f);
    // Leaves edit mode on screen at once. The second call below shows the list without the
    // buildings that were let go.
    ShowPlaces();
    if (_isEditing) co_return;
    // Stays off during the requests, so that a second round of edits can't begin before the first
    // is done.
    _editDoneButton->SetInteractable(false);
    co_await UntrackUnwanted();
    _editDoneButton->SetInteractable(true);
    ShowPlaces();
}

// Those go to which the server agrees, or of which it knows nothing any more.
Task<> BuildingTrackerController::UntrackUnwanted() {
    std::vector<std::pair<std::string, HexVertIndex>> unwanted;
    // Gathered before any request, since the replies erase from these same lists. Each mark goes
    // back to wanted, so a building that the server keeps shows as followed again.
    for (TrackedPOI& place : _places)
        for (FollowedBuilding& building : place.buildings)
            if (!std::exchange(building.isWanted, true))
                unwanted.emplace_back(place.id, building.plot.index());
    for (const auto& [id, plot] : unwanted) {
        const auto ask = [&] { return _tracker->UntrackBuilding(id, ToProto(plot)); };
        const auto reply = co_await UntilAnswered(*this, ask);
        // A refusal leaves the building in the list and goes on to the next one.
        if (!reply.Success()) continue;
        // Searched by id and plot, because positions in the lists may have shifted while waiting.
        for (TrackedPOI& place : _places)
            if (place.id == id)
                std::erase_if(place.buildings, [&plot = plot](const FollowedBuilding& building) {
                    return plot == HexVertIndex(building.plot.index());
                });
    }
}

}  // namespace Orvex
