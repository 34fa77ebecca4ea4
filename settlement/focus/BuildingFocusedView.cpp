/*
 * Runs the panel of a building that already stands, or one that is growing. Initialize reads the
 * plot and shows either the player's own view with a card to give or a view without one.
 * Contributions are counted locally in _contributionsSubmitted and sent together by Finish, when
 * the level is full or the player leaves. Finish then takes one of two paths: UpgradeBuilding
 * begins a level with one card, and ContributeToBuilding sends the counted cards, or the one paid
 * with gold at home. The plot is looked up anew each time, because it can vanish during a wait.
 */
#include "settlement/focus/BuildingFocusedView.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/DevCardCollection.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/player/PlayerApi.h"
#include "services/settlements/BuildingApi.h"
#include "services/settlements/BuildingTrackerApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/construction/CardProspects.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

void BuildingFocusedView::OnCreate() {
    BuildingPanel::OnCreate();
    OnTap(_trackButton, &BuildingFocusedView::TrackBuilding);
    OnTap(_destroyButton, [this] { Open(kRemoveBuilding, _index); });
}

void BuildingFocusedView::OnOpen(const InFocus& plot) {
    _index = *std::get<ToBuild>(plot).plot;
    Plot() ? Initialize() : GoBack();
}
// The plot can have gone while another screen was open, such as the one for taking the building
// down.
void BuildingFocusedView::OnReturn() { Plot() ? SetUsable(true) : GoBack(); }

// Also null when the building's id is unknown, so after a check of Plot() its building proto can
// be used without another one.
const Rpc::BuildPlotProto* BuildingFocusedView::Plot() const {
    const auto* plot = _model->Plot(_index);
    return plot && _buildings->GetBuildingProto(plot->building_id()) ? plot : nullptr;
}
const Card::CardProto* BuildingFocusedView::Card() const {
    return _list->GetCardProtoFromBuildPlotMatchingVertIndex(_index);
}

// Needs a plot that is there; OnOpen and UpgradeBuilding both check that before they call.
void BuildingFocusedView::Initialize() {
    const Rpc::BuildPlotProto& plot = *Plot();
    if (BoardBuilding* stands = _scene->GetBuilding(_index)) FocusOn(stands->Host(), stands->RestingPlace());
    _contributionsSubmitted = 0;
    _baseContributions = plot.contributed();
    // UpdateContributionProgress divides by this, so it is at least 1 even if the plot names no
    // requirement. Without a running upgrade one card is all that it takes.
    _maxContributions = plot.is_upgrading() ? std::max(plot.required_contributions(), 1) : 1;
    ShowBuilding(*_buildings->GetBuildingProto(plot.building_id()));
    UpdateContributionProgress();
    // Stays hidden until SetupTrackBuildingToggle has heard that the building isn't tracked yet.
    _trackButton->Hide();
    const bool isOwn = IsHome() || plot.faction() == _model->PlayerFaction();
    _goldButton->Show(IsHome() && !IsComplete());
    _gold->Show(IsHome() && !IsComplete());
    _destroyButton->Show(IsHome());
    // An own building for which no card is found also gets the view without a swiper.
    isOwn&& Card() ? ShowOwn() : ShowForeign();
}

bool BuildingFocusedView::IsComplete() const {
    constexpr int kMostAtHome = 4;
    const Rpc::BuildPlotProto& plot = *Plot();
    // Two limits apply. At home a building at level 2 of 5 still counts as complete once 4 cards
    // have gone into it; elsewhere only the level counts.
    return plot.level() >= _buildings->GetBuildingProto(plot.building_id())->max_level() ||
           (IsHome() && plot.contributed() >= kMostAtHome);
}

void BuildingFocusedView::ShowOwn() {
    const std::string name = NameOf(*_buildings->GetBuildingProto(Plot()->building_id()));
    // Isn't waited for: the rest of the panel shows at once, and the track button follows when the
    // answer comes.
    if (!IsHome()) SetupTrackBuildingToggle();
    if (IsComplete()) {
        _title->SetTextKey("MAX LEVEL\n<size=65%>This building is complete</size>");
        return ShowMaxTitle(name);
    }
    SetTitle(Text(IsHome()                 ? "Upgrade a"
                  : Plot()->is_upgrading() ? "Contribute to the upgrade"
                                           : "Contribute to the building"),
             name);
    AskFor(*Card());
}

void BuildingFocusedView::ShowForeign() {
    _cardSwiper->Host().SetActive(false);
    _title->SetText(NameOf(*_buildings->GetBuildingProto(Plot()->building_id())));
    ShowToastWarning(Text("You have contributed all you can here."));
}

