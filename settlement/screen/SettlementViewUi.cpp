/*
 * Runs a visit to a settlement: it fetches the settlement's record into the model, opens the scene
 * on it and then shows or hides the buttons by a single state value. OnOpen leads through Enter
 * and Load to the main state; taps, signals and a tick each second come back to ChangeState, which
 * ends in ShowButtons. _isReady stays false until record and scene are in place, and the handlers
 * that act on the town test it first. Model, scene and the current place id are shared with the
 * next visit, so OnDestroy clears them only while they still belong to this one.
 */
#include "settlement/screen/SettlementViewUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/media/MusicManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/startup/LoadingGraphic.h"
#include "app/widgets/UITimer.h"
#include "economy/EconomySignals.h"
#include "economy/boosts/BoostBar.h"
#include "economy/boosts/ChitFlipperPlacementScreen.h"
#include "economy/cards/CardTakers.h"
#include "engine/ui/Canvas.h"
#include "guide/IntroTutorial.h"
#include "guide/TutorialSignals.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/Feature.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementActions.h"
#include "settlement/SuggestionAi.h"
#include "settlement/board/BoardRules.h"
#include "settlement/council/MayorButton.h"
#include "settlement/harvest/RewardsSignals.h"
#include "settlement/map/SettlementMarker.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "settlement/scene/VpBanner.h"
#include "settlement/screen/ChitFlipperButton.h"
#include "settlement/screen/FabledHarvestSuggestionButton.h"
#include "settlement/screen/IntroTutorialTown.h"
#include "settlement/screen/SettlementHarvestBuildingButton.h"
#include "settlement/screen/SettlementTutorials.h"
#include "settlement/screen/SuggestedActionButton.h"
#include "world/WorldSignals.h"
#include "world/effects/Effects.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/panels/PoiBannerUi.h"
#include "world/objects/totems/TotemFrameOverlayUi.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static constexpr ScreenRow kRow{.behind = Behind::World, .music = MusicStates::Settlement};
// One class stands behind three screen ids. The rows differ in music and HUD, and Load picks the
// source of the record by Id().
static const ShownBy<SettlementViewUi> kGolden{kGoldenView, kRow},
    kSolo{kSoloView, {.behind = Behind::World}},
    kCommunity{kCommunityView,
               {.behind = Behind::World, .hud = HudState::SettlementView, .music = MusicStates::Settlement}};

namespace {

// What shows in each state. In those that are missing, something else is in front.
enum Part { kScores = 1, kButtons = 2, kExit = 4, kBack = 8, kTotemExit = 16 };
using enum SettlementViewUi::State;
// Parts are single bits, so a row is their sum: Main is 1 + 2 + 4 = 7, and testing that against
// kBack (8) gives 0. A new part needs the next free power of two.
constexpr struct {
    SettlementViewUi::State state;
    int parts;
} kStates[] = {
    {Main, kScores | kButtons | kExit},
    {BuildGrow, kBack},
    {TotemExit, kScores | kTotemExit},
    {Wildcard, kScores},
};

}  // namespace

