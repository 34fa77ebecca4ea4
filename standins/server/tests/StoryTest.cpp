/*
 * Plays quests by sending the server the requests of a client, and checks that the deeds are
 * counted. The helpers of the fixture each do one deed, mostly through Do, which expects success,
 * or through Work, which tries plots until one takes the card. The first test walks a table of
 * quests in order, each row building on what the rows before it left in the world. The second
 * hands out every quest of the rules at once and repeats a deed per kind of objective until none
 * of that kind is open. The last two check that earlier friendships and finished quests still
 * count later.
 */
#include "guide/TutorialSteps.h"
#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/PurchaseActions.pb.h"
#include "protocol/inventory/TreasureMapActions.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/math/H3.h"
#include "standins/server/Harvests.h"
#include "standins/server/Settlement.h"
#include "standins/server/tests/SettledWorld.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;

// What a player does on the way through the story, by the calls of the client.
struct StoryTest : SettledWorld {
    StoryTest() {
        // The partner for SwapBoxes and for the private game.
        Newcomer("bob", Faction::BLUE);
        // Leaves room for the gifts of the helpers: TradeAtBank alone gives 400 wool at once, and
        // each contribution brings a card.
        player.Change<PlayerStatsProto>().mutable_limits()->set_resource_limit(1000);
        player.Change<PlayerStatsProto>().mutable_limits()->set_dev_card_limit(1000);
    }

