#pragma once

#include <span>

#include "protocol/Forward.h"
#include "rpc/CachedCall.h"
#include "rpc/calls/Game.h"

namespace Orvex {

using Coordinates::HexFaceIndexProto;
using Coordinates::HexVertIndexProto;

// Builds, upgrades and harvests in settlements, and connects them by roads. A settlement that a faction
// shares is named by its place; the player's own one, the personal one, needs no name. Plots are corners of
// the board, tiles its faces. isTotem: the player is elsewhere and acts through a totem.
class BuildingApi : public BasePlatformApi {
public:
    ResponseTo<Method::GET_ALL_BUILDINGS> GetAllBuildings();
    CachedCall<Method::GET_ALL_BUILDINGS> AllBuildingProtos;
    // Null when there is none.
    const Building::BuildingProto* GetBuildingProto(std::string_view buildingId) const;

    // --- Community settlements
    ResponseTo<Method::BUILD_SETTLEMENT_PLOT> ConstructBuilding(const std::string& poiId,
                                                                const std::string& cardUid,
                                                                const HexVertIndexProto& plot, bool isTotem);
    ResponseTo<Method::UPGRADE_BUILDING> UpgradeBuilding(const std::string& poiId,
                                                         const HexVertIndexProto& plot,
                                                         const std::string& cardUid);
    ResponseTo<Method::CONTRIBUTE_TO_BUILDING> ContributeToBuilding(const std::string& poiId,
                                                                    const HexVertIndexProto& plot,
                                                                    std::span<const std::string> cardUids,
                                                                    bool isTotem);
    ResponseTo<Method::CONTRIBUTE_TO_TOWN_HALL> ContributeToTownHall(const std::string& poiId,
                                                                     std::span<const std::string> cardUids,
                                                                     bool isTotem);
    ResponseTo<Method::PURCHASE_TILE> ContributeToTile(const std::string& poiId, int32_t contributionAmount,
                                                       const HexFaceIndexProto& tile, bool isTotem);
    // A faction's banner there, for the resources.
    ResponseTo<Method::BUILD_OUTPOST> BuildOutpost(const std::string& poiId,
                                                   const Resource::CurrencyProto& resources, bool isTotem);
    ResponseTo<Method::COLLECT_BUILDING_REWARD> CollectBuildingReward(const std::string& poiId,
                                                                      const HexVertIndexProto& plot);

    // --- The personal settlement
    ResponseTo<Method::BUILD_PERSONAL_PLOT> ConstructPersonalBuilding(const std::string& cardUid,
                                                                      const HexVertIndexProto& plot,
                                                                      bool isTotem);
    ResponseTo<Method::UPGRADE_PERSONAL_PLOT> UpgradePersonalBuilding(const HexVertIndexProto& plot,
                                                                      const std::string& cardUid,
                                                                      bool isTotem);
    ResponseTo<Method::UPGRADE_PERSONAL_TOWNHALL> UpgradePersonalTownHall();
    ResponseTo<Method::CONTRIBUTE_TO_PERSONAL_PLOT> ContributeToPersonalBuilding(
        const HexVertIndexProto& plot, int32_t contributions, bool isTotem);
    ResponseTo<Method::CONTRIBUTE_TO_PERSONAL_TOWNHALL> ContributeToPersonalTownHall(int32_t contributions,
                                                                                     bool isTotem);
    // The next one that is free.
    ResponseTo<Method::PURCHASE_PERSONAL_TILE> ContributeToPersonalTile(bool isTotem);
    ResponseTo<Method::COLLECT_PERSONAL_PLOT_REWARD> CollectPersonalBuildingReward(
        const HexVertIndexProto& plot);
    ResponseTo<Method::DESTROY_PERSONAL_BUILDING> DestroyPersonalSettlementBuilding(
        const HexVertIndexProto& plot, bool isTotem);

    // --- Solo settlements
    ResponseTo<Method::BUILD_SOLO_PLOT> ConstructSoloBuilding(const std::string& cardUid,
                                                              const HexVertIndexProto& plot, bool isTotem);
    ResponseTo<Method::CONTRIBUTE_TO_SOLO_BUILDING> ContributeToSoloBuilding(
        const std::string& poiId, const HexVertIndexProto& plot, std::span<const std::string> cardUids,
        bool isTotem);

    // --- Roads
    ResponseTo<Method::BUILD_ROAD> BuildRoad(const std::string& poiId1, const std::string& poiId2);
    // Of a region, else of a settlement, else of the world.
    ResponseTo<Method::GET_ROAD_COUNTS> GetRoadCounts(const std::string& poiId, const std::string& regionId,
                                                      bool isGlobal);
};

}  // namespace Orvex
