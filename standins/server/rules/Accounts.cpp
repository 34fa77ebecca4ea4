/*
 * Answers requests about a player's account: creating and resetting it, terms, name, team, looks,
 * logins, warnings and notifications. AccountRules returns a table that pairs methods and actions
 * with lambdas, which check the request, change the player or the shared world and fill the reply.
 * Account data is written through player.Edit and inventory records through player.Change.
 * Portrait joins both sources into one record, for the player's own start and for lookups of
 * others. Social actions can also arrive wrapped in the proxy action, which passes their payload
 * to Answer.
 */
#include "engine/text/Culture.h"
#include "protocol/platform/LoginActions.pb.h"
#include "protocol/platform/Notifications.pb.h"
#include "protocol/platform/Ping.pb.h"
#include "protocol/platform/Proxy.pb.h"
#include "protocol/platform/Warnings.pb.h"
#include "protocol/platform/WebToken.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/BadgeRpc.pb.h"
#include "protocol/social/PlayerNotificationSettings.pb.h"
#include "protocol/social/SocialNotificationClient.pb.h"
#include "rpc/calls/Platform.h"
#include "rpc/calls/Social.h"
#include "standins/server/Actions.h"
#include "standins/server/Identity.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;

// Names that begin so are none yet: the client asks for one.
const std::string kNameless = "InvNm";

// What everybody may see of a player.
Core::ClientPlayerProto Portrait(const Player& player) {
    // A copy, so what is filled in below never reaches the stored account. Level, distance and the
    // other values come from the inventory on each call and replace whatever the account record
    // holds for them.
    Core::ClientPlayerProto record = player.Account.player();
    record.set_level(player.Stats().level());
    record.set_lifetime_meters(player.Stats().total_distance_walked());
    record.set_preferred_resource(player.Stats().preferred_resource());
    // Avatar and banner are optional: without such an inventory item the field stays as the
    // account record had it.
    if (const auto* avatar = player.Find<AvatarProto>()) *record.mutable_avatar() = *avatar;
    if (const auto* banner = player.Find<Badge::BannerProto>()) *record.mutable_banner() = *banner;
    for (const auto* status : player.All<AchievementStatusProto>())
        *record.add_achievement_statuses() = *status;
    for (const auto* unlock : player.All<ClientUiUnlockInventoryProto>())
        record.add_client_ui_unlocks(unlock->id());
    return record;
}

// A template because several reply types carry the same login_detail list.
template <class Reply>
void ListLogins(const Player& player, Reply& reply) {
    for (const Identity& identity : player.Account.identities()) {
        auto& detail = *reply.add_login_detail();
        detail.set_auth_provider_id(identity.provider());
        detail.set_email(identity.email());
    }
}

}  // namespace

