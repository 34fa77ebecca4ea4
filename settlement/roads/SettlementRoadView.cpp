/*
 * Runs the road screen: it puts the roads on the map, lets the player lay down cards for one of
 * them and has the server build it. Opening it asks for the week's standings and adds a
 * SettlementRoadUi for each road. In the settlement's view a tap leads through Pick to ShowRoad,
 * which sets the price and resets the cards; PressCard moves cards until CheckFullPayment finds
 * all kinds complete, then MakePayment and Celebrate follow. _busy locks picking, giving and
 * leaving from the full payment to its end.
 */
#include "settlement/roads/SettlementRoadView.h"

#include "app/localization/LocalizationManager.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Format.h"
#include "engine/ui/Tweens.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/PingApi.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "services/settlements/SettlementRules.h"
#include "settlement/SettlementSignals.h"
#include "settlement/Week.h"
#include "settlement/board/SettlementModel.h"
#include "settlement/scene/FireworksCelebrate.h"
#include "settlement/scene/ProgressText.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/effects/Celebrations.h"
#include "world/effects/ScreenFlight.h"
#include "world/objects/MapObjects.h"
#include "world/scene/Map.h"

namespace Orvex {

using Utils::Epoch;

// One class serves both screens; IsWorldView tells them apart by the id.
static const ShownBy<SettlementRoadView> kSettlement{kRoadView, {.behind = Behind::World}},
    kWorld{kWorldRoadView, {.behind = Behind::World}};
static constexpr const char* kViewedTutorial = "ViewedRoadTutorial";

// The order road, lumber, brick must match the array "held" in ShowRoad, which fills the kinds by
// index.
SettlementRoadView::SettlementRoadView()
    : _kinds{{this, "road", "payRoads", "givenRoads", "heldRoads", "tickRoads"},
             {this, "lumber", "payLumber", "givenLumber", "heldLumber", "tickLumber"},
             {this, "brick", "payBrick", "givenBrick", "heldBrick", "tickBrick"}} {}
SettlementRoadView::~SettlementRoadView() = default;

void SettlementRoadView::OnCreate() {
    OnTap(_closeButton, &SettlementRoadView::ExitRoadView);
    OnTap(_pointsButton, [this] { Open(kRoadPoints, IsWorldView() ? "" : _model->PoiId()); });
    OnTap(_startButton, &SettlementRoadView::StartPressed);
    // A touch gives a card; a finger that moves on gives all it takes.
    for (Kind& kind : _kinds) {
        // The lambdas keep a reference to the kind, which holds because the array is a member of
        // the view. With a price of 5 and 5 cards held, entering gives 1 and sliding off gives the
        // other 4.
        kind.area->OnTouchEnter.Add(*this, [this, &kind] { PressCard(kind, false); });
        kind.area->OnTouchExit.Add(*this, [this, &kind] {
            if (!kind.area->WasUp()) PressCard(kind, true);
        });
    }
    // Shown at each visit until the start button has been pressed, as only that stores the mark.
    _firstUse->Show(!_stored->GetInt(kViewedTutorial));
    _firstUse->SetAlpha(0);
    Fade(*_firstUse, 1, 0.3f).OnComplete([this] {
        PunchScale(_tutorialBox->Host(), glm::vec3(0.1f), 0.2f, 1);
    });
    _poiImage->Show(!IsWorldView());
    _payment->Hide();
    _message->Hide();
    _hintTitle->SetTextKey(IsWorldView() ? "Visit a settlement" : "Tap a road");
    _hintText->SetTextKey(IsWorldView() ? "Roads are built from there."
                                        : "To begin construction or rebuild a decaying road.");
}

void SettlementRoadView::OnOpen() {
    // A further OnOpen while the view is entered must not add the roads a second time.
    if (!std::exchange(_entered, true)) EnterRoadView();
}

void SettlementRoadView::StartPressed() {
    _stored->SetInt(kViewedTutorial, 1);
    Fade(*_firstUse, 0, 0.3f).OnComplete([this] { _firstUse->Hide(); });
}

// --- The map

void SettlementRoadView::EnterRoadView() {
    // Not awaited; the roads appear without waiting for the standings.
    UpdateScores();
    Fire(RoadViewOpened{});
    // Set before the roads are shown, since both ways of showing them read MaxDistance from these
    // settings.
    _orbit->settings = CameraOrbitPresets::kWorldView;
    _orbit->orbitOrigin = {};
    if (IsWorldView()) {
        ShowAllRoads();
        _focus->SetCameraZoom(_orbit->settings.MaxDistance, 0.5f);
    } else {
        ShowOwnRoads();
    }
}

void SettlementRoadView::ExitRoadView() {
    // Holds for the back key too, so a payment under way can't be left.
    if (_busy) return;
    ShowSettlement();
    GoBack();
}
void SettlementRoadView::ShowSettlement() {
    // Reached from leaving and from OnDestroy; the exchange makes the closing signal go out once
    // for each opening.
    if (std::exchange(_entered, false)) Fire(RoadViewClosed{});
}

SettlementRoadUi& SettlementRoadView::AddRoad(const LatLng& from,
                                              const Rpc::NearbySettlementProto& neighbour) {
    auto& road = _roads->Host().Create<SettlementRoadUi>();
    road.Init(from, neighbour);
    // Less of the screen's lower part is kept free here than the default of 740.
    if (IsWorldView()) road.roomBelow = 340;
    _lines.emplace_back(road);
    return road;
}

// The record is read anew: others have built meanwhile. If that fails, the known one will do.
Task<> SettlementRoadView::ShowOwnRoads() {
    const MapEntity known = _objects->GetMapEntity(_model->PoiId());
    const auto reply = co_await _ping->GetMapObjectById(_model->PoiId());
    // With neither an answer nor a known record no road is added, and _distance keeps its value.
    if (!reply.Success() && !known) co_return;
    const Rpc::StaticMapEntity& settlement =
        reply.Success() ? reply->static_map_entity() : known->static_object();
    _place = PlaceOf(settlement.point());
    _poiImage->LoadImage(settlement.image_url());
    float farthest = 0;
    for (const auto& entry : settlement.settlement_info().nearby_settlements()) {
        const Rpc::NearbySettlementProto& neighbour = entry.value();
        SettlementRoadUi& road = AddRoad(_place, neighbour);
        road.Clicked.Add(*this, [this, &road] { Pick(road); });
        const float metres =
            Map::GetDistanceInMeters(_place, {neighbour.lat_degrees(), neighbour.lon_degrees()});
        farthest = std::max(farthest, _map->MetersToSceneUnits(metres));
    }
    constexpr float kNearest = 300, kShare = 5;  // of what the camera sees from there
    // If the farthest neighbour is 40 units away, 5 times that is 200 and is raised to 300; at 100
    // units it is 500, unless MaxDistance is lower. Celebrate comes back to this distance.
    _distance = std::clamp(kShare * farthest, kNearest, _orbit->settings.MaxDistance);
    _focus->MoveCameraTarget(_map->LocationToGlobalMapPosition(_place), _distance, 0.5f);
}

void SettlementRoadView::ShowAllRoads() {
    // Two settlements may list each other. Their ids are put in order first, so "a" with "b" and
    // "b" with "a" give the same pair and the road is drawn once. These roads get no click
    // handler, so nothing can be picked in the world view.
    std::set<std::pair<std::string, std::string>> shown;
    for (const std::string& id :
         _objects->All(Rpc::Entity::kStaticObject, Rpc::StaticMapEntity::kSettlementInfo)) {
        const MapEntity entity = _objects->GetMapEntity(id);
        if (!entity) continue;
        for (const auto& entry : entity->static_object().settlement_info().nearby_settlements())
            if (shown.emplace(std::minmax(id, entry.key())).second) AddRoad(PlaceOf(*entity), entry.value());
    }
}

// --- The week

Task<> SettlementRoadView::UpdateScores() {
    const std::string region = _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
    const auto ask = [&] {
        // The world view asks by region and a settlement by its id, with the other argument left
        // empty.
        return IsWorldView() ? _buildings->GetRoadCounts("", region, false)
                             : _buildings->GetRoadCounts(_model->PoiId(), "", false);
    };
    // Kept in a member because the warning before a rebuild shows the same standings.
    _counts = co_await UntilAnswered(*this, ask);
    _standings->Show(Counts());
}

void SettlementRoadView::OnUpdate() {
    _timeRemaining->SetText(Week::ShortText(Week::TimeToEnd(Epoch::CurrentDateTime())));
    MoveTicks();
}

// --- A road

void SettlementRoadView::Pick(SettlementRoadUi& road) {
    if (_busy) return;
    // Set before the loop, which compares each line with it: the picked one lights up and the
    // others go out. Picking the same road again takes back the cards laid down.
    _focusedRoad = road;
    for (const auto& line : _lines) line->Select(line == _focusedRoad);
    ShowRoad();
}

// Starts the payment afresh from the real balances. It also runs after a declined warning and
// after a payment, which is how cards laid down return to the hand.
void SettlementRoadView::ShowRoad() {
    const Resource::CurrencyProto& balances = _inventory->Balances();
    // The price in cards, the same number for each of the three kinds.
    _totalCost = int(RoadCost(_focusedRoad->Neighbour().paces(), uint32_t(_gameMaster->RoadCostPaces()),
                              _gameMaster->MaxRoads()));
    const int held[] = {balances.road(), WholeCards(balances.lumber()), WholeCards(balances.brick())};
    // Must come before the loop, because ShowKind looks at whether this label is active.
    _missing->Show(std::ranges::any_of(held, [this](int cards) { return cards < _totalCost; }));
    for (size_t i = 0; i < std::size(_kinds); ++i) {
        _kinds[i].held = held[i];
        _kinds[i].given = 0;
        ShowKind(_kinds[i]);
    }
    const bool isKnown = _focusedRoad->IsDiscovered();
    _hint->Show(!isKnown);
    _payment->Show(isKnown);
    _grain->SetText(std::to_string(WholeCards(balances.grain())));
    _wool->SetText(std::to_string(WholeCards(balances.wool())));
    _ore->SetText(std::to_string(WholeCards(balances.ore())));
    _headerPOI->SetOverride(_focusedRoad->POIImage());
    _hintTitle->SetTextKey("Explore. Discover.");
    _hintText->SetTextKey("The settlement has not been discovered.");
    _roadName->SetText(_focusedRoad->Neighbour().name());
    ShowExpiry();
}

void SettlementRoadView::ShowExpiry() {
    const bool isBuilt = _focusedRoad->IsConstructed();
    _newRoad->Show(!isBuilt);
    _expiry->Show(isBuilt);
    _expiry->SetText(Week::ShortText(Epoch::TimeUntil(_focusedRoad->DecayTime())));
}

void SettlementRoadView::ShowKind(const Kind& kind) {
    kind.givenText->SetText(Format("{0}/{1}", kind.given, _totalCost));
    kind.heldText->SetText(_texts->Format("You have {0}", kind.held));
    // Giving a card leaves the sum of both as it was, so the style doesn't change while cards are
    // laid down. With a price of 5 and 3 cards, the kind is marked as lacking from the start.
    kind.heldText->SetStyle(kind.given + kind.held < _totalCost ? "small center lacks"
                                                                : "small center muted");
    kind.tick->SetIcon(kind.given == _totalCost ? "check" : "up");
    // As long as any kind is short, no arrow asks for cards; only a complete kind shows its check.
    kind.tick->Show(kind.given == _totalCost || !_missing->Host().Active());
}

void SettlementRoadView::MoveTicks() {
    const float height = 10 * std::sin(2 * std::numbers::pi_v<float> * Loop().clock.GameTime());
    // Complete kinds rest at 0. Before a road is picked, price and given cards are both 0, so all
    // of them rest.
    for (const Kind& kind : _kinds)
        kind.tick->Transform().SetAnchoredPosition({0, kind.given == _totalCost ? 0 : height});
}

// --- Building it

void SettlementRoadView::PressCard(Kind& kind, bool maxPress) {
    // No more than is still missing: with a price of 5, 1 given and 7 held, a full press gives 4
    // and leaves 3. Without cards or with the kind complete it is 0, and the press does nothing.
    const int most = std::min(kind.held, _totalCost - kind.given);
    if (_busy || !_focusedRoad || most <= 0) return;
    const int cards = maxPress ? most : 1;
    kind.held -= cards;
    kind.given += cards;
    ShowKind(kind);
    // A single card flies, however many were given.
    ScreenFlight card{.icon = kind.icon, .size = 110};
    card.start = _effects->ViewportOf({.element = kind.area->Transform()});
    card.to.element = _focusedRoad->NeighbourPlace();
    card.middle = card.control = glm::mix(card.start, _effects->ViewportOf(card.to), 0.5f);
    Fly(*_effects, std::move(card));
    CheckFullPayment();
}

void SettlementRoadView::CheckFullPayment() {
    // Since PressCard stops at the price, equality is enough to tell that a kind is complete.
    if (std::ranges::any_of(_kinds, [this](const Kind& kind) { return kind.given != _totalCost; })) return;
    const auto left = Epoch::TimeUntil(_focusedRoad->DecayTime());
    // Set before the warning appears, so that nothing can be changed while it waits for the
    // answer.
    _busy = true;
    const auto pay = [this](bool rebuild) {
        if (rebuild) {
            _paying = MakePayment();
        } else {
            _busy = false;
            ShowRoad();
        }
    };
    // A road that never was has a decay time of 0, long past, and is paid for at once. With 20
    // hours left it is too; with 30 hours left the player is asked first.
    if (left < std::chrono::days(1)) return pay(true);
    _warning->Init({left, Week::TimeToEnd(Epoch::CurrentDateTime()), Counts()}, pay);
}

// The server takes the price; the cards on the screen only stand for it.
Task<> SettlementRoadView::MakePayment() {
    _message->SetTextKey("Communicating with server..");
    _message->Show();
    const Ref<ProgressText> dots = _message->Host().Add<ProgressText>();
    // Noted before the request, to be compared with the balance afterwards.
    const int roads = _inventory->Balances().road();
    const auto reply = _buildings->BuildRoad(_model->PoiId(), _focusedRoad->Neighbour().settlement_id());
    co_await _deals->Follow(reply);
    dots->Remove();
    // With 12 road cards before and 7 now, the price was taken, and the road counts as built even
    // without a good reply.
    if (reply.Success() || _inventory->Balances().road() < roads) {  // the answer may have got lost
        _message->Hide();
        co_await Celebrate();
    } else {
        _message->SetTextKey("Unable to connect\nPlease try again later..");
        co_await Seconds(2.5);
        _message->Hide();
    }
    // Cleared only after the celebration or the error message, so the view stays locked until
    // then.
    _busy = false;
    ShowRoad();
}

Task<> SettlementRoadView::Celebrate() {
    // From a distance of 500 the camera goes to 425, and back to 500 at the end.
    _focus->SetCameraZoom(0.85f * _distance, 0.5f);
    co_await Seconds(0.5);
    // Reckoned here from the game's road duration, without reading the settlement's record again.
    _focusedRoad->SetDecayTime(Epoch::CurrentLong() + int64_t(_gameMaster->RoadDurationSeconds()));
    ShowExpiry();
    const glm::vec3 place = _map->LocationToGlobalMapPosition(_place);
    Play(*_effects, FireworksCelebrate{.over = place});
    Play(*_effects, ConfettiRainVFX{.over = place});
    // The new road changes the standings; they are fetched while the animation runs.
    UpdateScores();
    co_await _focusedRoad->AnimateCelebrate();
    PunchScale(_headerPOI->Host(), glm::vec3(0.25f), 0.5f, 2);
    co_await Scale(_expiry->Host(), glm::vec3(1.1f), 0.5f).SetEase(Ease::InQuad);
    co_await Scale(_expiry->Host(), glm::vec3(1), 0.5f).SetEase(Ease::InQuad);
    _focus->SetCameraZoom(_distance, 0.5f);
}

}  // namespace Orvex
