/*
 * Two tables that produce no code by themselves: a user passes the name of a row macro, and the
 * table calls it once for each row. GMT_ENTRIES ties a payload type to the field, and for single
 * templates the id, that it comes from. GMT_SETTINGS builds on that: for one value it names the
 * entry's accessor and the getter to call on its payload, so renaming an accessor in the first
 * table means renaming it in the second. Accessor and getter need not share a name:
 * GoldenSettlementPoiCooldownSeconds reads personal_settlement_cooldown_seconds, while
 * PersonalSettlementPoiCooldownSeconds reads solo_settlement_cooldown_seconds.
 */
#pragma once

// What the game reads of the settings that the server hands out at login.

// In the order in which they are reported missing.
// TEMPLATE: entry, accessor, payload, template id, field
// LIST, gathered from every template that has the field: entry and accessor, package, payload, field
#define GMT_ENTRIES(TEMPLATE, LIST)                                                                        \
    TEMPLATE(Game, GameSettings, GamePropertiesProto, "DEFAULT_GAME_CONFIG", "GameProperties")             \
    TEMPLATE(Cards, CardSettings, CardPropertiesProto, "DEFAULT_CARD_CONFIG", "CardProperties")            \
    TEMPLATE(DailyRecaps, DailyRecapRewardProperties, DailyRecapRewardPropertiesProto,                     \
             "DEFAULT_DAILY_RECAP_REWARD_CONFIG", "DailyRecapRewardsProperties")                           \
    TEMPLATE(Modifiers, ModifierSettings, ModifierPropertiesProto, "DEFAULT_MODIFIER_CONFIG",              \
             "ModifierProperties")                                                                         \
    TEMPLATE(Npcs, NpcProperties, NpcPropertiesProto, "DEFAULT_NPC_CONFIG", "NpcProperties")               \
    TEMPLATE(Parks, ParkProperties, ParkPropertiesProto, "DEFAULT_PARK_CONFIG", "ParkProperties")          \
    TEMPLATE(PrivateGames, PrivateGameSettings, PrivateGamePropertiesProto, "DEFAULT_PRIVATE_GAME_CONFIG", \
             "PrivateGameProperties")                                                                      \
    TEMPLATE(PrivacyPolicies, PrivacyProperties, PrivacyPropertiesProto, "DEFAULT_PRIVACY_CONFIG",         \
             "PrivacyProperties")                                                                          \
    TEMPLATE(Purchases, PurchaseProperties, PurchasePropertiesProto, "DEFAULT_PURCHASE_CONFIG",            \
             "PurchaseProperties")                                                                         \
    TEMPLATE(Roads, RoadProperties, RoadPropertiesProto, "DEFAULT_ROAD_CONFIG", "RoadProperties")          \
    TEMPLATE(Settlements, SettlementSettings, SettlementPropertiesProto, "DEFAULT_SETTLEMENT_CONFIG",      \
             "SettlementProperties")                                                                       \
    TEMPLATE(TreasureMaps, TreasureMapSettings, TreasurePropertiesProto, "DEFAULT_TREASURE_CONFIG",        \
             "TreasureProperties")                                                                         \
    TEMPLATE(PlayerProfile, PlayerProperties, PlayerPropertiesProto, "DEFAULT_PLAYER_PROFILE",             \
             "PlayerProperties")                                                                           \
    TEMPLATE(Season, SeasonProperties, SeasonPropertiesProto, "DEFAULT_SEASON_CONFIG", "SeasonProperties") \
    TEMPLATE(Features, FeatureConfig, FeatureConfigProto, "DEFAULT_FEATURE_CONFIG", "FeatureConfig")       \
    TEMPLATE(StrategyMap, StrategyMapProperties, StrategyMapPropertiesProto,                               \
             "DEFAULT_STRATEGY_MAP_PROPERTIES", "StrategyMapProperties")                                   \
    TEMPLATE(Totem, TotemProperties, TotemPropertiesProto, "DEFAULT_TOTEM_PROPERTIES", "TotemProperties")  \
    LIST(ClientUiUnlocks, Orvex::Gmt, ClientUiUnlockProto, "ClientUiUnlock")                               \
    LIST(Achievements, Orvex::Achievement, AchievementProto, "Achievement")                                \
    LIST(Clothing, Orvex::Gmt, ClothingProto, "Clothing")                                                  \
    LIST(BannerCustomization, Orvex::Badge, BannerCustomizationProto, "BannerCustomization")               \
    TEMPLATE(XpConfig, XpProperties, XPPropertiesProto, "DEFAULT_XP_CONFIG", "XpProperties")               \
    TEMPLATE(FabledHarvest, FabledHarvestProperties, FabledHarvestPropertiesProto,                         \
             "DEFAULT_FABLED_HARVEST_CONFIG", "FabledHarvestProperties")