void SettlementViewUi::OnCreate() {
    OnTap(_exitButton, &SettlementViewUi::ExitSettlement);
    OnTap(_backButton, &SettlementViewUi::GoToMain);
    OnTap(_buildButton, [this] { Build({}); });
    OnTap(_growButton, &SettlementViewUi::Grow);
    OnTap(_tradeButton, [this] { Fire(BankTradeSignal{}); });
    OnTap(_harvestDiceButton, &SettlementViewUi::HarvestDice);
    // Grow refuses as long as this is set; the rest of the screen goes on working.
    On<OverSpeedLimitMed>([this] { _isTooFast = true; });
    On<OverSpeedLimitMedEnd>([this] { _isTooFast = false; });
    _notice->Hide();
    _suggestedAction->StandBeside({&*_buildButton, &*_growButton, &*_harvestDiceButton});
    On(&SettlementViewUi::OnFaceSelected);
    On(&SettlementViewUi::OnVertexSelected);
    On<SettlementTilesUpdated>([this] { ShowButtons(); });
    On<AddBoostUpdated>([this] { OfferWildcard(); });
    On<SettlementTownHallUpdated>([this] {
        _scores->UpdateScores();
        PlayMusic();
    });
    On<ChitFlipperBoost>(
        [this](const ChitFlipperBoost& boost) { ChangeState(boost.Begin ? Wildcard : Main); });
    OnTap(_roadsButton, [this] { Open(kRoadView); });
    OnTap(_infoButton, [this] {
        if (_model->Type() == SettlementType::Golden)
            Open(kHometownInfo);
        else
            Fire(ShowPOIInfo{.Show = true, .ShowExpandedView = true});
    });
    OnTap(_collapseButton, [this] { SetCollapsed(!_isCollapsed); });
    OnTap(_mayorButton, [this] { Open(kMayorLeaderboard); });
    OnTap(_totemExitButton, &SettlementViewUi::CloseSettlement);
    OnTap(_totemCancelButton, [this] { ChangeState(Main); });
    // Only noted here. The next CheckRange closes the visit, and only if the place is still out of
    // range by then.
    On<SettlementOutOfRange>([this] { _isFarAway = true; });
    On<PlacementOpened>([this] { Close(); });
    On<GrowSettlement>([this] {
        if (_isReady && Host().Active()) Grow();
    });
    On<RewardsStarted>([this] { ChangeState(CollectRewards); });
    On<RewardsFinsihed>([this] {
        if (!Host().Active()) return;  // whoever is in front leads back here
        // The golden settlement just gets its buttons back. The others also drop selection, light
        // and offered land and move the camera home.
        _model->Type() == SettlementType::Golden ? ChangeState(Main) : GoToMain();
    });
    On<TutorialSignals::ForceClose>([this] { CloseSettlement(); });
    // Repeats without end. CheckRange comes first because OfferHarvest reads the _inRange it sets.
    DelayedCall(*this, 1, [this] {
        CheckRange();
        OfferHarvest();
    }).SetLoops(-1);
    // When the cooldown runs out, the remaining time is read again, which readies the dice and
    // hides the timer.
    _timer->OnTimerExpired.Add(*this, [this] {
        ShowDiceStatus();
        _suggestions->UpdateSuggestions();
    });
    // Focused has no row in kStates, so the parts stay hidden until Enter switches to Main. This
    // runs before Load has filled the model for this visit.
    ChangeState(Focused);
}

// Opening the screen again during a visit does not load anything: the place is ignored and the
// player lands in the main state.
void SettlementViewUi::OnOpen(const MapEntity& place) {
    if (_isReady) return GoToMain();
    Enter(place);
}

void SettlementViewUi::OnReturn() {
    if (!_isReady) return;
    // Taken and cleared in one step, so a later return from some other panel does not judge by an
    // old tile.
    const auto chosen = std::exchange(_chosenTile, std::nullopt);
    if (!chosen && !_scene->IsLandOffered()) return GoToMain();
    _actions->Refresh();  // others may have helped as well
    const Rpc::HexTileProto* tile = chosen ? _model->Tile(*chosen) : nullptr;
    // The land is offered again if no tile was chosen, if more than one is still for sale, or if
    // the chosen one has been bought. A single tile left unbought leads to the main state. After
    // the last purchase Grow finds no outlines and goes to main by itself.
    !chosen || _scene->Outlines().size() > 1 || (tile && tile->purchased()) ? Grow() : GoToMain();
}

// The place is taken by value because the coroutine goes on after OnOpen has returned, when a
// reference could be dangling.
Task<> SettlementViewUi::Enter(MapEntity place) {
    _loading->Show();
    const bool isThere = co_await Load(std::move(place));
    _loading->Hide();
    // Without a record _isReady stays false and the scene is not opened, so OnDestroy has nothing
    // to take down.
    if (!isThere) {
        GoBack();
        co_return;
    }
    // A settlement without a title is named after the player: the kind's title is a pattern for
    // the nickname, and players without one get a fixed text.
    if (_model->Title().empty())
        _title->SetText(Scope().Get<PlatformAPI::LocalizationManager>().Format(
            _playerApi->HasNickname() ? _model->Kind().title : "Your settlement",
            _playerApi->Player().nickname()));
    else
        _title->SetText(_model->Title());
    _director->Reset();
    _actions->IsTotemMode = _totems && _totems->IsTotemModeActivated();
    _scene->Open();
    // Set only after the model is filled and the scene open, since Grow, OnReturn and the tile
    // handlers rely on both.
    _isReady = true;
    // Remembers which board belongs to this visit; OnDestroy compares it with the scene's current
    // one.
    _board = _scene->Board();
    _playerApi->CurrentPoiId = "S:" + _model->PoiId();
    if (_objects && Id() == kCommunityView) _fabledHarvest->Open(_objects->GetMapEntity(_model->PoiId()));
    ChangeState(Main);
    _scores->UpdateScores();
    PlayMusic();
    FrameTotem();
    // Has to run before BeginTutorials, which starts the lessons only if _inRange is true.
    CheckRange();
    BeginTutorials();
    co_await Seconds(1);
    co_await _actions->Refresh();
}

