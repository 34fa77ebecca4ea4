/*
 * Holds the table of game calls and derives from it both the Method names and the request and
 * reply types of each call that has them. CALL_NAMES gets the whole table first, inside
 * Orvex::Rpc; a using-declaration then makes Method visible in Orvex, and a second pass feeds the
 * Call and CallAs rows to CALL_MESSAGES. Each row writes out its own number, so gaps such as 94 to
 * 96 or 165 to 400 are harmless and moving a row does not renumber its neighbours. Rows are joined
 * by backslashes, so a // comment within the table would swallow what follows.
 */
#pragma once

#include "rpc/Call.h"

// The game's own calls. The numbers are part of the protocol.
//   Call(5, JOIN_TEAM, Rpc, JoinTeam)   Orvex::Rpc::JoinTeamRequestProto, answered by JoinTeamResponseProto
// CallAs names request and reply apart.
// clang-format off
#define GAME_CALLS(Name, Call, CallAs)                                                                       \
    Name(0, METHOD_UNSET) Name(3, GET_SUPPORTED_SAMPLES) Name(4, GET_CLIENT_GMTS)                            \
    Call(5, JOIN_TEAM, Rpc, JoinTeam)                                                                        \
    Name(6, DOWNLOAD_SETTINGS) Name(9, DISCARD_ITEM)                                                         \
    Call(10, GET_OR_CREATE_PLAYER, Rpc, GetOrCreatePlayer)                                                   \
    Call(11, COLLECT_RESEARCH_SCROLL, Iap, CollectResearchScroll)                                            \
    Name(12, GET_ITEMS)                                                                                      \
    Call(14, DAILY_DICE_TOSS, Iap, DailyDiceToss)                                                            \
    Call(15, EXCHANGE_CURRENCY, Iap, ExchangeCurrency)                                                       \
    Name(16, GRANT_CURRENCY) Name(17, FOUND_CHEST) Name(18, GRANT_DEV_CARD)                                  \
    Call(19, HARVEST_RESOURCE_CENTER, Iap, HarvestResourceCenter, R::SUCCESS_INVENTORY_FULL)                 \
    Call(20, GET_MAP_OBJECT_BY_ID, Rpc, GetMapObjectById)                                                    \
    Call(21, DICE_TOSS_MINIGAME, Iap, DiceTossMinigame)                                                      \
    Call(22, BUY_CARD, Iap, BuyCard)                                                                         \
    Call(24, CONTRIBUTE_TO_BUILDING, Settlement, ContributeToBuilding)                                       \
    Call(25, BUILD_SETTLEMENT_PLOT, Settlement, BuildSettlementPlot)                                         \
    Call(26, HARVEST_SETTLEMENT, Iap, HarvestSettlement, R::SUCCESS_INVENTORY_FULL)                          \
    Name(28, UPGRADE_TOWN_HALL)                                                                              \
    Call(29, PURCHASE_TILE, Settlement, PurchaseTile)                                                        \
    Call(30, GET_ALL_CARDS, Iap, GetAllDevCards)                                                             \
    Call(31, UPGRADE_BUILDING, Settlement, UpgradeBuilding)                                                  \
    Call(32, CONTRIBUTE_TO_TOWN_HALL, Settlement, ContributeToTownHall)                                      \
    Call(33, REVEAL_CARD, Iap, RevealCard)                                                                   \
    Call(34, SALVAGE_CARD, Iap, SalvageCard)                                                                 \
    Call(35, GET_SERVER_TIME, Rpc, GetServerTime)                                                            \
    Call(36, SET_AVATAR, Rpc, SetAvatar)                                                                     \
    Call(37, GET_ALL_NPCS, Npc, GetAllNpcs)                                                                  \
    Call(38, GET_ALL_STORE_ITEMS, Npc, GetAllStoreItems)                                                     \
    Call(39, GET_ALL_NPC_TRADES, Npc, GetAllNpcTrades)                                                       \
    Call(40, PURCHASE_NPC_STORE_ITEM, Npc, PurchaseNpcStoreItem)                                             \
    Name(41, GET_ALL_FACTIONS)                                                                               \
    Call(42, GET_DEV_CARD, Iap, GetDevCard)                                                                  \
    Call(43, GET_ALL_BUILDINGS, Building, GetAllBuildings)                                                   \
    Name(44, GET_BUILDING)                                                                                   \
    Call(45, TRADE_NPC_OFFER, Npc, TradeNpcOffer)                                                            \
    Call(46, COLLECT_BUILDING_REWARD, Iap, CollectBuildingReward)                                            \
    Call(47, ACCEPT_NPC_QUEST, Quest, AcceptNpcQuest)                                                        \
    Call(48, COMPLETE_QUEST, Quest, CompleteQuest)                                                           \
    Call(49, UNCOVER_POI, Rpc, UncoverPoi, R::SUCCESS_INVENTORY_FULL, R::ALREADY_UNCOVERED)                  \
    Call(50, GET_CURRENT_SEASON, Season, GetCurrentSeason)                                                   \
    Name(51, GET_ALL_SEASONS)                                                                                \
    Call(52, SET_HOME_SETTLEMENT, Rpc, SetHomeSettlement)                                                    \
    Call(53, DAILY_DICE_CHECK, Iap, DailyDiceCheck)                                                          \
    Call(54, GET_ALL_QUESTS, Quest, GetAllQuests)                                                            \
    Name(55, GET_QUEST)                                                                                      \
    Call(56, DROP_QUEST, Quest, DropQuest)                                                                   \
    Call(57, GET_PLAYER_SCORES, Rpc, GetPlayerScores)                                                        \
    Call(58, GET_FACTION_SCORES, Faction, GetFactionScores, R::SCORE_NOT_FOUND, R::NO_SEASON_FOUND)          \
    Name(59, GET_NPC_TRADE) Name(60, GET_NPC) Name(61, GET_STORE_ITEM)                                       \
    Call(62, UPDATE_PLAYER_POSITION, Rpc, UpdatePlayerLocation, R::NO_SEASON_FOUND)                          \
    Call(63, SET_PLAYER_NICKNAME, Rpc, SetPlayerNickname, R::UNCHANGED)                                      \
    Call(64, PURCHASE_INVENTORY_SPACE, Iap, PurchaseInventorySpace)                                          \
    Name(65, SET_PLAYER_LANGUAGE) Name(66, PUBLISH_CHAT_MESSAGE) Name(67, GET_CHAT_MESSAGES)                 \
    Call(68, PLACE_PERSONAL_SETTLEMENT, Rpc, PlacePersonalSettlement)                                        \
    Call(69, PURCHASE_PERSONAL_TILE, Rpc, PurchasePersonalTile)                                              \
    Call(70, BUILD_PERSONAL_PLOT, Rpc, BuildPersonalPlot)                                                    \
    Call(71, UPGRADE_PERSONAL_PLOT, Rpc, UpgradePersonalPlot)                                                \
    Call(72, UPGRADE_PERSONAL_TOWNHALL, Rpc, UpgradePersonalTownHall)                                        \
    Call(73, TRANSFER_SEASONAL_DATA, Season, TransferSeasonalData)                                           \
    Call(74, HARVEST_PERSONAL_SETTLEMENT, Rpc, HarvestPersonalSettlement, R::SUCCESS_INVENTORY_FULL)         \
    Call(75, COLLECT_PERSONAL_PLOT_REWARD, Rpc, CollectPersonalPlotReward)                                   \
    Call(76, BUILD_ROAD, Settlement, BuildRoad)                                                              \
    Call(77, COLLECT_TREASURE_MAP, Iap, CollectTreasureMap)                                                  \
    Call(78, REDEEM_TREASURE_MAP, Iap, RedeemTreasureMap)                                                    \
    Name(79, CONTRIBUTE_TO_ROAD)                                                                             \
    Call(80, REVEAL_TREASURE_MAP, Iap, RevealTreasureMap)                                                    \
    Name(81, BUY_ROAD_CARD) Name(82, GET_POST)                                                               \
    Call(83, GET_NEWS_POSTS, Event, GetNewsPosts)                                                            \
    Call(84, PURCHASE_GENERAL_STORE_ITEM, Iap, PurchaseGeneralStoreItem)                                     \
    Call(85, INIT_TREASURE_MAP, Iap, InitTreasureMap)                                                        \
    Call(86, REPORT_RESOURCE_MINIGAME, Iap, ReportResourceMinigame)                                          \
    Call(87, GET_NEXT_SEASON, Season, GetNextSeason, R::NO_SEASON)                                           \
    Call(88, GET_PREVIOUS_SEASON, Season, GetPreviousSeason)                                                 \
    Call(89, GRANT_PARK_REWARDS, Rpc, GrantParkRewards)                                                      \
    Call(90, REDEEM_SEASON_REWARD, Season, RedeemSeasonReward, kAnyResult)                                   \
    Call(91, CONTRIBUTE_TO_PERSONAL_PLOT, Rpc, ContributeToPersonalPlot)                                     \
    Call(92, CONTRIBUTE_TO_PERSONAL_TOWNHALL, Rpc, ContributeToPersonalTownHall)                             \
    Call(93, APPLY_SETTLEMENT_BOOST, Rpc, ApplySettlementBoost)                                              \
    Call(94, APPLY_RESOURCE_CENTER_BOOST, Rpc, ApplyResourceCenterBoost)                                     \
    Call(96, DESTROY_PERSONAL_BUILDING, Rpc, DestroyPersonalBuilding)                                        \
    Call(97, GET_TUTORIAL_POSTS, Event, GetTutorialPosts)                                                    \
    Call(98, TRACK_BUILDING_PROGRESS, Rpc, TrackBuilding)                                                    \
    Call(99, UNTRACK_BUILDING_PROGRESS, Rpc, UntrackBuilding, R::INVALID_PLOT, R::INVALID_SETTLEMENT)        \
    Call(100, GET_PLAYER_TRACKED_BUILDINGS, Rpc, GetPlayerTrackedBuildings)                                  \
    Call(101, REDEEM_LEVEL_UP_REWARDS, Level, RedeemLevelUpReward)                                           \
    Call(102, GET_PLAYER_INFO, Rpc, GetPlayerInfo)                                                           \
    Call(103, APPLY_CITY_COUNCIL_BOOST, Rpc, ApplyCityCouncilBoost)                                          \
    Call(104, APPLY_PLAYER_BOOST, Rpc, ApplyPlayerBoost)                                                     \
    Call(105, GET_ALL_LEVELS, Level, GetAllLevels)                                                           \
    Call(106, GET_ROAD_COUNTS, Settlement, GetRoadCounts)                                                    \
    Call(107, REMOVE_MESSAGE, Event, RemoveMessage)                                                          \
    Call(108, GET_ALL_LOOT, Loot, GetAllLootPackages)                                                        \
    Call(109, SET_MESSAGE_STATUS, Event, SetMessageStatus)                                                   \
    Name(110, APPLY_BADGE) Name(111, REMOVE_BADGE)                                                           \
    Call(112, BUILD_OUTPOST, Settlement, BuildOutpost)                                                       \
    Name(113, APPLY_PERSONAL_SETTLEMENT_BOOST)                                                               \
    Call(114, GET_ASSET_URLS, Rpc, GetAssetBundles)                                                          \
    Name(115, TRACK_SETTLEMENT_CHANGES)                                                                      \
    Call(116, WARNING_DISMISSED, Rpc, WarningDismissed)                                                      \
    Call(117, CREATE_PRIVATE_GAME, Event, CreatePrivateGame)                                                 \
    Call(118, JOIN_PRIVATE_GAME, Event, JoinPrivateGame)                                                     \
    Call(119, LEAVE_PRIVATE_GAME, Event, LeavePrivateGame)                                                   \
    Call(120, GET_PRIVATE_GAME_DETAILS, Event, GetPrivateGameDetails)                                        \
    Name(121, GET_PLAYER_DISPLAY_INFO) Name(122, START_MINIGAME)                                             \
    Call(123, COLLECT_PRIVATE_GAME_REWARD, Event, CollectPrivateGameReward)                                  \
    Call(124, GET_NEAREST_SETTLEMENT, Rpc, GetNearestSettlement)                                             \
    Call(125, GET_DAILY_QUEST, Quest, GetDailyQuest)                                                         \
    Call(126, ACCEPT_DAILY_QUEST, Quest, AcceptDailyQuest)                                                   \
    Call(127, INVITE_TO_PRIVATE_GAME, Event, InviteToPrivateGame)                                            \
    Name(128, SALVAGE_RESOURCES) Name(129, REDEEM_ROBBER_KNIGHT)                                             \
    Call(130, RESET_PLAYER, Rpc, ResetPlayer)                                                                \
    Name(131, PLACE_ROBBER) Name(132, PLACE_KNIGHT)                                                          \
    Call(133, MEET_NEW_NPC, Rpc, MeetNewNpc, R::ALREADY_MET)                                                 \
    Call(134, GET_OR_UPDATE_TERMS_OF_SERVICE_STATE, Rpc, GetOrUpdatePlayerTermsOfServiceVersion)             \
    Call(135, ADD_COMPLETED_TUTORIAL_STEP, Rpc, AddPlayerCompletedTutorialStep)                              \
    Call(136, COLLECT_CARD, Iap, CollectCard)                                                                \
    Call(137, REVEAL_MAP_OBJECT, Iap, RevealMapObject)                                                       \
    Call(138, ACCEPT_QUEST, Quest, AcceptQuest)                                                              \
    Call(139, GRANT_TUTORIAL_LOOT, Rpc, GrantTutorialLoot, R::LOOT_ALREADY_GRANTED)                          \
    Call(140, COLLECT_FORFEITING_REWARDS, Event, CollectForfeitingRewards)                                   \
    Call(141, GET_ALL_LOCALIZATION_TEXTS, Localization, GetAllLocalizationTexts)                             \
    Call(142, GET_PLAYER_SEASON_STATS, Rpc, GetPlayerSeasonStats)                                            \
    Call(143, GET_PLAYER_SCORE_BY_TYPE, Rpc, GetPlayerScoreByType)                                           \
    Call(144, COLLECT_DAILY_RECAP_REWARD, Rpc, CollectDailyRecapReward)                                      \
    Call(145, UNLOCK_CARD, Rpc, UnlockCard)                                                                  \
    Call(146, CRAFT_CARD, Iap, CraftCard)                                                                    \
    Call(147, COLLECT_SEASON_END_REWARD, Rpc, CollectSeasonEndReward)                                        \
    Name(148, GET_BUILDING_SET) Name(149, GET_ALL_BUILDING_SETS) Name(150, GET_PLAYER_PROFILE)               \
    Call(151, PLACE_TOTEM, Totem, PlaceTotem, R::ALREADY_TARGETED)                                           \
    Call(152, RETURN_TOTEM, Totem, ReturnTotem, kAnyResult)                                                  \
    Call(153, GET_TOTEM, Totem, GetTotem)                                                                    \
    Call(154, ACCESS_SETTLEMENT, Iap, AccessSettlement, R::ALREADY_HAS_ACCESS)                               \
    Call(155, PLACE_SOLO_SETTLEMENT, Rpc, PlaceSoloSettlement)                                               \
    Call(156, BUILD_SOLO_PLOT, Rpc, BuildSoloPlot)                                                           \
    Call(157, CONTRIBUTE_TO_SOLO_BUILDING, Rpc, ContributeToSoloBuilding)                                    \
    Call(158, HARVEST_SOLO_SETTLEMENT, Rpc, HarvestSoloSettlement, R::SUCCESS_INVENTORY_FULL)                \
    Name(159, COLLECT_SOLO_PLOT_REWARD)                                                                      \
    Call(160, PLACE_PERSONAL_PARK_PLAY_TILES, Rpc, PlacePersonalParkPlayTiles)                               \
    Call(161, GRANT_PERSONAL_PARK_PLAY_REWARDS, Rpc, GrantPersonalParkPlayRewards)                           \
    Name(162, GET_PLAYER_ACTIVE_BOOSTS)                                                                      \
    Call(163, CLEAR_PERSONAL_TILES, Rpc, ClearPersonalParkPlayTiles)                                         \
    Call(164, SEND_TRADE, Trading, SendTrade)                                                                \
    Call(165, OPEN_TRADE, Trading, OpenTrade)                                                                \
    Name(400, POPULATE_CARDS_TABLE) Name(401, POPULATE_BUILDINGS_TABLE) Name(402, GRANT_CURRENCY_ADMIN)      \
    Name(403, GRANT_EXPERIENCE_ADMIN) Name(404, GRANT_DEV_CARD_ADMIN) Name(405, GET_ITEMS_ADMIN)             \
    Name(406, POPULATE_EXP_TABLE) Name(407, RESET_SETTLEMENT) Name(408, RESET_PLAYER_ADMIN)                  \
    Name(409, GRANT_INVENTORY_SPACE) Name(410, RESET_DAILY_PLAY_ACTIONS) Name(411, EDIT_DEV_CARD_ADMIN)      \
    Name(412, POPULATE_FACTIONS_TABLE) Name(413, EDIT_BUILDING_ADMIN) Name(414, EDIT_FACTION_ADMIN)          \
    Name(415, POPULATE_QUESTS_TABLE) Name(416, POPULATE_NPCS_TABLE) Name(417, POPULATE_STORE_ITEMS_TABLE)    \
    Name(418, POPULATE_NPC_TRADES_TABLE) Name(419, GRANT_ALL_USABLE_DEV_CARDS)                               \
    Name(420, REMOVE_INVENTORY_ITEMS_ADMIN) Name(421, ADD_SEASON_ADMIN) Name(422, REMOVE_SEASON_ADMIN)       \
    Name(423, EDIT_QUEST_ADMIN) Name(424, ADD_QUEST_ADMIN) Name(425, EDIT_NPC_ADMIN)                         \
    Name(426, ADD_NPC_ADMIN) Name(427, EDIT_NPC_TRADE_ADMIN) Name(428, ADD_NPC_TRADE_ADMIN)                  \
    Name(429, EDIT_STORE_ITEM_ADMIN) Name(430, ADD_STORE_ITEM_ADMIN) Name(431, REMOVE_QUEST_ADMIN)           \
    Name(432, REMOVE_NPC_ADMIN) Name(433, REMOVE_NPC_TRADE_ADMIN) Name(434, REMOVE_STORE_ITEM_ADMIN)         \
    Name(435, POPULATE_LOCALIZATION_TEXTS_TABLE) Name(436, EDIT_LOCALIZATION_TEXT_ADMIN)                     \
    Name(437, ADD_LOCALIZATION_TEXT_ADMIN) Name(438, REMOVE_LOCALIZATION_TEXT_ADMIN)                         \
    Name(439, EDIT_POI_ADMIN) Name(440, EDIT_SEASON_ADMIN) Name(441, SET_PLAYER_NICKNAME_ADMIN)              \
    Name(442, ADD_CARD_ADMIN) Name(443, REMOVE_BUILDING_ADMIN) Name(444, REMOVE_DEV_CARD_ADMIN)              \
    Name(445, ADD_BUILDING_ADMIN) Name(446, REMOVE_ROAD_ADMIN) Name(447, ADD_POST_ADMIN)                     \
    Name(448, REMOVE_POST_ADMIN) Name(449, EDIT_POST_ADMIN) Name(450, GET_CHAT_ADMIN)                        \
    Name(451, GET_DEV_CARDS_ADMIN) Name(452, GET_ALL_SEASONS_ADMIN) Name(453, GET_ALL_BUILDINGS_ADMIN)       \
    Name(454, GET_BUILDING_ADMIN) Name(455, GET_DEV_CARD_ADMIN) Name(456, GET_QUEST_ADMIN)                   \
    Name(457, GET_ALL_QUESTS_ADMIN) Name(458, GET_ALL_FACTIONS_ADMIN) Name(459, GET_FACTION_SCORES_ADMIN)    \
    Name(460, GET_NPC_ADMIN) Name(461, GET_ALL_NPCS_ADMIN) Name(462, GET_NPC_TRADE_ADMIN)                    \
    Name(463, GET_ALL_NPC_TRADES_ADMIN) Name(464, GET_STORE_ITEM_ADMIN) Name(465, GET_ALL_STORE_ITEMS_ADMIN) \
    Name(466, GET_PLAYER_SCORES_ADMIN) Name(467, GET_ALL_POSTS_ADMIN) Name(468, GET_POST_ADMIN)              \
    Name(469, ADD_SYS_MSG_ADMIN) Name(470, GET_MAP_OBJECT_BY_ID_ADMIN)                                       \
    Name(471, GET_ALL_LOCALIZATION_TEXTS_ADMIN) Name(472, GET_LOCALIZATION_TEXT_ADMIN)                       \
    Name(473, JOIN_TEAM_ADMIN) Name(474, GET_PLAYER_ADMIN) Name(475, SET_SETTLEMENT_SCORES_ADMIN)            \
    Name(476, ADD_COMPLETED_BUILDING_ADMIN) Name(477, POPULATE_NPC_EXP_TABLE) Name(479, LIST_MAP)            \
    Name(480, PUBLISH_CHAT_ADMIN) Name(481, ADD_LOOT_ADMIN) Name(482, REMOVE_LOOT_ADMIN)                     \
    Name(483, GET_LOOT_ADMIN) Name(484, GET_ALL_LOOT_ADMIN) Name(485, EDIT_LOOT_ADMIN)                       \
    Name(486, GRANT_TREASURE_MAP_ADMIN) Name(487, GET_ACHIEVEMENT_ADMIN)                                     \
    Name(488, GET_ALL_ACHIEVEMENTS_ADMIN) Name(489, ADD_ACHIEVEMENT_ADMIN)                                   \
    Name(490, REMOVE_ACHIEVEMENT_ADMIN) Name(491, EDIT_ACHIEVEMENT_ADMIN)                                    \
    Name(492, GRANT_LOOT_PACKAGE_ADMIN) Name(493, RESET_ALL_HARVESTED_POI_ADMIN)                             \
    Name(494, ACCEPT_QUEST_ADMIN) Name(495, ADD_MESSAGE_ADMIN) Name(496, REMOVE_MESSAGE_ADMIN)               \
    Name(497, SPEND_CURRENCY) Name(498, SPEND_DEV_CARD) Name(499, GRANT_EXPERIENCE)                          \
    Name(500, GET_MAP_OBJECTS) Name(501, GET_MAP_OBJECTS_BY_TYPE_ADMIN) Name(502, GET_LEVEL_ADMIN)           \
    Name(503, GET_ALL_LEVELS_ADMIN) Name(504, ADD_LEVEL_ADMIN) Name(505, EDIT_LEVEL_ADMIN)                   \
    Name(506, ADJUST_PLAYER_NPC_FRIENDSHIP_XP) Name(507, ADJUST_PLAYER_ACHIEVEMENT_STATUS)                   \
    Name(508, SET_PLAYER_AVATAR_ADMIN) Name(509, GET_ALL_PLAYER_PUNISHMENTS_ADMIN)                           \
    Name(510, CLEAR_ALL_PLAYER_PUNISHMENTS_ADMIN) Name(511, APPLY_PLAYER_PUNISHMENT_ADMIN)                   \
    Name(512, SAMPLE_LOOT_PACK_ADMIN) Name(513, ADD_OR_UPDATE_PRIVATE_GAME_ADMIN)                            \
    Name(514, JOIN_PRIVATE_GAME_ADMIN) Name(515, _REMOVED_REQUEST_CREATE_POI_ADMIN)                          \
    Name(516, _REMOVED_REVIEW_POI_ADMIN) Name(517, _REMOVED_GET_ALL_REQUESTED_POI_ADMIN)                     \
    Name(518, GET_MAP_OBJECTS_ADMIN) Name(519, CREATE_PARK_REGION) Name(520, _REMOVED_MIGRATE_NPC_ADMIN)     \
    Name(521, _REMOVED_MIGRATE_LOOT_ADMIN) Name(522, _REMOVED_MIGRATE_CARD_ADMIN)                            \
    Name(523, _REMOVED_MIGRATE_BUILDING_ADMIN) Name(524, _REMOVED_MIGRATE_QUEST_ADMIN)                       \
    Name(525, _REMOVED_MIGRATE_LEVEL_ADMIN) Name(526, _REMOVED_MIGRATE_STORE_ITEMS_ADMIN)                    \
    Name(527, _REMOVED_MIGRATE_ACHIEVEMENT_ADMIN) Name(528, _REMOVED_MIGRATE_NPC_TRADE_ADMIN)                \
    Name(529, _REMOVED_MIGRATE_NPC_LEVEL_ADMIN) Name(530, BULK_ADD_LOCALIZATION_TEXTS_ADMIN)                 \
    Call(531, GET_NEARBY_CHATS, Rpc, GetNearbyChats)                                                         \
    Name(532, UPDATE_PLAYER_STATS_ADMIN)                                                                     \
    Call(533, PLAYER_OPT_INTO_EMAILS, Rpc, PlayerOptIntoEmails)                                              \
    Call(534, DISCARD_PLAYER_ITEM, Rpc, DiscardPlayerItem)                                                   \
    Name(535, RESET_PLOT_ADMIN) Name(536, ADD_ITEM_ADMIN) Name(537, COMPLETE_QUEST_ADMIN)                    \
    Name(538, CUSTOMIZE_REGION_SEED) Name(539, IMPORT_SETTLEMENT) Name(540, ADD_BUILDING_SET_ADMIN)          \
    Name(541, EDIT_BUILDING_SET_ADMIN) Name(542, REMOVE_BUILDING_SET_ADMIN)                                  \
    Name(543, GET_BUILDING_SET_ADMIN) Name(544, GET_ALL_BUILDING_SETS_ADMIN)                                 \
    Call(545, GET_STRATEGY_MAP_OBJECTS, Rpc, GetStrategyMapObjects, R::SEARCH_AREA_TOO_LARGE)                \
    Name(546, SEND_PLAYER_BUCKET_MESSAGE_ADMIN) Name(547, GET_ALL_PLAYER_BUCKET_MESSAGE_JOBS_ADMIN)          \
    Name(548, SAMPLE_HARVEST_SETTLEMENT_ADMIN) Name(549, SAMPLE_BUILDING_REWARD_ADMIN)                       \
    Name(550, GET_PLAYER_INVENTORY_ADMIN) Name(551, EDIT_PERSONAL_TILES_ADMIN)                               \
    Call(552, GET_SETTLEMENT_CONTRIBUTIONS, Settlement, GetSettlementContributions)                          \
    Name(553, GET_SETTLEMENT_CONTRIBUTIONS_ADMIN) Name(554, GET_FRIENDSHIP_ADMIN)                            \
    Name(555, GET_QUEST_SCORES_ADMIN) Name(556, GET_REGIONS_ADMIN) Name(557, GET_REGION_BY_LOCATION_ADMIN)   \
    Call(558, COLLECT_RESOURCE_SHRUB, Iap, CollectResourceShrub)                                             \
    Call(559, CUSTOMIZE_BANNER, Badge, CustomizeBanner)                                                      \
    Call(560, SET_PREFERRED_RESOURCE, Trading, SetPreferredResource)                                         \
    Name(561, MODIFY_BANNER_ADMIN) Name(562, GRANT_PLAYER_FRIENDSHIP_EXPERIENCE_ADMIN)                       \
    Name(563, GENERATE_SETTLEMENT_CONTRIBUTIONS_ADMIN) Name(564, SET_TRADE_STATUS_ADMIN)                     \
    Name(565, GET_SOCIAL_FRIENDS_ADMIN)                                                                      \
    CallAs(600, JOIN_FABLED_HARVEST, FabledHarvest::Rpc, JoinFabledHarvest, FabledHarvest)                   \
    CallAs(601, GET_OR_UPDATE_FABLED_HARVEST, FabledHarvest::Rpc, GetOrUpdateFabledHarvest, FabledHarvest)   \
    Call(602, COMPLETE_FABLED_HARVEST, FabledHarvest::Rpc, CompleteFabledHarvest, R::ALREADY_REDEEMED)       \
    Name(603, RESET_FABLED_HARVEST_STATUS_ADMIN)                                                             \
    Call(604, GET_FABLED_HARVESTS, FabledHarvest::Rpc, GetFabledHarvests)                                    \
    Name(605, GET_FABLED_HARVESTS_ADMIN) Name(606, GET_ALL_FABLED_HARVESTS_ADMIN)                            \
    Call(607, INVITE_TO_FABLED_HARVEST, FabledHarvest::Rpc, InviteToFabledHarvest)                           \
    CallAs(608, START_FABLED_HARVEST_NOW, FabledHarvest::Rpc, StartFabledHarvestNow, FabledHarvest)          \
    Call(609, SEND_BATCH_FRIEND_INVITE, Chat, SendBatchFriendInvite)                                         \
    Name(610, PRIVATE_MESSAGE_EXPIRY)                                                                        \
    Call(611, GET_PLAYER_NOTIFICATION_SETTINGS, Social, GetPlayerNotificationSettings)                       \
    Name(999, SETTLEMENT_UPDATE)
