/*
 * Answers social requests about profiles, invitations to other games, account settings and
 * contacts. Lasting data sits in the player's Account, while what a player keeps about one friend,
 * such as a nickname or the games already offered, is reached through NotesOn. Reads go through
 * player.Account and changes through player.Edit. The contact handlers look people up by e-mail
 * with ForEachKnown, and they judge who is new by contacts().seen_until, which
 * DISMISS_CONTACT_LIST_UPDATE_V2 moves up to the present.
 */
#include "protocol/social/SocialV2.pb.h"
#include "rpc/calls/Social.h"
#include "services/social/SocialApi.h"
#include "standins/server/Actions.h"
#include "standins/server/Company.h"

namespace Orvex::StandIns {

using namespace Corvane::Platform::Protos;

namespace {

// The service doesn't care for names that can't be said aloud.
bool IsProper(const std::string& name) { return name.find_first_of("*#$%") == name.npos; }

// All that somebody plays, without what they don't show others.
template <class Games>
void ListGames(const Player& person, bool isOwn, Games& games) {
    // This game's entry is built from the live player, the others are copied from the account, and
    // then one pass hides what the person has opted out of showing.
    const Account& account = person.Account;
    // Somebody without a player here is listed with their other games only.
    if (account.has_player()) {
        auto& here = *games.Add();
        here.set_app_key(kThisGame);
        here.set_codename(account.player().nickname());
        here.set_faction(Faction::FactionColor_Name(account.player().faction()));
        here.set_level(int(person.Stats().level()));
        here.set_experience(person.Stats().experience_points());
        here.set_signed_up_timestamp_ms(account.player().creation_time_ms());
        here.set_last_played_timestamp_ms(person.World.Now());
        // Metres become kilometres. The cast comes before the division to keep the fraction: 12500
        // gives 12.5.
        here.set_player_total_walk_km(double(person.Stats().total_distance_walked()) / 1000);
    }
    // Merging a repeated field appends, so this game stays in front.
    games.MergeFrom(account.other_games());
    const auto& consents = account.social_settings();
    for (auto& game : games) {
        // Must run after the merge, or the other games would keep their dates and names. Only an
        // explicit OPT_OUT hides something; a consent that was never set shows it. The fields are
        // cleared in the reply, not in the account.
        if (!isOwn && consents.last_played_date_consent() == SocialSettings::OPT_OUT)
            game.clear_last_played_timestamp_ms();
        if (!isOwn && consents.codename_consent() == SocialSettings::OPT_OUT) game.clear_codename();
    }
}

// Whom the service knows by one of these addresses.
template <class Emails, class F>
void ForEachKnown(const GameWorld& world, const Emails& emails, F act) {
    // The `return` leaves both loops, so `act` runs at most once, for the first account with a
    // matching address, and not at all if there is none. A protobuf map has no fixed order of its
    // own, so InOrder settles which account comes first.
    for (const auto& [id, account] : InOrder(world.State().accounts()))
        for (const Identity& identity : account->identities())
            if (std::ranges::count(emails, identity.email())) return act(id, *account);
}

}  // namespace

// This game is recognised by the account having a player, without a look at other_games, the same
// split that ListGames makes.
bool Plays(const Account& person, const std::string& game) {
    if (game == kThisGame) return person.has_player();
    return std::ranges::any_of(person.other_games(),
                               [&](const auto& played) { return played.app_key() == game; });
}

Actions ProfileRules() {
    static constexpr ActionRow kRows[] = {
        // Nobody's id asks for the own profile.
        On<SocialAction::GET_PROFILE_V2>([](Player& player, const auto& request, auto& reply) {
            // Friendship is asked only about others. The same flag later turns off the hiding in
            // ListGames, so owners see everything of their own.
            const bool isOwn = request.player_id().empty();
            if (!isOwn && !AreFriends(player, request.player_id())) return reply.ERROR_NOT_FRIEND;
            auto& profile = *reply.mutable_profile_details();
            // This is the nickname the asking player has noted for the friend, not one the friend
            // has chosen.
            if (!isOwn) profile.set_nickname(NotesOn(player, request.player_id()).nickname());
            player.World.With(isOwn ? player.Id : request.player_id(), [&](Player& person) {
                const std::string& named = person.Account.name_game();
                // An account that never picked a game for its name falls back to this one.
                profile.set_profile_name_app_key(named.empty() ? kThisGame : named);
                profile.set_profile_name(NameOf(person.Account));
                ListGames(person, isOwn, *reply.mutable_player_profile_details());
            });
            return reply.SUCCESS;
        }),
        On<SocialAction::UPDATE_PROFILE_V2>([](Player& player, const auto& request, auto& reply) {
            // An empty key is refused because GET_PROFILE_V2 reads it as no choice made.
            if (request.profile().profile_name_app_key().empty()) return reply.ERROR_EMPTY_PROFILE_NAME;
            player.Edit(&Account::mutable_name_game) = request.profile().profile_name_app_key();
            return reply.SUCCESS;
        }),
        On<SocialAction::GET_CLIENT_FEATURE_FLAGS_V2>([](Player& player, const auto&, auto& reply) {
            reply = player.World.Rules().social_features();
            return true;
        }),

        On<SocialAction::INVITE_GAME_V2>([](Player& player, const auto& request, auto& reply) {
            const std::string& id = request.friend_id();
            if (!AreFriends(player, id)) return reply.ERROR_NOT_FRIEND;
            // at() has no answer for an unknown id, so the friendship test has to stay in front of
            // it.
            if (Plays(player.World.State().accounts().at(id), request.app_key()))
                return reply.ERROR_ALREADY_SIGNED_UP;
            // The notes remember each offered game, so offering the same game to the same friend
            // again is what runs into this limit.
            if (!AddOnce(*NotesOn(player, id).mutable_invited_games(), request.app_key()))
                return reply.ERROR_EXCEED_LIMIT;
            player.World.Wake(id, 60);  // to try it
            return reply.SUCCESS;
        }),
        On<SocialAction::DISMISS_OUTGOING_GAME_INVITES_V2>(
            [](Player& player, const auto& request, auto& reply) {
                if (!AreFriends(player, request.friend_id())) return reply.UNSET;
                // The result of AddOnce is ignored on purpose: dismissing a game twice is no
                // error.
                for (const std::string& game : request.app_key())
                    AddOnce(*NotesOn(player, request.friend_id()).mutable_dismissed_games(), game);
                return reply.SUCCESS;
            }),
        On<SocialAction::GET_INCOMING_GAME_INVITES_V2>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_invites() = player.Account.game_invites();
            return reply.SUCCESS;
        }),
        // What was read is gone.
        On<SocialAction::UPDATE_INCOMING_GAME_INVITE_V2>([](Player& player, const auto& request,
                                                            auto& reply) {
            auto& invites = player.Edit(&Account::mutable_game_invites);
            const auto invite =
                std::ranges::find(invites, request.app_key(), [](const auto& one) { return one.app_key(); });
            // An invite that isn't there counts as dealt with, so the client can repeat a READ
            // without harm.
            if (invite == invites.end()) return reply.SUCCESS;
            // Every status other than READ is stored as SEEN, whatever the request named.
            if (request.new_status() == request.READ)
                invites.erase(invite);
            else
                invite->set_status(invite->SEEN);
            return reply.SUCCESS;
        }),

