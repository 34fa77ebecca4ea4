#pragma once

#include "protocol/Forward.h"
#include "settlement/focus/BuildingPanel.h"

namespace Orvex {

// The panel of a building. A card with its resources begins the next level, further ones bring it closer; the
// player gives as many as he likes before they are sent. At home a card and gold make the level at once, and
// what stands there can be taken down. Opened with the HexVertIndex of its plot.
class BuildingFocusedView : public BuildingPanel {
public:
    void OnCreate() override;
    void OnOpen(const InFocus& plot) override;
    void OnReturn() override;

private:
    void Initialize();
    void ShowOwn();
    void ShowForeign();
    bool IsComplete() const;
    void UpdateContributionProgress();
    Task<> SetupTrackBuildingToggle();
    Task<> TrackBuilding();
    // What stands there; null once it has gone.
    const Rpc::BuildPlotProto* Plot() const;
    const Card::CardProto* Card() const override;

    void OnCollectFlyingCardsComplete() override;
    void Reset() override;
    void OnExitClicked() override;
    void Finish();
    Task<> UpgradeBuilding();
    Task<> ContributeToBuilding();

    Slot<Button> _destroyButton{this, "destroyButton"}, _trackButton{this, "trackButton"};
    Inject<DevCardCollection> _collection;
    Inject<BuildingTrackerApi> _tracker;
    Inject<PlayerApi> _playerApi;

    HexVertIndex _index;
};

}  // namespace Orvex
