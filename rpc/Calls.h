/*
 * Ties the id of a call to the types of its request and reply and to the results that count as
 * success, all at compile time. The rows expand to specializations of CallOf;
 * BasePlatformApi::Call reads them through RequestOf and ReplyOf, makes both messages and hands
 * kAlsoSuccess to Start, from where it reaches Succeeded once the reply has been parsed. The
 * messages are only declared here, so a service that makes a call has to include their definitions
 * itself. The row macros are undefined at the end, so a new row has to stand before that.
 */
#pragma once

#include <initializer_list>

#include "rpc/ChatActions.h"
#include "rpc/Method.h"
#include "rpc/PlatformClientAction.h"
#include "rpc/SocialActions.h"

// Every call that the client makes is a row: its id, the package and names of its messages, and what counts
// as success besides SUCCESS. A reply without results succeeds by its Success flag or, without that, by
// having come.
namespace Orvex {

// Declared without a body, so an id that has no row has neither Request nor Reply, and a Call with
// it does not compile. The parameter is auto because the ids come from several enumerations:
// Method, PlatformClientAction, SocialAction and ChatAction. The type of the enumerator is part of
// the key, so ids of different enumerations never share a row, even if their numbers are equal.
// Within one enumeration the number is the key, and a second row for it is a redefinition that the
// compiler refuses, also when the two names differ.
template <auto Id>
struct CallOf;

// Put in a row, it makes Succeeded return true before it looks at a success flag or a result. If
// the reply to REDEEM_SEASON_REWARD has the result 2, the call ends as a success, while a row
// without this needs 1 or a listed number. It covers only answers that came and could be parsed,
// since Pending does not ask Succeeded about others; a call that timed out still fails. A service
// that cares about the result has to read ResultCode itself, because Report returns for a success
// before it fires ServerErrorSignal.
constexpr int kAnyResult = -1;

// The message that the service fills in: Call makes one with make_shared and passes it by
// reference to its Fill, so the message must be fully defined where Call is used. For JOIN_TEAM
// this is Orvex::Rpc::JoinTeamRequestProto. Two ids may name the same type, as ADD_LOGIN_ACTION
// and LIST_LOGIN_ACTION do with AddLoginActionProto, so the id cannot be told from the type and
// has to be given with the Call.
template <auto Id>
using RequestOf = typename CallOf<Id>::Request;
// Decides both what an answer is parsed into and what ApiResponse casts Result to. Call makes the
// empty reply from this type and returns a ResponseTo for the same id, so the static_cast there
// meets the type that was made. Joining, updating and starting a Fabled Harvest share
// FabledHarvestResponseProto: their responses have one C++ type, and ProcessCheats, which goes by
// the name of the message, passes over all three. COMPLETE_FABLED_HARVEST has a reply of another
// name, which that test does not match.
template <auto Id>
using ReplyOf = typename CallOf<Id>::Reply;

}  // namespace Orvex

// Must stand at global scope, as it opens the namespace of the messages and specializes CallOf by
// its full name. kAlsoSuccess is a template since the messages are still incomplete here:
// R::SUCCESS_INVENTORY_FULL is looked up only when Call puts the complete Reply in for R. A row
// that ends with the reply's name leaves the list empty. Being static, the list keeps its numbers
// for the whole run, which Pending relies on when it holds the list until the answer. Declaring a
// class again is allowed, so a message may recur in other rows.
#define CALL(Id, Package, RequestName, ReplyName, ...)                         \
    namespace Package {                                                        \
    class RequestName;                                                         \
    class ReplyName;                                                           \
    }                                                                          \
    template <>                                                                \
    struct Orvex::CallOf<Orvex::Id> {                                          \
        using Request = Package::RequestName;                                  \
        using Reply = Package::ReplyName;                                      \
        template <class R>                                                     \
        static constexpr std::initializer_list<int> kAlsoSuccess{__VA_ARGS__}; \
    };