// It grows with the town.
void SettlementViewUi::PlayMusic() { _music->SetSettlementLevel(_model->TownHall().level() - 1); }

// The component is added even in the intro tutorial, where its lessons are not begun, because
// GoToMain, Grow and Build call it without a null check. _introTown, in contrast, exists only in
// the intro, and Build and ShowButtons test for it.
void SettlementViewUi::BeginTutorials() {
    _tutorials = Host().Add<SettlementTutorials>();
    if (!_model->IsIntroTutorial()) {
        if (_inRange)
            _tutorials->Begin({.buttons = &*_buttons,
                               .scores = _scores->Host().Get<Element>(),
                               .backButton = &*_backButton,
                               .growHint = &*_growHint,
                               .fabledHarvest = _fabledHarvest->Host().Get<Element>(),
                               .buildButton = &*_buildButton,
                               .growButton = &*_growButton,
                               .tradeButton = &*_tradeButton,
                               .harvestDiceButton = &*_harvestDiceButton,
                               .suggestedActionButton = &*_suggestedAction->button,
                               .exitButton = &*_exitButton});
        return;
    }
    std::vector<Ref<Node>> others;
    for (const Component* part : std::initializer_list<const Component*>{
             &*_exitButton, &*_infoButton, &*_collapseButton, &*_roadsButton, &*_trade, &*_harvestDiceButton,
             &*_growButton, &*_suggestedAction, &*_mayorButton, &*_boosts, &*_chitFlipper,
             &*_harvestBuildingButton, &*_timer})
        others.push_back(part->Host());
    _introTown = Host().Add<IntroTutorialTown>();
    _introTown->Begin(*_buildButton, std::move(others));
}

// The record of the settlement there; false without one.
Task<bool> SettlementViewUi::Load(MapEntity place) {
    // The golden and solo settlements come from the player's own inventory without a request. A
    // community settlement comes from the map entity if that is complete, otherwise from the
    // server, by the entity's id or that of the nearest settlement. The model is replaced only
    // when there is a record, so false leaves it as it was.
    const Holdings& held = _inventory->Held();
    if (Id() == kGoldenView) {
        const auto& golden = held.Get<Rpc::PersonalSettlementProto>();
        // Opened without a place on the map, the visit is not tied to where the player stands:
        // CheckRange then counts it as in range.
        _forcedOpen = !place;
        if (!golden.id().empty()) _model->Replace(golden);
        co_return !golden.id().empty();
    }
    if (Id() == kSoloView) {
        const auto& solo = held.Get<Rpc::SoloSettlementProto>();
        if (!solo.id().empty()) _model->Replace(solo);
        co_return !solo.id().empty();
    }
    std::string id;
    if (place) {
        id = place->id();
        _forcedOpen = id == kIntroTutorial;
        _boosts->SetPlace(place);
        // What the map knows will do at first.
        if (const auto& known = place->static_object(); known.settlement_info().initialized()) {
            _model->Replace(id, known);
            co_return true;
        }
    }
    // No place was given, so the nearest settlement is asked for; the id stays empty if there is
    // none.
    if (id.empty()) {
        const auto nearest = co_await _ping->GetNearestSettlement();
        id = nearest->nearest_settlement().id();
    }
    if (id.empty()) co_return false;
    const auto reply = co_await _ping->GetMapObjectById(id);
    if (!reply.Success() || !reply->static_map_entity().has_settlement_info()) co_return false;
    // The boosts take a map entity, so one is put together from the requested id and the static
    // part of the reply.
    const auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(id);
    *entity->mutable_static_object() = reply->static_map_entity();
    _boosts->SetPlace(entity);
    _model->Replace(id, reply->static_map_entity());
    co_return true;
}

