/*
 * Offers the server calls by which a player gathers things from places, picks up finds and reports
 * the results of games. The methods return a response that can be awaited, and Deals can carry
 * such a call through: it reads the holdings afterwards and settles what happened if the answer
 * got lost. Finds on the map are revealed first and collected second. Several calls keep refusals
 * quiet, so a caller has to check the response and not count on the player having seen a message.
 */
#pragma once

#include <span>

#include "protocol/Forward.h"
#include "rpc/CachedCall.h"
#include "rpc/calls/Game.h"

namespace Orvex {

// Declaring these is enough for the Inject members; the source file includes the full types where
// it uses them.
class GameMasterTemplateUpdate;
class OrvexTelemetry;

// What the player collects on the map and wins in games. Who calls shows the rewards of the reply and asks
// for the inventory anew. isTotem: the player is elsewhere and acts through a totem.
class HarvestApi : public BasePlatformApi {
public:
    ResponseTo<Method::GET_ALL_LOOT> GetAllLootPackages();
    // Public, so that others can use the held reply directly. FindLootPackage depends on it having
    // been fetched.
    CachedCall<Method::GET_ALL_LOOT> LootPackages;
    // Null when there is none.
    const Loot::LootPackageProto* FindLootPackage(std::string_view id) const;

    // --- Places
    ResponseTo<Method::UNCOVER_POI> UncoverPoi(const std::string& poiId, bool isTotem);
    // The caller throws the dice and passes what came up.
    ResponseTo<Method::HARVEST_SETTLEMENT> ResourcesFromSettlement(const std::string& poiId,
                                                                   int32_t diceResult, bool hitGold,
                                                                   bool isTotem);
    // Takes no id, unlike ResourcesFromSettlement: the request doesn't name a place. The same goes
    // for ResourcesFromSoloSettlement.
    ResponseTo<Method::HARVEST_PERSONAL_SETTLEMENT> ResourcesFromPersonalSettlement(int32_t diceResult,
                                                                                    bool hitGold,
                                                                                    bool isTotem);
    ResponseTo<Method::HARVEST_SOLO_SETTLEMENT> ResourcesFromSoloSettlement(int32_t diceResult, bool hitGold,
                                                                            bool isTotem);
    // Isn't repeated by itself. If the answer is lost, find out from the holdings whether it was
    // done before calling again.
    ResponseTo<Method::HARVEST_RESOURCE_CENTER> ResourcesFromResourceCenter(const std::string& poiId,
                                                                            bool forDevCard, bool isTotem);
    // Any refusal is silent, as in GrantPersonalParkRewards, so only the response tells that
    // nothing was granted.
    ResponseTo<Method::GRANT_PARK_REWARDS> GrantParkRewards(std::span<const std::string> regionIds,
                                                            std::span<const int64_t> tileIds,
                                                            const Inventory::RewardsProto& rewards);
    ResponseTo<Method::GRANT_PERSONAL_PARK_PLAY_REWARDS> GrantPersonalParkRewards(
        std::span<const std::string> tileIds, const Inventory::RewardsProto& rewards);

    // --- Finds. The server takes the one revealed last.
    ResponseTo<Method::REVEAL_MAP_OBJECT> RevealMapObject(const std::string& id,
                                                          const Coordinates::Point& point);
    // Call it after RevealMapObject for the same scroll, as only the rarity is passed on.
    ResponseTo<Method::COLLECT_RESEARCH_SCROLL> CollectResearchScroll(Rarity::Rarity scrollType);
    ResponseTo<Method::COLLECT_RESOURCE_SHRUB> CollectResourceShrub(Gmt::ShrubType shrubType,
                                                                    const Coordinates::Point& location,
                                                                    const std::string& lootpackId,
                                                                    bool isTotem);
    ResponseTo<Method::COLLECT_CARD> CollectDevCard(const Coordinates::Point& point);
    ResponseTo<Method::COLLECT_TREASURE_MAP> CollectTreasureMap();
    // May take up to 30 seconds, so the screen needs something to show meanwhile.
    ResponseTo<Method::INIT_TREASURE_MAP> InitTreasureMap(const std::string& cardUid);
    ResponseTo<Method::REVEAL_TREASURE_MAP> RevealTreasureMap(const std::string& cardUid, int32_t pieceIndex);
    ResponseTo<Method::REDEEM_TREASURE_MAP> RedeemTreasureMap(const std::string& poiId);

    // --- Games
    ResponseTo<Method::DAILY_DICE_CHECK> CheckDailyDiceStatus();
    // special may be null when there was no special throw. Refusals are not reported here: the
    // game that calls has to show them.
    ResponseTo<Method::DAILY_DICE_TOSS> SubmitDailyDiceRoll(std::span<const Iap::DailyDiceValueProto> results,
                                                            const Iap::SpecialDiceRollProto* special);
    ResponseTo<Method::DICE_TOSS_MINIGAME> CollectDiceTossMiniGameResult(
        const std::string& cardUid, std::span<const Iap::DiceTossMinigameRollProto> diceRolls);
    // tokens is the plain count from the game; it is turned into a score on the way out.
    ResponseTo<Method::REPORT_RESOURCE_MINIGAME> ReportResourceMinigame(const std::string& cardUid,
                                                                        int64_t timestamp, int32_t duration,
                                                                        int32_t tokens, uint32_t gold,
                                                                        int32_t combo);

    // --- Fabled Harvest
    ResponseTo<Method::JOIN_FABLED_HARVEST> JoinFabledHarvest(const std::string& gameId, bool isTotem);
    // Without dice, and as long as the player isn't finished, this only asks.
    ResponseTo<Method::GET_OR_UPDATE_FABLED_HARVEST> GetOrUpdateFabledHarvest(
        const std::string& gameId, std::span<const FabledHarvest::FabledHarvestDiceRollProto> diceRolls,
        bool isFinished, bool isReady);
    // May be refused with CANNOT_START_NOW, without a message to the player.
    ResponseTo<Method::START_FABLED_HARVEST_NOW> StartFabledHarvestNow(const std::string& gameId);
    ResponseTo<Method::COMPLETE_FABLED_HARVEST> CompleteFabledHarvest(const std::string& gameId);
    // Any refusal is silent, which suits asking at intervals.
    ResponseTo<Method::GET_FABLED_HARVESTS> GetFabledHarvestEvents(std::span<const std::string> gameIds);

private:
    // Used without a check when a minigame is reported, so it has to be there, unlike the
    // telemetry.
    Inject<GameMasterTemplateUpdate> _gameMaster;
    // May be missing: test it before each use, as the two methods that record a throw do.
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
};

}  // namespace Orvex
