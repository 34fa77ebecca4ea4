#pragma once

#include "app/screens/Screen.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "protocol/player/FabledHarvestRpc.pb.h"

namespace Orvex {

class HarvestApi;
class PlayerApi;
class PlayerInventoryUpdate;

// What a Fabled Harvest has brought, and who threw how much of it. Opened with the room's record.
class FabledHarvestComplete : public ScreenFor<HarvestRecord> {
public:
    void OnCreate() override;
    void OnOpen(const HarvestRecord& record) override;

private:
    Task<> Redeem(std::string gameId);
    Task<> Collect();

    Slot<Label> _title{this, "title"}, _percent{this, "percent"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Row> _rewards{this, "rewards"};
    Slot<Grid> _players{this, "players"};
    Slot<Button> _collectButton{this, "collectButton"};
    Inject<HarvestApi> _harvest;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    FabledHarvest::Rpc::CompleteFabledHarvestResponseProto _result;
};

}  // namespace Orvex