// In totem mode all of the visit is framed but for what leads away from the town.
void SettlementViewUi::FrameTotem() {
    using enum TotemFrameOverlayUi::VisualMode;
    if (!_actions->IsTotemMode ||
        _gameMaster->IsFeatureEnabled(FeatureFlags::ACCESS_PERSONAL_SETTLEMENT_ANYWHERE))
        return;
    // The overlay lives under the effects' front node and not under this screen, so OnDestroy has
    // to destroy it by hand.
    _totemFrame = _effects->Front().Host().Create<TotemFrameOverlayUi>();
    _totemFrame->SetMode(Top);
    On<OpenScreenSignal>([this](const OpenScreenSignal& signal) {
        const bool isInSight = ScreenEntry::Of(signal.Screen).Shows(Behind::Camera | Behind::Screen);
        const bool isFramed = signal.Screen != kDiceHarvest && signal.Screen != kMayorLeaderboard;
        // Set anew with each screen that opens: one that fails either test turns the frame off,
        // and the next that passes both brings it back.
        _totemFrame->SetMode(isInSight && isFramed ? Top : Off);
    });
}

void SettlementViewUi::OnDestroy() {
    if (_totemFrame) _totemFrame->Host().Destroy();
    // If another visit has opened the scene since, its board differs from _board. Closing the
    // scene or clearing the model and place id would then wipe that newer visit.
    if (!_scene->IsOpen() || _board.Get() != &_scene->Board()) return;  // the next visit has begun already
    _scene->Close();
    _model->Clear();
    _playerApi->CurrentPoiId.clear();
}
void SettlementViewUi::ExitSettlement() {
    const bool isAtHome = _model->Type() == SettlementType::Golden &&
                          _gameMaster->IsFeatureEnabled(FeatureFlags::ACCESS_PERSONAL_SETTLEMENT_ANYWHERE);
    // In totem mode, leaving within range asks first: the TotemExit state offers one button that
    // closes the settlement and one that goes back to Main.
    if (_actions->IsTotemMode && _inRange && !isAtHome)
        ChangeState(TotemExit);
    else
        CloseSettlement();
}
Task<> SettlementViewUi::CloseSettlement() {
    // The order matters: while an action runs, the left side already ends the call and _isLeaving
    // stays false, so the player can try again later. Once it is set, further calls do nothing.
    if (_actions->Running() || std::exchange(_isLeaving, true)) co_return;
    Host().Get<CanvasGroup>()->SetInteractable(false);
    _scene->CanFocus = false;
    SlideButtons(false);
    _actions->Refresh();  // its marker on the map shows what has become of it
    co_await _scene->Show(false);
    // Other screens may have opened while the scene was hiding, so it goes back only if this one
    // could be brought to the front.
    if (_screens->BringToFront(Id())) GoBack();
}
// The key undoes one step at a time. In totem mode the first press asks whether to leave and a
// second one withdraws the question; while rewards are collected it is swallowed.
void SettlementViewUi::OnBackKey() {
    if (_state == CollectRewards) return;
    if (_state == TotemExit) return ChangeState(Main);
    _state == BuildGrow ? GoToMain() : ExitSettlement();
}

