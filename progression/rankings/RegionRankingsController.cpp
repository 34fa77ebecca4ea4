/*
 * Runs the season screen, with a page for the map around a place and one for the whole world.
 * Moving the map leads to FollowRegion, which finds the region in the middle and passes its scores
 * to Follow; ShowScores then writes them out and colours the area. Tapping a pin leads through
 * Select to the overlay, whose answer comes back to Do. _shown holds the region whose scores are
 * on display, and news for another region is dropped by it. OnCreate wires this up once, and
 * OnOpen chooses the page and the pin.
 */
#include "progression/rankings/RegionRankingsController.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ReturnToMap.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "app/widgets/FactionVisuals.h"
#include "economy/EconomySignals.h"
#include "engine/device/Device.h"
#include "guide/Tutorial.h"
#include "progression/rankings/SeasonPoints.h"
#include "progression/rankings/StrategyMapLessons.h"
#include "progression/season/BetweenSeasonsUi.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/data/ProtoUtils.h"
#include "services/RegionMapApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/Standings.h"
#include "services/season/SeasonUtility.h"
#include "world/hud/HudSignals.h"
#include "world/objects/MapObjects.h"
#include "world/objects/OwnPlaces.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/totems/TotemPieceController.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/Map.h"
#include "world/scene/RegionAreas.h"

namespace Orvex {

static const ShownBy<RegionRankingsController> kRow{
    kSeasonStatus, {.behind = Behind::Sun | Behind::Map, .title = "Season", .icon = "podium"}};

// The rows have to stand in the order of PinFilter, because OnOpen finds the settlements button by
// the number of its filter. The table must also be static, since the buttons' handlers keep
// references to its rows.
static constexpr struct {
    PinFilter filter;
    const char* icon;
} kFilters[] = {{PinFilter::All, "map"},
                {PinFilter::Ore, "ore"},
                {PinFilter::Grain, "grain"},
                {PinFilter::Wool, "wool"},
                {PinFilter::Brick, "brick"},
                {PinFilter::Lumber, "lumber"},
                {PinFilter::ResourceCenters, "tile"},
                {PinFilter::Settlements, "townHall"},
                {PinFilter::FabledSettlements, "harvest"}};

void RegionRankingsController::OnCreate() {
    OnTap(_backButton, &RegionRankingsController::GoBack);
    OnTap(_playerButton, [this] { GoTo(_world->LatestPlayerLatLng()); });
    OnTap(_totemButton, [this] { GoTo(_world->LatestTotemLatLng()); });
    _totemButton->Show(_inventoryManager->CanShowTotem());
    OnTap(_homeButton, [this] { GoTo(_markers->Find(kPersonalSettlement)->Location); });
    _homeButton->Show(_inventoryManager->HasPersonalSettlement());
    OnTap(_soloButton, [this] { GoTo(_markers->Find(kSoloSettlement)->Location); });
    _soloButton->Show(_inventoryManager->HasSoloSettlement() &&
                      _inventoryManager->SoloSettlement().is_valid());
    OnTap(_pointsButton, &RegionRankingsController::ExplainPoints);
    OnTap(_giftsButton, [this] { Open(kSeasonRewards); });
    OnTap(_worldMapButton, [this] { Open(kMapView); });
    _notice->Hide();
    _lessons = Host().Add<StrategyMapLessons>();
    ShowFilters();
    // Set without notice, as OnOpen shows the right page later.
    _localToggle->SetOnWithoutNotify(true);
    _globalToggle->Changed.Add(*this, [this](bool isOn) { ShowPage(isOn); });
    _markers->Loading.Add(*this, [this](bool isLoading) { _searching->Show(isLoading); });
    _markers->Follow(*_map);
    _map->Moved.Add(*this, &RegionRankingsController::FollowRegion);
    _map->Dragged.Add(*this, [this] { Select(nullptr); });
    _map->Tapped.Add(*this, &RegionRankingsController::Tap);
    _overlay->Asked.Add(*this, [this](MapToolpinOverlay::Deed deed) { Do(deed); });
    On<PlayerStatsUpdatedSignal>([this] {
        // Asks again for the region on display after the player's numbers have changed. The answer
        // is not subscribed to here, because Follow has done so when the region came up.
        if (!_globalToggle->IsOn() && !_shown.empty())
            _playerApi->GetFactionScores(LeaderboardRankingType::Local, _shown, _season->Current().id());
    });
    // Comes last, because it clears the selection and moves the map, which needs the markers, the
    // overlay and the handlers above.
    GoTo(_world->LatestPlayerLatLng());
}

// The place is the id of a pin to select, or empty for none.
void RegionRankingsController::OnOpen(const std::string& place) {
    _countdown->SetTimerExpiration(_season->Current().end_time());
    _giftsButton->Show(!_season->Current().rewards().empty());
    _summary->SetText(_texts->Format("Season {0} ends in", _season->Current().random_seed()));
    _giftIsDue->Show(_season->HasDailyReward());
    const bool hasMap = _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::STRATEGY_MAP);
    _top->Show(hasMap);
    // Without the map feature only the world page is left, and the row on top is hidden.
    if (!hasMap) _globalToggle->SetOn(true);
    if (hasMap && !place.empty()) _localToggle->SetOn(true);
    ShowPage(_globalToggle->IsOn());
    // Has to follow ShowPage, which clears any selection. An unknown id selects nothing.
    if (const auto* pin = _markers->Find(place)) Select(pin);
    LoadPoints();
    // The lesson needs the local map in view and is not started over a place that the player came
    // for, nor twice at once.
    if (hasMap && place.empty() && !_globalToggle->IsOn() && !_lesson.Running())
        _lesson.Begin([this] {
            auto& settlements = *_filters->Host().Children()[size_t(PinFilter::Settlements)]->Get<Button>();
            return _lessons->Teach(*_map, *_markers, settlements);
        });
}

