/*
 * Lets the accounts that have habits act by themselves among the players. LiveOn first turns the
 * day and the season, then gives each resident whose time has come one turn, in which the acts of
 * kActs are tried in order until one returns true. Some acts edit the world directly, while others
 * build a request and send it through Answer, so that the handlers for clients decide on it. The
 * acts share no variables: friendships, trades, chat and map objects tell them what is left to do.
 */
#include "standins/server/Residents.h"

#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/Currency.h"
#include "services/minigames/FabledHarvest.h"
#include "standins/server/Actions.h"
#include "standins/server/Company.h"
#include "standins/server/Neighbourhood.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;

// Each act looks for something to do and says whether there was anything. They only see the world, so nothing
// is forgotten when the game is closed in between.
bool AcceptFriends(Player& person) {
    // Only the person on side 1 accepts; on side 0 they wait for the other. Returning right after
    // the edit means that one turn accepts one friend.
    for (const auto& [key, friendship] : InOrder(person.World.State().friendships()))
        if (!friendship->accepted() && person.SideOf(*friendship) == 1) {
            person.World.Edit(&World::mutable_friendships, key).set_accepted(true);
            person.World.Wake(person.Id, 10);  // to send something
            return true;
        }
    return false;
}

// For a friend who may play and has no game yet.
bool SetUpGame(Player& person) {
    if (!person.All<PrivateGameStatusProto>().empty()) return false;
    for (const auto& [id, account] : InOrder(person.World.State().accounts())) {
        // Skips other residents, so games are set up only for accounts without habits.
        if (account->has_habits() || !AreFriends(person, id)) continue;
        bool mayPlay = false;
        // The friend's records are read as that friend, inside With, and the finding leaves
        // through the captured flag.
        person.World.With(id, [&](Player& other) {
            mayPlay = std::ranges::count(other.Stats().unlocked_features(), Feature::PRIVATE_GAME_FEATURES) &&
                      other.All<PrivateGameStatusProto>().empty();
        });
        if (!mayPlay) continue;
        RequestOf<Method::CREATE_PRIVATE_GAME> request;
        request.set_name("Three days among friends");
        request.add_player_ids(id);
        request.set_start_time(person.World.Seconds());
        // Three days in seconds, 259200, counted from the start time above.
        request.set_end_time(person.World.Seconds() + 3 * 86400);
        request.set_max_players(20);
        ReplyOf<Method::CREATE_PRIVATE_GAME> reply;
        const auto answer = Answer(person, Method::CREATE_PRIVATE_GAME, MessageBytes(request));
        // A refused request returns false, so the turn goes on to the next act instead of being
        // lost.
        return answer && ParseMessage(*answer, reply) && reply.result() == reply.SUCCESS;
    }
    return false;
}

// The nearest Fabled Harvest around somebody that nobody has joined yet and that leaves time for a game.
const MapObject* HarvestFor(const Player& guest) {
    // Looking this far ahead treats a harvest that ends too soon as finished: one that ends in 200
    // seconds is passed over.
    constexpr int64_t kGameSeconds = 300;
    const GameWorld& world = guest.World;
    const MapObject* nearest = nullptr;
    // Serves as the limit as well as the first value to beat. A place at exactly 1000 metres does
    // not count, and with nothing nearer the result stays null.
    double least = 1000;  // metres
    for (const auto& [id, place] : InOrder(world.State().map_objects())) {
        const auto& event = place->object().static_object().fabled_harvest();
        if (event.id().empty() || !FabledHarvest::HasEventStarted(event, world.Seconds()) ||
            FabledHarvest::HasEventFinished(event, world.Settings<Gmt::FabledHarvestPropertiesProto>(),
                                            world.Seconds() + kGameSeconds) ||
            !ValueOr(world.State().harvests(), event.id()).event().rooms().empty())
            continue;
        if (const double distance = DistanceM(guest.View, place->place()); distance < least)
            least = distance, nearest = place;
    }
    return nearest;
}

