#pragma once

#include "app/screens/Screen.h"
#include "settlement/roads/RoadStandings.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class GameMasterTemplateUpdate;

// How the factions stand in roads this week, at one settlement or everywhere.
class RoadPointsUi : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& settlementId) override;
    void OnUpdate() override;

private:
    Task<> UpdateScores(std::string settlementId);

    // In the colours of the faction that leads, if one does.
    Slot<Panel> _banner{this, "banner"};
    Slot<Picture> _leader{this, "leader"};
    Slot<Label> _prizeDescription{this, "prizeDescription"}, _timeRemaining{this, "timeRemaining"};
    Slot<RoadStandings> _standings{this, "standings"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<BuildingApi> _buildings;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