// Walks only the rows with a fixed template id. ROW takes five arguments, so the first call is
// ROW(Game, GameSettings, GamePropertiesProto, "DEFAULT_GAME_CONFIG", "GameProperties"); the list
// rows go to GMT_NO_ROW and vanish. These rows keep their order among themselves, but XpConfig now
// follows Totem directly, because the four lists between them drop out. Code that depends on the
// order of the whole table, such as reporting what is missing, has to expand GMT_ENTRIES with both
// row macros at once; walking templates and then lists gives another order.
#define GMT_TEMPLATES(ROW) GMT_ENTRIES(ROW, GMT_NO_ROW)
// The counterpart for the lists. ROW takes four arguments here and gets no template id, because a
// list is gathered by its field alone: ROW(Achievements, Orvex::Achievement, AchievementProto,
// "Achievement"). The package has a column of its own since the payload types of the lists live in
// different namespaces: Orvex::Gmt, Orvex::Achievement and Orvex::Badge. A row macro with five
// fixed parameters does not fit, which is why CompletePage in the tests defines its ADD anew
// before it walks the lists.
#define GMT_LISTS(ROW) GMT_ENTRIES(GMT_NO_ROW, ROW)
// Swallows a row. It is variadic because it has to accept the five arguments of a template row as
// well as the four of a list row. It may stand below the macros that name it, since a macro's body
// is expanded where it is used and not where it is defined. The rows of the settings table below
// also come in two lengths: the three dice minigame amounts have a fifth argument, their fallback,
// so a row macro for that table needs a variable tail too. Once the template has arrived its
// getter decides, even if that turns 100 into 0.
#define GMT_NO_ROW(...)