void BuildingFocusedView::UpdateContributionProgress() {
    const Rpc::BuildPlotProto& plot = *Plot();
    _progress->SetLevel(plot.level());
    // Counts what the server knows plus what hasn't been sent: 2 contributed, 1 put in now and 4
    // required give 0.75.
    _progress->SetProgress(float(_baseContributions + _contributionsSubmitted) / float(_maxContributions));
    if (IsHome()) return _progress->SetContributions(plot.level());
    if (plot.faction() != _model->PlayerFaction()) return _progress->SetContributions(-1);
    // The plot keeps contributions by player. Someone who has given nothing has no entry and
    // starts at 0; an entry of 3 with 2 unsent cards shows 5.
    const auto own = plot.player_contributions().find(_playerApi->Player().player_id());
    const int given = own == plot.player_contributions().end() ? 0 : own->second;
    _progress->SetContributions(given + _contributionsSubmitted);
}

void BuildingFocusedView::Reset() {
    BuildingPanel::Reset();
    UpdateContributionProgress();
}

// --- What the player has put in

void BuildingFocusedView::OnCollectFlyingCardsComplete() {
    // Without a running upgrade the first card is sent at once. Otherwise cards gather until the
    // level is full: with 2 of 4 there, the first card makes 3 and is only celebrated, and the
    // second makes 4 and calls Finish.
    const bool isUpgrading = Plot() && Plot()->is_upgrading();
    if (!isUpgrading || _baseContributions + _contributionsSubmitted >= _maxContributions)
        Finish();
    else
        PlayCelebration();
}

// Contributions aren't lost; a card at home waits for the gold.
void BuildingFocusedView::OnExitClicked() {
    if (_contributionsSubmitted > 0 && !IsHome())
        Finish();
    else
        GoBack();
}

void BuildingFocusedView::Finish() {
    PlayHide();
    // At home every payment goes through ContributeToBuilding, whether or not the plot is
    // upgrading.
    if (IsHome() || (Plot() && Plot()->is_upgrading()))
        ContributeToBuilding();
    else
        UpgradeBuilding();
}

// The panel comes back for what the next level still takes.
Task<> BuildingFocusedView::UpgradeBuilding() {
    const Card::CardProto* card = Card();
    const auto copies = card ? _collection->UidsOf(card->id(), 1) : std::vector<std::string>();
    bool isDone = false;
    // Exactly one copy is spent, named by its uid. Without a copy nothing is sent, and isDone
    // stays false, which closes the panel below.
    if (!copies.empty()) isDone = co_await _actions->Upgrade(_index, copies[0]);
    if (isDone) {
        _sound->PlaySfx("stg_building_levelup");
        TrackBuilding();
    }
    co_await Seconds(2.5f);
    // Plot() is asked again because the building may have gone during the waits, and Initialize
    // would dereference null.
    if (!isDone || !Plot()) {
        GoBack();
        co_return;
    }
    Initialize();
    PlayShow();
}

Task<> BuildingFocusedView::ContributeToBuilding() {
    const Card::CardProto* card = Card();
    if (!card) {
        GoBack();
        co_return;
    }
    // Contribute only tells whether the building is finished. Comparing the growth before and
    // after shows whether anything arrived at all, and only then is the building tracked.
    const CardProspects::Growth before = _prospects->GrowthOf(*card);
    const bool isFinished = co_await _action->Contribute(*card, _contributionsSubmitted);
    const CardProspects::Growth now = _prospects->GrowthOf(*card);
    if (now.level != before.level || now.contributed != before.contributed) TrackBuilding();
    if (isFinished)
        Conclude(*_buildings->GetBuildingProto(card->building_id()), 3);
    else
        GoBack();
}

// --- The tracker, which follows buildings that grow

Task<> BuildingFocusedView::SetupTrackBuildingToggle() {
    const auto reply = co_await _tracker->GetTrackedBuildings(_model->PoiId());
    const bool isTracked = std::ranges::any_of(
        reply->tracked_building(), [this](const auto& plot) { return HexVertIndex(plot.index()) == _index; });
    // A failed answer says nothing about tracking, so the button stays hidden then too.
    _trackButton->Show(reply.Success() && !isTracked);
}
Task<> BuildingFocusedView::TrackBuilding() {
    // Only shared settlements have tracking, so callers may call this for any building.
    if (!_model->Kind().isShared) co_return;
    const auto reply = co_await _tracker->TrackBuilding(_model->PoiId(), ToProto(_index));
    if (reply.Success()) _trackButton->Hide();
}

}  // namespace Orvex