void RegionRankingsController::OnBackKey() {
    // The first press only closes the panel of the pin; the next one leaves the screen.
    if (_overlay->Host().Active()) return Select(nullptr);
    GoBack();
}

void RegionRankingsController::ShowPage(bool isGlobal) {
    Select(nullptr);
    _global->Show(isGlobal);
    _local->Show(!isGlobal);
    _scores->Show(!isGlobal);
    _countdown->Show(!isGlobal);
    // Were it kept, FollowRegion would take the region for one already shown and neither draw its
    // area nor ask for its scores.
    _shown.clear();  // the region's area has left with the map
    if (!isGlobal) return FollowRegion();
    // The lesson points at the map, which is hidden on this page.
    _lesson.Stop();
    _region->SetTextKey("The world");
    _standings->Follow(LeaderboardRankingType::Global);
    ShowHome();
    Follow(_playerApi->GetFactionScores(LeaderboardRankingType::Global, "", _season->Current().id()));
}

const std::string& RegionRankingsController::HomeRegion() const {
    return _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
}

// How it stands where the player scores.
Task<> RegionRankingsController::ShowHome() {
    _home->Show(!HomeRegion().empty());
    // A player without a home region has no home part on the page, and there is nothing to ask
    // for.
    if (HomeRegion().empty()) co_return;
    _homeStandings->Follow(LeaderboardRankingType::Home);
    const auto region = co_await _regions->GetRegionById(HomeRegion());
    // The bars stay even if the region is not found; only its name and photo are left as they
    // were.
    if (!region) co_return;
    _homeName->SetText(region->chat_poi_name());
    _homePhoto->ShowImage(region->chat_poi_image_url());
}

// --- Around a place

void RegionRankingsController::GoTo(const LatLng& place) {
    Select(nullptr);
    // A limit of 0 or less counts as not set, and 2000 metres apply instead.
    const int most = _gameMaster->StrategyMapProperties().max_map_pan_meters();
    _map->Bind(place, most > 0 ? float(most) : 2000);
    _map->LookAt(place, LocalMap::kNearest);
}

void RegionRankingsController::FollowRegion() {
    // Asks for a radius of 2000 metres once the middle is more than 1900 from where it last asked.
    // After 1500 metres nothing is sent; after 1950 a new request goes out.
    if (Map::GetDistanceInMeters(_map->Middle(), _regionsAskedAt) > 1900) {
        // Noted before the answer comes, or each further move of the map would send the same
        // request again.
        _regionsAskedAt = _map->Middle();
        _regions->GetNearbyRegions(_regionsAskedAt, 2000)
            .Then(*this, [](RegionRankingsController& self, const auto& reply) {
                if (reply.IsLost()) {
                    // Forgetting the place makes the distance large again, so that the call in two
                    // seconds really asks once more.
                    self._regionsAskedAt = {};
                    DelayedCall(self, 2, [&self] { self.FollowRegion(); });
                    return;
                }
                // The middle is now close to the place asked about, so this call goes on to show
                // the region instead of asking again. The overlay is refreshed too, as it tells
                // which region its pin lies in.
                self.FollowRegion();
                self._overlay->Refresh();
            });
    }
    const RegionMapApi::Region region = _regions->GetNearestToLatLng(_map->Middle());
    if (_globalToggle->IsOn() || !region) return;
    _region->SetText(region->chat_poi_name());
    _isHome->Show(region->region_id() == HomeRegion());
    // Most moves stay within one region. Its name is set again, but its area and scores are not
    // asked for.
    if (region->region_id() == _shown) return;
    // Drawn white first; ShowScores gives it the colour of the leader, so this has to come before
    // Follow.
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::STRATEGY_MAP_VIEW_REGIONS))
        _areas->DisplayRegionArea(*region, kWhite);
    Follow(_playerApi->GetFactionScores(LeaderboardRankingType::Local, region->region_id(),
                                        _season->Current().id()));
}