// The place where visibility is decided: the state's bits are combined with range, collapse and
// the kind of town. Calling it with the current state is the way to redraw after one of those has
// changed.
void SettlementViewUi::ChangeState(State state) {
    // Once the second building of the intro stands, the screen is frozen as it is, _state
    // included.
    if (_introTutorial->ConstructedSecondBuilding()) return;
    _state = state;
    const auto row = std::ranges::find(kStates, state, [](const auto& row) { return row.state; });
    const int parts = row == std::end(kStates) ? 0 : row->parts;
    _title->Show(parts & kScores);
    _localRegion->Show(parts & kScores && _model->Kind().isShared && IsLocalRegion());
    _scores->Host().SetActive(parts & kScores && _model->Kind().hasPoints);
    _buttons->Show(parts & kButtons && _inRange && !_isCollapsed);
    _collapseButton->Show(parts & kButtons && _inRange);
    _roadsButton->Show(parts & kButtons && _model->Kind().isShared &&
                       Scope().Get<PlayerProfileManager>().IsOpen(Gate::Roads));
    _infoButton->Show(parts & kButtons && !_model->Kind().isSmall);
    _mayorButton->Show(parts & kButtons && _inRange && _model->Kind().isShared);
    _boosts->Host().SetActive(parts & kButtons && _inRange && !_model->Kind().isSmall);
    _totemExit->Show(parts & kTotemExit);
    _outOfRange->Show(parts & kButtons && !_inRange);
    _exitButton->Show(parts & kExit);
    _backButton->Show(parts & kBack);
    _growHint->Show(parts & kBack);
    OfferHarvest();
    // Comes after _buttons has been shown or hidden, because the suggested action and the dice
    // timer ask whether it is active.
    ShowButtons();
}

bool SettlementViewUi::IsLocalRegion() const {
    const std::string& region = _model->Record().region_id();
    // Two empty ids do not count as a match: a settlement without a region is not local, even to a
    // player who has none either.
    return !region.empty() && region == _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
}

// Takes back what Grow has set up: offered land, light, camera and the growing lesson. It needs
// _tutorials, which exists from BeginTutorials on.
void SettlementViewUi::GoToMain() {
    _scene->OfferLand(false);
    _scene->Unselect();
    _scene->Light().Clear();
    _director->Play(SettlementShot::SettlementViewDefault, _scene->OwnGround());
    _tutorials->EndGrowing();
    ChangeState(Main);
}

// Tiles that can be bought stand out; a tap on one opens its panel.
void SettlementViewUi::Grow() {
    const auto outlines = _scene->Outlines();
    if (_isTooFast) return Notify("You can't grow a town on the way");
    // There is nothing to light or frame, so an earlier offer is closed as well. The notice tells
    // a finished town from one that needs a higher town center first.
    if (outlines.empty()) {
        GoToMain();
        return Notify(IsMaxLevel() ? "All of this land is yours" : "A larger town center opens new land");
    }
    _scene->OfferLand(true);
    _scene->Unselect();
    std::vector<Node*> nodes;
    // The origin goes in first so that the shot takes in more than the tiles: two outlines make
    // three places.
    std::vector<glm::vec3> places{glm::vec3(0)};
    for (PurchasableTileOutline* outline : outlines) {
        nodes.push_back(&outline->Host());
        places.push_back(outline->RestingPlace());
    }
    _scene->Light().SetFocus(nodes);
    _director->Play(SettlementShot::FocusGrowPlots, places);
    ChangeState(BuildGrow);
    Fire(TutorialSignals::SettlementViewUiBuildGrowEntered{});
    _tutorials->ExplainGrowing();
}

// There is nothing left to grow.
bool SettlementViewUi::IsMaxLevel() const {
    // Having no outlines is not enough. With a highest hall level of 5, a town at level 4 without
    // outlines is not finished, since the next level may bring land. Kinds that pay in gold are
    // not asked for a level, and an unknown hall building counts as unfinished.
    const auto* hall = _buildings->GetBuildingProto(_model->TownHall().building_id());
    return _scene->Outlines().empty() &&
           (_model->Kind().paysInGold || (hall && _model->TownHall().level() >= hall->max_level()));
}
bool SettlementViewUi::CanBuild() const {
    // Beyond the kinds that pay in gold and scenes that have plots, one building of the player's
    // own faction below its highest level is enough, as it can still be raised. Buildings without
    // a known record are passed over.
    if (_model->Kind().paysInGold || !_scene->Plots().empty()) return true;
    return std::ranges::any_of(_model->Plots(), [this](const auto& entry) {
        const auto* building = _buildings->GetBuildingProto(entry.second.building_id());
        return building && entry.second.faction() == _model->PlayerFaction() &&
               entry.second.level() < building->max_level();
    });
}

