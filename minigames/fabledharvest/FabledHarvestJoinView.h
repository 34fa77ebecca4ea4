#pragma once

#include "app/screens/Screen.h"
#include "protocol/minigames/FabledHarvest.pb.h"
#include "world/WorldSignals.h"

namespace Orvex::UI {
class UITimer;
}

namespace Orvex {

class CardView;
class DevCardCollection;
class GameMasterTemplateUpdate;
class HarvestApi;
class PlayerInventoryUpdate;

// How the player gets into the event of a settlement, which stays in sight above it.
class FabledHarvestJoinView : public ScreenFor<PlaceEntity> {
public:
    // What can be done about it now.
    enum class Stage { Coming, Start, Join, Rejoin, Claim, Over };

    void OnCreate() override;
    void OnOpen(const PlaceEntity& place) override;

private:
    Task<> Follow();
    Task<> Enter();
    Stage Now() const;
    void Show();

    Slot<Label> _title{this, "title"}, _news{this, "news"}, _players{this, "players"};
    Slot<UI::UITimer> _time{this, "time"};
    Slot<Row> _difficulty{this, "difficulty"};
    Slot<CardView> _card{this, "card"};
    Slot<Button> _joinButton{this, "joinButton"}, _closeButton{this, "closeButton"};
    Slot<Label> _cost{this, "cost"};
    Inject<HarvestApi> _harvest;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<DevCardCollection> _cards;
    PlaceEntity _entity;
    FabledHarvest::FabledHarvestEventProto _event;
    Task<> _follow;
};

}  // namespace Orvex