// What there is to see, by what the player looks for.
void RegionRankingsController::ShowFilters() {
    _filters->Show(_gameMaster->IsFeatureEnabled("NEAREST_SETTLEMENT_FEATURE"));
    _filters->Show<Button>(std::size(kFilters), [this](Button& button, size_t i) {
        const auto& row = kFilters[i];
        button.SetStyle(row.filter == _filter ? "tool picked" : "tool");
        button.SetIcon(row.icon);
        // ShowFilters runs again after each choice, so the handler is added only once. A second
        // one would make a single tap choose twice.
        if (button.Clicked.Empty()) button.Clicked.Add(*this, [this, &row] { Choose(row.filter); });
    });
}
void RegionRankingsController::Choose(PinFilter filter) {
    _filter = filter;
    _markers->SetFilter(filter);
    ShowFilters();
    // Relies on the two settlement filters being the last values of PinFilter. Both open the list
    // of settlements, and the flag tells it whether the fabled ones are meant.
    if (filter >= PinFilter::Settlements) Open(kSettlementNavigation, filter == PinFilter::FabledSettlements);
}

void RegionRankingsController::Tap(glm::vec2 at) {
    const auto* pin = _markers->PinAt(at);
    if (!pin || Tutorial::IsRunning()) return;
    // The panel is not opened for players without a totem; they get the notice instead.
    if (!_inventoryManager->CanShowTotem())
        return Say("Soon you will have a totem that can go there for you.");
    Select(pin);
}

void RegionRankingsController::Say(const char* text) {
    _notice->SetTextKey(text);
    _notice->Show();
    _notice->SetAlpha(1);
    // The fade of an earlier notice may still be waiting, and would take this one away too soon.
    _fading.Kill();
    _fading = Fade(*_notice, 0, 0.5f).SetDelay(3);
}

void RegionRankingsController::ExplainPoints() {
    Fire(GenericConfirmationSignal{
        .TitleText = "Your victory points",
        .DescriptionText = "Whatever you build and harvest in settlements earns some, for you and "
                           "your faction. The faction that has most at the end wins the season.",
        .PrimaryButtonText = "I see"});
}

void RegionRankingsController::Select(const StrategyMapPin::Settings* pin) {
    // The hand may still point at a button offered for the pin chosen before.
    _hand.Stop();
    _markers->Pick(pin ? pin->Id : "");
    if (!pin) return _overlay->Hide();
    _overlay->SetPoiInfo(*pin);
    _map->GlideTo(pin->Location);
    // The hand keeps away while the lesson runs, so that the two do not point at once. It also
    // needs something to point at, and Offered may give null.
    if (Button* offered = _overlay->Offered(); offered && !_lesson.Running())
        _hand.Begin([&] { return _lessons->PointAt(*offered); });
}

// Goes on when the screen has gone: the place opens once the player sees it again.
static Task<> Visit(TotemsController& eyes, MapObjects& places, std::string id, bool asTotem) {
    // The cast gives both branches the type void, which the conditional needs.
    asTotem ? void(eyes.ActivateTotemMode()) : eyes.DeactivateTotemMode();
    // Tries 50 times, 0.1 seconds apart, so it gives up without a word after about five seconds. A
    // place that is missing, still loading or out of range just costs one try.
    for (int tries = 0; tries < 50; ++tries) {
        co_await Seconds(0.1f);
        IPoiEnterable* place = eyes.IsLoading() ? nullptr : places.FindEnterable(id);
        if (!place || !place->InRange()) continue;
        asTotem ? eyes.Enter(*places.GetMapEntity(id)) : place->EnterPoi();
        co_return;
    }
}

