/*
 * Turns what the player collects or wins into calls to the game server. A method fills in its
 * request and hands back the response; none of them changes the holdings or shows rewards, which
 * is left to the caller. The calls differ mainly in their parameters: which refusals go without
 * the usual error message, whether a call is repeated, and how long it may take. The lambdas
 * capture arguments by reference, so they are good only while the method runs. Apart from the loot
 * packages nothing is kept between calls.
 */
#include "services/inventory/HarvestApi.h"

#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/TreasureMapActions.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/messages/Entries.h"
#include "services/minigames/FabledHarvest.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

// Goes through the same LootPackages that FindLootPackage searches, so an answer fetched here is
// what is found there.
ResponseTo<Method::GET_ALL_LOOT> HarvestApi::GetAllLootPackages() { return LootPackages.Get(*this); }

const Loot::LootPackageProto* HarvestApi::FindLootPackage(std::string_view id) const {
    // Makes no call of its own: until GetAllLootPackages has brought an answer, no id can be
    // found. What is returned belongs to the list that was searched, so look it up again rather
    // than keep it.
    return FindById(LootPackages->packages(), id);
}

// --- Places

ResponseTo<Method::UNCOVER_POI> HarvestApi::UncoverPoi(const std::string& poiId, bool isTotem) {
    return Call<Method::UNCOVER_POI>([&](auto& request) {
        request.set_poi_id(poiId);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::HARVEST_SETTLEMENT> HarvestApi::ResourcesFromSettlement(const std::string& poiId,
                                                                           int32_t diceResult, bool hitGold,
                                                                           bool isTotem) {
    // The dice have fallen before this call: their result goes along in the request instead of
    // coming back in the reply.
    return Call<Method::HARVEST_SETTLEMENT>([&](auto& request) {
        request.set_poi_id(poiId);
        request.set_dice_result(diceResult);
        request.set_hit_gold(hitGold);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::HARVEST_PERSONAL_SETTLEMENT> HarvestApi::ResourcesFromPersonalSettlement(
    int32_t diceResult, bool hitGold, bool isTotem) {
    // Recorded before the call goes out, so a throw counts even if the server refuses it or the
    // answer is lost. The telemetry is optional and may be null.
    if (_telemetry) _telemetry->RecordLevel<GoldenSettlementDiceRolledTelemetryProto>();
    return Call<Method::HARVEST_PERSONAL_SETTLEMENT>([&](auto& request) {
        request.set_dice_result(diceResult);
        request.set_hit_gold(hitGold);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::HARVEST_SOLO_SETTLEMENT> HarvestApi::ResourcesFromSoloSettlement(int32_t diceResult,
                                                                                    bool hitGold,
                                                                                    bool isTotem) {
    // The events are named differently from the methods: this one records the Personal event,
    // while ResourcesFromPersonalSettlement records the Golden one. Keep that in mind when
    // matching counts with calls.
    if (_telemetry) _telemetry->RecordLevel<PersonalSettlementDiceRolledTelemetryProto>();
    return Call<Method::HARVEST_SOLO_SETTLEMENT>([&](auto& request) {
        request.set_dice_result(diceResult);
        request.set_hit_gold(hitGold);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::HARVEST_RESOURCE_CENTER> HarvestApi::ResourcesFromResourceCenter(const std::string& poiId,
                                                                                    bool forDevCard,
                                                                                    bool isTotem) {
    // Sent once and not repeated. An answer can get lost after the server has acted, and sending
    // it again would ask for a second harvest.
    return Call<Method::HARVEST_RESOURCE_CENTER>(
        [&](auto& request) {
            request.set_poi_id(poiId);
            request.set_dev_card(forDevCard);
            request.set_is_totem(isTotem);
        },
        {.RetryDelayMs = RpcManager::NoRetry});
}

ResponseTo<Method::GRANT_PARK_REWARDS> HarvestApi::GrantParkRewards(std::span<const std::string> regionIds,
                                                                    std::span<const int64_t> tileIds,
                                                                    const Inventory::RewardsProto& rewards) {
    return Call<Method::GRANT_PARK_REWARDS>(
        [&](auto& request) {
            // Appends copies of the whole range; an empty one leaves the field empty.
            request.mutable_region_ids()->Add(regionIds.begin(), regionIds.end());
            request.mutable_tile_ids()->Add(tileIds.begin(), tileIds.end());
            *request.mutable_rewards() = rewards;
        },
        {.IgnoreErrorMessage = kAnyRefusal});  // nobody stops walking for it
}

ResponseTo<Method::GRANT_PERSONAL_PARK_PLAY_REWARDS> HarvestApi::GrantPersonalParkRewards(
    std::span<const std::string> tileIds, const Inventory::RewardsProto& rewards) {
    // Unlike in GrantParkRewards the tiles are named by text, and there are no regions. The two
    // kinds of id are not interchangeable.
    return Call<Method::GRANT_PERSONAL_PARK_PLAY_REWARDS>(
        [&](auto& request) {
            request.mutable_tile_ids()->Add(tileIds.begin(), tileIds.end());
            *request.mutable_rewards() = rewards;
        },
        {.IgnoreErrorMessage = kAnyRefusal});
}

// --- Finds

ResponseTo<Method::REVEAL_MAP_OBJECT> HarvestApi::RevealMapObject(const std::string& id,
                                                                  const Coordinates::Point& point) {
    using Reply = Iap::RevealMapObjectResponseProto;
    // Only FORBIDDEN is kept quiet; any other refusal is still reported in the usual way.
    return Call<Method::REVEAL_MAP_OBJECT>(
        [&](auto& request) {
            request.set_id(id);
            *request.mutable_location() = point;
        },
        {.IgnoreErrorMessage = Expected(Reply::FORBIDDEN)});  // gone: that shows on the map
}

ResponseTo<Method::COLLECT_RESEARCH_SCROLL> HarvestApi::CollectResearchScroll(Rarity::Rarity scrollType) {
    // The request names a rarity and no particular scroll, so the server has to know from the
    // reveal before it which one is meant. INVALID_SCROLL is left to the caller.
    return Call<Method::COLLECT_RESEARCH_SCROLL>(
        [&](auto& request) { request.set_rarity(scrollType); },
        {.IgnoreErrorMessage = Expected(Iap::CollectResearchScrollResponseProto::INVALID_SCROLL)});
}

ResponseTo<Method::COLLECT_RESOURCE_SHRUB> HarvestApi::CollectResourceShrub(
    Gmt::ShrubType shrubType, const Coordinates::Point& location, const std::string& lootpackId,
    bool isTotem) {
    using Reply = Iap::CollectResourceShrubResponseProto;
    // The shrub is described by its kind and place, as there is no id of its own in the request.
    // FORBIDDEN is an answer to reckon with here as in RevealMapObject.
    return Call<Method::COLLECT_RESOURCE_SHRUB>(
        [&](auto& request) {
            request.set_shrub_type(shrubType);
            *request.mutable_shrub_location() = location;
            request.set_lootpack_id(lootpackId);
            request.set_is_totem(isTotem);
        },
        {.IgnoreErrorMessage = Expected(Reply::FORBIDDEN)});
}

ResponseTo<Method::COLLECT_CARD> HarvestApi::CollectDevCard(const Coordinates::Point& point) {
    // The place alone tells which card is meant, so pass the point of the find and not that of the
    // player.
    return Call<Method::COLLECT_CARD>(
        [&](auto& request) { *request.mutable_card_location() = point; },
        {.IgnoreErrorMessage = Expected(Iap::CollectCardResponseProto::CARD_NOT_FOUND)});
}

ResponseTo<Method::COLLECT_TREASURE_MAP> HarvestApi::CollectTreasureMap() {
    // There is nothing to fill in, so the parameters are the only argument. Finding no place for a
    // map is an ordinary outcome, and the caller has to deal with it.
    return Call<Method::COLLECT_TREASURE_MAP>(
        {.IgnoreErrorMessage = Expected(Iap::CollectTreasureMapResponseProto::NO_POI_FOUND)});
}

ResponseTo<Method::INIT_TREASURE_MAP> HarvestApi::InitTreasureMap(const std::string& cardUid) {
    // This call alone sets its own time limit, 30 seconds. Deals::KnowHoldings goes by
    // RpcManager::DefaultTimeoutMs and doesn't know of it.
    return Call<Method::INIT_TREASURE_MAP>([&](auto& request) { request.set_card_uid(cardUid); },
                                           {.TimeoutMs = 30000});
}

ResponseTo<Method::REVEAL_TREASURE_MAP> HarvestApi::RevealTreasureMap(const std::string& cardUid,
                                                                      int32_t pieceIndex) {
    // Goes by the uid of the card, as InitTreasureMap does, whereas RedeemTreasureMap goes by the
    // id of the place.
    return Call<Method::REVEAL_TREASURE_MAP>([&](auto& request) {
        request.set_card_uid(cardUid);
        request.set_piece_index(pieceIndex);
    });
}

ResponseTo<Method::REDEEM_TREASURE_MAP> HarvestApi::RedeemTreasureMap(const std::string& poiId) {
    return Call<Method::REDEEM_TREASURE_MAP>([&](auto& request) { request.set_poi_id(poiId); });
}

// --- Games

ResponseTo<Method::DAILY_DICE_CHECK> HarvestApi::CheckDailyDiceStatus() {
    return Call<Method::DAILY_DICE_CHECK>();
}

ResponseTo<Method::DAILY_DICE_TOSS> HarvestApi::SubmitDailyDiceRoll(
    std::span<const Iap::DailyDiceValueProto> results, const Iap::SpecialDiceRollProto* special) {
    const auto fill = [&](auto& request) {
        request.mutable_dice_values()->Add(results.begin(), results.end());
        // Without a special throw the field stays unset, which the receiver can tell from a
        // special throw with empty values.
        if (special) *request.mutable_special_value() = *special;
    };
    return Call<Method::DAILY_DICE_TOSS>(fill, {.IgnoreErrorMessage = kAnyRefusal});  // the game tells
}

ResponseTo<Method::DICE_TOSS_MINIGAME> HarvestApi::CollectDiceTossMiniGameResult(
    const std::string& cardUid, std::span<const Iap::DiceTossMinigameRollProto> diceRolls) {
    return Call<Method::DICE_TOSS_MINIGAME>([&](auto& request) {
        request.set_card_uid(cardUid);
        // The throws keep the order of the span.
        request.mutable_rolls()->Add(diceRolls.begin(), diceRolls.end());
    });
}

ResponseTo<Method::REPORT_RESOURCE_MINIGAME> HarvestApi::ReportResourceMinigame(const std::string& cardUid,
                                                                                int64_t timestamp,
                                                                                int32_t duration,
                                                                                int32_t tokens, uint32_t gold,
                                                                                int32_t combo) {
    return Call<Method::REPORT_RESOURCE_MINIGAME>([&](auto& request) {
        request.set_card_uid(cardUid);
        request.set_timestamp(timestamp);
        request.set_duration(duration);
        // The server is told a score, not tokens: at a ratio of 10, 12 tokens are sent as 120.
        // Gold and combo go out as they are, so a caller must not scale the tokens beforehand.
        request.set_score(tokens * _gameMaster->MinigameScoreToTokenRation());
        request.set_gold(gold);
        request.set_combo(combo);
    });
}

// --- Fabled Harvest

ResponseTo<Method::JOIN_FABLED_HARVEST> HarvestApi::JoinFabledHarvest(const std::string& gameId,
                                                                      bool isTotem) {
    return Call<Method::JOIN_FABLED_HARVEST>([&](auto& request) {
        request.set_game_id(gameId);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::GET_OR_UPDATE_FABLED_HARVEST> HarvestApi::GetOrUpdateFabledHarvest(
    const std::string& gameId, std::span<const FabledHarvest::FabledHarvestDiceRollProto> diceRolls,
    bool isFinished, bool isReady) {
    // Dice that have arrived must not come twice: whoever throws them asks what has been counted.
    ProcessActionParams params{.RetryDelayMs = RpcManager::NoRetry};
    // In the trial game INVALID_HARVEST is an answer to expect. In any other game it is still
    // reported, so the exception must not be widened to all of them.
    if (gameId == FabledHarvest::kTrialGame)
        params.IgnoreErrorMessage = Expected(FabledHarvest::Rpc::FabledHarvestResponseProto::INVALID_HARVEST);
    return Call<Method::GET_OR_UPDATE_FABLED_HARVEST>(
        [&](auto& request) {
            request.set_game_id(gameId);
            request.mutable_dice_rolls()->Add(diceRolls.begin(), diceRolls.end());
            request.set_is_finished(isFinished);
            // No dice and not finished gives true. Two dice give false, and so does an empty list
            // with isFinished set, since the end of the game has to be recorded even if nothing
            // was thrown. isReady has no part in it.
            request.set_get_only(diceRolls.empty() && !isFinished);
            // The lambda is generic and has no name for the type of the request, so the values are
            // reached through the object. Not being ready is sent as a value of its own, not left
            // unset.
            request.set_is_ready(isReady ? request.READY : request.NOT_READY);
        },
        params);
}

ResponseTo<Method::START_FABLED_HARVEST_NOW> HarvestApi::StartFabledHarvestNow(const std::string& gameId) {
    // CANNOT_START_NOW goes without the usual message, so the caller has to look at the status to
    // learn that the game hasn't begun.
    return Call<Method::START_FABLED_HARVEST_NOW>(
        [&](auto& request) { request.set_game_id(gameId); },
        {.IgnoreErrorMessage = Expected(FabledHarvest::Rpc::FabledHarvestResponseProto::CANNOT_START_NOW)});
}

ResponseTo<Method::COMPLETE_FABLED_HARVEST> HarvestApi::CompleteFabledHarvest(const std::string& gameId) {
    // A call of its own, separate from the isFinished that GetOrUpdateFabledHarvest sends along
    // with the last dice. Its refusals are reported as usual.
    return Call<Method::COMPLETE_FABLED_HARVEST>([&](auto& request) { request.set_game_id(gameId); });
}

ResponseTo<Method::GET_FABLED_HARVESTS> HarvestApi::GetFabledHarvestEvents(
    std::span<const std::string> gameIds) {
    // All the games go into one request, so asking repeatedly costs one call each time, however
    // many are watched.
    return Call<Method::GET_FABLED_HARVESTS>(
        [&](auto& request) { request.mutable_game_ids()->Add(gameIds.begin(), gameIds.end()); },
        {.IgnoreErrorMessage = kAnyRefusal});  // it is asked again and again
}

}  // namespace Orvex
