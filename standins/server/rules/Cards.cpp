#include "protocol/inventory/CardActions.pb.h"
#include "rpc/gamemaster/ValueList.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Inventory;

static int SalvageValue(const Gmt::CardPropertiesProto& rules, Rarity::Rarity rarity) {
    const int values[] = {rules.common_salvage_rp_value(), rules.uncommon_salvage_rp_value(),
                          rules.rare_salvage_rp_value(), rules.epic_salvage_rp_value(),
                          rules.legendary_salvage_rp_value()};
    return values[std::clamp<int>(rarity, 0, 4)];
}

Actions CardRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::BUY_CARD>([](Player& player, const auto& request, auto& reply) {
            const auto* card = player.World.Rule<Card::CardProto>(request.card_id());
            if (!card || !player.Pay(card->cost().resource_bundle())) return reply.FORBIDDEN;
            player.GiveCard(card->id());
            return reply.SUCCESS;
        }),

        On<Method::CRAFT_CARD>([](Player& player, const auto& request, auto& reply) {
            for (const std::string& id : request.card_ids()) {
                const auto* card = player.World.Rule<Card::CardProto>(id);
                const auto* plan = player.Find<CatalogCardProto>(id);
                if (!card) return reply.CARD_NOT_FOUND;
                if (!plan || !plan->unlocked()) return reply.NOT_UNLOCKED;
                if (!player.Pay(card->cost().resource_bundle())) return reply.NOT_ENOUGH_RESOURCES;
                player.GiveCard(id);
                player.Did<Quest::CraftCardObjective>();
            }
            return reply.SUCCESS;
        }),

        On<Method::SALVAGE_CARD>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::CardPropertiesProto>();
            for (const std::string& uid : request.card_uids()) {
                const auto card = player.Take<CardItemProto>(uid);
                if (!card) return reply.NOT_FOUND;
                player.Give(Resource::RESEARCH_POINT, SalvageValue(rules, card->rarity()));
                player.Did<Quest::SalvageCardsObjective>();
            }
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
