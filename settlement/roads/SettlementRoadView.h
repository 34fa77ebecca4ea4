/*
 * Declares the screen that shows roads on the map and takes the cards for building one. The same
 * class stands behind two screen ids; only the settlement's one fills _focusedRoad and the payment
 * state. Cards laid down are numbers in Kind and leave the player's balances alone until the
 * server has been asked. The shared state is _focusedRoad, _totalCost and _busy, and ShowRoad
 * needs a picked road before it is called.
 */
#pragma once

#include "app/screens/DetectPointerOver.h"
#include "app/screens/Screen.h"
#include "rpc/ApiResponse.h"
#include "settlement/roads/RoadStandings.h"
#include "settlement/roads/SettlementRoadUi.h"
#include "settlement/roads/SettlementRoadViewWarningOverlay.h"

namespace Engine {
class StoredSettings;
}
namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class CameraFocus;
class Deals;
class Effects;
class GameMasterTemplateUpdate;
class MapObjects;
class PingApi;
class SettlementModel;

// The roads on the map. "SettlementRoadView" shows those of the open settlement, where the player's faction
// can build; "WorldRoadView" those of all settlements around.
class SettlementRoadView : public Screen {
public:
    SettlementRoadView();
    ~SettlementRoadView() override;
    void OnCreate() override;
    void OnOpen() override;
    void OnBackKey() override { ExitRoadView(); }
    // Sends the closing signal when the screen goes without ExitRoadView; after a normal exit it
    // does nothing.
    void OnDestroy() override { ShowSettlement(); }
    void OnUpdate() override;

private:
    // What the player puts in, card by card.
    struct Kind {
        // Apart from the icon, the strings name the elements of the view that the slots refer to.
        Kind(SettlementRoadView* view, const char* icon, const char* area, const char* given,
             const char* held, const char* tick)
            : icon(icon), area(view, area), givenText(view, given), heldText(view, held), tick(view, tick) {}
        const char* const icon;
        Slot<DetectPointerOver> area;
        Slot<Label> givenText, heldText;
        Slot<Picture> tick;  // asks for more, or says that it is enough
        // Cards move from "held" to "given", so their sum stays the same until ShowRoad sets both
        // again.
        int given = 0, held = 0;
    };

    bool IsWorldView() const { return Id() == "WorldRoadView"; }
    void EnterRoadView();
    void ExitRoadView();
    void ShowSettlement();
    Task<> ShowOwnRoads();
    void ShowAllRoads();
    SettlementRoadUi& AddRoad(const LatLng& from, const Rpc::NearbySettlementProto& neighbour);
    Task<> UpdateScores();
    // Null when the server didn't tell.
    const Settlement::GetRoadCountsResponseProto* Counts() const {
        // Points into _counts, so it must not be kept across an UpdateScores, which replaces the
        // answer.
        return _counts.Success() ? &*_counts : nullptr;
    }
    void StartPressed();

    void Pick(SettlementRoadUi& road);
    void ShowRoad();
    // Needs a picked road, as does ShowRoad.
    void ShowExpiry();
    void MoveTicks();
    // Reads _totalCost and the state of _missing, so both must be set first.
    void ShowKind(const Kind& kind);

    // With maxPress it gives all that is held and still missing, otherwise one card.
    void PressCard(Kind& kind, bool maxPress);
    void CheckFullPayment();
    Task<> MakePayment();
    Task<> Celebrate();

    Slot<Element> _roads{this, "roads"};
    Slot<Button> _closeButton{this, "closeButton"}, _pointsButton{this, "pointsButton"};
    Slot<RoadStandings> _standings{this, "standings"};
    Slot<Label> _timeRemaining{this, "timeRemaining"};
    Slot<UI::UrlImageLoader> _poiImage{this, "poiImage"};
    Slot<Picture> _headerPOI{this, "headerPOI"};  // the neighbour
    Slot<Label> _grain{this, "grain"}, _wool{this, "wool"}, _ore{this, "ore"};
    Slot<Element> _hint{this, "hint"}, _payment{this, "payment"};
    Slot<Label> _hintTitle{this, "hintTitle"}, _hintText{this, "hintText"};
    Slot<Label> _roadName{this, "roadName"}, _newRoad{this, "newRoad"}, _expiry{this, "expiry"};
    Slot<Label> _missing{this, "missing"}, _message{this, "message"};
    Slot<UI::FactionImage> _roadPicture{this, "roadPicture"};
    Slot<CanvasGroup> _firstUse{this, "firstUse"};
    Slot<Element> _tutorialBox{this, "tutorialBox"};
    Slot<Button> _startButton{this, "startButton"};
    Slot<SettlementRoadViewWarningOverlay> _warning{this, "warning"};
    Kind _kinds[3];

    Inject<SettlementModel> _model;
    Inject<BuildingApi> _buildings;
    Inject<Deals> _deals;
    Inject<PingApi> _ping;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<StoredSettings> _stored;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<Effects> _effects;
    Inject<CameraFocus> _focus;
    Inject<CameraOrbitController> _orbit;
    Inject<Map> _map;
    Inject<MapObjects> _objects;

    std::vector<Ref<SettlementRoadUi>> _lines;
    // Null until the first Pick; PressCard checks for that.
    Ref<SettlementRoadUi> _focusedRoad;
    // Where the open settlement lies, set by ShowOwnRoads; the roads start there and the fireworks
    // go off over it.
    LatLng _place;
    ApiResponse<Settlement::GetRoadCountsResponseProto> _counts;
    float _distance = 0;  // of the camera
    // Cards needed of each kind, not their sum; 0 until a road is picked, which keeps PressCard
    // from giving any.
    int _totalCost = 0;
    // _entered holds between the opening and the closing signal, _busy from the full payment until
    // it is declined or done.
    bool _entered = false, _busy = false;
    Task<> _paying;
};

}  // namespace Orvex