// Single settings: type, accessor, where it stands, and what holds as long as that template is missing
#define GMT_SETTINGS(ROW)                                                                                    \
    ROW(float, CameraToCompassSeconds, GameSettings, camera_to_compass_seconds())                            \
    ROW(int32_t, ResourceCenterPoiCooldownSeconds, GameSettings, resource_center_cooldown_seconds())         \
    ROW(int32_t, SettlementPoiCooldownSeconds, GameSettings, settlement_cooldown_seconds())                  \
    ROW(int32_t, GoldenSettlementPoiCooldownSeconds, GameSettings, personal_settlement_cooldown_seconds())   \
    ROW(int32_t, PersonalSettlementPoiCooldownSeconds, GameSettings, solo_settlement_cooldown_seconds())     \
    ROW(int32_t, DiceMinigameResourceAmount, GameSettings, dice_minigame_resource_amount(), 100)             \
    ROW(int32_t, DiceMinigameRpAmount, GameSettings, dice_minigame_research_amount(), 20)                    \
    ROW(int32_t, DiceMinigameGoldAmount, GameSettings, dice_minigame_gold_amount(), 10)                      \
    ROW(int32_t, MinigameScoreToTokenRation, GameSettings, minigame_points_to_resource_ratio())              \
    ROW(int32_t, MaxDailyHarvests, GameSettings, max_daily_poi_harvests())                                   \
    ROW(const std::string&, TransferableCards, GameSettings, transferable_card_types())                      \
    ROW(const std::string&, VersionNumber, GameSettings, version_number())                                   \
    ROW(int32_t, MaxDailyGold, GameSettings, max_daily_gold())                                               \
    ROW(uint32_t, LocationUpdateSeconds, GameSettings, location_update_seconds())                            \
    ROW(const Gmt::WorldExchangeRates&, WorldExchangeRates, GameSettings, world_exchange_rates())            \
    ROW(int32_t, POIRadiusGrowthRate, GameSettings, poi_radius_growth_rate())                                \
    ROW(int32_t, POIRadius, GameSettings, poi_radius())                                                      \
    ROW(int32_t, ResearchPointPerSalvagedResourceCard, GameSettings,                                         \
        research_point_per_salvaged_resource_card())                                                         \
    ROW(int32_t, MaxCardTransfers, CardSettings, max_card_transfers())                                       \
    ROW(uint32_t, ResearchCardRpCostCommon, CardSettings, common_unlock_rp_cost())                           \
    ROW(uint32_t, ResearchCardRpCostUncommon, CardSettings, uncommon_unlock_rp_cost())                       \
    ROW(uint32_t, ResearchCardRpCostRare, CardSettings, rare_unlock_rp_cost())                               \
    ROW(uint32_t, ResearchCardRpCostEpic, CardSettings, epic_unlock_rp_cost())                               \
    ROW(uint32_t, ResearchCardRpCostLegendary, CardSettings, legendary_unlock_rp_cost())                     \
    ROW(const std::string&, PrivacyPolicyVersion, PrivacyProperties, privacy_policy_version())               \
    ROW(const std::string&, PrivacyPolicyUrl, PrivacyProperties, privacy_policy_url())                       \
    ROW(const std::string&, TermsOfServiceVersion, PrivacyProperties, terms_of_service_version())            \
    ROW(const std::string&, TermsOfServiceUrl, PrivacyProperties, terms_of_service_url())                    \
    ROW(const std::string&, FriendsPrivacyUrl, PrivacyProperties, friends_privacy_url())                     \
    ROW(const std::string&, ChatGuidelinesVersion, PrivacyProperties, chat_terms_of_service_version())       \
    ROW(const std::string&, ChatGuidelinesUrl, PrivacyProperties, chat_guidelines_url())                     \
    ROW(int32_t, MayorBenefitsCooldownReduction, ModifierSettings, mayor_dice_roll_reduction())              \
    ROW(int32_t, CityCouncilDiceCooldownReduction, ModifierSettings, city_dice_roll_reduction())             \
    ROW(int32_t, PrivateGameGoldPerParticipant, PrivateGameSettings, gold_per_participant())                 \
    ROW(int32_t, PrivateGameMaxDays, PrivateGameSettings, max_days())                                        \
    ROW(int32_t, PrivateGameMaxDayThreshold, PrivateGameSettings, max_day_threshold())                       \
    ROW(int32_t, PrivateGameMaxPlayers, PrivateGameSettings, max_players())                                  \
    ROW(int32_t, PrivateGameMinDays, PrivateGameSettings, min_days())                                        \
    ROW(int32_t, PrivateGameMinPlayers, PrivateGameSettings, min_players())                                  \
    ROW(int32_t, PrivateGameParticipantThreshold, PrivateGameSettings, participant_threshold())              \
    ROW(int32_t, PrivateGameWinnersPerNumberOfPlayers, PrivateGameSettings, winners_per_number_of_players()) \
    ROW(int32_t, CapLimitResources, PurchaseProperties, max_resource_space())                                \
    ROW(int32_t, CapLimitCards, PurchaseProperties, max_card_space())                                        \
    ROW(int32_t, CapLimitQuest, PurchaseProperties, max_quest_space())                                       \
    ROW(int32_t, CapLimitBadges, PurchaseProperties, max_badge_space())                                      \
    ROW(int32_t, CapLimitMinigames, PurchaseProperties, max_minigame_card_space())                           \
    ROW(int32_t, CapLimitTotemTokens, PurchaseProperties, max_totem_tokens())                                \
    ROW(int32_t, CapTradeboxes, PurchaseProperties, max_tradeboxes())                                        \
    ROW(uint32_t, MaxRoads, RoadProperties, max_roads())                                                     \
    ROW(uint64_t, RoadDurationSeconds, RoadProperties, road_duration())                                      \
    ROW(uint64_t, LargestRoadVp, RoadProperties, largest_road_vp())                                          \
    ROW(uint64_t, RoadCostPaces, RoadProperties, road_cost_paces())                                          \
    ROW(uint64_t, RoadEarnPaces, RoadProperties, road_earn_paces())                                          \
    ROW(uint64_t, CooldownPerRoad, RoadProperties, cooldown_reduction_per_road())                            \
    ROW(const std::string&, PersonalTilesGoldCost, SettlementSettings, personal_tile_gold_costs())           \
    ROW(const std::string&, PersonalTileUnlockLevels, SettlementSettings, personal_tile_unlock_levels())     \
    ROW(uint32_t, SettlementHarvestAllRequiredLevel, SettlementSettings, harvest_dice_all_level())           \
    ROW(int32_t, InitialExchangeRate, SettlementSettings, initial_exchange_rate())                           \
    ROW(int32_t, SoloInitialExchangeRate, SettlementSettings, solo_initial_exchange_rate())                  \
    ROW(uint32_t, SettlementGoldTargetReward, SettlementSettings, gold_target_reward())                      \
    ROW(int32_t, SettlementActivityDuration, SettlementSettings, settlement_activity_duration())             \
    ROW(int64_t, MapExpirationSeconds, TreasureMapSettings, map_expire_seconds())                            \
    ROW(const Gmt::SeasonEndSettings&, SeasonEndSettings, SeasonProperties, season_end())                    \
    ROW(int32_t, MinVpForSeasonalEp, SeasonProperties, season_end().min_player_vp_for_ep())                  \
    ROW(int32_t, TotemMoveCost, TotemProperties, totem_currency_move_cost())                                 \
    ROW(int32_t, TotemResourceCenterCost, TotemProperties, totem_currency_rc_cost())                         \
    ROW(int32_t, TotemSettlementAccessCost, TotemProperties, totem_currency_settlement_cost())               \
    ROW(uint32_t, PerPlayerTradeXp, XpProperties, per_player_trade_xp())
