/*
 * Ranks the givers who hold no council seat, from the settlement's own record, and shows up to
 * three of them along with the council. On opening, seats are drawn from what SettlementCouncil
 * already has and drawn again on CouncilLoaded, while LoadRanks sorts the scores and asks for the
 * players. The two parts don't wait for each other. The contributions fetched last go only to the
 * log.
 */
#include "settlement/council/SettlementHistory.h"

#include "app/localization/LocalizationManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/settlements/SettlementApi.h"
#include "settlement/board/SettlementModel.h"
#include "settlement/council/SettlementCouncil.h"

namespace Orvex {

using Rpc::PlayerSettlementScore;

std::vector<PlayerSettlementScore> FindTopPlayersNotInCouncil(const Rpc::SettlementProto& settlement,
                                                              const std::string& playerId,
                                                              std::optional<int64_t> givenByPlayer) {
    const auto& given = settlement.contributions_per_player();  // the least first
    std::vector<PlayerSettlementScore> scores(given.rbegin(), given.rend());
    auto own = std::ranges::find(scores, playerId, &PlayerSettlementScore::player_id);
    // A player the record doesn't list gets an entry at the end, with nothing given so far, and
    // the sort below finds its place. Emplacing may move the vector's storage, so `own` is taken
    // anew.
    if (own == scores.end()) {
        own = scores.emplace(own);
        own->set_player_id(playerId);
    }
    // The larger count wins: 40 in the record and 55 from the caller give 55. Without a value from
    // the caller the record stands.
    own->set_resource_contributed(std::max(own->resource_contributed(), givenByPlayer.value_or(0)));
    std::ranges::stable_sort(scores, std::greater(), &PlayerSettlementScore::resource_contributed);
    // Seats are taken out last, so a player with a seat is missing from the result; LoadRanks
    // copes with that.
    std::erase_if(scores, [&](const PlayerSettlementScore& score) {
        return std::ranges::count(settlement.city_council_player_ids(), score.player_id()) > 0;
    });
    return scores;
}

void MayorLeaderboardRank::Show(const Core::ClientPlayerProto& player, bool isPlayer, int64_t cards,
                                std::optional<int64_t> behind) {
    _factionIcon->SetFaction(player.faction());
    _name->SetText(player.nickname() + (isPlayer ? _texts->GetTextByKey(" (you)") : ""));
    _contributions->SetText(std::to_string(cards));
    // Tests whether a value is there, not whether it is zero: someone level with the first reads
    // "0 from lead".
    _fromLead->SetText(behind ? _texts->Format("{0} from lead", *behind) : _texts->GetTextByKey("<b>Leader"));
}

void SettlementHistory::OnCreate() {
    CouncilBoard::OnCreate();
    On<CouncilLoaded>([this] { ShowSeats(); });
}

void SettlementHistory::OnOpen() {
    ShowSeats();
    LoadRanks();
    LogContributions();
}

void SettlementHistory::ShowSeats() {
    std::vector<const Core::ClientPlayerProto*> council;
    for (const Core::ClientPlayerProto& player : _council->Players()) council.push_back(&player);
    ShowCouncil(council);
}

// The first three, or the first two and the player.
Task<> SettlementHistory::LoadRanks() {
    const std::string playerId = _playerApi->Player().player_id();
    const auto* own = _inventory->Held().Find<Inventory::SettlementPlayerDataProto>(_model->PoiId());
    const auto scores = FindTopPlayersNotInCouncil(
        _model->Record(), playerId, own ? std::optional(own->resources_contributed()) : std::nullopt);
    std::vector<std::string> ids;
    for (const PlayerSettlementScore& score : scores) ids.push_back(score.player_id());
    MayorLeaderboardRank* const rows[] = {&*_first, &*_second, &*_last};
    // Hidden before the wait, so no earlier ranks show meanwhile, and a row whose player the reply
    // lacks stays hidden.
    for (MayorLeaderboardRank* row : rows) row->Host().SetActive(false);
    _dotRank->Hide();
    if (ids.empty()) co_return;
    _face->ShowLoading();
    const auto reply = co_await _playerApi->GetPlayerInfo(ids);
    if (!reply.Success()) {
        _face->ShowFailed([this] { LoadRanks(); });
        co_return;
    }
    _face->Hide();
    // Equals ids.size() when the player has a seat, and then no row is marked as theirs.
    const size_t place = size_t(std::ranges::find(ids, playerId) - ids.begin());
    const bool isFarBehind = place > 2 && place < ids.size();
    for (size_t row = 0; row < std::min(std::size(rows), ids.size()); ++row) {
        // With nine ids and the player at place 6, the rows show ranks 0, 1 and 6 and the dots
        // appear; at place 2 they show 0, 1 and 2 without dots.
        const size_t rank = row == 2 && isFarBehind ? place : row;
        const auto player =
            std::ranges::find(reply->players(), ids[rank], &Core::ClientPlayerProto::player_id);
        if (player == reply->players().end()) continue;
        const int64_t given = scores[rank].resource_contributed();
        rows[row]->Host().SetActive(true);
        const int64_t behind = (scores[0].resource_contributed() - given) / kPiecesPerCard;
        rows[row]->Show(*player, rank == place, given / kPiecesPerCard,
                        row ? std::optional(behind) : std::nullopt);
    }
    _dotRank->Show(isFarBehind);
}

Task<> SettlementHistory::LogContributions() {
    Log::Info("GetContributors");
    const auto reply = co_await _settlements->GetContributions(_model->PoiId());
    if (reply.Success()) Log::Info(reply->DebugString());
}

}  // namespace Orvex
