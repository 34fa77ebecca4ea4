#include "settlement/council/SettlementCouncil.h"

#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/player/PlayerApi.h"
#include "settlement/SettlementSignals.h"

namespace Orvex {

SettlementCouncil::SettlementCouncil() = default;
SettlementCouncil::~SettlementCouncil() = default;

void SettlementCouncil::OnCreate() {
    On<SettlementTownHallUpdated>([this] { Update(); });
    Update();
}

void SettlementCouncil::Update() {
    const auto& seats = _model->Record().city_council_player_ids();
    if (std::ranges::equal(seats, _ids)) return;
    _ids.assign(seats.begin(), seats.end());
    _players.clear();
    Load(_ids);
}

Task<> SettlementCouncil::Load(std::vector<std::string> ids) {
    if (!ids.empty()) {
        const auto reply = _api->GetPlayerInfo(ids);
        co_await reply;
        if (ids != _ids) co_return;  // the player is elsewhere by now
        if (reply.Success())
            _players.assign(reply->players().begin(), reply->players().end());
        else
            _ids.clear();  // the next news of the settlement asks again
    }
    Fire(CouncilLoaded{});
}

}  // namespace Orvex