// A friend who is here, knows settlements and is not in another harvest.
bool InviteToHarvest(Player& person) {
    using Joined = JoinedFabledHarvestGameProto;
    // Takes the first visitor for whom a harvest is found. Visitors who are no friends, are busy
    // or have none near them leave the id empty and are passed over.
    for (const auto& [id, visitor] : person.World.Visitors) {
        if (!AreFriends(person, id)) continue;
        std::string harvest;
        person.World.With(id, [&](Player& friend_) {
            // A joined game keeps a friend busy until its rewards are redeemed.
            const bool isBusy = std::ranges::any_of(
                friend_.All<Joined>(), [](const Joined* game) { return !FabledHarvest::HasRedeemed(*game); });
            const MapObject* place = isBusy ? nullptr : HarvestFor(friend_);
            if (place && friend_.Find<ClientUiUnlockInventoryProto>("MAP_VIEW_SETTLEMENTS"))
                harvest = place->object().static_object().fabled_harvest().id();
        });
        if (harvest.empty()) continue;
        // Given before the request to join, so that the resident has the price of the ticket
        // whatever they owned.
        person.Give(Resource::FABLED,
                    person.World.Settings<Gmt::FabledHarvestPropertiesProto>().ticket_cost_to_enter_game());
        RequestOf<Method::JOIN_FABLED_HARVEST> start;
        start.set_game_id(harvest);
        Answer(person, Method::JOIN_FABLED_HARVEST, MessageBytes(start));
        RequestOf<Method::INVITE_TO_FABLED_HARVEST> invitation;
        invitation.set_game_id(harvest);
        invitation.add_player_ids(id);
        Answer(person, Method::INVITE_TO_FABLED_HARVEST, MessageBytes(invitation));
        // Neither answer above is looked at; this result stands for them. If joining left no
        // record there is nothing to remove, and false lets the next act have its try.
        return person.Remove<Joined>(harvest);  // its rewards are of no use to them
    }
    return false;
}

// What a friend asks them to play they try, and from then on they play it.
bool TryGames(Player& person) {
    // Reads the invitations that InviteToGames leaves in the friend's notes. Somebody on side 0
    // looks at notes(1) and the reverse, so both notes must exist. One game is taken up per turn,
    // and Plays skips it from then on.
    for (const auto& [key, friendship] : InOrder(person.World.State().friendships())) {
        const int side = person.SideOf(*friendship);
        if (side < 0 || friendship->notes_size() < 2) continue;
        for (const std::string& game : friendship->notes(1 - side).invited_games()) {
            if (Plays(person.Account, game)) continue;
            auto& tried = *person.Edit(&Account::mutable_other_games).Add();
            tried.set_app_key(game);
            tried.set_codename(person.Account.player().nickname());
            tried.set_level(1);
            tried.set_signed_up_timestamp_ms(person.World.Now());
            tried.set_last_played_timestamp_ms(person.World.Now());
            return true;
        }
    }
    return false;
}

// Friends hear once of each game that they don't play.
bool InviteToGames(Player& person) {
    for (const auto& [key, friendship] : InOrder(person.World.State().friendships())) {
        const int side = person.SideOf(*friendship);
        if (side < 0 || !friendship->accepted()) continue;
        const std::string id = friendship->players(1 - side);
        // A copy of the friend's account, used only to decide; the invitation itself is written
        // through With below.
        const Account friend_ = ValueOr(person.World.State().accounts(), id);
        for (const auto& game : person.Account.other_games()) {
            // AddOnce must come last, because it writes the game into the notes as it checks.
            // Placed earlier, it would mark games as mentioned that the friend already plays and
            // was never told of.
            if (friend_.has_habits() || Plays(friend_, game.app_key()) ||
                !AddOnce(*NotesOn(person, id).mutable_invited_games(), game.app_key()))
                continue;
            person.World.With(id, [&](Player& invited) {
                auto& invites = invited.Edit(&Account::mutable_game_invites);
                // Invitations are kept one per game. When a second friend suggests the same game,
                // their name joins the existing entry, which becomes new again.
                const auto known =
                    std::ranges::find(invites, game.app_key(), [](const auto& one) { return one.app_key(); });
                auto& invite = known == invites.end() ? *invites.Add() : *known;
                invite.set_app_key(game.app_key());
                invite.set_status(invite.NEW);
                AddOnce(*invite.mutable_friend_profile_names(), person.Account.player().nickname());
            });
            return true;
        }
    }
    return false;
}