    template <auto Id, std::invocable<RequestOf<Id>&> Fill>
    ReplyOf<Id> Do(Fill fill) {
        // The result enums differ from reply to reply, so they are compared as numbers, with 1 for
        // success. A failure doesn't end the test, and the reply is returned in either case for
        // callers that read an id from it.
        const ReplyOf<Id> reply = Ask<Id>(fill);
        EXPECT_EQ(int(reply.result()), 1) << EnumText(Id);
        return reply;
    }
    void Learn(std::initializer_list<const char*> steps) {
        for (const char* step : steps)
            Do<Method::ADD_COMPLETED_TUTORIAL_STEP>([&](auto& request) { request.set_completed_step(step); });
    }
    void Toss() {
        Do<Method::DICE_TOSS_MINIGAME>([&](auto& request) {
            // A new card for each toss, so a toss can be repeated whatever became of the card
            // before.
            request.set_card_uid(player.GiveCard("dice-wool"));
            request.add_rolls()->add_resources(Resource::WOOL);
        });
    }
    // On the first plot that takes it.
    template <auto Id>
    void Work(const char* card, auto plots) {
        // The one card is offered to plot after plot until a reply has the result 1. Refusals on
        // the way are expected, hence Ask and not Do; it's a failure only if no plot takes it. The
        // plots come by value, since a request may change the settlement while the loop still runs
        // over them.
        const std::string uid = player.GiveCard(card);
        const bool isDone = std::ranges::any_of(plots, [&](const auto& plot) {
            return Ask<Id>([&](auto& request) {
                       *request.mutable_plot_id() = plot.value().index();
                       // The requests that have a poi field get the town, and the card goes into a
                       // repeated or a single field, whichever there is. This has to stay a
                       // generic lambda: only where the type of the request is a template
                       // parameter does a missing field make the check false instead of stopping
                       // the build.
                       if constexpr (requires { request.set_poi_id(town); }) request.set_poi_id(town);
                       if constexpr (requires { request.add_card_uid(uid); })
                           request.add_card_uid(uid);
                       else
                           request.set_card_uid(uid);
                   }).result() == 1;
        });
        EXPECT_TRUE(isDone) << EnumText(Id);
    }
    // A copy, as auto drops the reference. Each Work gets a fresh one, so Contribute sees the
    // building that Build has begun.
    auto OwnPlots() { return player.Own<Rpc::SoloSettlementProto>()->settlement().plots(); }
    void Build() { Work<Method::BUILD_SOLO_PLOT>(Known::Cards.Monument, OwnPlots()); }
    // Each round gives and plays one card, so Contribute(5) takes five. Each also starts again
    // from the first plot, so a later plot gets nothing while an earlier one still takes the card.
    void Contribute(int times) {
        while (times--) Work<Method::CONTRIBUTE_TO_SOLO_BUILDING>(Known::Cards.Monument, OwnPlots());
    }
    void Train() {
        Learn({MainTutorialSteps::CORE_FTUE, MainTutorialSteps::SOLO_SETTLEMENT_INTRO,
               MainTutorialSteps::PLAY_DICE_MINIGAME});
    }
    void Craft() {
        Do<Method::CRAFT_CARD>([](auto& request) { request.add_card_ids(Known::Cards.Monument); });
    }
    void HelpTown() {
        // The building comes first, so that the three contributions have a plot to go to even if
        // nothing was under construction in the town.
        Work<Method::BUILD_SETTLEMENT_PLOT>(Known::Cards.Monument, Town().plots());
        for (int i = 0; i < 3; ++i)
            Work<Method::CONTRIBUTE_TO_BUILDING>(Known::Cards.Monument, Town().plots());
    }
    void TradeAtBank() {
        // Given right here and traded in full, so the exchange doesn't depend on what earlier
        // deeds have left over.
        player.Give(Resource::WOOL, 400);
        Do<Method::EXCHANGE_CURRENCY>([](auto& request) {
            request.mutable_currencies_from()->set_wool(400);
            request.set_type_to(Resource::GRAIN);
        });
    }
    void BuildAtHome() {
        Work<Method::BUILD_PERSONAL_PLOT>("sawmill-card",
                                          player.Own<Rpc::PersonalSettlementProto>()->plots());
    }
    void Research() {
        // The points have to be there before the request. It names no fixed card but takes the
        // first that the player can unlock at that moment, so the list mustn't be empty.
        player.Give(Resource::RESEARCH_POINT, 100);
        Do<Method::UNLOCK_CARD>(
            [&](auto& request) { request.set_card_id(player.Stats().unlockable_cards(0)); });
    }
    void SearchShrubs(size_t count) {
        // The ids are gathered before anything is revealed, because a reveal may change the map of
        // objects, which mustn't happen during the loop over it. If there are fewer shrubs than
        // asked for, those few are revealed and nothing is reported here.
        std::vector<std::string> shrubs;
        for (const auto& [id, object] : world.State().map_objects())
            if (id.starts_with("shrub-") && shrubs.size() < count) shrubs.push_back(id);
        for (const std::string& id : shrubs)
            Do<Method::REVEAL_MAP_OBJECT>([&](auto& request) { request.set_id(id); });
    }
    void HarvestCentres(std::initializer_list<const char*> ids) {
        for (const char* id : ids)
            Do<Method::HARVEST_RESOURCE_CENTER>([&](auto& request) { request.set_poi_id(id); });
    }
    void Walk(int metres) {
        constexpr int kStep = 50;
        // Both ends are included, so Walk(1000) takes 21 steps of 50 metres, 1050 in all. A degree
        // of latitude is about 111 km, which makes a step some 0.00045 degrees to the north. The
        // clock doesn't move meanwhile.
        for (int way = 0; way <= metres; way += kStep) {
            world.Visitors["ada"].view.latitudeDeg += kStep / 111'000.;
            Player walker(world, "ada");
            // The request has no content: the new position is the one just written to the
            // visitor's view.
            Answer(walker, Method::UPDATE_PLAYER_POSITION, "");
        }
    }
    // Both send a box; each opens that of the other.
    void SwapBoxes() {
        // Written straight into the state, without the requests for making friends. Each of the
        // two gets an entry in players and one in trades, so the two lists match by index.
        Friendship& friendship = (*world.MutableState().mutable_friendships())["ada-bob"];
        for (const char* id : {"ada", "bob"}) {
            friendship.add_players(id);
            friendship.add_trades();
        }
        friendship.set_accepted(true);
        Player bob(world, "bob");
        const auto boxOf = [](Player& owner, Resource::ResourceType type) {
            owner.GiveTradeBox(type);
            // Relies on a new box being put at the end of its owner's list.
            return owner.All<TradeBoxProto>().back()->uid();
        };
        // Kept for later, as it's this box that ada opens at the end, by the uid it had when bob
        // sent it.
        const std::string theirs = boxOf(bob, Resource::ORE);
        RequestOf<Method::SEND_TRADE> gift;
        gift.set_receiver_id("ada");
        gift.set_tradebox_uid(theirs);
        // Goes to Answer directly, since Ask and Do speak for the fixture's own player.
        Answer(bob, Method::SEND_TRADE, MessageBytes(gift));
        Do<Method::SEND_TRADE>([&](auto& request) {
            request.set_receiver_id("bob");
            request.set_tradebox_uid(boxOf(player, Resource::WOOL));
        });
        Do<Method::OPEN_TRADE>([&](auto& request) {
            request.set_sender_id("bob");
            request.set_tradebox_uid(theirs);
        });
    }
    void HelpRosalind() {
        // Generic, because accepting and completing are requests of different types that share
        // these two fields.
        const auto about = [](auto& request) {
            request.set_npc_id("rosalind");
            request.set_quest_id("bakers-dozen");
        };
        Do<Method::ACCEPT_NPC_QUEST>(about);
        // Has to come before the completion, which needs the goods in hand. The story calls this
        // three times in a row, so the quest must be open to be accepted again once it's
        // completed.
        player.Give(Resource::GRAIN, 500);
        Do<Method::COMPLETE_QUEST>(about);
    }
    // Where the player stands, with a card that the story has given them.
    auto Here(const char* card) {
        // The search happens when Here is called, not when the request is filled, so the card has
        // to be given before that. For a card that isn't held the uid stays empty, and the refusal
        // of the request then shows in Do.
        const auto cards = player.All<CardItemProto>();
        const auto held = std::ranges::find(cards, card, &CardItemProto::id);
        const std::string uid = held == cards.end() ? "" : (*held)->uid();
        // Takes the uid by value, as the lambda outlives this function. The place is kHome even
        // after Walk has moved the visitor's view.
        return [uid](auto& request) {
            request.set_card_uid(uid);
            request.set_lat_degrees(kHome.latitudeDeg);
            request.set_lon_degrees(kHome.longitudeDeg);
        };
    }
    void FoundHometown() {
        player.GiveLoot(Known::Loot.FirstHometown);  // the guide does
        Do<Method::PLACE_PERSONAL_SETTLEMENT>(Here(Known::Cards.Hometown));
    }
};