// Builds the table once, with static storage, so it is still valid after the return. The lambdas
// capture nothing and keep no state between calls: whatever must last goes into the player or into
// player.World.
Actions AccountRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::GET_OR_CREATE_PLAYER, Anybody>([](Player& player, const auto& request, auto& reply) {
            // Only an account without a player record is set up. For an existing one this block is
            // skipped, so repeated calls change neither name nor creation time, and was_created
            // stays unset.
            if (!player.Account.has_player()) {
                if (!request.create_if_needed()) return false;
                auto& record = player.Edit(&Account::mutable_player);
                record.set_player_id(player.Id);
                // The placeholder is the prefix followed by the id: player "42" becomes "InvNm42".
                // SET_PLAYER_NICKNAME refuses names with this prefix, so nobody can choose one
                // that looks like a placeholder.
                record.set_nickname(kNameless + player.Id);
                record.set_creation_time_ms(player.World.Now());
                player.StartAnew();
                reply.set_was_created(true);
            }
            // Runs on every successful call, also for old accounts, and before Portrait, which
            // lists the unlocks the player holds. Quests whose rule no longer exists are passed
            // over.
            for (const auto* done : player.All<CompletedQuestProto>())  // it may open more by now
                if (const auto* quest = player.World.Rule<Quest::QuestProto>(done->id()))
                    player.Unlock(quest->client_ui_unlock_id());
            *reply.mutable_player() = Portrait(player);
            // Set here and not in Portrait, because Portrait also describes players to others.
            reply.mutable_player()->set_help_desk_user_id(player.Id);
            reply.set_lat_degrees(player.View.latitudeDeg);
            reply.set_lon_degrees(player.View.longitudeDeg);
            return true;
        }),

        On<Method::RESET_PLAYER>([](Player& player, const auto&, auto& reply) {
            player.StartAnew();
            return reply.SUCCESS;
        }),

        // Whoever accepts nothing only asks.
        On<Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE>(
            [](Player& player, const auto& request, auto& reply) {
                // A message of zero bytes has no field set, so a mere question never opens the
                // stats for change. Each version below is then taken separately: a request with
                // only a chat version updates that version and its time, and leaves the other two
                // pairs alone.
                if (request.ByteSizeLong()) {
                    auto& stats = player.Change<PlayerStatsProto>();
                    // Read once, so that versions accepted in one request share the same
                    // timestamp.
                    const uint64_t now = player.World.Seconds();
                    if (!request.terms_of_service_version().empty()) {
                        stats.set_terms_of_service_version(request.terms_of_service_version());
                        stats.set_terms_of_service_acceptance_timestamp(now);
                    }
                    if (!request.chat_terms_of_service_version().empty()) {
                        stats.set_chat_terms_of_service_version(request.chat_terms_of_service_version());
                        stats.set_chat_terms_of_service_acceptance_timestamp(now);
                    }
                    if (!request.privacy_policy_version().empty()) {
                        stats.set_privacy_policy_version(request.privacy_policy_version());
                        stats.set_privacy_policy_acceptance_timestamp(now);
                    }
                }
                // Read after the updates, so the reply shows the versions just accepted next to
                // those accepted earlier.
                const PlayerStatsProto& stats = player.Stats();
                reply.set_terms_of_service_version(stats.terms_of_service_version());
                reply.set_chat_terms_of_service_version(stats.chat_terms_of_service_version());
                reply.set_privacy_policy_version(stats.privacy_policy_version());
                return reply.SUCCESS;
            }),

        On<Method::PLAYER_OPT_INTO_EMAILS>([](Player& player, const auto& request, auto& reply) {
            // Both flags are overwritten on each call. One that the request leaves out reads as
            // its default and replaces the stored choice, so a client has to send both.
            auto& record = player.Edit(&Account::mutable_player);
            record.set_send_marketing_emails(request.send_marketing_emails());
            record.set_send_push_notifications(request.send_push_notifications());
            return reply.SUCCESS;
        }),

        // One record for each id asked for, in that order.
        On<Method::GET_PLAYER_INFO>([](Player& player, const auto& request, auto& reply) {
            const auto& ids = request.player_ids();
            for (auto id = ids.rbegin(); id != ids.rend(); ++id) {  // no caller may rely on their order
                auto& record = *reply.add_players();
                // Set before the lookup, so the entry names its player even if the lambda is not
                // run. When it runs, Portrait replaces the whole record.
                record.set_player_id(*id);
                player.World.With(*id, [&](Player& other) { record = Portrait(other); });
            }
            return reply.SUCCESS;
        }),

        On<Method::SET_PLAYER_NICKNAME>([](Player& player, const auto& request, auto& reply) {
            const std::string& name = request.nickname();
            // This comes before the validity test, so a player who sends back the current
            // placeholder name gets UNCHANGED and not INVALID.
            if (name == player.Account.player().nickname()) return reply.UNCHANGED;
            // Trimming serves only the test for blank names; the name is stored as it was sent.
            if (Trimmed(name).empty() || name.starts_with(kNameless) || name.starts_with("("))
                return reply.INVALID;
            // Looks through all accounts for an exact match. The player's own account cannot
            // match, since an equal name has already returned above.
            for (const auto& [id, account] : player.World.State().accounts())
                if (account.player().nickname() == name) return reply.UNAVAILABLE;
            player.Edit(&Account::mutable_player).set_nickname(name);
            // Counts successful changes only, as every refusal has returned before.
            auto& allowance = *player.Change<PlayerStatsProto>().mutable_name_change_allowance();
            allowance.set_num_changes(allowance.num_changes() + 1);
            return reply.SUCCESS;
        }),

        On<Method::SET_HOME_SETTLEMENT>([](Player& player, const auto& request, auto& reply) {
            const MapObject* place = player.World.Place(request.poi_id());
            // The order matters: place may be null and must be tested before its object is read.
            if (!place || !place->object().static_object().has_settlement_info())
                return reply.INVALID_SETTLEMENT;
            player.Change<PlayerStatsProto>().set_home_settlement_id(request.poi_id());
            return reply.SUCCESS;
        }),

        On<Method::WARNING_DISMISSED>([](Player& player, const auto& request, auto& reply) {
            // One record for each warning type. Every dismissal appends a time, so earlier ones
            // are kept.
            player.Change<Safety::DismissedWarningProto>(int(request.type()))
                .add_dismissed_times(player.World.Seconds());
            return reply.SUCCESS;
        }),

        On<Method::GET_PLAYER_NOTIFICATION_SETTINGS>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_opt_out_categories() = player.Account.refused_notifications();
            return reply.SUCCESS;
        }),

        // Badges are for achievements that the player has reached, each slot holds one. Without any to remove
        // the request holds all that the banner shall have.
        On<Method::CUSTOMIZE_BANNER>([](Player& player, const auto& request, auto& reply) {
            auto& banner = player.Change<Badge::BannerProto>();
            auto& badges = *banner.mutable_badges();
            // Erases the first badge that fits and tells whether there was one. Removal by uid
            // treats a miss as an error, while clearing a slot ignores it.
            const auto remove = [&](auto&& fits) {
                const auto badge = std::ranges::find_if(badges, fits);
                if (badge == badges.end()) return false;
                badges.erase(badge);
                return true;
            };
            // With no removals the banner starts empty: applying badges for slots 0 and 1 leaves
            // exactly those two. If the request removes one badge and applies one, the others
            // stay.
            if (request.remove_badges().empty()) badges.Clear();
            for (const auto& old : request.remove_badges())
                if (!remove([&](const auto& badge) { return badge.uid() == old.uid(); }))
                    return reply.BADGE_NOT_FOUND;
            for (const auto& badge : request.apply_badges()) {
                const auto* status = player.Find<AchievementStatusProto>(badge.achievement_status_id());
                // Only a badge that names an achievement is checked, and a status without any
                // level reached does not count.
                if (badge.has_achievement_status_id() && !(status && status->level_reached()))
                    return reply.BADGE_NOT_FOUND;
                // Frees the slot first, so a new badge replaces the old one. If two applied badges
                // name the same slot, the later one wins.
                remove([&](const auto& other) { return other.slot() == badge.slot(); });
                auto& applied = *badges.Add() = badge;
                // Later removals find a badge by its uid, so one that comes without gets a new
                // one. A uid sent by the client is kept.
                if (applied.uid().empty()) applied.set_uid(player.World.NewId());
            }
            // Counted after all removals and replacements, so swapping a badge on a full banner
            // works: with 3 slots taken, replacing one still gives 3.
            if (badges.size() > int(banner.available_badge_slots())) return reply.TOO_MANY_BADGES;
            const std::string& pattern = request.banner_pattern_id();
            // These two need no ownership, but they differ: an empty id keeps the active pattern,
            // while the default one is stored as the new choice.
            const bool isPlain = pattern.empty() || pattern == "BANNERDEFAULT";
            if (!isPlain && !FirstOrNull(banner.customizations(),
                                         [&](const auto& owned) { return owned.id() == pattern; }))
                return reply.PATTERN_NOT_FOUND;
            if (!pattern.empty()) banner.set_active_pattern_id(pattern);
            return reply.SUCCESS;
        }),

        // The first choice is free, and so is a change before the player has got far.
        On<Method::JOIN_TEAM>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::PlayerPropertiesProto>();
            // A range test, which relies on the playable teams lying without gaps between RED and
            // YELLOW in the enum.
            if (request.team() < Faction::RED || request.team() > Faction::YELLOW) return reply.UNKNOWN_TEAM;
            const auto before = player.Account.player().faction();
            if (before == request.team()) return reply.SUCCESS;
            // Zero means no team yet. The first choice therefore skips the level limit and leaves
            // the time of the last change untouched.
            if (before) {
                // The limit itself is still free: with a limit of 5, a player at level 5 may
                // change and one at level 6 gets TOO_SOON.
                if (player.Stats().level() > int(rules.free_team_change_level())) return reply.TOO_SOON;
                player.Change<PlayerStatsProto>().set_last_team_change_timestamp(player.World.Seconds());
            }
            player.Edit(&Account::mutable_player).set_faction(request.team());
            return reply.SUCCESS;
        }),

        On<Method::SET_AVATAR>([](Player& player, const auto& request, auto& reply) {
            if (!request.has_avatar()) return reply.INVALID_AVATAR;
            const auto* purchases = player.Find<PurchasedItemsProto>();
            // Every channel has to pass before anything is stored; one bad item refuses the whole
            // avatar. Channels without a clothing id are skipped.
            for (const auto& channel : request.avatar().channels()) {
                if (channel.clothing_id().empty()) continue;
                const auto* worn = FirstOrNull(player.World.Rules().settings(), [&](const auto& entry) {
                    return entry.has_clothing() && entry.clothing().id() == channel.clothing_id();
                });
                if (!worn) return reply.INVALID_AVATAR;
                const std::string& price = worn->clothing().store_item_id();
                // Clothing may be worn if it has no store item, if the player holds the item
                // itself, or if its store item is among the purchases. The purchases record may be
                // missing, hence the null test.
                if (!price.empty() && !player.Find<ClothingItemProto>(channel.clothing_id()) &&
                    !(purchases && purchases->purchased_items().contains(price)))
                    return reply.INVALID_AVATAR;
            }
            player.Change<AvatarProto>() = request.avatar();
            return reply.SUCCESS;
        }),

        On<PlatformClientAction::PING, Anybody>([](Player& player, const auto& request, auto& reply) {
            // Needs at least one identity on the account. REMOVE_LOGIN_ACTION keeps to this by
            // refusing to remove the last one.
            const Identity& identity = player.Account.identities(0);
            reply.set_user_info("User{email=" + identity.email() + ",userId=" + player.Id +
                                ",audiences=,authProvider=" + identity.provider() + ",isMinor=" +
                                (identity.provider() == "super_awesome" ? "true" : "false") + "}");
            reply.set_server_info("local");
            // Echoed unchanged, so the caller can match the answer to its ping.
            reply.set_return_value(request.return_value());
            return true;
        }),

        On<PlatformClientAction::LIST_LOGIN_ACTION, Anybody>([](Player& player, const auto&, auto& reply) {
            ListLogins(player, reply);
            return true;
        }),

        On<PlatformClientAction::ADD_LOGIN_ACTION, Anybody>(
            [](Player& player, const auto& request, auto& reply) {
                const Identity identity = ReadIdentity(request.auth_provider_id(), request.inner_message());
                // Only one branch is taken: an identity without a subject could not be read, and
                // one that FindAccount ties to an account is taken. Otherwise it is added and the
                // status stays unset.
                if (identity.subject().empty())
                    reply.set_status(reply.AUTH_FAILURE);
                else if (!FindAccount(player.World.State(), identity).empty())
                    reply.set_status(reply.LOGIN_TAKEN);
                else
                    *player.Edit(&Account::mutable_identities).Add() = identity;
                ListLogins(player, reply);
                // An unset status is zero and means success. The login list is filled in either
                // way.
                return !reply.status();
            }),

        // The last one stays.
        On<PlatformClientAction::REMOVE_LOGIN_ACTION, Anybody>(
            [](Player& player, const auto& request, auto& reply) {
                auto& identities = player.Edit(&Account::mutable_identities);
                // Finds the first identity of that provider; if the account had two of the same,
                // only the first would go.
                const auto removed =
                    std::ranges::find(identities, request.auth_provider_id(), &Identity::provider);
                // With a single identity the answer is LOGIN_NOT_REMOVABLE whatever provider is
                // named. With two or more, it is so only if none matches.
                if (identities.size() < 2 || removed == identities.end())
                    reply.set_status(reply.LOGIN_NOT_REMOVABLE);
                else
                    identities.erase(removed);
                ListLogins(player, reply);
                return !reply.status();
            }),

        On<PlatformClientAction::GET_WEB_TOKEN_ACTION, Anybody>(
            [](Player& player, const auto& request, auto& reply) {
                if (request.client_id().empty()) return reply.ERROR_UNKNOWN;
                // The client id goes in front, so client "web" gets "web-" and a new id. The token
                // is then filed under the player's id, which lets the world lead from a token back
                // to its player.
                reply.set_access_token(request.client_id() + "-" + player.World.NewId());
                player.World.WebTokens[reply.access_token()] = player.Id;
                return reply.SUCCESS;
            }),

        On<PlatformClientAction::GET_OUTSTANDING_WARNINGS, Anybody>(
            [](Player& player, const auto&, auto& reply) {
                for (const int type : player.Account.warnings())
                    reply.add_outstanding_warning()->set_type(
                        Corvane::Platform::Actions::PlatformWarningType(type));
                return true;
            }),
        On<PlatformClientAction::ACKNOWLEDGE_WARNINGS, Anybody>(
            [](Player& player, const auto& request, auto&) {
                auto& warnings = player.Edit(&Account::mutable_warnings);
                // Acknowledged types that the player has no warning for are simply ignored, and a
                // type stored twice goes away twice. The remaining warnings keep their order.
                const auto isRead = [&](int type) {
                    return std::ranges::find(request.warning(), type) != request.warning().end();
                };
                warnings.erase(std::remove_if(warnings.begin(), warnings.end(), isRead), warnings.end());
                return true;
            }),

        // What the game server passes on to the players' social service.
        On<PlatformClientAction::PROXY_SOCIAL_ACTION, Anybody>(
            [](Player& player, const auto& request, auto& reply) {
                // The cast accepts any number, so FindAction must confirm that there is a row for
                // it before Answer runs. Answer works on the same player and yields no value when
                // the request fails, which becomes BAD_REQUEST.
                const auto action = SocialAction(request.action());
                if (!FindAction(action)) return reply.ACTION_NOT_FOUND;
                auto payload = Answer(player, action, request.payload());
                if (!payload) return reply.BAD_REQUEST;
                reply.set_payload(std::move(*payload));
                return reply.COMPLETED;
            }),
        On<SocialAction::REGISTER_PUSH_NOTIFICATION, Anybody>(
            [](Player& player, const auto& request, auto& reply) {
                // Keyed by the phone's token, not by the player: a player can have several phones,
                // and a token registered again belongs to the latest player.
                player.World.Phones[request.gcm_token().registration_id()] = player.Id;
                return reply.SUCCESS;
            }),
        On<SocialAction::UNREGISTER_PUSH_NOTIFICATION, Anybody>(
            [](Player& player, const auto& request, auto& reply) {
                player.World.Phones.erase(request.gcm_token().registration_id());
                return reply.SUCCESS;
            }),
        On<SocialAction::GET_INBOX, Anybody>([](Player& player, const auto& request, auto& reply) {
            // The limit is inclusive: with 1000, a letter created at 1000 is still sent. If none
            // fits, the reply has no inbox at all.
            for (const auto& letter : player.Account.notifications())
                if (letter.create_timestamp_ms() >= request.not_before_ms())
                    *reply.mutable_inbox()->add_notifications() = letter;
            return reply.SUCCESS;
        }),
        On<SocialAction::OPT_OUT_PUSH_NOTIFICATION_CATEGORY, Anybody>(
            [](Player& player, const auto& request, auto&) {
                // Replaces the whole list, so an empty request opts back into everything.
                // GET_PLAYER_NOTIFICATION_SETTINGS returns this same list.
                player.Edit(&Account::mutable_refused_notifications) = request.categories();
                return true;
            }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
