/*
 * Declares the screen shown for one settlement whose event the player may want to join. It is
 * opened with a PlaceEntity, and it holds a place, an event and a handful of flags between calls.
 * No field stores the Stage: Now() returns it on request, and Obstacle and ShowCosts take it as an
 * argument, so one pass over the screen can work with a single value. The work that has to wait,
 * such as joining or sending a totem, is declared as coroutines, and two tasks are kept as
 * members.
 */
#pragma once

#include "app/screens/Screen.h"
#include "protocol/minigames/FabledHarvest.pb.h"
#include "world/WorldSignals.h"

namespace Orvex::UI {
// These types are only declared, which is enough for a Slot or Inject member. A source file that
// calls into one of them has to include its header itself.
class FactionImage;
class UITimer;
class UrlImageLoader;
}  // namespace Orvex::UI

namespace Orvex {

class CardView;
class CustomUiAvatar;
class Deals;
class DevCardCollection;
class GameMasterTemplateUpdate;
class HarvestApi;
class HarvestClock;
class HearthlightController;
class InventoryApi;
class InventoryManager;
class MapObjects;
class PingApi;
class PlayerApi;
class PlayerInventoryUpdate;
class SoundManager;
class TotemsController;

// How the player gets into the event of a settlement, which stays in sight above it: on foot, or by sending
// the totem there first. Who can do neither is told what these events are.
class FabledHarvestJoinView : public ScreenFor<PlaceEntity> {
public:
    // What can be done about it now.
    enum class Stage { Coming, Start, Join, Rejoin, Claim, Lost, Over };

    void OnCreate() override;
    void OnOpen(const PlaceEntity& place) override;
    void OnUpdate() override;
    void OnBackKey() override { Leave(); }

private:
    Task<> Follow();
    Task<> LookElsewhere();
    Task<> Enter();
    // Like SendTotem, this yields a bool, so that whoever awaits it can tell whether to go on to
    // the next step.
    Task<bool> Join();
    Task<> EnterSettlement();
    Task<bool> SendTotem();
    Task<> Help();
    // The id is taken by value, as in TellWhoStarted: a coroutine keeps its own copy across each
    // wait, where a reference could outlive the caller's string.
    Task<> Greet(std::string senderId);
    Task<> TellWhoStarted(std::string playerId);

    Stage Now() const;
    bool IsInReach() const;
    bool RequiresTotem() const;
    bool CanAct() const;
    int Tickets() const;
    // The room is a pointer here, so a caller can ask without having one, while Begins, Ends and
    // IsNearlyOver take a reference and need a real room.
    const char* Obstacle(Stage stage, const FabledHarvest::FabledHarvestRoomProto* room) const;
    // When its players leave the lobby, and when they are done.
    int64_t Begins(const FabledHarvest::FabledHarvestRoomProto& room) const;
    int64_t Ends(const FabledHarvest::FabledHarvestRoomProto& room) const;
    bool IsNearlyOver(const FabledHarvest::FabledHarvestRoomProto& room) const;
    void Show();
    void Leave();
    void ShowCosts(Stage stage);

    Slot<Label> _title{this, "title"}, _news{this, "news"}, _players{this, "players"},
        _totems{this, "totems"}, _notice{this, "notice"};
    Slot<HarvestClock> _time{this, "time"};
    Slot<UI::UITimer> _start{this, "start"};  // or the end, of the room that can be joined
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<Row> _difficulty{this, "difficulty"};
    Slot<CardView> _card{this, "card"};
    Slot<Element> _invitation{this, "invitation"};
    Slot<CustomUiAvatar> _sender{this, "sender"};
    Slot<Label> _invites{this, "invites"}, _cost{this, "cost"}, _tickets{this, "tickets"},
        _tokens{this, "tokens"}, _hint{this, "hint"};
    Slot<Element> _guide{this, "guide"};
    Slot<Button> _totemCost{this, "totemCost"}, _guideClose{this, "guideClose"};
    Slot<Button> _joinButton{this, "joinButton"}, _enterButton{this, "enterButton"},
        _helpButton{this, "helpButton"}, _socialButton{this, "socialButton"}, _infoButton{this, "infoButton"},
        _closeButton{this, "closeButton"};
    Inject<Deals> _deals;
    Inject<HarvestApi> _harvest;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HearthlightController> _hearthlight;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapObjects> _mapObjects;
    Inject<PingApi> _ping;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SoundManager> _sound;
    Inject<TotemsController> _totem;
    Inject<DevCardCollection> _cards;
    PlaceEntity _entity;
    FabledHarvest::FabledHarvestEventProto _event;
    // Declared after _entity and _event, so these tasks are destroyed before the data above them.
    Task<> _follow, _elsewhere;
    Tween _flash;
    bool _playsElsewhere = false, _isJoining = false, _needsTotem = false, _isInvited = false,
         _hasTold = false;
};

}  // namespace Orvex