// Speaks only where the last message came from an account without habits. Once one resident has
// answered, the last speaker is a resident, and all of them stay silent there until a player
// writes again.
bool Chat(Player& person) {
    const auto& sayings = person.Account.habits().sayings();
    for (const auto& [id, channel] : InOrder(person.World.State().chat())) {
        if (channel->messages().empty() || sayings.empty() || !MayHear(person, id)) continue;
        const std::string& last = channel->messages().rbegin()->chat_message().sender_info().user_id();
        const auto speaker = person.World.State().accounts().find(last);
        if (speaker == person.World.State().accounts().end() || speaker->second.has_habits()) continue;
        std::string text = sayings[person.World.Draw(sayings.size())];
        // The placeholder is 6 characters long. The code is shown in groups, 123456789012 as 1234
        // 5678 9012, and needs at least 8 characters, since substr(8) throws on a shorter one.
        if (const auto at = text.find("{code}"); at != text.npos) {
            const std::string code = FriendCode(person);
            text.replace(at, 6, code.substr(0, 4) + " " + code.substr(4, 4) + " " + code.substr(8));
        }
        Say(person, id, text);
        return true;
    }
    return false;
}

// Whoever knows nobody is asked by the first who sees that.
bool InviteNewcomers(Player& person) {
    for (const auto& [id, account] : InOrder(person.World.State().accounts())) {
        if (account->has_habits() || !account->has_player() || id == person.Id) continue;
        // A friendship that is not accepted yet counts too, so somebody who has already been asked
        // is left alone by the other residents.
        const bool knowsSomebody = std::ranges::any_of(
            person.World.State().friendships(),
            [&](const auto& entry) { return std::ranges::count(entry.second.players(), id) > 0; });
        if (!knowsSomebody) return AskToBeFriends(person, id);
    }
    return false;
}

// Once both have sent one.
bool OpenTradeBox(Player& person) {
    for (const auto& [key, friendship] : InOrder(person.World.State().friendships())) {
        const int side = person.SideOf(*friendship);
        // The friend's box must be sent and the resident's own version must have caught up. With
        // theirs at 4 and mine at 3 nothing happens here, and SendTradeBox answers first; with
        // both at 4 the box can be opened.
        if (side < 0 ||
            friendship->trades(1 - side).trade_offer().trade_box().status() != TradeBoxProto::SENT ||
            friendship->trades(side).version() < friendship->trades(1 - side).version())
            continue;
        RequestOf<Method::OPEN_TRADE> request;
        request.set_sender_id(friendship->players(1 - side));
        request.set_tradebox_uid(friendship->trades(1 - side).trade_offer().trade_box().uid());
        return Answer(person, Method::OPEN_TRADE, MessageBytes(request)).has_value();
    }
    return false;
}

