#include "protocol/social/SocialV2.pb.h"
#include "rpc/calls/Social.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

// Whoever sees another player sees this of them; friend lists, invitations and searches name it alike.
template <class Summary>
static void Describe(const Core::ClientPlayerProto& person, Summary& summary) {
    summary.set_player_id(person.player_id());
    summary.set_codename(person.nickname());
    summary.set_team(Faction::FactionColor_Name(person.faction()));
}

Actions FriendRules() {
    static constexpr ActionRow kRows[] = {
        On<SocialAction::LIST_FRIENDS_V2>([](Player& player, const auto&, auto& reply) {
            for (const auto& [key, friendship] : player.World.State().friendships()) {
                const int mine = player.SideOf(friendship);
                if (!friendship.accepted() || mine < 0) continue;
                const std::string& other = friendship.players(1 - mine);
                const auto& person = player.World.State().accounts().at(other).player();
                auto& entry = *reply.add_friend_summary();
                entry.set_player_id(other);
                entry.set_is_calling_app_friend(true);
                entry.mutable_profile()->set_name(person.nickname());
                auto& here = *entry.mutable_calling_game_data();
                Describe(person, here);
                here.set_created_ms(friendship.since_ms());
                here.mutable_shared_data()->set_data_from_me(MessageBytes(friendship.trades(mine)));
                here.mutable_shared_data()->set_data_to_me(MessageBytes(friendship.trades(1 - mine)));
            }
            return reply.SUCCESS;
        }),
        On<SocialAction::GET_ACCOUNT_SETTINGS>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_settings() = player.Account.social_settings();
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
