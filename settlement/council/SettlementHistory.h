#pragma once

#include "app/widgets/FactionVisuals.h"
#include "app/widgets/ListFace.h"
#include "protocol/Forward.h"
#include "settlement/council/CouncilBoard.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class PlayerApi;
class PlayerInventoryUpdate;
class SettlementApi;
class SettlementCouncil;
class SettlementModel;

// Who has given most without a seat in the council, the most generous first. The player always is among them,
// with what they know to have given if the settlement doesn't know better.
std::vector<Rpc::PlayerSettlementScore> FindTopPlayersNotInCouncil(const Rpc::SettlementProto& settlement,
                                                                   const std::string& playerId,
                                                                   std::optional<int64_t> givenByPlayer);

// One of them, in a row.
class MayorLeaderboardRank : public Component {
public:
    // `behind` is how many cards less than the first they have given; none for the first.
    void Show(const Core::ClientPlayerProto& player, bool isPlayer, int64_t cards,
              std::optional<int64_t> behind);

private:
    Slot<UI::FactionImage> _factionIcon{this, "factionIcon"};
    Slot<Label> _name{this, "name"}, _contributions{this, "contributions"}, _fromLead{this, "fromLead"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// How people stand in the open settlement, by its own record: the council, and who comes next.
class SettlementHistory : public CouncilBoard {
public:
    void OnCreate() override;
    void OnOpen() override;

private:
    void ShowSeats();
    Task<> LoadRanks();
    Task<> LogContributions();

    Slot<MayorLeaderboardRank> _first{this, "first"}, _second{this, "second"}, _last{this, "last"};
    Slot<Element> _dotRank{this, "dotRank"};  // stands for those between the second and the last
    Slot<ListFace> _face{this, "face"};

    Inject<SettlementModel> _model;
    Inject<SettlementCouncil> _council;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SettlementApi> _settlements;
};

}  // namespace Orvex
