#pragma once

#include "app/screens/Screen.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"

namespace Orvex::UI {
class UITimer;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class PlayerApi;

// Where the players of a room meet before they throw. Opened with the event's id.
class FabledHarvestLobby : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& gameId) override;

private:
    Task<> Wait();
    Task<> Ask();
    Task<> GetReady();
    Task<> StartNow();
    void Show();

    Slot<Grid> _players{this, "players"};
    Slot<UI::UITimer> _time{this, "time"};
    Slot<Label> _count{this, "count"};
    Slot<Button> _backButton{this, "backButton"}, _readyButton{this, "readyButton"},
        _startButton{this, "startButton"};
    Inject<HarvestApi> _harvest;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerApi> _playerApi;
    FabledHarvest::Rpc::FabledHarvestResponseProto _record;
    std::map<std::string, Core::ClientPlayerProto> _known;
    std::string _gameId;
    bool _isReady = false;
};

}  // namespace Orvex
