/*
 * Wraps the server calls for buildings, tiles, outposts and roads, one method to a call. Each
 * method that has something to send hands Call a lambda that copies the arguments into the
 * request, and returns the response for the caller to await. Nothing is checked or changed locally
 * on the way, so costs and permissions are not looked at here. The methods for community, personal
 * and solo settlements look alike but differ in what they send: the personal ones carry no poi id.
 * The list of building definitions is the one answer that is read back here.
 */
#include "services/settlements/BuildingApi.h"

#include "protocol/gamemaster/HexBuildingRpc.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "runtime/messages/Entries.h"

namespace Orvex {

// Goes through AllBuildingProtos, which GetBuildingProto reads afterwards.
ResponseTo<Method::GET_ALL_BUILDINGS> BuildingApi::GetAllBuildings() { return AllBuildingProtos.Get(*this); }

const Building::BuildingProto* BuildingApi::GetBuildingProto(std::string_view buildingId) const {
    // Searches the list that is already there and sends nothing, so GetAllBuildings has to be
    // answered first. An empty id gives null without a search.
    return buildingId.empty() ? nullptr : FindById(AllBuildingProtos->buildings(), buildingId);
}

// --- Community settlements

ResponseTo<Method::BUILD_SETTLEMENT_PLOT> BuildingApi::ConstructBuilding(const std::string& poiId,
                                                                         const std::string& cardUid,
                                                                         const HexVertIndexProto& plot,
                                                                         bool isTotem) {
    // The lambda refers to the arguments instead of copying them, so it has to run before this
    // method returns. The same goes for the other lambdas below.
    return Call<Method::BUILD_SETTLEMENT_PLOT>([&](auto& request) {
        request.set_poi_id(poiId);
        request.set_card_uid(cardUid);
        *request.mutable_plot_id() = plot;
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::UPGRADE_BUILDING> BuildingApi::UpgradeBuilding(const std::string& poiId,
                                                                  const HexVertIndexProto& plot,
                                                                  const std::string& cardUid) {
    // Unlike the upgrade of a personal building, this one has no totem flag to send.
    return Call<Method::UPGRADE_BUILDING>([&](auto& request) {
        request.set_poi_id(poiId);
        *request.mutable_plot_id() = plot;
        request.set_card_uid(cardUid);
    });
}

ResponseTo<Method::CONTRIBUTE_TO_BUILDING> BuildingApi::ContributeToBuilding(
    const std::string& poiId, const HexVertIndexProto& plot, std::span<const std::string> cardUids,
    bool isTotem) {
    return Call<Method::CONTRIBUTE_TO_BUILDING>([&](auto& request) {
        request.set_poi_id(poiId);
        *request.mutable_plot_id() = plot;
        // Taken from the same list as the uids, so the two can't disagree: three cards give a
        // contribution of 3. A uid that is listed twice is sent and counted twice.
        request.set_contribution(int32_t(cardUids.size()));
        request.mutable_card_uid()->Add(cardUids.begin(), cardUids.end());
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::CONTRIBUTE_TO_TOWN_HALL> BuildingApi::ContributeToTownHall(
    const std::string& poiId, std::span<const std::string> cardUids, bool isTotem) {
    // There is no plot to name, and the number of cards is not sent apart from the list.
    return Call<Method::CONTRIBUTE_TO_TOWN_HALL>([&](auto& request) {
        request.set_poi_id(poiId);
        request.mutable_card_uid()->Add(cardUids.begin(), cardUids.end());
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::PURCHASE_TILE> BuildingApi::ContributeToTile(const std::string& poiId,
                                                                int32_t contributionAmount,
                                                                const HexFaceIndexProto& tile, bool isTotem) {
    return Call<Method::PURCHASE_TILE>([&](auto& request) {
        request.set_poi_id(poiId);
        *request.mutable_tile_id() = tile;
        // Here an amount is sent instead of cards. It goes out as given, so a zero or negative one
        // is not caught here.
        request.set_contribution(contributionAmount);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::BUILD_OUTPOST> BuildingApi::BuildOutpost(const std::string& poiId,
                                                            const Resource::CurrencyProto& resources,
                                                            bool isTotem) {
    // The resources are copied whole into the request, with no look at what the player owns.
    return Call<Method::BUILD_OUTPOST>([&](auto& request) {
        request.set_poi_id(poiId);
        *request.mutable_resources() = resources;
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::COLLECT_BUILDING_REWARD> BuildingApi::CollectBuildingReward(
    const std::string& poiId, const HexVertIndexProto& plot) {
    // The plot goes into a field named building_index here, not plot_id, though it is the same
    // kind of index.
    return Call<Method::COLLECT_BUILDING_REWARD>([&](auto& request) {
        request.set_poi_id(poiId);
        *request.mutable_building_index() = plot;
    });
}

// --- The personal settlement

ResponseTo<Method::BUILD_PERSONAL_PLOT> BuildingApi::ConstructPersonalBuilding(const std::string& cardUid,
                                                                               const HexVertIndexProto& plot,
                                                                               bool isTotem) {
    // The plot index alone says where to build, as the request names no settlement.
    return Call<Method::BUILD_PERSONAL_PLOT>([&](auto& request) {
        request.set_card_uid(cardUid);
        *request.mutable_plot_id() = plot;
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::UPGRADE_PERSONAL_PLOT> BuildingApi::UpgradePersonalBuilding(const HexVertIndexProto& plot,
                                                                               const std::string& cardUid,
                                                                               bool isTotem) {
    return Call<Method::UPGRADE_PERSONAL_PLOT>([&](auto& request) {
        *request.mutable_plot_id() = plot;
        request.set_card_uid(cardUid);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::UPGRADE_PERSONAL_TOWNHALL> BuildingApi::UpgradePersonalTownHall() {
    // Sends an empty request: there is nothing to choose, so no lambda is needed.
    return Call<Method::UPGRADE_PERSONAL_TOWNHALL>();
}

ResponseTo<Method::CONTRIBUTE_TO_PERSONAL_PLOT> BuildingApi::ContributeToPersonalBuilding(
    const HexVertIndexProto& plot, int32_t contributions, bool isTotem) {
    // Sends how many are contributed but not which cards, unlike the community call, which lists
    // the uids.
    return Call<Method::CONTRIBUTE_TO_PERSONAL_PLOT>([&](auto& request) {
        *request.mutable_plot_id() = plot;
        request.set_contributions(contributions);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::CONTRIBUTE_TO_PERSONAL_TOWNHALL> BuildingApi::ContributeToPersonalTownHall(
    int32_t contributions, bool isTotem) {
    // As for a personal plot, but without an index.
    return Call<Method::CONTRIBUTE_TO_PERSONAL_TOWNHALL>([&](auto& request) {
        request.set_contributions(contributions);
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::PURCHASE_PERSONAL_TILE> BuildingApi::ContributeToPersonalTile(bool isTotem) {
    // Neither the tile nor an amount is sent; the totem flag is all that the request carries.
    return Call<Method::PURCHASE_PERSONAL_TILE>([&](auto& request) { request.set_is_totem(isTotem); });
}

ResponseTo<Method::COLLECT_PERSONAL_PLOT_REWARD> BuildingApi::CollectPersonalBuildingReward(
    const HexVertIndexProto& plot) {
    return Call<Method::COLLECT_PERSONAL_PLOT_REWARD>(
        [&](auto& request) { *request.mutable_building_index() = plot; });
}

ResponseTo<Method::DESTROY_PERSONAL_BUILDING> BuildingApi::DestroyPersonalSettlementBuilding(
    const HexVertIndexProto& plot, bool isTotem) {
    // Whether anything stands on the plot is not looked at before sending.
    return Call<Method::DESTROY_PERSONAL_BUILDING>([&](auto& request) {
        *request.mutable_plot_id() = plot;
        request.set_is_totem(isTotem);
    });
}

// --- Solo settlements

ResponseTo<Method::BUILD_SOLO_PLOT> BuildingApi::ConstructSoloBuilding(const std::string& cardUid,
                                                                       const HexVertIndexProto& plot,
                                                                       bool isTotem) {
    // Names no poi, though contributing to a solo building does. The fields are the same as for a
    // personal building.
    return Call<Method::BUILD_SOLO_PLOT>([&](auto& request) {
        request.set_card_uid(cardUid);
        *request.mutable_plot_id() = plot;
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::CONTRIBUTE_TO_SOLO_BUILDING> BuildingApi::ContributeToSoloBuilding(
    const std::string& poiId, const HexVertIndexProto& plot, std::span<const std::string> cardUids,
    bool isTotem) {
    // No count is set beside the uids, unlike the community call, so the length of the list has to
    // tell it.
    return Call<Method::CONTRIBUTE_TO_SOLO_BUILDING>([&](auto& request) {
        request.set_poi_id(poiId);
        *request.mutable_plot_id() = plot;
        request.mutable_card_uid()->Add(cardUids.begin(), cardUids.end());
        request.set_is_totem(isTotem);
    });
}

// --- Roads

ResponseTo<Method::BUILD_ROAD> BuildingApi::BuildRoad(const std::string& poiId1, const std::string& poiId2) {
    // The two ends are sent in the order given, and equal or empty ids are not caught here.
    return Call<Method::BUILD_ROAD>([&](auto& request) {
        request.set_poi_id1(poiId1);
        request.set_poi_id2(poiId2);
    });
}

ResponseTo<Method::GET_ROAD_COUNTS> BuildingApi::GetRoadCounts(const std::string& poiId,
                                                               const std::string& regionId, bool isGlobal) {
    return Call<Method::GET_ROAD_COUNTS>([&](auto& request) {
        // Just one scope is set, the region before the poi and the poi before the flag. With both
        // ids given, the poi is ignored; isGlobal matters only when both are empty, and is then
        // sent even if false.
        if (!regionId.empty())
            request.set_region_id(regionId);
        else if (!poiId.empty())
            request.set_poi_id(poiId);
        else
            request.set_global(isGlobal);
    });
}

}  // namespace Orvex