// The rows share one world and one player, and the clock stands still throughout. A quest must
// have been handed out by the time its row is reached, at the start or through an earlier row, so
// rows can't be swapped or dropped freely.
TEST_F(StoryTest, EachQuestCountsWhatItAsksForAndTheLastOneLeavesNothingClosed) {
    const struct {
        const char* quest;
        // Runs when its row is reached, not when the table is built, so calls such as Here inside
        // it see what the earlier rows have brought.
        std::function<void()> play;
        std::vector<const char*> needed;  // what has to be open for it
    } story[] = {
        {MainQuestIds.EXPLORER_TRAINING,
         [&] {
             // The later calls of Build and Contribute work on the plots of this settlement.
             Do<Method::PLACE_SOLO_SETTLEMENT>(Here(Known::Cards.SoloSettlement));
             Train();
         }},
        {MainQuestIds.GET_ROLLING, [&] { Toss(), Toss(), Toss(); }},
        {MainQuestIds.HARVEST_DICE,
         [&] { Do<Method::HARVEST_SOLO_SETTLEMENT>([](auto& request) { request.set_dice_result(8); }); },
         {"PERSONAL_SETTLEMENT_HARVEST_DICE"}},
        {MainQuestIds.RESOURCE_GARDENS,
         [&] {
             Do<Method::PLACE_PERSONAL_PARK_PLAY_TILES>([&](auto& request) {
                 // Uses the Garden card that the story has brought by now, where the other test
                 // gives a new one for each try.
                 const auto cards = player.All<CardItemProto>();
                 *request.add_locations() = player.Here();
                 request.add_card_uids(
                     (*std::ranges::find(cards, Known::Cards.Garden, &CardItemProto::id))->uid());
             });
         },
         {"MAP_VIEW"}},
        {MainQuestIds.CRAFTING_CARDS, [&] { Craft(); }, {"BACKPACK_CRAFT_TAB"}},
        // A town of one's own can be full by then.
        {MainQuestIds.VICTORY_POINTS, [&] { Build(); }, {"MAP_VIEW_SETTLEMENTS", "SETTLEMENT_BUILD"}},
        {MainQuestIds.VICTORY_POINTS_2, [&] { Build(), Contribute(10); }},
        {MainQuestIds.UNLOCKING_CARDS, [&] { Research(); }, {"BACKPACK_UNLOCK_TAB"}},
        {MainQuestIds.CONSTRUCTION, [&] { Contribute(5); }},
        {MainQuestIds.UNLOCKING_CARDS_2, [&] { Research(); }, {"BUILDING_CARDS_DECK"}},
        {MainQuestIds.FORAGING, [&] { SearchShrubs(3); }, {"MAP_VIEW_SHRUBS"}},
        {MainQuestIds.RESOURCE_CENTER,
         [&] { HarvestCentres({"centre-grain-0"}); },
         {"MAP_VIEW_RESOURCE_CENTERS", "MAP_VIEW_TOTEMS"}},
        {MainQuestIds.RESOURCE_CENTER_2,
         [&] {
             // Three centres other than the one of the row before, as no time has passed in which
             // that one could recover.
             HarvestCentres({"centre-ore-0", "centre-wool-0", "centre-lumber-0"});
         }},
        {MainQuestIds.HARVEST_DICE_2,
         [&] {
             Do<Method::HARVEST_SETTLEMENT>([&](auto& request) {
                 request.set_poi_id(town);
                 request.set_dice_result(8);
             });
         },
         {"SETTLEMENT_HARVEST"}},
        {MainQuestIds.CONTRIBUTE_GROW, [&] { HelpTown(); }, {"SETTLEMENT_GROW"}},
        {MainQuestIds.SETTLEMENT_UPGRADE_CARD, [&] { Contribute(5); }},
        {MainQuestIds.RESOURCE_GARDENS_4, [&] { Walk(1000); }, {"SHOP_EXPLORER_POINTS"}},
        {MainQuestIds.WENDRA_TRADE, [&] { TradeAtBank(); }, {"WENDRA_TRADE"}},
        {MainQuestIds.NPC_INTRO,
         [&] {
             // The offer is paid at three to one: 300 wool for an amount of 100.
             player.Give(Resource::WOOL, 300);
             Do<Method::TRADE_NPC_OFFER>([](auto& request) {
                 request.set_npc_id("rosalind");
                 request.set_offer_id("wants-grain");
                 request.set_amount_to(100);
                 request.mutable_currencies_from()->mutable_resource_bundle()->set_wool(300);
             });
         },
         {"MAP_VIEW_NPC", "NPC_DETAIL"}},
        {MainQuestIds.TRADE_WITH_FRIEND, [&] { SwapBoxes(); }},
        {MainQuestIds.ACHIEVEMENTS,
         [&] { HelpRosalind(), HelpRosalind(), HelpRosalind(); },
         {"PLAYER_PROFILE_ACHIEVEMENTS"}},
        {MainQuestIds.GOLDEN_SETTLEMENTS, [&] { FoundHometown(); }, {"GOLDEN_SETTLEMENT"}},
        {MainQuestIds.GOLDEN_SETTLEMENTS_2, [&] { BuildAtHome(); }, {"GOLDEN_SETTLEMENT_BUILD"}},
        {MainQuestIds.GOLDEN_SETTLEMENTS_3,
         [&] { Do<Method::PURCHASE_PERSONAL_TILE>([](auto&) {}); },
         {"GOLDEN_SETTLEMENT_GROW"}},
    };
    for (const auto& [quest, play, needed] : story) {
        // Looks the quest up anew at each call, since playing may change what the player holds. A
        // quest that isn't held counts as not done.
        const auto isDone = [&] {
            const auto* held = player.Find<QuestStatusProto>(quest);
            return held && held->completed();
        };
        // An ASSERT, since the rows below build on this quest and would only fail in its wake. It
        // also guards the lookup in the message further down, which needs the quest to be there.
        ASSERT_TRUE(player.Find<QuestStatusProto>(quest)) << quest << " wasn't handed out";
        // If the quest were done already, its play would prove nothing.
        EXPECT_FALSE(isDone()) << quest;
        // Checked before the play, so an unlock that comes only with the deed or with the
        // completion of this quest is too late.
        for (const char* unlock : needed)
            EXPECT_TRUE(player.Find<ClientUiUnlockInventoryProto>(unlock)) << quest << " needs " << unlock;
        play();
        ASSERT_TRUE(isDone()) << player.Find<QuestStatusProto>(quest)->ShortDebugString();
        // Reaching the goals leaves the quest with the player until this request turns it in. The
        // quests of later rows and the empty list after the loop depend on it.
        Do<Method::COMPLETE_QUEST>([&](auto& request) { request.set_quest_id(quest); });
    }
    // Also fails if turning in a quest has handed out one that has no row in the table.
    EXPECT_THAT(player.All<QuestStatusProto>(), testing::IsEmpty());
    // Settings that aren't about a client unlock pass at once. Each of the others must be held by
    // now, so an unlock that nothing in the story gave is reported by its template.
    for (const auto& settings : world.Rules().settings())
        EXPECT_TRUE(!settings.has_client_ui_unlock() ||
                    player.Find<ClientUiUnlockInventoryProto>(settings.client_ui_unlock().id()))
            << settings.template_id();
}

