/*
 * Answers what a client asks about its own account: inventory changes, balances, lessons, terms,
 * faction, avatar, mail settings and season. A handler gets the Player, the parsed request and a
 * reply to fill, and its return value says how it went. Records of the inventory are read with
 * Find or Stats and altered through Change, so the client sees them in its next inventory delta.
 * The table at the end ties method numbers to handlers; since the handlers sit in an unnamed
 * namespace, that table is the only way to them.
 */
#include "protocol/gamemaster/FactionRpc.pb.h"
#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "protocol/server/World.pb.h"
#include "rpc/Method.h"
#include "rpc/PlatformClientAction.h"
#include "services/inventory/Currency.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {
namespace {

using namespace Corvane::Platform::Inventory;
using namespace Corvane::Platform::Wallet;
using namespace Faction;
using namespace Inventory;
using namespace Rpc;
using namespace Season;

// Sends what changed after the client's timestamp. With remembers_since at 500, a request from 400
// is treated as 0 and gets all live records, while one from 700 gets only changes after 700,
// deletions among them.
bool GetInventory(Player& player, const GetInventoryProto& request, GetInventoryResponseProto& reply) {
    Account& account = player.Account;
    // Who has seen less than the server remembers gets everything.
    const int64_t since =
        request.timestamp_millis() < account.remembers_since() ? 0 : request.timestamp_millis();
    auto& delta = *reply.mutable_inventory_delta();
    delta.set_original_timestamp(since);
    // A full answer from an empty inventory still carries remembers_since, so the client's next
    // request does not fall below it and cause another full answer.
    delta.set_new_timestamp(std::max(since, account.remembers_since()));
    for (const Holding& holding : account.inventory()) {
        if (holding.changed() <= since) continue;
        // The last holding passed decides the new timestamp, so the inventory has to be in
        // ascending order of changed(). This comes before the skipping of deletions below, because
        // a deletion that is the newest change must still move the time forward.
        delta.set_new_timestamp(holding.changed());
        // A client that starts from nothing has no record to delete, so a full answer leaves the
        // keys of deleted records out.
        if (!since && holding.has_deleted()) continue;
        auto& change = *delta.add_inventory_item();
        change.set_modified_timestamp(holding.changed());
        if (holding.has_item())
            change.set_item(MessageBytes(holding.item()));
        else
            change.set_deleted_item_key(MessageBytes(holding.deleted()));
    }
    // After a full answer the deletions are dropped. Raising remembers_since with them is what
    // keeps this right: a client with an older timestamp can no longer be told what vanished, so
    // it has to get everything.
    if (!since) {
        auto& inventory = *account.mutable_inventory();
        inventory.erase(
            std::remove_if(inventory.begin(), inventory.end(), std::mem_fn(&Holding::has_deleted)),
            inventory.end());
        account.set_remembers_since(delta.new_timestamp());
    }
    return true;
}

// Starts at 1 to leave out the zero value of the enum, and lists types with a balance of zero as
// well. Currencies go out by name, not by number.
bool GetWallet(Player& player, const GetWalletRequestProto&, GetWalletResponseProto& reply) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type) {
        auto& balance = *reply.add_balances();
        balance.set_currency(ResourceType_Name(Resource::ResourceType(type)));
        balance.set_amount(Amount(player.Account.balances(), Resource::ResourceType(type)));
    }
    return true;
}

AddPlayerCompletedTutorialStepResponseProto::Result AddTutorialStep(
    Player& player, const AddPlayerCompletedTutorialStepRequestProto& request,
    AddPlayerCompletedTutorialStepResponseProto& reply) {
    // An empty or already known step changes nothing and still succeeds. The reply asks Stats()
    // again instead of using this reference, because Change may have made the record in between.
    const auto& done = player.Stats().completed_tutorial_steps();
    if (!request.completed_step().empty() && std::ranges::find(done, request.completed_step()) == done.end())
        player.Change<PlayerStatsProto>().add_completed_tutorial_steps(request.completed_step());
    *reply.mutable_completed_steps() = player.Stats().completed_tutorial_steps();
    return reply.SUCCESS;
}

ResetPlayerResponseProto::Result Reset(Player& player, const ResetPlayerRequestProto&,
                                       ResetPlayerResponseProto& reply) {
    player.StartAnew();
    return reply.SUCCESS;
}

