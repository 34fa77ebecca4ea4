#include "services/player/PlayerApi.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Rpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
namespace Orvex {
ResponseTo<Method::GET_OR_CREATE_PLAYER> PlayerApi::GetPlayer(bool mayCreate) {
    return Call<Method::GET_OR_CREATE_PLAYER>([&](auto& request) { request.set_create_if_needed(mayCreate); });
}
ResponseTo<Method::RESET_PLAYER> PlayerApi::ResetPlayer() { return Call<Method::RESET_PLAYER>(); }
ResponseTo<Method::GET_CURRENT_SEASON> PlayerApi::GetCurrentSeason() { return season.Get(*this, true); }
ResponseTo<Method::GET_ALL_LEVELS> PlayerApi::GetLevelRewards() { return levels.Get(*this); }
ResponseTo<Method::GET_ALL_CARDS> PlayerApi::GetAllCards() { return cards.Get(*this); }
ResponseTo<Method::GET_ALL_QUESTS> PlayerApi::GetAllQuests() { return quests.Get(*this); }
}  // namespace Orvex
