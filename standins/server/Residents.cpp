#include "standins/server/Residents.h"

#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "standins/server/Actions.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;

// Each act looks for something to do and says whether there was anything. They only see the world, so nothing
// is forgotten when the game is closed in between.
bool AcceptFriends(Player& person, uint64_t) {
    for (const auto& [key, friendship] : person.World.State().friendships())
        if (!friendship.accepted() && friendship.players(1) == person.Id)
            return person.World.Edit(&World::mutable_friendships, key).set_accepted(true), true;
    return false;
}

bool Chat(Player& person, uint64_t chance) {
    for (const auto& [id, channel] : person.World.State().chat()) {
        if (channel.messages().empty()) continue;
        const std::string& last = channel.messages().rbegin()->chat_message().sender_info().user_id();
        if (person.World.State().accounts().at(last).has_habits()) continue;
        Say(person, id, person.Account.habits().sayings(chance % person.Account.habits().sayings_size()));
        return true;
    }
    return false;
}

bool SendTradeBox(Player& person, uint64_t chance) {
    for (const auto& [key, friendship] : person.World.State().friendships()) {
        if (!friendship.accepted() || friendship.players(1) != person.Id ||
            friendship.trades(1).last_send_timestamp() >= person.World.Today())
            continue;
        auto& trade = *person.World.Edit(&World::mutable_friendships, key).mutable_trades(1);
        trade.set_version(std::max(trade.version(), friendship.trades(0).version()) + 1);
        trade.set_last_send_timestamp(person.World.Seconds());
        auto& box = *trade.mutable_trade_offer()->mutable_trade_box();
        box.set_uid(person.World.NewId());
        box.set_status(box.SENT);
        box.set_resource_type(Resource::ResourceType(1 + chance % 5));
        return true;
    }
    return false;
}

// Goes by the rules that clients go by.
bool Build(Player& person, uint64_t chance) {
    for (const auto& [id, place] : person.World.State().map_objects())
        for (const auto& entry : place.object().static_object().settlement_info().plots()) {
            const Rpc::BuildPlotProto& plot = entry.value();
            if (!plot.building_id().empty() || plot.faction() != person.Account.player().faction()) continue;
            person.GiveCard(chance % 2 ? "4fd5296e" : "watchtower-card");
            Settlement::BuildSettlementPlotRequestProto request;
            request.set_poi_id(id);
            *request.mutable_plot_id() = plot.index();
            request.set_card_uid(person.All<CardItemProto>().back()->uid());
            Answer(person, Method::BUILD_SETTLEMENT_PLOT, MessageBytes(request));
            return true;
        }
    return false;
}

constexpr bool (*kActs[])(Player&, uint64_t) = {AcceptFriends, Chat, SendTradeBox, Build};

}  // namespace

void LiveOn(GameWorld& world) {
    for (auto& [id, account] : *world.MutableState().mutable_accounts()) {
        if (!account.has_habits() || account.habits().next_act() > world.Seconds()) continue;
        Habits& habits = *account.mutable_habits();
        habits.set_next_act(world.Seconds() + habits.pause());
        world.With(id, [&](Player& person) {
            const uint64_t chance = std::hash<std::string>()(id + std::to_string(world.Seconds()));
            for (const auto act : kActs)
                if (act(person, chance)) break;
        });
        world.EndAction(false);
    }
}

}  // namespace Orvex::StandIns
