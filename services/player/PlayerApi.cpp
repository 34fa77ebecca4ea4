/*
 * Turns what the game asks or changes about the player into typed server calls, and keeps the
 * answers that others read. Many methods just fill a request and hand back the reply. GetPlayer
 * also copies the record into _player, the season and level getters go through their CachedCall
 * members, and GetFactionScores keeps one ScoreResponse per season and region. Calls such as
 * ChangeFaction or ChangeNickname leave _player as it is, so Player() shows a change only after a
 * later GetPlayer. The request lambdas capture arguments by reference, so Call has to run them
 * before the method returns.
 */
#include "services/player/PlayerApi.h"

#include "engine/core/FrameLoop.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "platform/plugin/DeviceManager.h"
#include "protocol/gamemaster/FactionRpc.pb.h"
#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/platform/LoginActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/RpcSignals.h"
#include "runtime/BuildConfig.h"
#include "services/inventory/Deals.h"

namespace Orvex {

PlayerApi::PlayerApi() : _player(std::make_unique<Core::ClientPlayerProto>()) {
    // The opening bracket matters: HasNickname takes such names for none, so it answers false
    // until a real record has come.
    _player->set_nickname("(Unset)");
}
PlayerApi::~PlayerApi() = default;

// --- The record

Faction::FactionColor PlayerApi::PlayerFaction() const { return _player->faction(); }

// Besides an empty name, this rules out the bracketed placeholders set in this class, "(Unset)"
// and "(No name)", and names that begin with "InvNm". The check looks at the prefix alone, so a
// name such as "(Ann)" counts as none too.
bool PlayerApi::HasNickname() const {
    const std::string& name = _player->nickname();
    return !name.empty() && !name.starts_with("(") && !name.starts_with("InvNm");
}

// Without an argument this is a bare refresh. With one, even false, the request also carries
// locale and device, so an unset value and false are not the same. The reply is used twice: it is
// kept whole in LastPlayerApiResponse, and its player goes into _player.
ResponseTo<Method::GET_OR_CREATE_PLAYER> PlayerApi::GetPlayer(std::optional<bool> isNewUserFlow) {
    return Call<Method::GET_OR_CREATE_PLAYER>([&](auto& request) {
               if (!isNewUserFlow) return;
               request.set_create_if_needed(*isNewUserFlow);
               auto& locale = *request.mutable_player_locale();
               locale.set_country(_deviceManager->CountryCode());
               locale.set_language(_deviceManager->LanguageCode());
               locale.set_timezone(_deviceManager->Timezone());
               const Device& device = Scope().Get<Device>();
               auto& info = *request.mutable_device_info();
               // Set to ANDROID whatever the device reports; the model and system version below
               // are read from it.
               info.set_device_os(info.ANDROID);
               info.set_device_type(device.model);
               info.set_os_version(device.operatingSystem);
               // Gives a name like "1.2-ab12". The dash is a std::string so that this joins text
               // even where the constants are plain char arrays.
               info.set_client_version(BuildConfig::BUILD_VERSION_NAME + std::string("-") +
                                       BuildConfig::BUILD_SHA);
           })
        .Then(*this, [](PlayerApi& self, const auto& response) {
            self.LastPlayerApiResponse = response;
            // The reply has been stored by now, so a failure can be read from
            // LastPlayerApiResponse while _player keeps the last good record.
            if (!response.Success() || !response->has_player()) return;
            *self._player = response->player();
            if (self._player->nickname().empty()) self._player->set_nickname("(No name)");
        });
}

ResponseTo<Method::RESET_PLAYER> PlayerApi::ResetPlayer() { return Call<Method::RESET_PLAYER>(); }

ResponseTo<Method::GET_PLAYER_INFO> PlayerApi::GetPlayerInfo(std::span<const std::string> playerIds) {
    // An empty list is not caught here: the request then goes out without ids.
    return Call<Method::GET_PLAYER_INFO>(
        [&](auto& request) { request.mutable_player_ids()->Add(playerIds.begin(), playerIds.end()); });
}

ResponseTo<PlatformClientAction::LIST_LOGIN_ACTION> PlayerApi::GetListLoginAction() {
    return Call<PlatformClientAction::LIST_LOGIN_ACTION>();
}

// --- Their choices

ResponseTo<Method::JOIN_TEAM> PlayerApi::ChangeFaction(Faction::FactionColor faction) {
    return Call<Method::JOIN_TEAM>([&](auto& request) { request.set_team(faction); });
}

ResponseTo<Method::SET_PLAYER_NICKNAME> PlayerApi::ChangeNickname(const std::string& nickname) {
    return Call<Method::SET_PLAYER_NICKNAME>([&](auto& request) { request.set_nickname(nickname); },
                                             {.IgnoreErrorMessage = kAnyRefusal});  // whoever asks tells why
}

ResponseTo<Method::SET_AVATAR> PlayerApi::SetAvatar(const Inventory::AvatarProto& avatar) {
    const auto reply = Call<Method::SET_AVATAR>([&](auto& request) { *request.mutable_avatar() = avatar; });
    // The same reply goes to _deals and to the caller; no second request is made.
    _deals->Follow(reply);
    return reply;
}

ResponseTo<Method::SET_HOME_SETTLEMENT> PlayerApi::SetHomeSettlement(const std::string& poiId) {
    return Call<Method::SET_HOME_SETTLEMENT>([&](auto& request) { request.set_poi_id(poiId); });
}

ResponseTo<Method::PLAYER_OPT_INTO_EMAILS> PlayerApi::SetMarketingEmailSubscription(
    bool enableEmails, bool enablePushNotifications) {
    return Call<Method::PLAYER_OPT_INTO_EMAILS>([&](auto& request) {
        request.set_send_marketing_emails(enableEmails);
        request.set_send_push_notifications(enablePushNotifications);
    });
}

bool PlayerApi::GetPushNotificationDefault() const {
    // The law there wants players to be asked first.
    static constexpr std::string_view kNotPermitted[] = {
        "CA", "KR", "NO", "LI", "IS", "AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "GR",
        "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE", "GB"};
    // The comparison is exact, so the code has to come as two capital letters. A country that is
    // not in the list, or an empty code, gives true.
    return !std::ranges::count(kNotPermitted, _deviceManager->CountryCode());
}

// --- Seasons and levels

ResponseTo<Method::GET_CURRENT_SEASON> PlayerApi::GetCurrentSeason() {
    using Reply = Season::GetCurrentSeasonResponseProto;
    // NO_SEASON is the one refusal listed as expected, since there may be no season running. The
    // next and previous seasons are asked without such an exception.
    return CurrentSeason.Get(*this, true, {.IgnoreErrorMessage = Expected(Reply::NO_SEASON)});
}
ResponseTo<Method::GET_NEXT_SEASON> PlayerApi::GetNextSeason() { return NextSeason.Get(*this, true); }
ResponseTo<Method::GET_PREVIOUS_SEASON> PlayerApi::GetPreviousSeason() {
    return PreviousSeason.Get(*this, true);
}

ResponseTo<Method::TRANSFER_SEASONAL_DATA> PlayerApi::TransferSeasonData(
    std::span<const std::string> cardIds) {
    return Call<Method::TRANSFER_SEASONAL_DATA>(
        [&](auto& request) { request.mutable_card_ids()->Add(cardIds.begin(), cardIds.end()); });
}

ResponseTo<Method::REDEEM_SEASON_REWARD> PlayerApi::RedeemSeasonRewards() {
    return Call<Method::REDEEM_SEASON_REWARD>();
}

ResponseTo<Method::COLLECT_SEASON_END_REWARD> PlayerApi::CollectSeasonEndRewards(
    const std::string& seasonId) {
    using Reply = Rpc::CollectSeasonEndRewardResponseProto;
    // Claiming twice is listed as an expected refusal, so a repeated call for the same season is
    // no surprise to the player.
    return Call<Method::COLLECT_SEASON_END_REWARD>([&](auto& request) { request.set_season_id(seasonId); },
                                                   {.IgnoreErrorMessage = Expected(Reply::ALREADY_CLAIMED)});
}

// PlayerProfileManager reads its level table from LevelProtos. Until this has filled it,
// CheckFeatureUnlocked answers false for every feature.
ResponseTo<Method::GET_ALL_LEVELS> PlayerApi::GetLevelRewards() { return LevelProtos.Get(*this); }

ResponseTo<Method::REDEEM_LEVEL_UP_REWARDS> PlayerApi::RedeemLevelRewards(uint32_t level) {
    return Call<Method::REDEEM_LEVEL_UP_REWARDS>([&](auto& request) { request.set_level(level); });
}

ResponseTo<Method::GET_TUTORIAL_POSTS> PlayerApi::GetTutorialPosts() {
    return Call<Method::GET_TUTORIAL_POSTS>();
}

// --- Scores

ScoreResponse& PlayerApi::GetFactionScores(LeaderboardRankingType rankingType, const std::string& regionId,
                                           const std::string& seasonId) {
    // Local and Home differ from each other only in the region the caller passes. Given the same
    // region and season they share one entry.
    const bool global = rankingType == LeaderboardRankingType::Global;
    // For a global ranking regionId is ignored, so all global requests of a season meet in one
    // entry, whatever region was passed.
    const std::string scoreId = global ? ScoreResponse::GLOBAL_SCORE_ID : regionId;
    // The key is season and score id, such as "s1-r9". try_emplace builds a ScoreResponse only for
    // a new key. Entries are not erased and a std::map does not move them, so the returned
    // reference, and the one the callback holds, stay valid as long as this object lives.
    ScoreResponse& scores =
        _scores.try_emplace(seasonId + "-" + scoreId, Scope().Get<StoredSettings>(), seasonId, scoreId)
            .first->second;
    // FreshUntil moves only when scores arrive. After a failed call the next request therefore
    // asks the server again at once instead of waiting out the five minutes.
    if (Loop().clock.realTime < scores.FreshUntil) return scores;
    Call<Method::GET_FACTION_SCORES>([&](auto& request) {
        request.set_season_id(seasonId);
        if (global)
            request.set_global(true);
        else
            request.set_region_id(regionId);
    }).Then(*this, [&scores](PlayerApi& self, const auto& response) {
        if (response->has_faction_scores()) {
            // Counted from the reply, not the request: scores that come at 1000 are used until
            // 1300. It is set before UpdateScore, so whoever reacts to the update by asking again
            // gets this entry without another call.
            scores.FreshUntil = self.Loop().clock.realTime + 300;
            scores.UpdateScore(response->faction_scores());
        }
        // Fired on failure as well, with the outcome as its last value.
        self.Fire(MimeoActionStatusSignal{StatusType::LoginServiceResponse, "Scores", response.Success()});
    });
    return scores;
}

ResponseTo<Method::GET_PLAYER_SCORES> PlayerApi::GetPlayerScore() {
    return Call<Method::GET_PLAYER_SCORES>();
}

ResponseTo<Method::GET_PLAYER_SCORE_BY_TYPE> PlayerApi::GetPlayerScoreByType(const std::string& seasonId) {
    return Call<Method::GET_PLAYER_SCORE_BY_TYPE>([&](auto& request) {
        request.add_score_type(Leaderboard::VP_GAINED);
        request.set_season_id(seasonId);
    });
}

ResponseTo<Method::GET_PLAYER_SEASON_STATS> PlayerApi::GetPlayerSeasonStats(const std::string& seasonId) {
    return Call<Method::GET_PLAYER_SEASON_STATS>([&](auto& request) { request.set_season_id(seasonId); },
                                                 {.IgnoreErrorMessage = kAnyRefusal});
}

// --- On the map

ResponseTo<Method::UPDATE_PLAYER_POSITION> PlayerApi::UpdatePlayerLocation() {
    // No position is filled in here; the request leaves this method without any field set.
    return Call<Method::UPDATE_PLAYER_POSITION>();
}

// Whoever places a settlement tells what came of it.
static const ProcessActionParams kCallerTells{.IgnoreErrorMessage = kAnyRefusal};

ResponseTo<Method::PLACE_PERSONAL_SETTLEMENT> PlayerApi::PlacePersonalSettlement(const std::string& cardUid,
                                                                                 double latDegrees,
                                                                                 double lonDegrees) {
    return Call<Method::PLACE_PERSONAL_SETTLEMENT>(
        [&](auto& request) {
            request.set_card_uid(cardUid);
            request.set_lat_degrees(latDegrees);
            request.set_lon_degrees(lonDegrees);
        },
        kCallerTells);
}

ResponseTo<Method::PLACE_SOLO_SETTLEMENT> PlayerApi::PlaceSoloSettlement(const std::string& cardUid,
                                                                         double latDegrees, double lonDegrees,
                                                                         bool isValid) {
    return Call<Method::PLACE_SOLO_SETTLEMENT>(
        [&](auto& request) {
            request.set_card_uid(cardUid);
            request.set_lat_degrees(latDegrees);
            request.set_lon_degrees(lonDegrees);
            // The caller's own verdict is passed on; a false does not stop the call.
            request.set_is_valid(isValid);
        },
        kCallerTells);
}

ResponseTo<Method::PLACE_PERSONAL_PARK_PLAY_TILES> PlayerApi::PlacePersonalParkPlayTile(
    const std::string& cardUid, double latDegrees, double lonDegrees, bool isValid) {
    // The request takes parallel lists: location, card and validity belong together by index, so
    // each must get exactly one entry per tile. Refusals are handled in the default way here,
    // unlike for the two settlements above.
    return Call<Method::PLACE_PERSONAL_PARK_PLAY_TILES>([&](auto& request) {
        auto& location = *request.add_locations();
        location.set_lat_degrees(latDegrees);
        location.set_lon_degrees(lonDegrees);
        request.add_card_uids(cardUid);
        request.add_is_valid(isValid);
    });
}

ResponseTo<Method::APPLY_CITY_COUNCIL_BOOST> PlayerApi::ApplyCityCouncilBoost(const std::string& poiId,
                                                                              int32_t rank) {
    return Call<Method::APPLY_CITY_COUNCIL_BOOST>([&](auto& request) {
        request.set_poi_id(poiId);
        // The rank itself is not sent, just the kind of boost that follows from it: 0 gives the
        // mayor's, 3 the council's.
        request.set_modifier_type(rank ? Modifier::COUNCIL_DICE_ROLL : Modifier::MAYOR_DICE_ROLL);
    });
}

}  // namespace Orvex