// clang-format on

namespace Orvex::Rpc {
// Has to stand before the second pass, which refers to Method::name for each row with messages.
// GAME_CALLS goes in as a bare name, and CALL_NAMES supplies the three row macros itself. The
// table puts no commas or semicolons between rows, so those macros must bring their own
// punctuation. Name rows count here as much as the others: GET_ITEMS keeps 12 although no messages
// are tied to it, and the _REMOVED_ rows, such as 515, keep their numbers occupied. A new row
// needs a name that no other row uses, since they all share this one enum.
CALL_NAMES(Method, GAME_CALLS)
}  // namespace Orvex::Rpc
namespace Orvex {
using Rpc::Method;
}

// Builds both type names by pasting suffixes onto Stem: row 5 gives JoinTeamRequestProto and
// JoinTeamResponseProto, both in Orvex::Rpc. Package is not pasted, so it may have several parts,
// as FabledHarvest::Rpc does. Stem cannot be worked out from the call's name:
// UPDATE_PLAYER_POSITION uses UpdatePlayerLocation, and GET_ASSET_URLS uses GetAssetBundles.
// Anything after Stem travels on in order with its commas, so UNCOVER_POI passes two extra items,
// R::SUCCESS_INVENTORY_FULL and R::ALREADY_UNCOVERED. JOIN_TEAM has none and leaves an empty last
// argument.
#define GAME_CALL(number, name, Package, Stem, ...)                                                      \
    CALL_MESSAGES(Method::name, Orvex::Package, Stem##RequestProto, Orvex::Package, Stem##ResponseProto, \
                  __VA_ARGS__)