// An answer to a friend's box has the same version as the box, a new one the next.
bool SendTradeBox(Player& person) {
    for (const auto& [key, friendship] : InOrder(person.World.State().friendships())) {
        const int side = person.SideOf(*friendship);
        if (side < 0 || !friendship->accepted()) continue;
        const auto &mine = friendship->trades(side), &theirs = friendship->trades(1 - side);
        const bool answers = theirs.version() > mine.version() &&
                             theirs.trade_offer().trade_box().status() == TradeBoxProto::SENT;
        // An answer may go out at any time, but a new box waits until the last one was sent before
        // today.
        if (!answers && mine.last_send_timestamp() >= person.World.Today()) continue;
        auto& trade = *person.World.Edit(&World::mutable_friendships, key).mutable_trades(side);
        // Adds 1 only for a new box. Mine 3 and theirs 4, still sent, gives 4 as the answer; both
        // at 4 gives 5.
        trade.set_version(std::max(mine.version(), theirs.version()) + !answers);
        trade.set_last_send_timestamp(person.World.Seconds());
        auto& box = *trade.mutable_trade_offer()->mutable_trade_box();
        box.set_uid(person.World.NewId());
        box.set_status(box.SENT);
        // Draws one of five types, which must follow GRAIN without a gap in the enum.
        box.set_resource_type(Resource::ResourceType(Resource::GRAIN + person.World.Draw(5)));
        TellOrigin(person.World, box);
        return true;
    }
    return false;
}

// One step towards a tile beside those that the faction has.
bool Grow(Player& person, const std::string& id) {
    // A copy, because a purchase changes the tiles of the town while the loop below still goes
    // over them.
    const Rpc::SettlementProto town = person.World.Place(id)->object().static_object().settlement_info();
    // Hands out some of every resource from GRAIN to ORE first, so the tile's price can be met
    // whichever of them it asks for.
    for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
        person.Give(Resource::ResourceType(type), kPiecesPerCard);
    for (const auto& entry : town.tiles()) {
        // The faction of a tile that is not purchased yet tells who may work on it.
        if (entry.value().purchased() || entry.value().faction() != person.Account.player().faction())
            continue;
        RequestOf<Method::PURCHASE_TILE> request;
        request.set_poi_id(id);
        *request.mutable_tile_id() = entry.value().index();
        request.set_contribution(1);
        ReplyOf<Method::PURCHASE_TILE> reply;
        const auto answer = Answer(person, Method::PURCHASE_TILE, MessageBytes(request));
        // Only a reply with a tile counts as a step; after any other the next tile is tried.
        if (answer && ParseMessage(*answer, reply) && reply.has_tile()) return true;
    }
    return false;
}

// Goes by the rules that clients go by: a new building, a step towards a tile, or a stone for an old
// building. No town is built in a day, and its last free plot is for somebody else.
bool Build(Player& person) {
    // Goes on only when 0 is drawn, about one turn in ten; otherwise the turn passes to
    // EarnPoints.
    if (person.World.Draw(10)) return false;
    std::vector<std::string> towns;
    for (const auto& [id, place] : InOrder(person.World.State().map_objects()))
        if (place->object().static_object().has_settlement_info()) towns.push_back(id);
    // Starts at a random town and still reaches all of them: A, B, C with a draw of 1 becomes B,
    // C, A.
    std::ranges::rotate(towns, towns.begin() + person.World.Draw(int(towns.size())));
    for (const std::string& id : towns) {
        // Holds the plots of the resident's own faction only, as copies, split by whether a
        // building stands on them.
        std::vector<Rpc::BuildPlotProto> free, built;
        for (const auto& entry : person.World.Place(id)->object().static_object().settlement_info().plots())
            if (entry.value().faction() == person.Account.player().faction())
                (entry.value().building_id().empty() ? free : built).push_back(entry.value());
        // With two free plots one is built on, and with one left this step is skipped.
        if (free.size() > 1) {
            Settlement::BuildSettlementPlotRequestProto request;
            request.set_poi_id(id);
            *request.mutable_plot_id() = free[0].index();
            // The card is given first because the request names it by uid. The building is one of
            // two, by a toss.
            request.set_card_uid(
                person.GiveCard(person.World.Draw(2) ? Known::Cards.Monument : "watchtower-card"));
            Answer(person, Method::BUILD_SETTLEMENT_PLOT, MessageBytes(request));
            return true;
        }
        // Half the time a tile is tried before the old buildings. If Grow finds none to work on,
        // the same town goes on to its buildings.
        if (person.World.Draw(2) && Grow(person, id)) return true;
        for (const Rpc::BuildPlotProto& plot : built) {
            const auto* building = person.World.Rule<Building::BuildingProto>(plot.building_id());
            // Passes over buildings without a rule and those at their highest level, which have no
            // use for another card.
            if (!building || plot.level() >= building->max_level()) continue;
            Settlement::ContributeToBuildingRequestProto request;
            request.set_poi_id(id);
            *request.mutable_plot_id() = plot.index();
            // The card has to be the one that belongs to this building, so its id comes from the
            // building's rule.
            request.add_card_uid(person.GiveCard(building->card_id()));
            Answer(person, Method::CONTRIBUTE_TO_BUILDING, MessageBytes(request));
            return true;
        }
    }
    return false;
}