// For game rows whose two messages differ only in their suffix. GAME_CALL(UNCOVER_POI, Rpc,
// UncoverPoi, R::SUCCESS_INVENTORY_FULL) becomes a row for Method::UNCOVER_POI with
// UncoverPoiRequestProto and UncoverPoiResponseProto, both in Orvex::Rpc. Name follows the
// messages, not the id: GET_ALL_CARDS goes with GetAllDevCards and GET_ASSET_URLS with
// GetAssetBundles. Package may be nested, so FabledHarvest::Rpc gives Orvex::FabledHarvest::Rpc. A
// game call whose reply is named otherwise, such as JOIN_FABLED_HARVEST, has to be written with
// CALL and the full names.
#define GAME_CALL(Id, Package, Name, ...) \
    CALL(Method::Id, Orvex::Package, Name##RequestProto, Name##ResponseProto, __VA_ARGS__)
// Takes both names in full, because the social messages follow no single pattern: SEARCH_PLAYER
// has SearchPlayerProto and SearchPlayerOutProto, UPDATE_PROFILE_V2 has UpdateProfileRequest and
// UpdateProfileResponse, and OPT_OUT_PUSH_NOTIFICATION_CATEGORY uses OptOutProto both ways. The
// request comes first; swapped names would still compile here, since both are only declared.
// Whatever follows them goes into kAlsoSuccess, and the social rows leave that empty. The chat row
// needs CALL, as its id is a ChatAction and its messages are in Corvane::Chat::Protos.
#define SOCIAL_CALL(Id, RequestName, ReplyName, ...) \
    CALL(SocialAction::Id, Corvane::Platform::Protos, RequestName, ReplyName, __VA_ARGS__)

// clang-format off
GAME_CALL(JOIN_TEAM, Rpc, JoinTeam)
GAME_CALL(GET_OR_CREATE_PLAYER, Rpc, GetOrCreatePlayer)
GAME_CALL(COLLECT_RESEARCH_SCROLL, Iap, CollectResearchScroll)
GAME_CALL(DAILY_DICE_TOSS, Iap, DailyDiceToss)
GAME_CALL(EXCHANGE_CURRENCY, Iap, ExchangeCurrency)
GAME_CALL(HARVEST_RESOURCE_CENTER, Iap, HarvestResourceCenter, R::SUCCESS_INVENTORY_FULL)
GAME_CALL(GET_MAP_OBJECT_BY_ID, Rpc, GetMapObjectById)
GAME_CALL(DICE_TOSS_MINIGAME, Iap, DiceTossMinigame)
GAME_CALL(BUY_CARD, Iap, BuyCard)
GAME_CALL(CONTRIBUTE_TO_BUILDING, Settlement, ContributeToBuilding)
GAME_CALL(BUILD_SETTLEMENT_PLOT, Settlement, BuildSettlementPlot)
GAME_CALL(HARVEST_SETTLEMENT, Iap, HarvestSettlement, R::SUCCESS_INVENTORY_FULL)
GAME_CALL(PURCHASE_TILE, Settlement, PurchaseTile)
GAME_CALL(GET_ALL_CARDS, Iap, GetAllDevCards)
GAME_CALL(UPGRADE_BUILDING, Settlement, UpgradeBuilding)
GAME_CALL(CONTRIBUTE_TO_TOWN_HALL, Settlement, ContributeToTownHall)
GAME_CALL(REVEAL_CARD, Iap, RevealCard)
GAME_CALL(SALVAGE_CARD, Iap, SalvageCard)
GAME_CALL(GET_SERVER_TIME, Rpc, GetServerTime)
GAME_CALL(SET_AVATAR, Rpc, SetAvatar)
GAME_CALL(GET_ALL_NPCS, Npc, GetAllNpcs)
GAME_CALL(GET_ALL_STORE_ITEMS, Npc, GetAllStoreItems)
GAME_CALL(GET_ALL_NPC_TRADES, Npc, GetAllNpcTrades)
GAME_CALL(PURCHASE_NPC_STORE_ITEM, Npc, PurchaseNpcStoreItem)
GAME_CALL(GET_DEV_CARD, Iap, GetDevCard)
GAME_CALL(GET_ALL_BUILDINGS, Building, GetAllBuildings)
GAME_CALL(TRADE_NPC_OFFER, Npc, TradeNpcOffer)
GAME_CALL(COLLECT_BUILDING_REWARD, Iap, CollectBuildingReward)
GAME_CALL(ACCEPT_NPC_QUEST, Quest, AcceptNpcQuest)
GAME_CALL(COMPLETE_QUEST, Quest, CompleteQuest)
GAME_CALL(UNCOVER_POI, Rpc, UncoverPoi, R::SUCCESS_INVENTORY_FULL)
GAME_CALL(GET_CURRENT_SEASON, Season, GetCurrentSeason)
GAME_CALL(SET_HOME_SETTLEMENT, Rpc, SetHomeSettlement)
GAME_CALL(DAILY_DICE_CHECK, Iap, DailyDiceCheck)
GAME_CALL(GET_ALL_QUESTS, Quest, GetAllQuests)
GAME_CALL(DROP_QUEST, Quest, DropQuest)
GAME_CALL(GET_PLAYER_SCORES, Rpc, GetPlayerScores)
GAME_CALL(GET_FACTION_SCORES, Faction, GetFactionScores, R::SCORE_NOT_FOUND, R::NO_SEASON_FOUND)
GAME_CALL(UPDATE_PLAYER_POSITION, Rpc, UpdatePlayerLocation, R::NO_SEASON_FOUND)
GAME_CALL(SET_PLAYER_NICKNAME, Rpc, SetPlayerNickname, R::UNCHANGED)
GAME_CALL(PURCHASE_INVENTORY_SPACE, Iap, PurchaseInventorySpace)
GAME_CALL(PLACE_PERSONAL_SETTLEMENT, Rpc, PlacePersonalSettlement)
GAME_CALL(PURCHASE_PERSONAL_TILE, Rpc, PurchasePersonalTile)
GAME_CALL(BUILD_PERSONAL_PLOT, Rpc, BuildPersonalPlot)
GAME_CALL(UPGRADE_PERSONAL_PLOT, Rpc, UpgradePersonalPlot)
GAME_CALL(UPGRADE_PERSONAL_TOWNHALL, Rpc, UpgradePersonalTownHall)
GAME_CALL(TRANSFER_SEASONAL_DATA, Season, TransferSeasonalData)
GAME_CALL(HARVEST_PERSONAL_SETTLEMENT, Rpc, HarvestPersonalSettlement, R::SUCCESS_INVENTORY_FULL)
GAME_CALL(COLLECT_PERSONAL_PLOT_REWARD, Rpc, CollectPersonalPlotReward)
GAME_CALL(BUILD_ROAD, Settlement, BuildRoad)
GAME_CALL(COLLECT_TREASURE_MAP, Iap, CollectTreasureMap)
GAME_CALL(REDEEM_TREASURE_MAP, Iap, RedeemTreasureMap)
GAME_CALL(REVEAL_TREASURE_MAP, Iap, RevealTreasureMap)
GAME_CALL(GET_NEWS_POSTS, Event, GetNewsPosts)
GAME_CALL(PURCHASE_GENERAL_STORE_ITEM, Iap, PurchaseGeneralStoreItem)
GAME_CALL(INIT_TREASURE_MAP, Iap, InitTreasureMap)
GAME_CALL(REPORT_RESOURCE_MINIGAME, Iap, ReportResourceMinigame)
GAME_CALL(GET_NEXT_SEASON, Season, GetNextSeason, R::NO_SEASON)
GAME_CALL(GET_PREVIOUS_SEASON, Season, GetPreviousSeason)
GAME_CALL(GRANT_PARK_REWARDS, Rpc, GrantParkRewards)
GAME_CALL(REDEEM_SEASON_REWARD, Season, RedeemSeasonReward, kAnyResult)
GAME_CALL(CONTRIBUTE_TO_PERSONAL_PLOT, Rpc, ContributeToPersonalPlot)
GAME_CALL(CONTRIBUTE_TO_PERSONAL_TOWNHALL, Rpc, ContributeToPersonalTownHall)
GAME_CALL(APPLY_SETTLEMENT_BOOST, Rpc, ApplySettlementBoost)
GAME_CALL(APPLY_RESOURCE_CENTER_BOOST, Rpc, ApplyResourceCenterBoost)
GAME_CALL(DESTROY_PERSONAL_BUILDING, Rpc, DestroyPersonalBuilding)
GAME_CALL(GET_TUTORIAL_POSTS, Event, GetTutorialPosts)
GAME_CALL(TRACK_BUILDING_PROGRESS, Rpc, TrackBuilding)
GAME_CALL(UNTRACK_BUILDING_PROGRESS, Rpc, UntrackBuilding)
GAME_CALL(GET_PLAYER_TRACKED_BUILDINGS, Rpc, GetPlayerTrackedBuildings)
GAME_CALL(REDEEM_LEVEL_UP_REWARDS, Level, RedeemLevelUpReward)
GAME_CALL(GET_PLAYER_INFO, Rpc, GetPlayerInfo)
GAME_CALL(APPLY_CITY_COUNCIL_BOOST, Rpc, ApplyCityCouncilBoost)
GAME_CALL(APPLY_PLAYER_BOOST, Rpc, ApplyPlayerBoost)
GAME_CALL(GET_ALL_LEVELS, Level, GetAllLevels)
GAME_CALL(GET_ROAD_COUNTS, Settlement, GetRoadCounts)
GAME_CALL(REMOVE_MESSAGE, Event, RemoveMessage)
GAME_CALL(GET_ALL_LOOT, Loot, GetAllLootPackages)
GAME_CALL(SET_MESSAGE_STATUS, Event, SetMessageStatus)
GAME_CALL(BUILD_OUTPOST, Settlement, BuildOutpost)
GAME_CALL(GET_ASSET_URLS, Rpc, GetAssetBundles)
GAME_CALL(WARNING_DISMISSED, Rpc, WarningDismissed)
GAME_CALL(CREATE_PRIVATE_GAME, Event, CreatePrivateGame)
GAME_CALL(JOIN_PRIVATE_GAME, Event, JoinPrivateGame)
GAME_CALL(LEAVE_PRIVATE_GAME, Event, LeavePrivateGame)
GAME_CALL(GET_PRIVATE_GAME_DETAILS, Event, GetPrivateGameDetails)
GAME_CALL(COLLECT_PRIVATE_GAME_REWARD, Event, CollectPrivateGameReward)
GAME_CALL(GET_NEAREST_SETTLEMENT, Rpc, GetNearestSettlement)
GAME_CALL(GET_DAILY_QUEST, Quest, GetDailyQuest)
GAME_CALL(ACCEPT_DAILY_QUEST, Quest, AcceptDailyQuest)
GAME_CALL(INVITE_TO_PRIVATE_GAME, Event, InviteToPrivateGame)
GAME_CALL(RESET_PLAYER, Rpc, ResetPlayer)
GAME_CALL(MEET_NEW_NPC, Rpc, MeetNewNpc, R::ALREADY_MET)
GAME_CALL(GET_OR_UPDATE_TERMS_OF_SERVICE_STATE, Rpc, GetOrUpdatePlayerTermsOfServiceVersion)
GAME_CALL(ADD_COMPLETED_TUTORIAL_STEP, Rpc, AddPlayerCompletedTutorialStep)
GAME_CALL(COLLECT_CARD, Iap, CollectCard)
GAME_CALL(REVEAL_MAP_OBJECT, Iap, RevealMapObject)
GAME_CALL(ACCEPT_QUEST, Quest, AcceptQuest)
GAME_CALL(GRANT_TUTORIAL_LOOT, Rpc, GrantTutorialLoot, R::LOOT_ALREADY_GRANTED)
GAME_CALL(COLLECT_FORFEITING_REWARDS, Event, CollectForfeitingRewards)
GAME_CALL(GET_ALL_LOCALIZATION_TEXTS, Localization, GetAllLocalizationTexts)
GAME_CALL(GET_PLAYER_SEASON_STATS, Rpc, GetPlayerSeasonStats)
GAME_CALL(GET_PLAYER_SCORE_BY_TYPE, Rpc, GetPlayerScoreByType)
GAME_CALL(COLLECT_DAILY_RECAP_REWARD, Rpc, CollectDailyRecapReward)
GAME_CALL(UNLOCK_CARD, Rpc, UnlockCard)
GAME_CALL(CRAFT_CARD, Iap, CraftCard)
GAME_CALL(COLLECT_SEASON_END_REWARD, Rpc, CollectSeasonEndReward)
GAME_CALL(PLACE_TOTEM, Totem, PlaceTotem, R::ALREADY_TARGETED)
GAME_CALL(RETURN_TOTEM, Totem, ReturnTotem, kAnyResult)
GAME_CALL(GET_TOTEM, Totem, GetTotem)
GAME_CALL(ACCESS_SETTLEMENT, Iap, AccessSettlement)
GAME_CALL(PLACE_SOLO_SETTLEMENT, Rpc, PlaceSoloSettlement)
GAME_CALL(BUILD_SOLO_PLOT, Rpc, BuildSoloPlot)
GAME_CALL(CONTRIBUTE_TO_SOLO_BUILDING, Rpc, ContributeToSoloBuilding)
GAME_CALL(HARVEST_SOLO_SETTLEMENT, Rpc, HarvestSoloSettlement, R::SUCCESS_INVENTORY_FULL)
GAME_CALL(PLACE_PERSONAL_PARK_PLAY_TILES, Rpc, PlacePersonalParkPlayTiles)
GAME_CALL(GRANT_PERSONAL_PARK_PLAY_REWARDS, Rpc, GrantPersonalParkPlayRewards)
GAME_CALL(CLEAR_PERSONAL_TILES, Rpc, ClearPersonalParkPlayTiles)
GAME_CALL(SEND_TRADE, Trading, SendTrade)
GAME_CALL(OPEN_TRADE, Trading, OpenTrade)
GAME_CALL(GET_NEARBY_CHATS, Rpc, GetNearbyChats)
GAME_CALL(PLAYER_OPT_INTO_EMAILS, Rpc, PlayerOptIntoEmails)
GAME_CALL(DISCARD_PLAYER_ITEM, Rpc, DiscardPlayerItem)
GAME_CALL(GET_STRATEGY_MAP_OBJECTS, Rpc, GetStrategyMapObjects, R::SEARCH_AREA_TOO_LARGE)
GAME_CALL(GET_SETTLEMENT_CONTRIBUTIONS, Settlement, GetSettlementContributions)
GAME_CALL(COLLECT_RESOURCE_SHRUB, Iap, CollectResourceShrub)
GAME_CALL(CUSTOMIZE_BANNER, Badge, CustomizeBanner)
GAME_CALL(SET_PREFERRED_RESOURCE, Trading, SetPreferredResource)
CALL(Method::JOIN_FABLED_HARVEST, Orvex::FabledHarvest::Rpc, JoinFabledHarvestRequestProto, FabledHarvestResponseProto)
CALL(Method::GET_OR_UPDATE_FABLED_HARVEST, Orvex::FabledHarvest::Rpc, GetOrUpdateFabledHarvestRequestProto, FabledHarvestResponseProto)
GAME_CALL(COMPLETE_FABLED_HARVEST, FabledHarvest::Rpc, CompleteFabledHarvest)
GAME_CALL(GET_FABLED_HARVESTS, FabledHarvest::Rpc, GetFabledHarvests)
GAME_CALL(INVITE_TO_FABLED_HARVEST, FabledHarvest::Rpc, InviteToFabledHarvest)
CALL(Method::START_FABLED_HARVEST_NOW, Orvex::FabledHarvest::Rpc, StartFabledHarvestNowRequestProto, FabledHarvestResponseProto)
GAME_CALL(SEND_BATCH_FRIEND_INVITE, Chat, SendBatchFriendInvite)
GAME_CALL(GET_PLAYER_NOTIFICATION_SETTINGS, Social, GetPlayerNotificationSettings)

CALL(PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES, Corvane::Platform::GameMaster, DownloadGmTemplatesRequestProto, DownloadGmTemplatesResponseProto, R::MORE_RESULTS)
CALL(PlatformClientAction::GET_INVENTORY, Corvane::Platform::Inventory, GetInventoryProto, GetInventoryResponseProto)
CALL(PlatformClientAction::GET_WALLET, Corvane::Platform::Wallet, GetWalletRequestProto, GetWalletResponseProto)
CALL(PlatformClientAction::PING, Corvane::Platform::Protos, PingRequestProto, PingResponseProto)
CALL(PlatformClientAction::ADD_LOGIN_ACTION, Corvane::Platform::Protos, AddLoginActionProto, AddLoginActionOutProto)
CALL(PlatformClientAction::REMOVE_LOGIN_ACTION, Corvane::Platform::Protos, RemoveLoginActionProto, RemoveLoginActionOutProto)
CALL(PlatformClientAction::GET_WEB_TOKEN_ACTION, Corvane::Platform::Internal::Protos, GetWebTokenActionProto, GetWebTokenActionOutProto)
CALL(PlatformClientAction::LIST_LOGIN_ACTION, Corvane::Platform::Protos, AddLoginActionProto, ListLoginActionOutProto, kAnyResult)
CALL(PlatformClientAction::PROXY_SOCIAL_ACTION, Com::Corvaneproject::Platform, ProxyRequestProto, ProxyResponseProto)
CALL(PlatformClientAction::COLLECT_CLIENT_TELEMETRY, Corvane::Platform::Analytics::Telemetry, ClientTelemetryBatchProto, ClientTelemetrySettingsRequestProto, kAnyResult)
CALL(PlatformClientAction::GET_CLIENT_TELEMETRY_SETTINGS, Corvane::Platform::Analytics::Telemetry, ClientTelemetrySettingsRequestProto, ClientTelemetryClientSettingsProto, kAnyResult)
CALL(PlatformClientAction::GET_OUTSTANDING_WARNINGS, Corvane::Platform::Actions, GetOutstandingWarningsRequestProto, GetOutstandingWarningsResponseProto)
CALL(PlatformClientAction::ACKNOWLEDGE_WARNINGS, Corvane::Platform::Actions, AcknowledgeWarningsRequestProto, AcknowledgeWarningsResponseProto)

SOCIAL_CALL(SEARCH_PLAYER, SearchPlayerProto, SearchPlayerOutProto)
SOCIAL_CALL(SEND_FRIEND_INVITE, SendFriendInviteProto, SendFriendInviteOutProto)
SOCIAL_CALL(CANCEL_FRIEND_INVITE, CancelFriendInviteProto, CancelFriendInviteOutProto)
SOCIAL_CALL(ACCEPT_FRIEND_INVITE, AcceptFriendInviteProto, AcceptFriendInviteOutProto)
SOCIAL_CALL(DECLINE_FRIEND_INVITE, DeclineFriendInviteProto, DeclineFriendInviteOutProto)
SOCIAL_CALL(LIST_FRIENDS, GetFriendsListProto, GetFriendsListOutProto)
SOCIAL_CALL(LIST_OUTGOING_FRIEND_INVITES, GetOutgoingFriendInvitesProto, GetOutgoingFriendInvitesOutProto)
SOCIAL_CALL(LIST_INCOMING_FRIEND_INVITES, GetIncomingFriendInvitesProto, GetIncomingFriendInvitesOutProto)
SOCIAL_CALL(REMOVE_FRIEND, RemoveFriendProto, RemoveFriendOutProto)
SOCIAL_CALL(LIST_FRIEND_STATUS, GetFriendDetailsProto, GetFriendDetailsOutProto)
SOCIAL_CALL(SEND_FACEBOOK_FRIEND_INVITE, InviteFacebookFriendProto, InviteFacebookFriendOutProto)
SOCIAL_CALL(IS_MY_FRIEND, IsMyFriendProto, IsMyFriendOutProto)
SOCIAL_CALL(CREATE_INVITE_CODE, GetFriendCodeProto, GetFriendCodeOutProto)
SOCIAL_CALL(GET_FACEBOOK_FRIEND_LIST, GetFacebookFriendListProto, GetFacebookFriendListOutProto)
SOCIAL_CALL(UPDATE_FACEBOOK_STATUS, UpdateFacebookStatusProto, UpdateFacebookStatusOutProto)
SOCIAL_CALL(SAVE_PLAYER_SETTINGS, SavePlayerSettingsProto, SavePlayerSettingsOutProto)
SOCIAL_CALL(GET_PLAYER_SETTINGS, GetPlayerSettingsProto, GetPlayerSettingsOutProto)
SOCIAL_CALL(GET_ACCOUNT_SETTINGS, GetAccountSettingsProto, GetAccountSettingsOutProto)
SOCIAL_CALL(REGISTER_PUSH_NOTIFICATION, PushNotificationRegistryProto, PushNotificationRegistryOutProto)
SOCIAL_CALL(UNREGISTER_PUSH_NOTIFICATION, PushNotificationRegistryProto, PushNotificationRegistryOutProto)
SOCIAL_CALL(OPT_OUT_PUSH_NOTIFICATION_CATEGORY, OptOutProto, OptOutProto)
SOCIAL_CALL(GET_INBOX, GetInboxV2Proto, GetNotificationInboxOutProto)
SOCIAL_CALL(UPDATE_PROFILE_V2, UpdateProfileRequest, UpdateProfileResponse)
SOCIAL_CALL(UPDATE_FRIENDSHIP_V2, UpdateFriendshipRequest, UpdateFriendshipResponse)
SOCIAL_CALL(GET_PROFILE_V2, GetProfileRequest, GetProfileResponse)
SOCIAL_CALL(INVITE_GAME_V2, InviteGameRequest, InviteGameResponse)
SOCIAL_CALL(LIST_FRIENDS_V2, ListFriendsRequest, ListFriendsResponse)
SOCIAL_CALL(GET_FRIEND_DETAILS_V2, GetFriendDetailsRequest, GetFriendDetailsResponse)
SOCIAL_CALL(GET_CLIENT_FEATURE_FLAGS_V2, GetClientFeatureFlagsRequest, GetClientFeatureFlagsResponse)
SOCIAL_CALL(GET_INCOMING_GAME_INVITES_V2, GetIncomingGameInvitesRequest, GetIncomingGameInvitesResponse)
SOCIAL_CALL(UPDATE_INCOMING_GAME_INVITE_V2, UpdateIncomingGameInviteRequest, UpdateIncomingGameInviteResponse)
SOCIAL_CALL(DISMISS_OUTGOING_GAME_INVITES_V2, DismissOutgoingGameInvitesRequest, DismissOutgoingGameInvitesResponse)
CALL(ChatAction::POST_PUBLIC_GROUP_MESSAGE, Corvane::Chat::Protos, PostPublicMessageRequest, PostPublicMessageResponse)
// clang-format on

#undef SOCIAL_CALL
#undef GAME_CALL
#undef CALL
