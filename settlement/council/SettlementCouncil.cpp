#include "settlement/council/SettlementCouncil.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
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
        const auto reply = co_await _playerApi->GetPlayerInfo(ids);
        if (ids != _ids) co_return;           // the player is elsewhere by now
        _players.clear();                     // or was there twice
        if (!reply.Success()) _ids.clear();   // the next news of the settlement asks again
        for (const std::string& id : _ids) {  // by their seats; the reply has an order of its own
            const auto player = std::ranges::find(reply->players(), id, &Core::ClientPlayerProto::player_id);
            if (player != reply->players().end())
                _players.push_back(*player);
            else if (id == _ids.front())
                Log::Error(Format("MayorButton cannot get player info for {0}", id));
        }
    }
    Fire(CouncilLoaded{});
}

}  // namespace Orvex