// Whoever is behind tries harder: a season stays open until its last days.
bool EarnPoints(Player& person) {
    // The leading faction's residents get 1 to 5 points and the others 1 to 15, which is 3 against
    // 8 on average.
    const bool leads =
        person.World.PlaceOf(person.Account.player().faction(), person.World.SeasonAfter().id()) == 1;
    person.GiveVictoryPoints(1 + person.World.Draw(leads ? 5 : 15));
    return true;
}

// The order is the priority, as the first act that returns true ends the turn. EarnPoints always
// returns true, so it has to stay last: an act placed after it would never run.
constexpr bool (*kActs[])(Player&) = {
    Chat,         AcceptFriends, JoinPrivateGame, TryGames,        InviteNewcomers, OpenTradeBox,
    SendTradeBox, InviteToGames, SetUpGame,       InviteToHarvest, Build,           EarnPoints};

}  // namespace

// In a new season all factions begin anew, in every town.
static void BeginSeason(GameWorld& world) {
    auto& state = world.MutableState();
    const std::string season = world.SeasonAfter().id();
    // The season's entry in scores() marks that it has begun. It is made right after this check,
    // so later calls return here and the towns are cleared once.
    if (!world.IsSeasonRunning() || state.scores().contains(season)) return;
    (*state.mutable_scores())[season];
    for (auto& [id, place] : *state.mutable_map_objects()) {
        if (!place.object().static_object().has_settlement_info()) continue;
        place.mutable_object()
            ->mutable_static_object()
            ->mutable_settlement_info()
            ->clear_faction_vp_amounts();
        // Gives each cleared town a new change number, so that its change can be told from what
        // was there before.
        place.set_changed(world.NextChange());
    }
}

// A ticket for a day ends with it.
static void BeginDay(GameWorld& world) {
    auto& state = world.MutableState();
    // Runs once for each new value of Today(). After several days without a call the tickets are
    // still cleared just once, for players and residents alike.
    if (state.today() == world.Today()) return;
    state.set_today(world.Today());
    for (auto& [id, account] : *state.mutable_accounts()) account.mutable_balances()->clear_fabled_timed();
}

// Day and season come before the turns, so that points earned in them fall into the new season and
// not among those cleared for it.
void LiveOn(GameWorld& world) {
    BeginDay(world);
    BeginSeason(world);
    for (const auto& [id, account] : InOrder(world.State().accounts())) {
        if (!account->has_habits() || account->habits().next_act() > world.Seconds()) continue;
        world.With(id, [&](Player& person) {
            Habits& habits = person.Edit(&Account::mutable_habits);
            // Counts from now and not from the time that was missed: at 1000 with a pause of 600
            // the next turn is at 1600, however late this one is. It is set before the acts, so a
            // new time that an act brings about is not overwritten.
            habits.set_next_act(world.Seconds() + habits.pause());
            for (const auto act : kActs)
                if (act(person)) break;
            person.ForgetDeletions();  // no client asks for them
        });
        // Closes each resident's turn as an action of its own before the next one begins;
        // references to records from the turn must not be used after it.
        world.EndAction(false);
    }
}

}  // namespace Orvex::StandIns