// The build button comes with nothing chosen, a tap on the town's own hex may ask for the town
// hall, and a vertex brings its index and the suggested card.
void SettlementViewUi::Build(ToBuild what) {
    if (!CanOpen(*this, kBuildScreen) || (_introTown && !_introTown->CanBuild())) return;
    if (_tutorials->IsBuildingClosed()) return Notify("You will build here soon: other things come first");
    _scene->OfferLand(false);
    // Grow fires the same signal, so listeners cannot tell from it which of the two was entered.
    Fire(TutorialSignals::SettlementViewUiBuildGrowEntered{});
    Open(kBuildScreen, std::move(what));
}

void SettlementViewUi::OnFaceSelected(const HexFaceSelectedSignal& signal) {
    if (!_isReady || !_inRange || !Host().Active()) return;
    // The default index stands for the town's own hex. In a golden settlement it opens the build
    // screen without asking for the town hall.
    if (signal.Face == HexFaceIndex()) return Build({.isTownHall = _model->Type() != SettlementType::Golden});
    if (!_scene->GetOutline(signal.Face)) return;
    // Kept so that OnReturn can see whether this tile was bought in the panel.
    _chosenTile = signal.Face;
    Open(kFocusedView, signal.Face);
}
void SettlementViewUi::OnVertexSelected(const HexVertSelectedSignal& signal) {
    if (_isReady && _inRange && Host().Active()) Build({signal.SuggestedCardId, signal.Vertex});
}

// Whoever walks away can look, but no longer act; what they were doing closes.
void SettlementViewUi::CheckRange() {
    // Only a loaded settlement on the map can be out of range; one that was forced open counts as
    // near.
    const bool isOnMap = _isReady && !_forcedOpen && _objects;
    const IPoiEnterable* place = isOnMap ? _objects->FindEnterable(_model->PoiId()) : nullptr;
    // A running action or victory point visuals hold the range open, so walking off does not cut
    // them short.
    const bool inRange =
        !isOnMap || (place && place->InRange()) || _actions->Running() || _director->PlayingVPVisuals;
    if (_isFarAway && !inRange && Host().Active()) CloseSettlement();
    // A place that is found but out of range locks the buttons and leaves the screen open. One
    // that is gone from the map sets the flag, and the next tick, still out of range, closes the
    // visit. Coming back into range clears it.
    _isFarAway = !inRange && (_isFarAway || !place);  // the map no longer shows what is too far away
    if (std::exchange(_inRange, inRange) == inRange) return;
    if (!inRange)
        for (const ScreenId<> screen : {ScreenId<>(kBuildScreen), ScreenId<>(kFocusedView)})
            Fire(CloseScreenSignal{screen});
    // Offered land is an action, so it ends with the range; any other state is redrawn with the
    // new _inRange.
    if (_state == BuildGrow && !inRange)
        GoToMain();
    else
        ChangeState(_state);
}

void SettlementViewUi::OfferHarvest() {
    const bool hasRoom = _state == Main && _inRange && !_isCollapsed;
    _harvestBuildingButton->UpdateStatus(hasRoom);
    _fabledHarvest->Show(hasRoom);
}

Task<> SettlementViewUi::SetCollapsed(bool isCollapsed) {
    // Collapsing slides the buttons out while they still show and hides them afterwards. Expanding
    // goes the other way round, since hidden buttons must be shown before they can slide in.
    if (isCollapsed) co_await SlideButtons(false);
    _isCollapsed = isCollapsed;
    _collapseButton->SetIcon(isCollapsed ? "up" : "down");
    ChangeState(_state);
    if (isCollapsed) co_return;
    co_await NextFrame();  // they have their place again
    co_await SlideButtons(true);
}
Tween SettlementViewUi::SlideButtons(bool isIn) {
    constexpr float kSeconds = 0.3f, kDepth = 260;
    // The position read here has to be the resting one. From y = 40 the buttons slide out to -220;
    // a slide in that started before they were put back would take -220 for their place, which is
    // why SetCollapsed waits a frame.
    const glm::vec2 place = _buttons->Transform().AnchoredPosition(), below = place - glm::vec2(0, kDepth);
    if (isIn) _buttons->Transform().SetAnchoredPosition(below);
    Fade(_buttons->Host().GetOrAdd<CanvasGroup>(), isIn, 0.2f);
    return MoveAnchored(*_buttons, isIn ? place : below, kSeconds).SetEase(Ease::InOutCirc);
}

