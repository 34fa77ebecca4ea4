/*
 * Sets up a player's solo or personal settlement when its card is played. Place plays the card and
 * finds or creates the record, the handler renews its time, and Found furnishes the town unless
 * that was done before. Playing the card again changes the position and the time but keeps an
 * initialized town as it is.
 */
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "standins/server/Actions.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using Building::BuildingProto;

// The card of a settlement founds it, or moves it once it stands.
template <class Record>
Record* Place(Player& player, const auto& request, const std::string& cardId) {
    // Gives null for a missing or different card and for players without a faction. A new id is
    // drawn only when the player owns no such record yet, which keeps it to one settlement of each
    // kind.
    const auto card = player.PlayCard(request.card_uid());
    if (!card || card->id() != cardId || !player.Account.player().faction()) return nullptr;
    Record* place = player.Own<Record>();
    if (!place) place = &player.Change<Record>(player.World.NewId());
    place->set_lat_degrees(request.lat_degrees());
    place->set_lon_degrees(request.lon_degrees());
    return place;
}

// Stops at once for an initialized town; otherwise moving it would put the town hall back to level
// 1.
template <class Town>
void Found(Player& player, Town& town, int exchangeRate) {
    if (town.initialized()) return;
    const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
    const auto* centre = player.World.Rule<BuildingProto>(Known::Buildings.TownCenter);
    town.mutable_town_hall()->set_building_id(Known::Buildings.TownCenter);
    town.mutable_town_hall()->set_level(1);
    // Without a rule for the town centre, one contribution is required.
    town.mutable_town_hall()->set_required_contributions(centre ? centre->upgrade_cost().amount() : 1);
    LayOutBoard(town, rules);
    // Only this type has a region and exchange rates. For a personal settlement the branch isn't
    // compiled, so the rate passed in has no effect.
    if constexpr (std::is_same_v<Town, Rpc::SettlementProto>) {
        town.set_region_id(player.Stats().region_id());
        for (const int faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
            auto& rates = (*town.mutable_exchange_rates())[faction];
            // Both ends are included, so each faction gets the same starting rate for every type
            // from GRAIN to ORE.
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                SetRate(rates, Resource::ResourceType(type), exchangeRate);
        }
    }
}

}  // namespace

Actions FoundingRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::PLACE_SOLO_SETTLEMENT>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* solo = Place<Rpc::SoloSettlementProto>(player, request, rules.solo_settlement_card_name());
            if (!solo) return reply.INVALID_CARD;
            // A time of 0 means the record is new. This must be asked before the time is set
            // below, so that moving a settlement doesn't count as building one.
            if (!solo->creation_time()) player.Did<Quest::BuildSoloSettlementsObjective>();
            solo->set_creation_time(player.World.Seconds());
            solo->set_is_valid(request.is_valid());
            Found(player, *solo->mutable_settlement(), rules.solo_initial_exchange_rate());
            *reply.mutable_solo_settlement() = *solo;
            return reply.SUCCESS;
        }),
        On<Method::PLACE_PERSONAL_SETTLEMENT>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* golden = Place<Rpc::PersonalSettlementProto>(player, request, rules.hometown_card_name());
            if (!golden) return reply.INVALID_CARD;
            if (!golden->timestamp()) player.Did<Quest::BuildPersonalSettlementsObjective>();
            golden->set_timestamp(player.World.Seconds());
            // Here the record itself is the town, whereas a solo settlement holds its town in a
            // field. The 0 only fills the parameter.
            Found(player, *golden, 0);
            *reply.mutable_personal_settlement() = *golden;
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
