#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "services/inventory/Currency.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Inventory;

Actions HoldingRules() {
    static constexpr ActionRow kRows[] = {
        On<PlatformClientAction::GET_INVENTORY>([](Player& player, const auto& request, auto& reply) {
            // Who has seen less than the server remembers gets everything.
            const int64_t remembered = player.Account.remembers_since();
            const int64_t since = request.timestamp_millis() < remembered ? 0 : request.timestamp_millis();
            auto& delta = *reply.mutable_inventory_delta();
            delta.set_original_timestamp(since);
            delta.set_new_timestamp(std::max(since, remembered));
            for (const Holding& holding : player.Account.inventory()) {
                if (holding.changed() <= since) continue;
                delta.set_new_timestamp(holding.changed());
                if (!since && holding.has_deleted()) continue;
                auto& change = *delta.add_inventory_item();
                change.set_modified_timestamp(holding.changed());
                if (holding.has_item())
                    change.set_item(MessageBytes(holding.item()));
                else
                    change.set_deleted_item_key(MessageBytes(holding.deleted()));
            }
            if (!since) player.ForgetDeletions();
            return true;
        }),

        On<PlatformClientAction::GET_WALLET>([](Player& player, const auto&, auto& reply) {
            for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type) {
                auto& balance = *reply.add_balances();
                balance.set_currency(ResourceType_Name(Resource::ResourceType(type)));
                balance.set_amount(Amount(player.Account.balances(), Resource::ResourceType(type)));
            }
            return true;
        }),

        // The client replaces its list of steps by the whole one in the reply.
        On<Method::ADD_COMPLETED_TUTORIAL_STEP>([](Player& player, const auto& request, auto& reply) {
            if (!request.completed_step().empty())
                AddOnce(*player.Change<PlayerStatsProto>().mutable_completed_tutorial_steps(),
                        request.completed_step());
            *reply.mutable_completed_steps() = player.Stats().completed_tutorial_steps();
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