void SettlementViewUi::Notify(std::string text) {
    _notice->SetTextKey(std::move(text));
    _notice->SetAlpha(1);
    _notice->Show();
    // Otherwise the old fade would go on and hide the new text. A second notice one second after
    // the first would vanish after 1.3 seconds instead of 2.3.
    _noticeEnd.Kill();
    _noticeEnd = Fade(*_notice, 0, 0.3f).SetDelay(2).OnComplete([this] { _notice->Hide(); });
}

void SettlementViewUi::HarvestDice() {
    // Only a warning: the harvest goes ahead.
    if (_inventoryManager->ResourceCardsFull()) Notify("Your bag is full: some of it won't fit");
    Fire(SettlementDiceButtonSignal{});
}

// A button shows once it is unlocked, while somebody does what it says.
void SettlementViewUi::OfferWildcard() {
    _chitFlipper->Offer(_state == Main && _isReady && _inRange, _boosts->Runs(Modifier::CHIT_WILDCARD));
}

void SettlementViewUi::ShowButtons() {
    const TownKind& kind = _model->Kind();
    // A kind names the feature behind each button. Null means the town does not have the button,
    // an empty name that it needs no unlocking, and any other name is looked up in the inventory.
    const auto isOpen = [this](const char* feature) {
        return feature &&
               (!*feature || _inventoryManager->IsClientFeatureAvailable(std::string_view(feature)));
    };
    // During the lessons of the golden settlement, build and grow show even if they are still
    // locked.
    const bool isLearning =
        _model->Type() == SettlementType::Golden && _tutorials && _tutorials->IsTeaching();
    _buildButton->Show((isLearning || isOpen(kind.build)) && CanOpen(*this, kBuildScreen));
    _buildButton->SetInteractable(CanBuild());
    _growButton->Show(isLearning || isOpen(kind.grow));
    _growButton->SetIcon(IsMaxLevel() ? "check" : "grow");
    const bool canTrade = isOpen(kind.trade) && IsHeard<BankTradeSignal>(*this);
    _trade->Show(canTrade);
    const auto rate = BoardRules::SpecialTradeRate(*_model);
    _tradeRate->Show(rate.has_value());
    // The rate stands by itself only when the trade button is not there, and only in the main
    // state. A rate of 3 reads 3»1.
    _ownRate->Show(rate && !canTrade && _state == Main);
    if (rate)
        for (Label* shown : {_tradeRate.Get(), _ownRate.Get()}) shown->SetText(std::to_string(*rate) + "»1");
    _harvestDiceButton->Show(isOpen(kind.dice) && IsHeard<SettlementDiceButtonSignal>(*this));
    OfferWildcard();
    ShowDiceStatus();
    // Asks for the features of a faction town, not those of this kind; either of the two is
    // enough.
    _suggestedAction->Show(_state == Main && _isReady && _buttons->Host().Active() &&
                           _model->Kind().hasPoints &&
                           (isOpen(kFactionTown.grow) || isOpen(kFactionTown.build)));
    // Comes last, so that the calls above do not overwrite what the intro town arranges.
    if (_introTown)
        _introTown->Arrange();
    else if (_tutorials)
        _tutorials->PointAtBuilding(_state == Main && !_tutorials->IsTeaching());
}

void SettlementViewUi::ShowDiceStatus() {
    // Reads whether the dice button is active, so ShowButtons has to set that before calling here.
    const bool isResting = _depleted && _isReady && _harvestDiceButton->Host().Active() &&
                           !_depleted->IsHarvestable(PoiType::Settlement, _model->PoiId());
    // Zero unless the settlement is resting, which leaves the dice ready. With 90 seconds left
    // they are not, and the timer counts from 90 as long as the buttons are in view.
    const int64_t left = isResting ? _depleted->CooldownTimeRemaining(_model->PoiId(), false) : 0;
    _harvestDiceButton->SetReady(left <= 0);
    _timer->Show(left > 0 && _buttons->Host().Active());
    if (left > 0) _timer->SetTimeRemaining(std::chrono::seconds(left));
}

}  // namespace Orvex
