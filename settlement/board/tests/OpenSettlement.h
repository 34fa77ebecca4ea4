/*
 * Gives tests a SettlementModel filled from a small record, without a server or a map. A fixture
 * derives from it, calls Open for a town hall level and a radius of bought tiles, and then changes
 * the model through Store or Replace.
 */
#pragma once

#include "engine/core/FrameLoop.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/player/IPlayer.h"
#include "settlement/board/BoardRules.h"

namespace Orvex {

// A faction's settlement without a world around it, as a red player sees it.
struct OpenSettlement {
    struct RedPlayer : IPlayerApi {
        FactionColor PlayerFaction() const override { return Faction::RED; }
    };

    static Rpc::HexTileProto Tile(const HexFaceIndex& face, bool purchased, int level = 0) {
        Rpc::HexTileProto tile;
        *tile.mutable_index() = ToProto(face);
        tile.set_purchased(purchased);
        tile.set_level(level);
        // The faction follows from the coordinates, so a test can't put a tile into the wrong
        // sector by accident.
        tile.set_faction(HexGrid::CubeIndexToFaction(face));
        return tile;
    }
    // Appends an entry without looking for an earlier one of the same key, which lets a test send
    // one tile twice.
    static void Add(auto& record, const Rpc::HexTileProto& tile) {
        auto& entry = *record.add_tiles();
        entry.set_key(ToText(HexFaceIndex(tile.index())));
        *entry.mutable_value() = tile;
    }
    // All tiles up to a radius are bought.
    void Open(int townHall, int bought) {
        Rpc::StaticMapEntity place;
        auto& town = *place.mutable_settlement_info();
        town.mutable_town_hall()->set_level(townHall);
        // The middle counts as bought too: a radius of 1 gives 7 tiles.
        for (const HexFaceIndex& face : OrvexMath::TilesInRange({}, bought)) Add(town, Tile(face, true));
        model.Replace("town", place);
    }

    FrameLoop loop;
    Container scope{loop};
    RedPlayer player;
    // The comma puts the player into the scope before the model is asked for. Loop, scope and
    // player must stay declared above, since members are initialised in that order.
    SettlementModel& model{
        (scope.Instance<RedPlayer, IPlayerApi>(player), scope.GetOrAdd<SettlementModel>())};
};

}  // namespace Orvex
