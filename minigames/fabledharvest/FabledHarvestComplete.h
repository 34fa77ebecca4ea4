/*
 * Declares the screen that redeems a finished harvest, shows its rewards and then the ranking.
 * OnOpen only takes the difficulty from the record and starts the coroutines; _result carries the
 * server's answer from Redeem to the methods that display and collect it.
 */
#pragma once

#include "app/screens/Screen.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "protocol/player/FabledHarvestRpc.pb.h"

namespace Orvex {

class CardApi;
class CardView;
class Deals;
class GameMasterTemplateUpdate;
class HarvestApi;
class PlayerApi;
class ScreenHistoryManager;
class SocialApi;
class Tolka2DController;
class TotemsController;

// What a Fabled Harvest has brought, and then who threw how much of it. Opened with the room's record.
class FabledHarvestComplete : public ScreenFor<HarvestRecord> {
public:
    void OnCreate() override;
    void OnOpen(const HarvestRecord& record) override;
    // Empty on purpose: coming back to this screen must not redeem the harvest again.
    void OnReturn() override {}
    void OnBackKey() override;

private:
    Task<> Redeem(HarvestRecord record);
    void ShowRewards();
    Task<> FindPlayers();
    Task<> Collect();
    void Leave();

    Slot<Label> _title{this, "title"}, _percent{this, "percent"}, _banner{this, "banner"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Node> _outcome{this, "outcome"}, _ranking{this, "ranking"};
    Slot<CardView> _card{this, "card"};
    Slot<Tolka2DController> _tolka{this, "tolka"};
    Slot<Row> _difficulty{this, "difficulty"};
    Slot<Grid> _rewards{this, "rewards"}, _players{this, "players"};
    Slot<Button> _collectButton{this, "collectButton"}, _closeButton{this, "closeButton"};
    Inject<CardApi> _cards;
    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<PlayerApi> _playerApi;
    Inject<ScreenHistoryManager> _screens;
    Inject<SocialApi> _social;
    Inject<TotemsController> _totems;
    // Written by Redeem alone. Until that has finished, the rewards and room in it are unset.
    FabledHarvest::Rpc::CompleteFabledHarvestResponseProto _result;
    Task<> _finding;
    // The record's difficulty, needed for RoomPercent and as the number of golden marks.
    int _hardness = 0;
};

}  // namespace Orvex
