#pragma once
#include "rpc/CachedCall.h"
namespace Orvex {
class PlayerApi : public BasePlatformApi {
public:
    ResponseTo<Method::GET_OR_CREATE_PLAYER> GetPlayer(bool mayCreate);
    ResponseTo<Method::RESET_PLAYER> ResetPlayer();
    ResponseTo<Method::GET_CURRENT_SEASON> GetCurrentSeason();
    ResponseTo<Method::GET_ALL_LEVELS> GetLevelRewards();
    ResponseTo<Method::GET_ALL_CARDS> GetAllCards();
    ResponseTo<Method::GET_ALL_QUESTS> GetAllQuests();
    CachedCall<Method::GET_CURRENT_SEASON> season;
    CachedCall<Method::GET_ALL_LEVELS> levels;
    CachedCall<Method::GET_ALL_CARDS> cards;
    CachedCall<Method::GET_ALL_QUESTS> quests;
};
}  // namespace Orvex
