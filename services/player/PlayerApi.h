#pragma once

#include <optional>
#include <span>

#include "protocol/Forward.h"
#include "rpc/CachedCall.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"
#include "services/player/IPlayer.h"
#include "services/player/ScoreResponse.h"

namespace Corvane::Platform::Mimeo {
class DeviceManager;
}

namespace Orvex {

class Deals;

NAMED_ENUM(LeaderboardRankingType, int32_t, Global, Local, Home)

// The player: who they are, their settings, their seasons and scores, and the settlements of their own.
class PlayerApi : public BasePlatformApi, public IPlayerApi {
public:
    PlayerApi();
    ~PlayerApi() override;

    // --- The record
    // As the server last told it; stays when a later call fails.
    const Core::ClientPlayerProto& Player() const { return *_player; }
    Faction::FactionColor PlayerFaction() const override;
    // False for the names that the server gives to newcomers.
    bool HasNickname() const;
    // Reads it anew. Signing in also tells about the device; only a newcomer may be made a player.
    ResponseTo<Method::GET_OR_CREATE_PLAYER> GetPlayer(std::optional<bool> isNewUserFlow = {});
    ResponseTo<Method::GET_OR_CREATE_PLAYER> LastPlayerApiResponse;
    ResponseTo<Method::RESET_PLAYER> ResetPlayer();
    // The public records of others, in that order.
    ResponseTo<Method::GET_PLAYER_INFO> GetPlayerInfo(std::span<const std::string> playerIds);
    ResponseTo<PlatformClientAction::LIST_LOGIN_ACTION> GetListLoginAction();

    // --- Their choices
    ResponseTo<Method::JOIN_TEAM> ChangeFaction(Faction::FactionColor faction);
    ResponseTo<Method::SET_PLAYER_NICKNAME> ChangeNickname(const std::string& nickname);
    ResponseTo<Method::SET_AVATAR> SetAvatar(const Inventory::AvatarProto& avatar);
    ResponseTo<Method::SET_HOME_SETTLEMENT> SetHomeSettlement(const std::string& poiId);
    ResponseTo<Method::PLAYER_OPT_INTO_EMAILS> SetMarketingEmailSubscription(bool enableEmails,
                                                                             bool enablePushNotifications);
    // Whether push notifications start switched on in the player's country.
    bool GetPushNotificationDefault() const;

    // Where the player is inside: a place's id, for settlements "S:" before it; else empty.
    std::string CurrentPoiId;

    // --- Seasons and levels
    ResponseTo<Method::GET_CURRENT_SEASON> GetCurrentSeason();
    ResponseTo<Method::GET_NEXT_SEASON> GetNextSeason();
    ResponseTo<Method::GET_PREVIOUS_SEASON> GetPreviousSeason();
    CachedCall<Method::GET_CURRENT_SEASON> CurrentSeason;
    CachedCall<Method::GET_NEXT_SEASON> NextSeason;
    CachedCall<Method::GET_PREVIOUS_SEASON> PreviousSeason;
    ResponseTo<Method::TRANSFER_SEASONAL_DATA> TransferSeasonData(std::span<const std::string> cardIds);
    ResponseTo<Method::REDEEM_SEASON_REWARD> RedeemSeasonRewards();
    ResponseTo<Method::COLLECT_SEASON_END_REWARD> CollectSeasonEndRewards(const std::string& seasonId);
    ResponseTo<Method::GET_ALL_LEVELS> GetLevelRewards();
    CachedCall<Method::GET_ALL_LEVELS> LevelProtos;
    ResponseTo<Method::REDEEM_LEVEL_UP_REWARDS> RedeemLevelRewards(uint32_t level);
    // They are redeemed like news.
    ResponseTo<Method::GET_TUTORIAL_POSTS> GetTutorialPosts();

    // --- Scores
    // At once what is known; Updated tells when the server has more. It is asked every five minutes at most.
    // A global ranking needs no region.
    ScoreResponse& GetFactionScores(LeaderboardRankingType rankingType, const std::string& regionId,
                                    const std::string& seasonId);
    ResponseTo<Method::GET_PLAYER_SCORES> GetPlayerScore();
    // Victory points.
    ResponseTo<Method::GET_PLAYER_SCORE_BY_TYPE> GetPlayerScoreByType(const std::string& seasonId);
    ResponseTo<Method::GET_PLAYER_SEASON_STATS> GetPlayerSeasonStats(const std::string& seasonId);

    // --- On the map
    ResponseTo<Method::UPDATE_PLAYER_POSITION> UpdatePlayerLocation();
    ResponseTo<Method::PLACE_PERSONAL_SETTLEMENT> PlacePersonalSettlement(const std::string& cardUid,
                                                                          double latDegrees,
                                                                          double lonDegrees);
    ResponseTo<Method::PLACE_SOLO_SETTLEMENT> PlaceSoloSettlement(const std::string& cardUid,
                                                                  double latDegrees, double lonDegrees,
                                                                  bool isValid);
    ResponseTo<Method::PLACE_PERSONAL_PARK_PLAY_TILES> PlacePersonalParkPlayTile(const std::string& cardUid,
                                                                                 double latDegrees,
                                                                                 double lonDegrees,
                                                                                 bool isValid);
    // Rank 0 is the mayor; all others are of the council.
    ResponseTo<Method::APPLY_CITY_COUNCIL_BOOST> ApplyCityCouncilBoost(const std::string& poiId,
                                                                       int32_t rank);

private:
    Inject<Deals> _deals;
    Inject<Corvane::Platform::Mimeo::DeviceManager> _deviceManager;
    const std::unique_ptr<Core::ClientPlayerProto> _player;
    std::map<std::string, ScoreResponse> _scores;  // by season and region
};

}  // namespace Orvex