Task<> RegionRankingsController::Do(MapToolpinOverlay::Deed deed) {
    using Deed = MapToolpinOverlay::Deed;
    // A copy, since the player can close the panel or choose another pin while a request below is
    // under way.
    const StrategyMapPin::Settings pin = _overlay->Pin();
    switch (deed) {
        case Deed::Close:
            Select(nullptr);
            break;
        case Deed::Navigate:
            ProtoUtils::OpenNavigationToLatLng(Scope().Get<Device>(), pin.Location.Latitude,
                                               pin.Location.Longitude);
            break;
        case Deed::GetTokens:
            Open(kIapShop, {"Totems"});
            break;
        case Deed::OpenOwn:
            ReturnToMap(*this);
            Scope().Get<OwnPlaces>().OpenSoloSettlementFromAnywhere();
            break;
        case Deed::Explore:
            ReturnToMap(*this);
            Visit(*_totems, Scope().Get<MapObjects>(), pin.Id, false);
            break;
        case Deed::Discover: {
            // Holds the buttons until the answer is there, so that a second tap cannot send the
            // request again.
            _overlay->SetBusy(true);
            const auto uncovered = Scope().Get<HarvestApi>().UncoverPoi(pin.Id, true);
            co_await _deals->Follow(uncovered);
            _overlay->SetBusy(false);
            // Also when the answer got lost.
            if (!_inventory->Held().Find<Inventory::HarvestedPoiProto>(pin.Id)) {
                _deals->TellIfLost(uncovered);
                break;
            }
            ReturnToMap(*this);
            Visit(*_totems, Scope().Get<MapObjects>(), pin.Id, true);
            break;
        }
        case Deed::SendTotem: {
            // It stands there already.
            if (const auto* totem = _totems->MainTotemPieceController();
                totem && totem->TotemEntity().poi_id() == pin.Id) {
                // Nothing has to be placed or paid for, only the view changes.
                ReturnToMap(*this);
                _totems->ActivateTotemMode();
                break;
            }
            _overlay->SetBusy(true);
            const auto place = [this, &pin] { return _totems->PlaceTotem(pin.Id); };
            const auto placed = co_await UntilAnswered(*this, place);  // it pays for one way once
            _overlay->SetBusy(false);
            // After a refusal the panel stays open with its buttons usable again.
            if (!placed.Success()) break;
            // Nothing that led here may lie over what the totem sees.
            for (const std::string& screen : Scope().Get<ScreenHistoryManager>().ScreenHistory())
                if (!IsOnMap(ScreenEntry::Of(screen).hud)) Fire(CloseScreenSignal{screen});
        }
    }
}

// --- Who is ahead

void RegionRankingsController::Follow(ScoreResponse& scores) {
    // Set before ShowScores, which drops scores of any region but this one.
    _shown = scores.RegionId;
    scores.Updated.Add(*this, &RegionRankingsController::ShowScores);
    ShowScores(scores);
}

void RegionRankingsController::ShowScores(const ScoreResponse& scores) {
    // Regions that were followed earlier keep their subscription, so their news still arrives here
    // after the map has moved on.
    if (scores.RegionId != _shown) return;
    const Standings standings(scores);
    const std::string leader = _texts->GetTeamNameByColor(standings.places[0].faction);
    const Theme& theme = *Ui::In(Scope()).theme;
    // Each colour has its own label, so the numbers keep their places when the order of the
    // factions changes.
    const std::pair<Faction::FactionColor, Label*> chips[] = {
        {Faction::RED, _red.Get()}, {Faction::BLUE, _blue.Get()}, {Faction::YELLOW, _yellow.Get()}};
    for (const auto& [faction, chip] : chips) chip->SetText(Format("{0:N0}", scores.Score(faction)));
    // Without a leader the area goes back to white.
    _areas->UpdateRegionColor(
        _shown, standings.Leader() ? UI::FactionColors::Get(theme, standings.places[0].faction) : kWhite);
    // The first place holds the best score, so a 0 there hides the bars. The text below then has
    // three cases: a leader with the lead, points but no leader, and no points at all.
    const bool hasPoints = standings.places[0].score > 0;
    _standings->Host().SetActive(hasPoints);
    _leader->SetText(
        standings.Leader()
            ? Format("{0}: {1}", leader, _texts->Format("+{0} ahead", Format("{0:N0}", standings.Lead())))
        : hasPoints ? _texts->Text("Nobody is ahead")
                    : _texts->Text("Nobody has points in the world yet"));
}

Task<> RegionRankingsController::LoadPoints() {
    // The label keeps its earlier text until the answer is there.
    const std::string points = co_await SeasonPoints(*_playerApi, _season->Current().id());
    _points->SetText(points);
}

}  // namespace Orvex
