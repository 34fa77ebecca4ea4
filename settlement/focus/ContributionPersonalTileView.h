#pragma once

#include "app/screens/Screen.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class MapObjects;
class PlayerInventoryUpdate;
class SettlementModel;

// Sets the player's gold beside the price of a tile of his own town. It closes when the player walks away
// from that place: the one whose id it is opened with, else the open settlement.
class ContributionPersonalTileView : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& placeId) override;
    void OnBackKey() override { Leave(); }
    void OnUpdate() override;

private:
    Task<> Begin();
    Task<> Leave();
    void UpdateGoldDisplay();

    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _amount{this, "amount"}, _cost{this, "cost"};
    Slot<Button> _closeButton{this, "closeButton"},
        _confirmContributionButton{this, "confirmContributionButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SettlementModel> _model;
    Inject<MapObjects> _objects;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::string _uid;
    bool _isClosing = false;
};

}  // namespace Orvex