        // What the request leaves out stays as it is.
        On<SocialAction::SET_ACCOUNT_SETTINGS>([](Player& player, const auto& request, auto& reply) {
            // A request without a name passes, since an unset string reads as empty and has none
            // of the barred characters. The merge then keeps the stored name.
            if (!IsProper(request.settings().full_name())) return reply.ERROR_INAPPROPRIATE_NAME;
            player.Edit(&Account::mutable_social_settings).MergeFrom(request.settings());
            return reply.SUCCESS;
        }),
        On<SocialAction::GET_PLAYER_SETTINGS>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_settings()->mutable_completed_tutorials() = player.Account.completed_tutorials();
            return reply.SUCCESS;
        }),
        On<SocialAction::SAVE_PLAYER_SETTINGS>([](Player& player, const auto& request, auto& reply) {
            // Replaces the whole list instead of merging, so the client must send every finished
            // tutorial and not just the latest.
            player.Edit(&Account::mutable_completed_tutorials) = request.settings().completed_tutorials();
            return reply.SUCCESS;
        }),
        On<SocialAction::UPDATE_NOTIFICATION>([](Player& player, const auto& request, auto& reply) {
            // The letters stay in the account and lose only their labels. Ids that match no letter
            // are skipped, yet the reply repeats all that were sent.
            for (auto& letter : player.Edit(&Account::mutable_notifications))
                if (std::ranges::count(request.notification_ids(), letter.notification_id()))
                    letter.clear_labels();
            *reply.mutable_notification_ids() = request.notification_ids();
            *reply.mutable_create_timestamp_ms() = request.create_timestamp_ms();
            reply.set_state(request.state());
            return true;
        }),

        On<SocialAction::SYNC_CONTACT_LIST_V2>([](Player& player, const auto& request, auto& reply) {
            constexpr int kMost = 100;
            // A longer list is refused as a whole, not cut short; exactly 100 contacts still pass.
            if (request.contact_size() > kMost) return reply.ERROR_EXCEEDS_MAX_CONTACTS_PER_QUERY;
            const Contacts& contacts = player.Account.contacts();
            for (const auto& contact : request.contact()) {
                // Each contact gets an entry even if nobody is known by its addresses, so the
                // client can match the answers by contact_id.
                auto& entry = *reply.add_contact_player();
                entry.set_contact_id(contact.contact_id());
                if (std::ranges::count(contacts.invited(), contact.contact_id()))
                    entry.set_status(entry.INVITED);
                // Adds one player at most, because ForEachKnown stops at the first match.
                ForEachKnown(player.World, contact.email(),
                             [&](const std::string& id, const Account& account) {
                                 auto& known = *entry.add_player();
                                 known.set_player_id(id);
                                 known.set_is_calling_game_player(account.has_player());
                                 // New means created after the last dismissal: with seen_until at
                                 // 5000, an account from 6000 is new and one from 4000 isn't.
                                 // Without a player the creation time reads as 0, which is never
                                 // new.
                                 known.set_is_newly_signed_up_player(account.player().creation_time_ms() >
                                                                     contacts.seen_until());
                                 known.set_is_self(id == player.Id);
                                 known.set_is_friend(AreFriends(player, id));
                             });
            }
            return reply.SUCCESS;
        }),
        On<SocialAction::SEND_CONTACT_LIST_FRIEND_INVITE_V2>(
            [](Player& player, const auto& request, auto& reply) {
                // Stays as it is if no account has one of the addresses, because the callback is
                // then never run.
                int result = reply.ERROR_CONTACT_NOT_FOUND;
                ForEachKnown(player.World, request.emails(), [&](const std::string& id, const Account&) {
                    // Friendship is tested first, so that no request goes out to somebody who is a
                    // friend already.
                    result = AreFriends(player, id)       ? reply.ERROR_ALREADY_A_FRIEND
                             : AskToBeFriends(player, id) ? reply.SUCCESS
                                                          : reply.ERROR_INVITE_ALREADY_SENT;
                });
                // Addresses are remembered only when a request really went out.
                if (result == reply.SUCCESS)
                    player.Edit(&Account::mutable_contacts).mutable_invited()->MergeFrom(request.emails());
                return result;
            }),
        On<SocialAction::REFER_CONTACT_LIST_FRIEND_V2>([](Player& player, const auto& request, auto& reply) {
            // The name comes from SET_ACCOUNT_SETTINGS, so that has to be called with one before
            // anybody can be referred.
            if (player.Account.social_settings().full_name().empty()) return reply.ERROR_NO_SENDER_NAME;
            if (!IsProper(request.receiver_name())) return reply.ERROR_INAPPROPRIATE_RECEIVER_NAME;
            // Adding the id is the test as well: a contact who is already on the list can't be
            // referred again.
            if (!AddOnce(*player.Edit(&Account::mutable_contacts).mutable_invited(), request.contact_id()))
                return reply.ERROR_EXCEED_LIMIT;
            return reply.SUCCESS;
        }),
        On<SocialAction::GET_CONTACT_LIST_INFO_V2>([](Player& player, const auto&, auto& reply) {
            reply.set_has_new_account_matching(
                std::ranges::any_of(player.World.State().accounts(), [&](const auto& entry) {
                    // Players must be left out of their own search, or a fresh account would be
                    // news to itself.
                    return entry.first != player.Id &&
                           entry.second.player().creation_time_ms() > player.Account.contacts().seen_until();
                }));
            return true;
        }),
        On<SocialAction::DISMISS_CONTACT_LIST_UPDATE_V2>([](Player& player, const auto&, auto& reply) {
            // Accounts that exist by now stop counting as new, both in GET_CONTACT_LIST_INFO_V2
            // and in SYNC_CONTACT_LIST_V2.
            player.Edit(&Account::mutable_contacts).set_seen_until(player.World.Now());
            return reply.SUCCESS;
        }),
        On<SocialAction::NOTIFY_CONTACT_LIST_FRIENDS_V2>([](Player& player, const auto&, auto& reply) {
            // The stored time doubles as the flag: zero means the friends haven't been told yet.
            if (player.Account.contacts().told_friends()) return reply.ERROR_ALREADY_SENT;
            player.Edit(&Account::mutable_contacts).set_told_friends(player.World.Now());
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
