#pragma once

#include "app/widgets/UITimer.h"
#include "engine/core/Task.h"
#include "engine/ui/Widgets.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class InventoryManager;
class PlayerInventoryUpdate;
class TapLimiter;

// What the player can do about the event of the settlement that is open, and how long. A tap leads to it.
class FabledHarvestSuggestionButton : public Component {
public:
    enum class State : uint8_t {
        None,
        ComingEvent,
        PlayFH,
        RejoinLobby,
        RejoinGameInProgress,
        SeeResult,
        ClaimRewards
    };

    void Open(MapEntity settlement);
    // Whether there is room for it now.
    void Show(bool isWanted);
    State Shown() const { return _state; }

    void OnCreate() override;

private:
    Task<> Look();
    Task<State> Find();
    void Enter(State state);
    void Refresh();

    Slot<Button> _button{this, "fabledHarvestButton"};
    Slot<Label> _caption{this, "caption"}, _rejoin{this, "rejoin"};
    Slot<UI::UITimer> _timer{this, "timer"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<TapLimiter> _taps;
    MapEntity _settlement;
    Task<> _look;
    int64_t _roomStarts = 0, _roomEnds = 0;
    State _state = State::None;
    bool _isWanted = false;
};

}  // namespace Orvex
