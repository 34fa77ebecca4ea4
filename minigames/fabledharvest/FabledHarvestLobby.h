/*
 * Declares the lobby screen and the state its coroutines share. Wait, Ask and LookAround fill the
 * fields across their waits, and Show turns whatever is there into widgets without asking the
 * server. Show can therefore be called at any point, as OnReturn does when the player comes back
 * to this screen.
 */
#pragma once

#include <set>

#include "app/screens/Screen.h"
#include "protocol/minigames/FabledHarvest.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"

namespace Orvex::UI {
class UITimer;
class UrlImageLoader;
}  // namespace Orvex::UI

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class ISocialWebView;
class PlayerApi;
class ScreenHistoryManager;
class SocialApi;
class SoundManager;
namespace PlatformAPI {
class LocalizationManager;
}

// Where the players of a room meet before they throw. Opened with the event's id.
class FabledHarvestLobby : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& gameId) override;
    void OnReturn() override { Show(); }

private:
    Task<> Wait();
    Task<> Ask();
    Task<> LookAround();
    Task<> GetReady();
    Task<> StartNow();
    Task<> Invite();
    // A plain function, not a task: it runs to its end without a wait in between.
    void Begin();
    void TellSocialApp(const std::string& news, int64_t milliseconds);
    void Show();

    Slot<Grid> _players{this, "players"};
    Slot<UI::UITimer> _time{this, "time"};
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Slot<Label> _place{this, "place"}, _count{this, "count"}, _note{this, "note"};
    Slot<Button> _backButton{this, "backButton"}, _inviteButton{this, "inviteButton"},
        _readyButton{this, "readyButton"}, _startButton{this, "startButton"};
    Inject<HarvestApi> _harvest;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerApi> _playerApi;
    Inject<ScreenHistoryManager> _screens;
    Inject<SocialApi> _social;
    Inject<SoundManager> _sound;
    // May be missing, so test it before use.
    Inject<ISocialWebView> _socialApp{Need::Optional};
    Inject<PlatformAPI::LocalizationManager> _texts;
    // The last good reply, replaced as a whole by Ask and StartNow and cleared on opening.
    FabledHarvest::Rpc::FabledHarvestResponseProto _record;
    FabledHarvest::FabledHarvestEventProto _event;
    // Profiles by player id. Show draws only players found here.
    std::map<std::string, Core::ClientPlayerProto> _known;
    std::set<std::string> _friends;
    std::string _gameId;
    Task<> _waiting;
    int _early = 0;  // seconds before the game begins that they leave for it
    // The player's own choice, flipped by GetReady and sent with each Ask, not read back from the
    // reply.
    bool _isReady = false;
};

}  // namespace Orvex
