/*
 * Keeps the friendships of the world: inviting, accepting, ending, naming and exchanging boxes.
 * One Friendship message serves both an open invitation and a friendship, told apart by its
 * accepted flag, and it lives in the world's shared map under the key of asker and asked. The
 * helpers find a pair's entry by KeyOf; the handlers in FriendRules check it first, then change it
 * through Edit or End and answer with a status. Within an entry, players, trades and notes are
 * lists of two with the same index: side 0 is the asker, side 1 the asked.
 */
#include "engine/text/Culture.h"
#include "protocol/chat/Chat.pb.h"
#include "protocol/chat/ChatRpc.pb.h"
#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "rpc/calls/Social.h"
#include "services/social/SocialApi.h"
#include "standins/server/Actions.h"
#include "standins/server/Company.h"

namespace Orvex::StandIns {

using namespace Inventory;
using Corvane::Platform::Protos::PlayerSummaryProto;

namespace {

// Whoever sees another player sees this of them; friend lists, invitations and searches name it alike.
template <class Summary>
void Describe(const Core::ClientPlayerProto& person, Summary& summary) {
    summary.set_player_id(person.player_id());
    summary.set_codename(person.nickname());
    summary.set_team(Faction::FactionColor_Name(person.faction()));
}

// Adds to Describe what only the live player knows, such as level, experience and avatar. The same
// facts go out twice, once as plain fields and once packed into public_data.
void Introduce(GameWorld& world, const std::string& id, PlayerSummaryProto& summary) {
    world.With(id, [&](Player& person) {
        const Core::ClientPlayerProto& record = person.Account.player();
        Describe(record, summary);
        summary.set_level(person.Stats().level());
        summary.set_experience(person.Stats().experience_points());
        Chat::FriendDisplayDataProto shown;
        shown.set_name(record.nickname());
        shown.set_level(person.Stats().level());
        // Reads the team back from the summary, so Describe has to run before this.
        shown.set_faction(summary.team());
        shown.set_faction_color(record.faction());
        shown.set_preferred_resource(person.Stats().preferred_resource());
        if (const auto* avatar = person.Find<AvatarProto>()) *shown.mutable_avatar() = *avatar;
        // The field holds bytes, which is why the display data is built as a message of its own
        // and serialized last.
        summary.set_public_data(MessageBytes(shown));
    });
}

// Those who live here are always awake. Whoever doesn't want to be seen is never here.
bool IsHere(const GameWorld& world, const std::string& id) {
    using Corvane::Platform::Protos::SocialSettings;
    // Two things must both hold: the player is visiting or has habits, and has not opted out of
    // showing the online status. Opting out wins even over a visitor who is connected.
    const Account person = ValueOr(world.State().accounts(), id);
    return (world.Visitors.contains(id) || person.has_habits()) &&
           person.social_settings().online_status_consent() != SocialSettings::OPT_OUT;
}

// Goes through the accounts one by one and gives the id of the first match, or an empty string. An
// empty code matches nobody; without that test it would find an account that has not drawn its
// code yet.
std::string FindByCode(const World& world, const std::string& code) {
    for (const auto& [id, account] : world.accounts())
        if (!code.empty() && account.friend_code() == code) return id;
    return "";
}

// Twelve digits.
void ChooseCode(Player& player) {
    std::string code;
    // Draws again while the code belongs to an account. The player's own present code counts as
    // taken too, so a forced change gives a different one.
    do {
        code.clear();
        // Starting at 1000 keeps each group at four digits without padding: a draw of 0 gives
        // 1000, one of 8999 gives 9999.
        for (int i = 0; i < 3; ++i) code += std::to_string(1000 + player.World.Draw(9000));
    } while (!FindByCode(player.World.State(), code).empty());
    player.Edit(&Account::mutable_friend_code) = code;
}

// The friendship of two, or the invitation to one; empty when there is neither.
std::string KeyOf(const Player& player, const std::string& other) {
    // The key begins with whoever asked, so it can't be built from the two ids alone and the map
    // is searched instead. If A asked B, the key is "A-B"; for B the side is 1, players(0) is A,
    // and the same key comes back. A negative side means the player has no part in that entry.
    for (const auto& [key, friendship] : player.World.State().friendships())
        if (const int side = player.SideOf(friendship); side >= 0 && friendship.players(1 - side) == other)
            return key;
    return "";
}
// Finds accepted friendships and open invitations alike. The pointer leads into the world's map,
// so it must not be used after End has erased the entry.
const Friendship* Between(const Player& player, const std::string& other) {
    const std::string key = KeyOf(player, other);
    return key.empty() ? nullptr : &player.World.State().friendships().at(key);
}
// Null for an open invitation as well as for strangers; handlers meant for friends alone start
// with this.
const Friendship* FriendshipWith(const Player& player, const std::string& other) {
    const Friendship* known = Between(player, other);
    return known && known->accepted() ? known : nullptr;
}
// Only whoever asked has that side 0.
bool HasAsked(const Player& player, const std::string& other, int side) {
    // Side 0 asks for an invitation the player sent, side 1 for one received. Once accepted it is
    // no invitation any more and both answers are false.
    const Friendship* known = Between(player, other);
    return known && !known->accepted() && player.SideOf(*known) == side;
}
// Needs an entry between the two, which callers check beforehand; otherwise KeyOf returns an empty
// key that belongs to no pair.
Friendship& Edit(Player& player, const std::string& other) {
    return player.World.Edit(&World::mutable_friendships, KeyOf(player, other));
}
// Removes the whole entry for both players, with its level, trades and notes. There must be one,
// since at() has no fallback.
void End(Player& player, const std::string& other) {
    auto& all = *player.World.MutableState().mutable_friendships();
    const std::string key = KeyOf(player, other);
    // The erasure goes straight to the map, so the way back is registered by hand. The copy in
    // before has to be taken while the entry still exists.
    player.World.OnRefusal([&all, key, before = all.at(key)] { all[key] = before; });
    all.erase(key);
}

using Invite = Corvane::Platform::Protos::SendFriendInviteOutProto;
// Refuses the player's own id, then unknown ids, then pairs already tied, and only then makes the
// entry. The later steps rely on this order: other is a real account by the time its entry is
// written.
Invite::Result Ask(Player& player, const std::string& other) {
    if (other == player.Id) return Invite::ERROR_CANNOT_SEND_INVITES_TO_YOURSELF;
    if (!player.World.State().accounts().contains(other)) return Invite::ERROR_PLAYER_DOES_NOT_EXIST_DELETED;
    // Looks in both directions, so when B already asked A, A gets ERROR_INVITE_ALREADY_RECEIVED
    // rather than a second entry "A-B" beside "B-A".
    if (const Friendship* known = Between(player, other))
        return known->accepted()            ? Invite::ERROR_ALREADY_A_FRIEND
               : player.SideOf(*known) == 0 ? Invite::ERROR_INVITE_ALREADY_SENT
                                            : Invite::ERROR_INVITE_ALREADY_RECEIVED;
    auto& friendship = player.World.Edit(&World::mutable_friendships, player.Id + "-" + other);
    // The order of these two decides the sides for good: the asker is 0 and the asked is 1.
    friendship.add_players(player.Id);
    friendship.add_players(other);
    // Set when asked and left alone on acceptance, so the date shown for a friendship is that of
    // its invitation.
    friendship.set_since_ms(player.World.Now());
    // One trade for each side, made now so that trades(side) and trades(1 - side) can be read
    // before anything was ever sent.
    friendship.add_trades();
    friendship.add_trades();
    player.World.Wake(other, 5);
    return Invite::SUCCESS;
}

// Side 0 lists the invitations sent, side 1 those received. Entries of other people have a
// negative side and drop out by the same comparison.
template <class Reply>
bool ListInvites(Player& player, int side, Reply& reply) {
    for (const auto& [key, friendship] : InOrder(player.World.State().friendships())) {
        if (friendship->accepted() || player.SideOf(*friendship) != side) continue;
        auto& entry = *reply.add_invites();
        entry.mutable_invite()->set_player_id(friendship->players(1 - side));
        entry.mutable_invite()->set_created_ms(friendship->since_ms());
        entry.mutable_invite()->set_status(entry.invite().PENDING);
        Introduce(player.World, friendship->players(1 - side), *entry.mutable_player());
    }
    // Having no invitations is no error; the list just stays empty.
    return true;
}

// Also the price of the first level, so one exchange is enough to reach it.
constexpr int kPointsPerExchange = 10;

// What both lists of friends tell of one.
template <class Entry>
void Tell(Player& player, const Friendship& friendship, Entry& entry) {
    // The friend is at 1 - mine, and the same index picks whose trade is whose below.
    const int mine = player.SideOf(friendship);
    // The friend's account must exist, as at() has no default to give.
    Describe(player.World.State().accounts().at(friendship.players(1 - mine)).player(), entry);
    entry.set_created_ms(friendship.since_ms());
    // A copy of the level goes into the reply, so the default filled in below never reaches the
    // stored friendship.
    Trading::OrvexTradingSharedProto shared;
    *shared.mutable_friendship() = friendship.level();
    // Before the first exchange the goal is still 0. The client is told 10 instead, the same goal
    // that Grow will set.
    if (!friendship.level().next_level_xp())
        shared.mutable_friendship()->set_next_level_xp(kPointsPerExchange);
    entry.mutable_shared_data()->set_shared_data(MessageBytes(shared));
    // From me is the trade on the player's own side, to me the one on the friend's; swapped, each
    // would see the other's box as their own.
    entry.mutable_shared_data()->set_data_from_me(MessageBytes(friendship.trades(mine)));
    entry.mutable_shared_data()->set_data_to_me(MessageBytes(friendship.trades(1 - mine)));
}

// An exchange brings both nearer; each level takes one more than that before.
void Grow(Trading::OrvexFriendshipProto& level) {
    // Worked through: the first exchange makes 10 points, reaching level 1 with the next goal at
    // 10 + 10 * 2 = 30. The second makes 20 and changes nothing more; the third makes 30, reaching
    // level 2 with the goal at 30 + 10 * 3 = 60.
    level.set_friendship_points(level.friendship_points() + kPointsPerExchange);
    level.set_next_level_xp(std::max(level.next_level_xp(), kPointsPerExchange));
    // A single check is enough, because the goal moves up by at least 20 at a level while an
    // exchange brings 10.
    if (level.friendship_points() < level.next_level_xp()) return;
    level.set_current_level(level.current_level() + 1);
    level.set_current_level_start_xp(level.next_level_xp());
    // Uses the level already raised above, so this line must come after set_current_level.
    level.set_next_level_xp(level.next_level_xp() + kPointsPerExchange * (level.current_level() + 1));
}

}  // namespace

// The code is drawn when first asked for and kept from then on, so accounts may go without one
// until then.
std::string FriendCode(Player& player) {
    if (player.Account.friend_code().empty()) ChooseCode(player);
    return player.Account.friend_code();
}
// Someone who doesn't play this game goes by the codename from the first of their other games.
// With neither, the nickname is returned even if it is empty.
std::string NameOf(const Account& person) {
    return person.has_player() || person.other_games().empty() ? person.player().nickname()
                                                               : person.other_games(0).codename();
}
// Names the box after a site that yields its resource. The search doesn't stop at a match, so of
// several such sites the last one gives the name; without a match the box is left as it was.
void TellOrigin(const GameWorld& world, TradeBoxProto& box) {
    for (const Site& site : world.Rules().site())
        if (site.object().static_object().resource_center_info().resource() == box.resource_type())
            box.set_poi_name(site.object().static_object().title());
}
// False for each refusal alike, also when the two are friends already or an invitation is open.
bool AskToBeFriends(Player& player, const std::string& other) {
    return Ask(player, other) == Invite::SUCCESS;
}
bool AreFriends(const Player& player, const std::string& other) { return FriendshipWith(player, other); }
// What one player noted about the other; each side has notes of its own. They are made on first
// use, since Ask adds none, so even reading them goes through Edit and needs an existing
// friendship.
FriendNotes& NotesOn(Player& player, const std::string& other) {
    Friendship& friendship = Edit(player, other);
    while (friendship.notes_size() < 2) friendship.add_notes();
    return *friendship.mutable_notes(player.SideOf(friendship));
}

// Each row ties a method to a handler that fills the reply and returns its status. The table is
// static, so it outlives this call.
Actions FriendRules() {
    static constexpr ActionRow kRows[] = {
        On<SocialAction::LIST_FRIENDS_V2>([](Player& player, const auto&, auto& reply) {
            for (const auto& [key, friendship] : InOrder(player.World.State().friendships())) {
                const int mine = player.SideOf(*friendship);
                // A negative side is a friendship between two other people; it has to be ruled out
                // before 1 - mine is used as an index.
                if (!friendship->accepted() || mine < 0) continue;
                const std::string& other = friendship->players(1 - mine);
                const Account& account = player.World.State().accounts().at(other);
                auto& entry = *reply.add_friend_summary();
                entry.set_player_id(other);
                // Friends may come from other games. Only those with a player here get the game
                // data further down.
                entry.set_is_calling_app_friend(account.has_player());
                const std::string name = NameOf(account);
                const std::string& nickname = NotesOn(player, other).nickname();
                entry.mutable_profile()->set_name(name);
                // Without a nickname of the player's choosing the friend's own name stands in, so
                // the field isn't left blank on that account.
                entry.mutable_profile()->set_nickname(nickname.empty() ? name : nickname);
                if (account.has_player()) Tell(player, *friendship, *entry.mutable_calling_game_data());
            }
            return reply.SUCCESS;
        }),
        On<SocialAction::LIST_FRIENDS>([](Player& player, const auto&, auto& reply) {
            for (const auto& [key, friendship] : InOrder(player.World.State().friendships()))
                if (friendship->accepted() && player.SideOf(*friendship) >= 0)
                    Tell(player, *friendship, *reply.add_friend_());
            return reply.SUCCESS;
        }),
        On<SocialAction::GET_FRIEND_DETAILS_V2>([](Player& player, const auto& request, auto& reply) {
            using Corvane::Platform::Protos::SocialV2Enum;
            // Ids that aren't friends are passed over without an error, so the reply can hold
            // fewer entries than were asked for.
            for (const std::string& id : request.friend_id()) {
                if (!FriendshipWith(player, id)) continue;
                auto& entry = *reply.add_friend_details();
                entry.set_player_id(id);
                const Account& account = player.World.State().accounts().at(id);
                entry.mutable_profile()->set_profile_name(NameOf(account));
                if (account.has_player())
                    Introduce(player.World, id, *entry.mutable_calling_game_data()->mutable_player());
                entry.mutable_player_status()->set_online_status(
                    IsHere(player.World, id) ? SocialV2Enum::STATUS_ONLINE : SocialV2Enum::STATUS_OFFLINE);
                entry.mutable_player_status()->set_last_played_app_key(kThisGame);
                const FriendNotes& notes = NotesOn(player, id);
                // These are the player's own notes on this friend, not the friend's on the player.
                for (const std::string& game : notes.invited_games()) {
                    auto& invite = *entry.add_outgoing_game_invite_status();
                    invite.set_app_key(game);
                    invite.set_invitation_status(SocialV2Enum::INVITED);
                }
                *entry.mutable_dismissed_outgoing_game_invite_app_keys() = notes.dismissed_games();
            }
            return reply.SUCCESS;
        }),
        On<SocialAction::UPDATE_FRIENDSHIP_V2>([](Player& player, const auto& request, auto& reply) {
            constexpr size_t kLongest = 12;
            const std::string& nickname = request.friend_profile().nickname();
            // Comes before NotesOn, which needs a friendship to write to.
            if (!FriendshipWith(player, request.friend_id())) return reply.ERROR_NOT_FRIEND;
            // Twelve letters pass, thirteen don't. An empty nickname passes too and takes the old
            // one away, after which the friend list shows the name again.
            if (CountLetters(nickname) > kLongest) return reply.ERROR_NICKNAME_WRONG_FORMAT;
            NotesOn(player, request.friend_id()).set_nickname(nickname);
            return reply.SUCCESS;
        }),
        On<SocialAction::LIST_FRIEND_STATUS>([](Player& player, const auto& request, auto& reply) {
            for (const std::string& id : request.player_id()) {
                if (!FriendshipWith(player, id)) continue;
                auto& entry = *reply.add_friend_();
                Introduce(player.World, id, *entry.mutable_player());
                entry.set_online_status(IsHere(player.World, id) ? entry.STATUS_ONLINE
                                                                 : entry.STATUS_OFFLINE);
            }
            return reply.SUCCESS;
        }),
        On<SocialAction::IS_MY_FRIEND>([](Player& player, const auto& request, auto& reply) {
            reply.set_is_friend(FriendshipWith(player, request.player_id()) != nullptr);
            return reply.SUCCESS;
        }),
        On<SocialAction::REMOVE_FRIEND>([](Player& player, const auto& request, auto& reply) {
            // An open invitation isn't enough here; that is declined or cancelled instead.
            if (!FriendshipWith(player, request.player_id())) return reply.ERROR_PLAYER_NOT_A_FRIEND;
            End(player, request.player_id());
            return reply.SUCCESS;
        }),

        On<SocialAction::CREATE_INVITE_CODE>([](Player& player, const auto& request, auto& reply) {
            // A forced code replaces the old one, by which the player can then no longer be found.
            // Otherwise FriendCode returns the present code, or draws the first.
            if (request.force_generate_code()) ChooseCode(player);
            reply.set_friend_code(FriendCode(player));
            return reply.SUCCESS;
        }),
        On<SocialAction::SEARCH_PLAYER>([](Player& player, const auto& request, auto& reply) {
            const std::string id = FindByCode(player.World.State(), request.friend_code());
            if (id.empty()) return reply.ERROR_PLAYER_NOT_FOUND;
            Introduce(player.World, id, *reply.mutable_player());
            return reply.SUCCESS;
        }),
        On<SocialAction::SEND_FRIEND_INVITE>(
            [](Player& player, const auto& request, auto&) { return Ask(player, request.player_id()); }),
        On<Method::SEND_BATCH_FRIEND_INVITE>([](Player& player, const auto& request, auto& reply) {
            // Stops at the first id that can't be asked and names it. With A, B and C, where B is
            // already a friend, B is reported and C isn't tried.
            for (const std::string& id : request.player_ids())
                if (const int result = Ask(player, id); result != reply.SUCCESS) {
                    reply.set_error_player_id(id);
                    return result;
                }
            // The cast gives both returns the type int, which a lambda with a deduced return type
            // needs.
            return int(reply.SUCCESS);
        }),
        On<SocialAction::LIST_INCOMING_FRIEND_INVITES>(
            [](Player& player, const auto&, auto& reply) { return ListInvites(player, 1, reply); }),
        On<SocialAction::LIST_OUTGOING_FRIEND_INVITES>(
            [](Player& player, const auto&, auto& reply) { return ListInvites(player, 0, reply); }),
        On<SocialAction::ACCEPT_FRIEND_INVITE>([](Player& player, const auto& request, auto& reply) {
            // Only the one who was asked can accept; the asker is side 0 and gets the error.
            if (!HasAsked(player, request.player_id(), 1)) return reply.ERROR_INVITE_DOES_NOT_EXIST;
            Edit(player, request.player_id()).set_accepted(true);
            Introduce(player.World, request.player_id(), *reply.mutable_friend_());
            player.World.Wake(request.player_id(), 5);
            return reply.SUCCESS;
        }),
        On<SocialAction::DECLINE_FRIEND_INVITE>([](Player& player, const auto& request, auto& reply) {
            if (!HasAsked(player, request.player_id(), 1)) return reply.ERROR_INVITE_DOES_NOT_EXIST;
            End(player, request.player_id());
            return reply.SUCCESS;
        }),
        On<SocialAction::CANCEL_FRIEND_INVITE>([](Player& player, const auto& request, auto& reply) {
            // Side 0 here, unlike declining: an invitation is withdrawn by whoever sent it.
            if (!HasAsked(player, request.player_id(), 0)) return reply.ERROR_INVITE_DOES_NOT_EXIST;
            End(player, request.player_id());
            return reply.SUCCESS;
        }),

        On<SocialAction::GET_ACCOUNT_SETTINGS>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_settings() = player.Account.social_settings();
            return reply.SUCCESS;
        }),