GetOrUpdatePlayerTermsOfServiceVersionResponseProto::Result AcceptTerms(
    Player& player, const GetOrUpdatePlayerTermsOfServiceVersionRequestProto& request,
    GetOrUpdatePlayerTermsOfServiceVersionResponseProto& reply) {
    // A request with no field set has size zero and only reads the versions. Otherwise each
    // version that is not empty is stored with its own time of acceptance, and the others stay as
    // they were.
    if (request.ByteSizeLong()) {
        auto& stats = player.Change<PlayerStatsProto>();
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
    const PlayerStatsProto& stats = player.Stats();
    reply.set_terms_of_service_version(stats.terms_of_service_version());
    reply.set_chat_terms_of_service_version(stats.chat_terms_of_service_version());
    reply.set_privacy_policy_version(stats.privacy_policy_version());
    return reply.SUCCESS;
}

// The first choice is free, and so is a change before the player has got far.
JoinTeamResponseProto::Result JoinTeam(Player& player, const JoinTeamRequestProto& request,
                                       JoinTeamResponseProto& reply) {
    // Also turns away 0, which stands for no faction yet in the check below.
    if (request.team() < RED || request.team() > YELLOW) return reply.UNKNOWN_TEAM;
    auto& record = *player.Account.mutable_player();
    // Asking for the present faction succeeds before the level is looked at, so repeating a
    // request is never too soon and leaves the time of the last change alone.
    if (record.faction() == request.team()) return reply.SUCCESS;
    if (record.faction()) {
        // The limit itself is still free: with a free_team_change_level of 5, a player of level 5
        // may change and one of level 6 may not.
        if (player.Stats().level() >
            int(player.World.Settings<Gmt::PlayerPropertiesProto>().free_team_change_level()))
            return reply.TOO_SOON;
        player.Change<PlayerStatsProto>().set_last_team_change_timestamp(player.World.Seconds());
    }
    record.set_faction(request.team());
    return reply.SUCCESS;
}

// Checks every channel before the avatar is stored, so one bad piece of clothing refuses the whole
// request and the old avatar stays. Channels without clothing pass.
SetAvatarResponseProto::Result SetAvatar(Player& player, const SetAvatarRequestProto& request,
                                         SetAvatarResponseProto& reply) {
    if (!request.has_avatar()) return reply.INVALID_AVATAR;
    // Null for somebody who has no such record, hence the test before it is used below.
    const auto* purchases = player.Find<PurchasedItemsProto>();
    for (const auto& channel : request.avatar().channels()) {
        if (channel.clothing_id().empty()) continue;
        const auto* worn = FirstOrNull(player.World.Rules().settings(), [&](const auto& entry) {
            return entry.has_clothing() && entry.clothing().id() == channel.clothing_id();
        });
        if (!worn) return reply.INVALID_AVATAR;
        // Clothing without a store item is free for everybody. The rest must be held as a clothing
        // item or have its store item among the purchases.
        const std::string& price = worn->clothing().store_item_id();
        if (!price.empty() && !player.Find<ClothingItemProto>(channel.clothing_id()) &&
            !(purchases && purchases->purchased_items().contains(price)))
            return reply.INVALID_AVATAR;
    }
    player.Change<AvatarProto>() = request.avatar();
    return reply.SUCCESS;
}

PlayerOptIntoEmailsResponseProto::Result OptIntoEmails(Player& player,
                                                       const PlayerOptIntoEmailsRequestProto& request,
                                                       PlayerOptIntoEmailsResponseProto& reply) {
    player.Account.mutable_player()->set_send_marketing_emails(request.send_marketing_emails());
    player.Account.mutable_player()->set_send_push_notifications(request.send_push_notifications());
    return reply.SUCCESS;
}

// One region takes part, so its scores are those of the whole world.
Leaderboard::FactionScoreProto ScoresOf(GameWorld& world, const std::string& season) {
    // A copy, so that filling in factions below does not write to the state of the world.
    Leaderboard::FactionScoreProto scores;
    if (const auto& all = world.State().scores(); all.contains(season)) scores = all.at(season);
    // Indexing a protobuf map makes a missing entry with its default, so all three factions are in
    // the reply, even for a season without scores.
    for (const FactionColor faction : {RED, BLUE, YELLOW})
        (*scores.mutable_faction_scores())[FactionColor_Name(faction)];
    return scores;
}

// Players keep everything from one season to the next, so they need not choose what to take along.
TransferSeasonalDataResponseProto::Result TransferSeasonalData(Player& player,
                                                               const TransferSeasonalDataRequestProto&,
                                                               TransferSeasonalDataResponseProto& reply) {
    // Only the season in the player's stats is moved on, and that same field tells a second
    // request that it was done.
    const std::string season = player.World.SeasonAfter().id();
    if (player.Stats().season_id() == season) return reply.ALREADY_TRANSFERRED;
    player.Change<PlayerStatsProto>().set_season_id(season);
    return reply.SUCCESS;
}

GetFactionScoresResponseProto::Result GetFactionScores(Player& player,
                                                       const GetFactionScoresRequestProto& request,
                                                       GetFactionScoresResponseProto& reply) {
    const std::string season =
        request.season_id().empty() ? player.World.SeasonAfter().id() : request.season_id();
    // Copies the scores into the reply first and then completes them there. The region is merely
    // echoed and does not select anything.
    auto& scores = *reply.mutable_faction_scores() = ScoresOf(player.World, season);
    scores.set_season_id(season);
    scores.set_region_id(request.region_id());
    scores.set_last_aggregated_time(player.World.Seconds());
    return reply.SUCCESS;
}

}  // namespace

// The handlers for inventory and wallet return a bool and the others a Result; Answer takes both
// kinds. The rows are static, so a view of them outlives the call.
Actions PlayerActions() {
    static constexpr ActionRow kRows[] = {
        {PlatformClientAction::GET_INVENTORY, Answer<GetInventory>},
        {GET_WALLET, Answer<GetWallet>},
        {Method::ADD_COMPLETED_TUTORIAL_STEP, Answer<AddTutorialStep>},
        {Method::RESET_PLAYER, Answer<Reset>},
        {Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE, Answer<AcceptTerms>},
        {Method::JOIN_TEAM, Answer<JoinTeam>},
        {Method::SET_AVATAR, Answer<SetAvatar>},
        {Method::PLAYER_OPT_INTO_EMAILS, Answer<OptIntoEmails>},
        {Method::GET_FACTION_SCORES, Answer<GetFactionScores>},
        {Method::TRANSFER_SEASONAL_DATA, Answer<TransferSeasonalData>},
    };
    return kRows;
}

}  // namespace Orvex::StandIns