// A kind that no row does, or that the server doesn't count, leaves its quests open.
TEST_F(StoryTest, EverythingThatAnyQuestAsksForCanBeDone) {
    // With 500 of a type at a time from giveAll, the fixture's limit of 1000 would be reached
    // after two rounds at the latest. The quest limit has to hold all quests of the rules at once.
    auto& limits = *player.Change<PlayerStatsProto>().mutable_limits();
    limits.set_quest_limit(1000);
    limits.set_resource_limit(100'000);
    // Not one of the deeds below, but those that build or contribute at home need its plots.
    Do<Method::PLACE_SOLO_SETTLEMENT>(Here(Known::Cards.SoloSettlement));
    // Straight from the rules, without the order in which the story would hand them out.
    for (const Quest::QuestProto& quest : world.Rules().quest()) player.GiveQuest(quest);
    // Runs before each deed to cover its costs, and is itself the deed for collecting resources.
    // The loop goes by the numbers of the enum, so it reaches whatever lies between GRAIN and ORE.
    const auto giveAll = [&] {
        for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
            player.Give(Resource::ResourceType(type), 500);
        player.Give(Resource::RESEARCH_POINT, 100);
        player.Give(Resource::GOLD, 100);
    };
    const auto wait = [&](int64_t hours) {
        // The clock moves first, so that Populate fills the world as of the new time.
        now += hours * 3'600'000;
        Populate(world, kHome);
    };
    const auto discover = [&](bool isTown) {
        // Skips places that the player already has an entry for, so each call finds another. It
        // returns right after the request, which may change the map under the loop; the cast to
        // void drops the reply. If no place is left, nothing happens.
        for (const auto& [id, place] : world.State().map_objects())
            if (place.object().has_static_object() && !player.Find<HarvestedPoiProto>(id) &&
                place.object().static_object().has_settlement_info() == isTown)
                return void(Do<Method::UNCOVER_POI>([&](auto& request) { request.set_poi_id(id); }));
    };
    const auto buy = [&](const char* item) {
        Do<Method::PURCHASE_GENERAL_STORE_ITEM>([&](auto& request) { request.set_item_id(item); });
    };
    const auto harvest = [&] {
        // Six hours pass before each harvest, so that the same town can be harvested again and
        // again. One request serves three kinds of objective: the visit, the gold and the number
        // rolled.
        wait(6);
        Do<Method::HARVEST_SETTLEMENT>([&](auto& request) {
            request.set_poi_id(town);
            request.set_dice_result(8);
            request.set_hit_gold(true);
        });
    };
    const auto trade = [&](const char* person, const char* offer) {
        Do<Method::TRADE_NPC_OFFER>([&](auto& request) {
            request.set_npc_id(person);
            request.set_offer_id(offer);
            request.set_amount_to(100);
            request.mutable_currencies_from()->mutable_resource_bundle()->set_ore(300);
        });
    };
    const auto growTown = [&] {
        // A copy, because a purchase may change the tiles while the loop runs over them. As in
        // Work, tiles that refuse are passed over and the first that takes the contribution ends
        // the search.
        const Rpc::SettlementProto before = Town();
        const bool isBought = std::ranges::any_of(before.tiles(), [&](const auto& tile) {
            return Ask<Method::PURCHASE_TILE>([&](auto& request) {
                       request.set_poi_id(town);
                       *request.mutable_tile_id() = tile.value().index();
                       request.set_contribution(1);
                   }).result() == 1;
        });
        EXPECT_TRUE(isBought);
    };
    using Objective = Quest::QuestObjectiveProto;
    // Pairs each kind of objective with a deed that should count for it. Several kinds may share a
    // deed, and a row whose goals were already reached by the deeds above it doesn't run.
    const std::pair<Objective::ObjectiveCase, std::function<void()>> deeds[] = {
        {Objective::kUncoverSettlementsObjective, [&] { discover(true); }},
        {Objective::kUncoverResourceCentersObjective, [&] { discover(false); }},
        {Objective::kUncoverPoisObjective, [&] { discover(false); }},
        {Objective::kCompleteTutorialObjective, [&] { Train(); }},
        {Objective::kPlayDiceTossMinigamesObjective, [&] { Toss(); }},
        {Objective::kMinigamesPlayedObjective, [&] { Toss(); }},
        {Objective::kPlacePppTilesObjective,
         [&] {
             Do<Method::PLACE_PERSONAL_PARK_PLAY_TILES>([&](auto& request) {
                 *request.add_locations() = player.Here();
                 request.add_card_uids(player.GiveCard(Known::Cards.Garden));
             });
         }},
        {Objective::kCraftCardObjective, [&] { Craft(); }},
        {Objective::kUnlockCardObjective, [&] { Research(); }},
        {Objective::kSpendResearchPointObjective, [&] { Research(); }},
        {Objective::kSalvageCardsObjective,
         [&] {
             Do<Method::SALVAGE_CARD>(
                 [&](auto& request) { request.add_card_uids(player.GiveCard("windmill-card")); });
         }},
        {Objective::kStartBuildingsObjective, [&] { Work<Method::BUILD_SOLO_PLOT>("1b47e870", OwnPlots()); }},
        {Objective::kScoreVpObjective, [&] { Build(), Contribute(5); }},
        {Objective::kEarnPersonalVictoryPointsObjective, [&] { Build(), Contribute(5); }},
        {Objective::kStartUpgradeBuildingsObjective, [&] { Contribute(1); }},
        {Objective::kContributeBuildingsObjective, [&] { HelpTown(); }},
        {Objective::kBecomeMayorObjective, growTown},
        {Objective::kContributeResourcesObjective, growTown},
        {Objective::kContributeResourcesToRevealTileObjective, growTown},
        {Objective::kContributeTownCentersObjective,
         [&] {
             Do<Method::CONTRIBUTE_TO_TOWN_HALL>([&](auto& request) {
                 request.set_poi_id(town);
                 request.add_card_uid(player.GiveCard(Known::Cards.TownCenter));
             });
         }},
        {Objective::kBuildRoadsObjective,
         [&] {
             player.Give(Resource::ROAD, 10);
             Do<Method::BUILD_ROAD>([&](auto& request) {
                 request.set_poi_id1(town);
                 request.set_poi_id2("bluewater-0");
             });
         }},
        {Objective::kReceiveLootPackagesObjective, [&] { buy("builders-crate"); }},
        {Objective::kPurchaseStoreItemsObjective, [&] { buy("builders-crate"); }},
        {Objective::kSpendGoldObjective, [&] { buy("builders-crate"); }},
        {Objective::kSpendExplorerPointsObjective,
         [&] {
             // Brings the points for the purchase along, so the deed can be repeated.
             player.Give(Resource::EXPLORER, 10);
             buy("fabled-ticket");
         }},
        {Objective::kPlayCardsObjective, [&] { Toss(); }},
        {Objective::kResourcesCollectedObjective, giveAll},
        {Objective::kTradeWithBankObjective, [&] { TradeAtBank(); }},
        {Objective::kTradeWithNpcsObjective, [&] { trade("rosalind", "wants-grain"); }},
        {Objective::kReachFriendshipLevelWithNpcsObjective,
         [&] { trade("rosalind", "wants-grain"), trade("torben", "wants-lumber"); }},
        {Objective::kCompletedTradesObjective, [&] { SwapBoxes(); }},
        {Objective::kCompleteQuestObjective, [&] { HelpRosalind(); }},
        {Objective::kBuildPersonalSettlementsObjective, [&] { FoundHometown(); }},
        {Objective::kStartAnyBuildingsObjective, [&] { BuildAtHome(); }},
        {Objective::kPurchaseTilesObjective, [&] { Do<Method::PURCHASE_PERSONAL_TILE>([](auto&) {}); }},
        {Objective::kRevealMapObjectObjective, [&] { SearchShrubs(1); }},
        {Objective::kCollectResearchScrollObjective,
         [&] {
             wait(1);
             // Tries the scrolls whose time isn't up yet. gone_at is in seconds and now in
             // milliseconds, so 1'800'000'000'000 is compared as 1'800'000'000. Ask lets a refusal
             // pass here; the collection below is what has to succeed.
             for (const auto& [id, object] : world.State().map_objects())
                 if (object.object().has_scroll_object() && object.gone_at() > now / 1000)
                     Ask<Method::REVEAL_MAP_OBJECT>([&](auto& request) { request.set_id(id); });
             Do<Method::COLLECT_RESEARCH_SCROLL>([](auto&) {});
         }},
        {Objective::kCompleteTreasureMapsObjective,
         [&] {
             const std::string uid = player.GiveCard(Known::Cards.TreasureMap);
             const auto map =
                 Do<Method::INIT_TREASURE_MAP>([&](auto& request) { request.set_card_uid(uid); });
             // The pieces count from 0 to 8. All nine are revealed before the map is redeemed at
             // the place that the first reply named.
             for (int piece = 0; piece < 9; ++piece)
                 Do<Method::REVEAL_TREASURE_MAP>([&](auto& request) {
                     request.set_card_uid(uid);
                     request.set_piece_index(piece);
                 });
             Do<Method::REDEEM_TREASURE_MAP>(
                 [&](auto& request) { request.set_poi_id(map.treasure_map().poi_id()); });
         }},
        {Objective::kCollectParkPlayTilesObjective,
         [&] {
             wait(1);  // until they are ripe again
             const auto& park = world.Place("green-0")->object().park_region();
             Do<Method::GRANT_PARK_REWARDS>([&](auto& request) {
                 // Sends one tile per hex of the park, the first cell of resolution 12 inside it.
                 // Tiles and regions are parallel lists, so the region is repeated for each tile.
                 for (const int64_t hex : park.hex_ids()) {
                     request.add_tile_ids(int64_t(h3ToChildren(H3Index(hex), 12)[0]));
                     request.add_region_ids("green-0");
                 }
             });
         }},
        {Objective::kVisitedSettlementsObjective, harvest},
        {Objective::kThrowGoldDiceObjective, harvest},
        {Objective::kRollDiceNumberObjective, harvest},
        {Objective::kHarvestPoisObjective,
         [&] {
             // It's the same centre each time, so a day has to pass between two harvests.
             wait(24);
             HarvestCentres({"centre-grain-0"});
         }},
        {Objective::kCompletedFabledHarvestObjective,
         [&] {
             // Then goes on hour by hour until the world has a place for the harvest, whose id
             // both requests need.
             player.Give(Resource::FABLED, 1);
             while (!PlaceOfHarvest(world)) wait(1);
             const std::string id = PlaceOfHarvest(world)->static_object().fabled_harvest().id();
             Do<Method::JOIN_FABLED_HARVEST>([&](auto& request) { request.set_game_id(id); });
             // Five minutes between joining and completing. The clock is moved by hand because
             // wait counts in whole hours and would populate the world anew in between.
             now += 300'000;
             Do<Method::COMPLETE_FABLED_HARVEST>([&](auto& request) { request.set_game_id(id); });
         }},
        {Objective::kWalkObjective, [&] { Walk(1000); }},
        {Objective::kLevelUpObjective, [&] { player.GiveExperience(100); }},
        {Objective::kUnlockAchievementsObjective, [&] { Toss(); }},
        {Objective::kWinPrivateGamesObjective,
         [&] {
             const auto game = Do<Method::CREATE_PRIVATE_GAME>([&](auto& request) {
                 request.set_name("Us");
                 request.add_player_ids("bob");
                 // In seconds, unlike now. The game lasts 86400 seconds, or 24 hours, so the 25
                 // hours waited below end one hour after it.
                 request.set_start_time(now / 1000);
                 request.set_end_time(now / 1000 + 86400);
                 request.set_max_players(2);
             });
             wait(25);
             Do<Method::COLLECT_PRIVATE_GAME_REWARD>(
                 [&](auto& request) { request.set_private_game_id(game.private_game().id()); });
         }},
        {Objective::kPlaySeasonsObjective,
         [&] {
             // The two rows that end a season stand last, so no other deed has to run after such
             // an end.
             world.EndSeasonIn(0);
             wait(24);
             Do<Method::TRANSFER_SEASONAL_DATA>([](auto&) {});
         }},
        {Objective::kWinSeasonObjective,
         [&] {
             // The points have to be in before the season ends. The id is taken beforehand too,
             // since the seasons may have moved on by the time the reward is asked for.
             player.GiveVictoryPoints(1'000'000);
             const std::string season = world.SeasonAfter().id();
             world.EndSeasonIn(0);
             wait(24);
             Do<Method::COLLECT_SEASON_END_REWARD>([&](auto& request) { request.set_season_id(season); });
         }},
    };
    for (const auto& [kind, act] : deeds) {
        // True while some quest still has an unreached goal of this kind. The capture gives kind a
        // variable of the lambda's own, as not every compiler lets a lambda capture a structured
        // binding.
        const auto isWanted = [&, kind = kind] {
            return std::ranges::any_of(player.All<QuestStatusProto>(), [&](const auto* quest) {
                return std::ranges::any_of(quest->objectives(), [&](const Objective& objective) {
                    return objective.objective_case() == kind && !objective.goal_reached();
                });
            });
        };
        // Goals may ask for more than one deed, so the deed is repeated: a goal of three tosses
        // takes three rounds. Twenty rounds are the most, so a deed that isn't counted can't loop
        // forever. After a first failure the remaining rows are skipped as well, since HasFailure
        // stays true.
        for (int times = 0; isWanted() && times < 20 && !HasFailure(); ++times) {
            giveAll();
            act();
        }
    }
    // Of the deeds only HelpRosalind turns a quest in, so the others are still held here,
    // completed or not.
    for (const auto* quest : player.All<QuestStatusProto>())
        EXPECT_TRUE(quest->completed()) << quest->ShortDebugString();
}

TEST_F(StoryTest, OldFriendsCountForANewQuest) {
    for (const char* person : {"rosalind", "torben"}) player.GiveFriendship(person, 100);
    const auto* quest = world.Rule<Quest::QuestProto>("friends-everywhere");
    // No deed follows, so the quest has to be measured against the friendships that exist when
    // it's handed out.
    EXPECT_TRUE(player.GiveQuest(*quest, "isolde").completed());
}

TEST_F(StoryTest, WhatAQuestOpensComesToThoseWhoDidItLongAgo) {
    const auto* quest = world.Rule<Quest::QuestProto>(MainQuestIds.HARVEST_DICE);
    player.FinishQuest(*quest);
    // Makes the player look like one who finished the quest without getting its unlock.
    player.Remove<ClientUiUnlockInventoryProto>("MAP_VIEW");
    // The request for the player's own data is where the lost unlock has to come back.
    Ask<Method::GET_OR_CREATE_PLAYER>([](auto&) {});
    EXPECT_TRUE(player.Find<ClientUiUnlockInventoryProto>("MAP_VIEW"));
    // An unlock that the finished quest doesn't bring must stay closed, which shows that the
    // request doesn't simply open everything.
    EXPECT_FALSE(player.Find<ClientUiUnlockInventoryProto>("SHOP_VIEW"));
}

}  // namespace
}  // namespace Orvex::StandIns