        // A box that answers the friend's has the same version, a new one the next.
        On<Method::SEND_TRADE>([](Player& player, const auto& request, auto& reply) {
            const Friendship* known = FriendshipWith(player, request.receiver_id());
            if (!known) return reply.ERROR_RECEIVER_DOES_NOT_EXIST;
            const int side = player.SideOf(*known);
            const auto &mine = known->trades(side), &theirs = known->trades(1 - side);
            const auto& waiting = theirs.trade_offer().trade_box();
            // This box is an answer if the friend is a version ahead and that box still waits
            // unopened.
            const bool answers = theirs.version() > mine.version() && waiting.status() == waiting.SENT;
            // One box a day from each side. A side that never sent has the timestamp 0 and gets
            // past this.
            if (mine.last_send_timestamp() >= player.World.Today())
                return reply.ERROR_TRADE_ALREADY_SENT_TODAY;
            if (mine.trade_offer().trade_box().status() == TradeBoxProto::SENT)
                return reply.ERROR_RECEIVER_HAS_UNOPENED_TRADE;
            auto box = player.Take<TradeBoxProto>(request.tradebox_uid());
            if (!box) return reply.ERROR_TRADE_BOX_DOES_NOT_EXIST;
            // An answer must bring another resource than the box it answers, except when both are
            // FABLED.
            if (answers && box->resource_type() == waiting.resource_type() &&
                box->resource_type() != Resource::FABLED)
                return reply.TRADE_RESOURCE_IDENTICAL;
            box->set_status(TradeBoxProto::SENT);
            // Starting from 0 and 0, a first box gets 0 + 1 = 1. The answer to it gets 1 + 0 = 1,
            // which makes the two even, and the next new box gets 2. Worked out before the edit
            // below, as mine and theirs refer to the stored trades.
            const int version = std::max(mine.version(), theirs.version()) + !answers;
            auto& trade = *Edit(player, request.receiver_id()).mutable_trades(side);
            *trade.mutable_trade_offer()->mutable_trade_box() = *box;
            trade.set_version(version);
            trade.set_last_send_timestamp(player.World.Seconds());
            player.World.Wake(request.receiver_id(), 5);
            return reply.SUCCESS;
        }),
        On<Method::OPEN_TRADE>([](Player& player, const auto& request, auto& reply) {
            constexpr int kPieces = 300, kExperience = 20;
            const Friendship* known = FriendshipWith(player, request.sender_id());
            if (!known) return reply.ERROR_TRADE_DOES_NOT_EXIST;
            const int side = player.SideOf(*known);
            // The box to open lies on the friend's side. It is copied because the stored one
            // changes its status below.
            const TradeBoxProto box = known->trades(1 - side).trade_offer().trade_box();
            // The test for an empty uid keeps a request without an id from matching a trade that
            // never held a box.
            if (box.uid().empty() || box.uid() != request.tradebox_uid())
                return reply.ERROR_TRADE_DOES_NOT_EXIST;
            if (box.status() == box.ACCEPTED) return reply.ERROR_TRADE_ALREADY_ACCEPTED;
            // If the friend sent version 1 and the player is still at 0, the box stays shut. Once
            // the answer brings the player to 1 as well, both boxes can be opened.
            if (known->trades(side).version() < known->trades(1 - side).version())
                return reply.ERROR_TRADE_DOES_NOT_EXIST;  // it waits for an answer first
            Friendship& friendship = Edit(player, request.sender_id());
            friendship.mutable_trades(1 - side)->mutable_trade_offer()->mutable_trade_box()->set_status(
                box.ACCEPTED);
            auto& mine = *friendship.mutable_trades(side);
            // The exchange is done for both with the first box that opens.
            if (mine.trade_offer().trade_box().status() != box.ACCEPTED) {
                Grow(*friendship.mutable_level());
                player.Did<Quest::CompleteTradesObjective>();
                player.World.With(request.sender_id(),
                                  [](Player& sender) { sender.Did<Quest::CompleteTradesObjective>(); });
            }
            // Counted on the opener's side at each opening, while the level above grows once for
            // the pair.
            mine.set_completed_trades(mine.completed_trades() + 1);
            player.Give(box.resource_type(), kPieces);
            player.GiveExperience(kExperience);
            return reply.SUCCESS;
        }),
        On<Method::SET_PREFERRED_RESOURCE>([](Player& player, const auto& request, auto& reply) {
            // Friends get to see this choice through the display data that Introduce packs.
            player.Change<PlayerStatsProto>().set_preferred_resource(request.resource());
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