// Takes a separate stem for the reply, so that several calls can share one: rows 600, 601 and 608
// are all answered by Orvex::FabledHarvest::Rpc::FabledHarvestResponseProto, while each has a
// request of its own. One Package covers both sides, unlike the chat table's CallAs, where each
// side names its package. It takes exactly five arguments and has no variadic tail, so a CallAs
// row here cannot carry extra items such as kAnyResult; adding one would stop the build until this
// macro passes them on.
#define GAME_CALL_AS(number, name, Package, Request, Reply) \
    CALL_MESSAGES(Method::name, Orvex::Package, Request##RequestProto, Orvex::Package, Reply##ResponseProto)
// Second pass over the table. Call rows go through GAME_CALL, CallAs rows through GAME_CALL_AS,
// and Name rows to CALL_NOTHING, so a call such as GET_ITEMS has a Method value but no message
// pair from here. To give it one, turn its row into a Call with package and stem, keeping number
// and name. All rows expand on this single source line, so a misspelled package or stem shows up
// as an error here and not at its row. Both helper macros must be defined above this point and can
// be dropped right after it, because the expansion is then complete.
GAME_CALLS(CALL_NOTHING, GAME_CALL, GAME_CALL_AS)
#undef GAME_CALL
#undef GAME_CALL_AS
