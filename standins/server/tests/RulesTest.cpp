/*
 * Plays the server's rules feature by feature through the calls a client would make, and checks
 * the replies together with what is left in the player's holdings and in the world. SettledWorld
 * supplies the player ada, a town and the clock; Ask sends one request and returns its reply. What
 * a test needs beforehand is put straight into the player or the world. Tests pass time by adding
 * milliseconds to now, so the order of steps within a test matters: a later figure often shows as
 * well that an earlier refusal took nothing.
 */
#include <google/protobuf/any.pb.h>

#include "guide/TutorialSteps.h"
#include "protocol/chat/ChatActionsCommon.pb.h"
#include "protocol/chat/ChatDownstreamActions.pb.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/PurchaseActions.pb.h"
#include "protocol/inventory/TreasureMapActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Totem.pb.h"
#include "protocol/progression/BadgeRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/calls/Chat.h"
#include "rpc/calls/Social.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/math/H3.h"
#include "services/inventory/Currency.h"
#include "standins/server/Residents.h"
#include "standins/server/Settlement.h"
#include "standins/server/TownWork.h"
#include "standins/server/tests/SettledWorld.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Adds nothing of its own. The test framework makes a new object for each test, so holdings and
// clock don't carry over from one to the next.
struct RulesTest : SettledWorld {};

TEST_F(RulesTest, NamesAndPortraits) {
    const auto rename = [&](const std::string& name) {
        return Ask<Method::SET_PLAYER_NICKNAME>([&](auto& request) { request.set_nickname(name); }).result();
    };
    using Reply = Rpc::SetPlayerNicknameResponseProto;
    // The order counts: the name is UNCHANGED only because the call before has just set it.
    EXPECT_EQ(rename("Ada"), Reply::SUCCESS);
    EXPECT_EQ(rename("Ada"), Reply::UNCHANGED);
    // This one is well formed and still can't be had, which is a different answer from INVALID.
    EXPECT_EQ(rename("Marlow"), Reply::UNAVAILABLE);
    for (const char* name : {"", " ", "InvNm7", "(deleted)"}) EXPECT_EQ(rename(name), Reply::INVALID) << name;

    // Players come back in the order asked for, one entry to each id. An unknown id keeps its
    // place and a repeated one is answered twice, so a client can match the entries by position.
    const auto info = Ask<Method::GET_PLAYER_INFO>([](auto& request) {
        for (const char* id : {"ada", "nobody", "ada"}) request.add_player_ids(id);
    });
    ASSERT_THAT(info.players(), SizeIs(3));
    EXPECT_EQ(info.players(1).player_id(), "nobody");
    EXPECT_EQ(info.players(2).nickname(), "Ada");
}

TEST_F(RulesTest, RewardsWithoutRoomAreKept) {
    // With 19 held against a limit of 20 the first harvest still gets in, and the next finds no
    // room.
    player.Change<PlayerStatsProto>().mutable_limits()->set_resource_limit(20);  // a newcomer has 19
    // No room for cards at all, so the card given further down has to go to the rewards that are
    // kept.
    player.Change<PlayerStatsProto>().mutable_limits()->set_dev_card_limit(0);
    const int grain = Balances().grain();
    const auto harvest =
        Ask<Method::HARVEST_RESOURCE_CENTER>([](auto& request) { request.set_poi_id("centre-grain-0"); });
    EXPECT_EQ(harvest.result(), harvest.SUCCESS);
    EXPECT_EQ(harvest.rewards().currencies().grain(), 100);
    // A day later the same centre pays again.
    now += 86'400'000;
    const auto full =
        Ask<Method::HARVEST_RESOURCE_CENTER>([](auto& request) { request.set_poi_id("centre-grain-0"); });
    // Still a kind of success: the harvest counts, but its grain goes to ForfeitingRewardsProto
    // and the balance stays where it was.
    EXPECT_EQ(full.result(), full.SUCCESS_INVENTORY_FULL);
    EXPECT_EQ(Balances().grain(), grain + 100);
    player.GiveCard("windmill-card");
    const auto* lost = player.Find<ForfeitingRewardsProto>();
    EXPECT_EQ(lost->currencies().grain(), 100);
    EXPECT_EQ(lost->dev_cards(0).id(), "windmill-card");

    // Now there is room for the grain but still none for the card. Collecting therefore moves the
    // 100 grain over, leaves the card behind and reports a full inventory. RandomWalkTest allows
    // this call to change the books whatever its result.
    player.Change<PlayerStatsProto>().mutable_limits()->set_resource_limit(30);
    const auto collect = Ask<Method::COLLECT_FORFEITING_REWARDS>();
    EXPECT_EQ(collect.result(), collect.SUCCESS_INVENTORY_FULL);
    EXPECT_EQ(Balances().grain(), grain + 200);
    // Salvaging needs no room: the card that was left becomes 4 research. After that nothing is
    // kept any more, and collecting again finds NO_REWARD.
    const auto salvage =
        Ask<Method::COLLECT_FORFEITING_REWARDS>([](auto& request) { request.set_salvage(true); });
    EXPECT_EQ(salvage.rewards().currencies().research(), 4);
    EXPECT_EQ(Ask<Method::COLLECT_FORFEITING_REWARDS>().result(), collect.NO_REWARD);
}

TEST_F(RulesTest, LettersBringTheirGiftOnce) {
    // Enough for level 2, whose reward arrives by letter; the letter's uid is all the claim needs.
    player.GiveExperience(100);
    const std::string uid = player.All<PrivateMessageProto>()[0]->uid();
    const auto claim = [&] {
        return Ask<Method::SET_MESSAGE_STATUS>([&](auto& request) {
            request.set_private_message_uid(uid);
            request.set_read_status(Event::REDEEMED);
        });
    };
    EXPECT_EQ(claim().rewards().currencies().gold(), 5);
    EXPECT_EQ(claim().result(), Event::SetMessageStatusResponseProto::ALREADY_REDEEMED);
    // The letter and this call are two ways to one reward, so taking it from the letter closes the
    // other way too.
    const auto redeem = Ask<Method::REDEEM_LEVEL_UP_REWARDS>([](auto& request) { request.set_level(2); });
    EXPECT_EQ(redeem.result(), redeem.ALREADY_REDEEMED);
    // Returns just the result, as a removal is tried twice: the letter is gone after the first.
    const auto remove = [&] {
        return Ask<Method::REMOVE_MESSAGE>([&](auto& request) { request.set_private_message_uid(uid); })
            .result();
    };
    EXPECT_EQ(remove(), Event::RemoveMessageResponseProto::SUCCESS);
    EXPECT_EQ(remove(), Event::RemoveMessageResponseProto::MESSAGE_NOT_FOUND);
}

TEST_F(RulesTest, TutorialStepsMoveTheirQuestOn) {
    for (const char* step :
         {"V3_SOLO_SETTLEMENT_INTRO", "elsewhere", "V3_PLAY_DICE_MINIGAME", "V3_MAIN_QUEST_STEP_CORE_FTUE"}) {
        // Asked before each step is sent, so the quest has to be still open after the first three,
        // one of which is no step of this quest. Only the fourth completes it.
        EXPECT_FALSE(player.Find<QuestStatusProto>(MainQuestIds.EXPLORER_TRAINING)->completed()) << step;
        Ask<Method::ADD_COMPLETED_TUTORIAL_STEP>([&](auto& request) { request.set_completed_step(step); });
    }
    EXPECT_TRUE(player.Find<QuestStatusProto>(MainQuestIds.EXPLORER_TRAINING)->completed());
    // The loot of a tutorial step is granted a single time; the second request gets an answer of
    // its own instead of another five totems.
    const auto grant = [&] {
        return Ask<Method::GRANT_TUTORIAL_LOOT>(
            [](auto& request) { request.set_tutorial_step(Known::Loot.FirstTotemsOnTheMap); });
    };
    EXPECT_EQ(grant().rewards().currencies().totem(), 5);
    EXPECT_EQ(grant().result(), Rpc::GrantTutorialLootResponseProto::LOOT_ALREADY_GRANTED);
}

TEST_F(RulesTest, CardsAreResearchedCraftedAndSalvaged) {
    // Asks for the same card several times in one request, so that a request can be tested as a
    // whole: it is carried out entirely or not at all.
    const auto craft = [&](int times) {
        return Ask<Method::CRAFT_CARD>([&](auto& request) {
            for (int i = 0; i < times; ++i) request.add_card_ids("brickyard-card");
        });
    };
    const auto research = [&] {
        return Ask<Method::UNLOCK_CARD>([](auto& request) { request.set_card_id("brickyard-card"); })
            .result();
    };
    using Research = Rpc::UnlockCardResponseProto;
    // Crafting needs the card to be researched first. Researching a second time is refused, and
    // the research points left over show that it was paid for once.
    EXPECT_EQ(craft(1).result(), Iap::CraftCardResponseProto::NOT_UNLOCKED);
    EXPECT_EQ(research(), Research::SUCCESS);
    EXPECT_EQ(research(), Research::ALREADY_UNLOCKED);
    EXPECT_EQ(Balances().research(), 10);
    EXPECT_THAT(player.Stats().unlockable_cards(), SizeIs(6));  // another one is on offer now

    // The sixth can't be paid: all six are refused.
    const auto tooMany = craft(6);
    EXPECT_EQ(tooMany.result(), tooMany.NOT_ENOUGH_RESOURCES);
    // A card costs 100 brick, so 500 pay for five. Had the server crafted until the brick ran out,
    // nothing would be left here.
    EXPECT_EQ(Balances().brick(), 500);
    const auto crafted = craft(2);
    ASSERT_THAT(crafted.rewards().dev_cards(), SizeIs(2));
    // Two cards at 100 brick each: 500 - 200.
    EXPECT_EQ(Balances().brick(), 300);
    const auto salvage = Ask<Method::SALVAGE_CARD>([&](auto& request) {
        for (const auto& card : crafted.rewards().dev_cards()) request.add_card_uids(card.uid());
    });
    // Two research points for each of the two cards. Salvaging names cards by uid, not by kind,
    // and the cards are gone afterwards.
    EXPECT_EQ(salvage.rewards().currencies().research(), 4);
    EXPECT_FALSE(player.Find<CardItemProto>(crafted.rewards().dev_cards(0).uid()));
}

TEST_F(RulesTest, BoostsRunOnPlayersAndPlaces) {
    // Gives a new card for each attempt, so a refusal can't come from a card that was already
    // used.
    const auto boost = [&] {
        const std::string uid = player.GiveCard("double-xp");
        return Ask<Method::APPLY_PLAYER_BOOST>([&](auto& request) { request.set_card_uid(uid); }).result();
    };
    using Reply = Rpc::ApplyPlayerBoostResponseProto;
    EXPECT_EQ(boost(), Reply::SUCCESS);
    const int before = player.Stats().experience_points();
    player.GiveExperience(10);
    // Ten points count double while the boost runs.
    EXPECT_EQ(player.Stats().experience_points(), before + 20);
    // A second boost of the same kind doesn't extend the first. It has to run out, an hour after
    // it began, before another one is accepted.
    EXPECT_EQ(boost(), Reply::ALREADY_IN_EFFECT);
    now += 3'600'000;
    EXPECT_EQ(boost(), Reply::SUCCESS);

    // This card belongs on resource centres. A settlement refuses it, and the same kind of card is
    // then accepted by a centre.
    EXPECT_EQ(Ask<Method::APPLY_SETTLEMENT_BOOST>([&](auto& request) {
                  request.set_card_uid(player.GiveCard(Known::Cards.PlentifulHarvest));
                  request.set_poi_id(town);
              }).result(),
              Rpc::ApplySettlementBoostResponseProto::INVALID_MODIFIER);
    const std::string uid = player.GiveCard(Known::Cards.PlentifulHarvest);
    const auto place = Ask<Method::APPLY_RESOURCE_CENTER_BOOST>([&](auto& request) {
        request.set_card_uid(uid);
        request.set_poi_id("centre-ore-0");
    });
    EXPECT_EQ(place.result(), place.SUCCESS);
    // The boost lies on the place, so whoever looks at the place is shown it, not only the one who
    // put it there.
    const auto look =
        Ask<Method::GET_MAP_OBJECT_BY_ID>([](auto& request) { request.set_poi_id("centre-ore-0"); });
    EXPECT_EQ(look.static_map_entity().modifiers(0).type(), Modifier::PLENTIFUL_HARVEST);
    // Half as much again as the 100 that a centre gives without a boost.
    EXPECT_EQ(Ask<Method::HARVEST_RESOURCE_CENTER>([](auto& request) { request.set_poi_id("centre-ore-0"); })
                  .rewards()
                  .currencies()
                  .ore(),
              150);
}

TEST_F(RulesTest, StoreSellsOutAndMakesRoom) {
    const auto buy = [&](const std::string& id) {
        return Ask<Method::PURCHASE_GENERAL_STORE_ITEM>([&](auto& request) { request.set_item_id(id); });
    };
    using Reply = Iap::PurchaseGeneralStoreItemResponseProto;
    // The gift may be had once a day. Its second purchase is stopped by IsSoldOut, and a day later
    // the old timestamp lies before Today and no longer counts.
    EXPECT_EQ(buy("daily-gift").rewards().currencies().gold(), 1);
    EXPECT_EQ(buy("daily-gift").result(), Reply::CANNOT_BUY_MORE);
    now += 86'400'000;
    EXPECT_EQ(buy("daily-gift").result(), Reply::SUCCESS);
    EXPECT_EQ(buy("builders-crate").rewards().currencies().ore(), 200);
    // What is left doesn't pay for a second crate, so the next purchase fails in Pay and not at a
    // limit.
    EXPECT_EQ(Balances().gold(), 12);
    EXPECT_EQ(buy("builders-crate").result(), Reply::NOT_ENOUGH_RESOURCES);

    // Gold and experience enough that neither the price nor the level stands in the way of the
    // next crate.
    player.Give(Resource::GOLD, 1000);
    player.GiveExperience(300);
    EXPECT_EQ(buy("players-crate").result(), Reply::SUCCESS);
    now += 3 * 86'400'000;
    // The handler asks IsOver before IsSoldOut, so a crate past its time is not found, even by
    // somebody who has bought it.
    EXPECT_EQ(buy("players-crate").result(), Reply::ITEM_NOT_FOUND) << "it was there for three days";
    const auto grow = [&] {
        return Ask<Method::PURCHASE_INVENTORY_SPACE>(
                   [](auto& request) { request.set_item_id(Known::ShopItems.RoomForCards); })
            .result();
    };
    // Buys room until the first refusal. The gold given above has to last that long, or the loop
    // would end with NOT_ENOUGH_CASH and the next line would fail.
    while (grow() == Iap::PurchaseInventorySpaceResponseProto::SUCCESS) {
    }
    EXPECT_EQ(grow(), Iap::PurchaseInventorySpaceResponseProto::CARD_MAXED);
    // Exactly the top: the last step is cut down to it instead of going beyond.
    EXPECT_EQ(player.Stats().limits().dev_card_limit(), 100);

    // No npc is named: clothes aren't of type NPC, so the item id is enough. The clothing id in
    // the reply comes from the settings that name this item as their price.
    const auto cloak =
        Ask<Method::PURCHASE_NPC_STORE_ITEM>([](auto& request) { request.set_item_id("clothes-cloak"); });
    EXPECT_THAT(cloak.rewards().clothing_ids(), ElementsAre("ClothingItem_UpperCloak"));
}

TEST_F(RulesTest, BankChangesByTheTownsRates) {
    // An empty place stands for the bank itself, which uses the world's rates.
    const auto change = [&](int wool, const std::string& place) {
        return Ask<Method::EXCHANGE_CURRENCY>([&](auto& request) {
            request.mutable_currencies_from()->set_wool(wool);
            request.set_type_to(Resource::GRAIN);
            request.set_poi_id(place);
        });
    };
    // At the world's rate of 4 a hundred wool make 25 grain.
    EXPECT_EQ(change(100, "").amount(), 25);
    // A negative offer would take from the bank. Its amount comes out below zero, so it is turned
    // away before any payment.
    EXPECT_NE(change(-100, "").result(), 1);
    // The exchange itself would be valid here, and only Pay finds that the wool isn't there.
    EXPECT_EQ(change(1000, "").result(), Iap::ExchangeCurrencyResponseProto::NOT_ENOUGH_RESOURCES);

    // A town's rates are kept by faction, so the market has to stand on a plot of the player's
    // own.
    const auto plot =
        First(Town().plots(), [](const auto& entry) { return entry.faction() == Faction::RED; });
    const std::string market = player.GiveCard("bd4bf6e5");
    Ask<Method::BUILD_SETTLEMENT_PLOT>([&](auto& request) {
        request.set_poi_id(town);
        *request.mutable_plot_id() = plot.index();
        request.set_card_uid(market);
    });
    // With a market the rate is 3 and 90 wool make 30 grain; at the world's rate they would make
    // only 22.
    EXPECT_EQ(change(90, town).amount(), 30);
}

TEST_F(RulesTest, PeopleTradeUntilTheyLosePatience) {
    const auto trade = [&](int wool) {
        return Ask<Method::TRADE_NPC_OFFER>([&](auto& request) {
            request.set_npc_id("rosalind");
            request.set_offer_id("wants-grain");
            request.set_amount_to(100);
            request.mutable_currencies_from()->mutable_resource_bundle()->set_wool(wool);
        });
    };
    using Reply = Npc::TradeNpcOfferResponseProto;
    // One for one is far below the ratio of 3 that is asked at first, and counts as the first bad
    // offer of the day.
    EXPECT_EQ(trade(100).result(), Reply::REJECTED);
    EXPECT_EQ(trade(300).rewards().currencies().grain(), 100);
    // One point for having met, given with the rejected offer and kept, and 25 for the trade.
    EXPECT_EQ(player.Find<NpcFriendshipProto>("rosalind")->current_xp(), 1 + 25);
    // With the rejection before the good trade these make three; a good trade in between doesn't
    // start the count again. The fourth bad offer isn't looked at any more.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(trade(100).result(), Reply::REJECTED);
    EXPECT_EQ(trade(100).result(), Reply::SHUTDOWN);
    // The next day the count begins anew, so the same offer is merely rejected.
    now += 86'400'000;
    EXPECT_EQ(trade(100).result(), Reply::REJECTED);

    // The best of friends take two for one.
    player.Change<NpcFriendshipProto>("rosalind").set_level(5);
    player.Give(Resource::WOOL, 200);
    // At the top level two wool for one grain are enough. For 100 grain the limit lies exactly at
    // 200, and 199 falls short of it.
    EXPECT_EQ(trade(199).result(), Reply::REJECTED);
    EXPECT_EQ(trade(200).result(), Reply::SUCCESS);
}

TEST_F(RulesTest, PlacesAreUncoveredAndTheMapKnowsThem) {
    // A place can be uncovered by walking there or by a totem; only the totem costs a token.
    const auto uncover = [&](bool byTotem) {
        return Ask<Method::UNCOVER_POI>([&](auto& request) {
            request.set_poi_id(town);
            request.set_is_totem(byTotem);
        });
    };
    const int tokens = Balances().totem();
    EXPECT_EQ(uncover(true).rewards().currencies().research(), 3);
    EXPECT_EQ(Balances().totem(), tokens - 1);
    // It doesn't matter how a place was uncovered: after the totem, coming in person brings
    // nothing more.
    EXPECT_EQ(uncover(false).result(), Rpc::UncoverPoiResponseProto::ALREADY_UNCOVERED);

    // Puts an event on the town by hand. Together with one that is there already, two of the three
    // settlements nearby have one to show.
    auto& place = *world.EditPlace(town)->mutable_object()->mutable_static_object();
    place.mutable_fabled_harvest()->set_id("fair");
    Rpc::GetStrategyMapObjectsRequestProto request;
    *request.mutable_location() = player.Here();
    request.set_search_radius_m(1000);
    const auto map = Ask<Method::GET_STRATEGY_MAP_OBJECTS>(request);
    EXPECT_THAT(map.settlement(), SizeIs(3));
    EXPECT_EQ(std::ranges::count_if(map.settlement(),
                                    [](const auto& near) { return near.map_data().has_fabled_harvest(); }),
              2);
    EXPECT_THAT(map.resource_center(), SizeIs(5));
    *request.mutable_ignore_cells() = map.fetched_cells();
    EXPECT_THAT(Ask<Method::GET_STRATEGY_MAP_OBJECTS>(request).settlement(), IsEmpty());
    // A hundred kilometres are refused as a whole rather than answered in part.
    request.set_search_radius_m(100'000);
    EXPECT_EQ(Ask<Method::GET_STRATEGY_MAP_OBJECTS>(request).result(), map.SEARCH_AREA_TOO_LARGE);

    const auto chats =
        Ask<Method::GET_NEARBY_CHATS>([&](auto& nearby) { *nearby.mutable_location() = player.Here(); });
    // The town is the nearest place to talk, so its region comes first.
    EXPECT_EQ(chats.region(0).chat_poi_guid(), town);
}

TEST_F(RulesTest, WalkingCounts) {
    // The first report only sets the starting point; there is nothing yet to measure from.
    Ask<Method::UPDATE_PLAYER_POSITION>();
    for (int i = 1; i <= 10; ++i) {
        // Counted from home each time, not from the last step. A degree of latitude is some 111
        // kilometres, so 0.0005 are about 55.6 metres and ten steps make 556.
        world.Visitors["ada"].view.latitudeDeg = kHome.latitudeDeg + i * 0.0005;  // some 55 metres
        // A new Player for each step, as the position is read from the visitor's view and not from
        // the request, which is empty.
        Player walker(world, "ada");
        Answer(walker, Method::UPDATE_PLAYER_POSITION, "");
    }
    EXPECT_NEAR(player.Stats().total_distance_walked(), 556, 10);
    // An empty view lies at latitude and longitude 0. Taken for a position, it would add thousands
    // of kilometres at one stroke, so the distance must stay as it was.
    world.Visitors["ada"].view = {};  // signed in again, and not on the map yet
    Player walker(world, "ada");
    Answer(walker, Method::UPDATE_PLAYER_POSITION, "");
    EXPECT_NEAR(player.Stats().total_distance_walked(), 556, 10);
    EXPECT_EQ(Balances().road(), 1);
}

TEST_F(RulesTest, FindsBelongToWhoeverComes) {
    // Takes whichever object's key begins with the kind. The test relies on there being one of
    // each, as the search result is used unchecked.
    const auto find = [&](const std::string& kind) {
        const auto& objects = world.State().map_objects();
        return std::ranges::find_if(objects, [&](const auto& entry) { return entry.first.starts_with(kind); })
            ->first;
    };
    const auto reveal = [&](const std::string& kind) {
        Ask<Method::REVEAL_MAP_OBJECT>([&](auto& request) { request.set_id(find(kind)); });
    };
    // Revealing comes first: the collect calls carry no id and take what the player revealed last.
    reveal("shrub-lumber");
    EXPECT_EQ(Ask<Method::COLLECT_RESOURCE_SHRUB>().rewards().currencies().lumber(), 50);
    // The reveal is used up by collecting, so a second attempt without a new one is forbidden.
    EXPECT_EQ(Ask<Method::COLLECT_RESOURCE_SHRUB>().result(),
              Iap::CollectResourceShrubResponseProto::FORBIDDEN);
    // The shrub stays on the map with a note of who took from it, so other players can still find
    // it.
    EXPECT_THAT(world.Place(find("shrub-lumber"))->taken_by(), ElementsAre("ada"));
    reveal("scroll");
    EXPECT_EQ(Ask<Method::COLLECT_RESEARCH_SCROLL>().rewards().currencies().research(), 5);
    reveal("card");
    EXPECT_EQ(Ask<Method::COLLECT_CARD>().rewards().dev_cards(0).id(), "dice-lumber");

    reveal("treasure");
    const auto map = Ask<Method::COLLECT_TREASURE_MAP>().rewards().dev_cards(0);
    const auto init = Ask<Method::INIT_TREASURE_MAP>([&](auto& request) { request.set_card_uid(map.uid()); });
    // The card becomes a map when it is begun, with all of its pieces still hidden.
    EXPECT_EQ(init.treasure_map().pieces_revealed(), 0);
    const auto redeem = [&] {
        return Ask<Method::REDEEM_TREASURE_MAP>(
            [&](auto& request) { request.set_poi_id(init.treasure_map().poi_id()); });
    };
    // The map leads to a place, but it can't be redeemed there before the pieces are uncovered.
    EXPECT_EQ(redeem().result(), Iap::RedeemTreasureMapResponseProto::NOT_COMPLETE);
    player.Give(Resource::RESEARCH_POINT, 1000);
    // Nine pieces, numbered 0 to 8, make the map complete.
    for (int piece = 0; piece < 9; ++piece)
        Ask<Method::REVEAL_TREASURE_MAP>([&](auto& request) {
            request.set_card_uid(map.uid());
            request.set_piece_index(piece);
        });
    EXPECT_EQ(redeem().rewards().currencies().gold(), 15);
    // Redeeming uses up the map, and with it the card that it was made from.
    EXPECT_EQ(redeem().result(), Iap::RedeemTreasureMapResponseProto::NO_MAP);
    EXPECT_FALSE(player.Find<CardItemProto>(map.uid()));
}

TEST_F(RulesTest, ParksPayForTilesOnly) {
    const auto& park = world.Place("green-0")->object().park_region();
    // Tiles are the cells of resolution 12 within the park's own, coarser cell, so their ids can
    // be worked out from the park.
    const auto tiles = h3ToChildren(H3Index(park.hex_ids(0)), 12);
    const auto collect = [&](H3Index tile) {
        return Ask<Method::GRANT_PARK_REWARDS>([&](auto& request) {
            request.add_tile_ids(int64_t(tile));
            request.add_region_ids("green-0");
            // The request claims a thousand gold. The server decides the reward itself, and the
            // claim must have no effect.
            request.mutable_rewards()->mutable_currencies()->set_gold(1000);
        });
    };
    const auto first = collect(tiles[0]);
    EXPECT_EQ(first.rewards().currencies().gold(), 0);
    // A single field takes one byte for its tag and one for a number below 128, so two bytes leave
    // no place for a second resource.
    EXPECT_EQ(first.rewards().currencies().ByteSizeLong(), 2u);  // ten pieces of one resource
    // The same tile has to rest for an hour, and 0 is no tile at all.
    EXPECT_NE(collect(tiles[0]).result(), first.SUCCESS);
    EXPECT_NE(collect(0).result(), first.SUCCESS);
    now += 3'600'000;
    EXPECT_EQ(collect(tiles[0]).result(), first.SUCCESS);

    const std::string card = player.GiveCard(Known::Cards.Garden);
    // A garden card makes a tile of the player's own where they stand. It gets an id, by which it
    // can be harvested like the tiles of a park.
    const auto place = Ask<Method::PLACE_PERSONAL_PARK_PLAY_TILES>([&](auto& request) {
        *request.add_locations() = player.Here();
        request.add_card_uids(card);
    });
    ASSERT_THAT(place.tile_entities(), SizeIs(1));
    EXPECT_THAT(OwnPlaces(player.Account), SizeIs(1));
    const auto harvest = Ask<Method::GRANT_PERSONAL_PARK_PLAY_REWARDS>(
        [&](auto& request) { request.add_tile_ids(place.tile_entities(0).id()); });
    EXPECT_EQ(harvest.result(), harvest.SUCCESS);
}

// Follows a town from the first building through contributions, council seats and the town hall to
// a bought tile. The steps build on each other: the counts and letters checked further down
// include what the earlier steps left behind.
TEST_F(RulesTest, TownGrowsWithWhatItsPeopleBring) {
    const auto plot =
        First(Town().plots(), [](const auto& entry) { return entry.faction() == Faction::RED; });
    // Building and contributing name town and plot in the same way, so this fills in the part that
    // they share.
    const auto request = [&](auto& message) {
        message.set_poi_id(town);
        *message.mutable_plot_id() = plot.index();
    };
    const auto build = Ask<Method::BUILD_SETTLEMENT_PLOT>([&](auto& message) {
        request(message);
        message.set_card_uid(player.GiveCard(Known::Cards.Monument));
    });
    EXPECT_EQ(build.rewards().vp(), 26);  // for the monument, and for the card
    EXPECT_EQ(build.build_plot().required_contributions(), 5);
    // The points of the player go to their faction's account in this town too, on top of the 40 it
    // had.
    EXPECT_EQ(Town().faction_vp_amounts().at(Faction::RED), 40 + 26);

    const auto askForLog = [&] {
        return Ask<Method::GET_SETTLEMENT_CONTRIBUTIONS>(
            [&](auto& message) { message.set_settlement_id(town); });
    };
    const auto early = askForLog();
    // The order among equals has to be the same in both lists, or a client would show one council
    // and the town another.
    for (int i = 0; i < early.council_size(); ++i)  // also among those who gave as much
        EXPECT_EQ(early.leaders(i).player_id(), Town().city_council_player_ids(i)) << i;

    const auto contribute = [&](const std::vector<std::string>& uids) {
        return Ask<Method::CONTRIBUTE_TO_BUILDING>([&](auto& message) {
            request(message);
            for (const std::string& uid : uids) message.add_card_uid(uid);
        });
    };
    const std::string stone = player.GiveCard(Known::Cards.Monument);
    // One unknown card spoils the whole request, and the good one beside it must not be used up:
    // it is contributed two lines further on.
    EXPECT_NE(contribute({stone, "none"}).result(), 1);
    // A card that exists but belongs to another building is refused too.
    EXPECT_NE(contribute({player.GiveCard("windmill-card")}).result(), 1);
    EXPECT_EQ(contribute({stone}).build_plot().contributed(), 1);
    std::vector<std::string> rest(4);
    for (std::string& uid : rest) uid = player.GiveCard(Known::Cards.Monument);
    const auto full = contribute(rest).build_plot();
    // The first card and these four make the five that were required. The building rises a level,
    // and its count starts again from 0.
    EXPECT_EQ(full.level(), 2);
    EXPECT_EQ(full.contributed(), 0);
    EXPECT_THAT(Town().city_council_player_ids(), SizeIs(3));
    EXPECT_EQ(Town().city_council_player_ids(0), "ada");
    EXPECT_EQ(player.Find<AchievementStatusProto>(Known::Achievements.MayorshipsEarned)->level_reached(),
              1u);  // their first mayorship
    // Six: the card that founded the building counts along with the five contributions.
    EXPECT_EQ(askForLog().council(0).count(), 6u);
    using CouncilNews = Event::SettlementCouncilStatusMessageProto;
    // Only letters about the council; the player has others by now, and these would spoil the
    // count.
    const auto letters = [&] {
        auto all = player.All<PrivateMessageProto>();
        std::erase_if(all, [](const auto* letter) {
            return !letter->additional_contents().has_settlement_council_status();
        });
        return all;
    };
    const auto news = [&] { return letters().back()->additional_contents().settlement_council_status(); };
    EXPECT_EQ(news().status(), CouncilNews::IS_MAYOR);
    ASSERT_THAT(letters(), SizeIs(1)) << "it takes the place of unread ones";
    // An unread letter is replaced by newer news, a read one stays. Marked as read, this one is
    // followed by a second letter.
    player.Change<PrivateMessageProto>(letters()[0]->uid()).set_read_status(Event::READ);
    // There are three seats, so three rivals with more to show push ada out of the council.
    for (const std::string other : {"bob", "cleo", "dora"}) {
        Player rival = Newcomer(other, Faction::BLUE);
        Remember(rival, town, "", 1, 100);
    }
    EXPECT_EQ(news().status(), CouncilNews::OUT_COUNCIL);
    EXPECT_THAT(letters(), SizeIs(2));
    EXPECT_EQ(news().title(), "Oakbridge");
    const auto told = player.All<PrivateMessageProto>();
    const auto finished = std::ranges::find_if(
        told, [](const auto* letter) { return letter->additional_contents().has_completed_building(); });
    // Checked with ASSERT, as the next line follows the iterator and must not do so at the end of
    // the list.
    ASSERT_NE(finished, told.end());
    EXPECT_EQ((*finished)->additional_contents().completed_building().contributions(), 5);

    const auto hall = Ask<Method::CONTRIBUTE_TO_TOWN_HALL>([&](auto& message) {
        message.set_poi_id(town);
        for (int i = 0; i < 4; ++i) message.add_card_uid(player.GiveCard(Known::Cards.TownCenter));
    });
    // The town hall grows with cards of its own kind; four of them lift it to level 2.
    EXPECT_EQ(hall.town_hall().level(), 2);
    // The middle and four rings: 1 + 6 + 12 + 18 + 24. Before, there were three rings with 37
    // tiles.
    EXPECT_THAT(Town().tiles(), SizeIs(61));  // another ring

    player.Give(Resource::GRAIN, 1000);
    // A tile of the player's faction two steps from the middle. It is kept as a copy, so the
    // changes to the town that follow don't touch it.
    const auto far = First(Town().tiles(), [](const auto& tile) {
        return tile.faction() == Faction::RED && OrvexMath::CubeDistance(tile.index(), {}) == 2;
    });
    const auto buy = [&](int times) {
        return Ask<Method::PURCHASE_TILE>([&](auto& message) {
            message.set_poi_id(town);
            *message.mutable_tile_id() = far.index();
            message.set_contribution(times);
        });
    };
    // A tile can be bought in several parts. Three are paid here, the next three fail for lack of
    // resources, and the count isn't moved by the failure.
    EXPECT_EQ(buy(3).tile().contributed(), 3);
    EXPECT_EQ(buy(3).result(), Settlement::PurchaseTileResponseProto::NOT_ENOUGH_RESOURCES);
    for (const auto type : {Resource::LUMBER, Resource::WOOL, Resource::BRICK, Resource::ORE})
        player.Give(type, 300);
    const int plots = Town().plots_size();
    // Three paid before and nine now complete the purchase. New plots open up around the tile.
    EXPECT_TRUE(buy(9).tile().purchased());
    EXPECT_GT(Town().plots_size(), plots);
}

TEST_F(RulesTest, DicePayForTilesAndWakeBuildings) {
    const auto plot =
        First(Town().plots(), [](const auto& entry) { return entry.faction() == Faction::RED; });
    // Serves only to tell Community::Of which town is meant; this request is never sent.
    Iap::HarvestSettlementRequestProto place;
    place.set_poi_id(town);
    // The building is written straight into the town, so the test needs neither card nor payment.
    auto* record = FindPlot(Community::Of(player, place), plot.index());
    record->set_building_id("storehouse");
    record->set_level(1);
    const auto harvest = [&](int dice) {
        return Ask<Method::HARVEST_SETTLEMENT>([&](auto& request) {
            request.set_poi_id(town);
            request.set_dice_result(dice);
        });
    };
    // A twelve pays the tiles marked with stars, which are independent of the numbers on the
    // others.
    const auto first = harvest(12);
    EXPECT_EQ(first.result(), first.SUCCESS);
    ASSERT_THAT(first.settlement_rewards(0).building_rewards(), SizeIs(2));  // the faction's stars
    EXPECT_EQ(first.settlement_rewards(0).building_rewards(0).tile_reward().amount(), 100);
    // The refusal has nothing to do with the number thrown: a town can be harvested only once in
    // ten minutes, and no time has passed.
    EXPECT_NE(harvest(6).result(), first.SUCCESS);
    now += 600'000;
    const auto seven = harvest(7);
    EXPECT_THAT(seven.settlement_rewards(0).building_rewards(), SizeIs(2));  // one of each other faction
}

TEST_F(RulesTest, BuildingsGiveWhatTheirCardsSay) {
    // Looks for a red plot that touches a star tile, since those pay with a twelve. Only beside
    // such a tile does a building take part in the harvests below.
    const auto plot = First(Town().plots(), [&](const auto& entry) {
        return entry.faction() == Faction::RED &&
               std::ranges::any_of(Touches(entry.index()), [&](auto& face) {
                   const auto* tile = EntryOf(Town().tiles(), ToText(face));
                   return tile && tile->value().earn_method() == Rpc::STARTING_RESOURCE;
               });
    });
    // Sets kind and level directly and uses the same plot again for each building, which saves the
    // cards and contributions.
    const auto build = [&](const char* building, int level) {
        auto& settlement = *world.EditPlace(town)->mutable_object()->mutable_static_object();
        auto& record = *FindPlot(settlement.mutable_settlement_info(), plot.index());
        record.set_building_id(building);
        record.set_level(level);
    };
    const auto harvest = [&] {
        // Ten minutes pass before each throw, so that the town can be harvested again.
        now += 600'000;
        return Ask<Method::HARVEST_SETTLEMENT>([&](auto& request) {
            request.set_poi_id(town);
            request.set_dice_result(12);
        });
    };
    const auto collect = [&] {
        return Ask<Method::COLLECT_BUILDING_REWARD>([&](auto& request) {
            request.set_poi_id(town);
            *request.mutable_building_index() = plot.index();
        });
    };

    build("crane", 1);
    const int before = Town().town_hall().contributed();
    auto helped = collect();
    int throws = 0;
    // Harvests until the crane has something to give. The bound of nine makes a crane that never
    // gets ready fail the test instead of keeping it running.
    for (; helped.result() != 1 && throws < 9; ++throws) {
        harvest();
        helped = collect();
    }
    EXPECT_EQ(throws, 5) << "however many tiles beside it pay";
    ASSERT_THAT(helped.building_rewards(), SizeIs(1));
    EXPECT_EQ(helped.building_rewards(0).grant_charged_contribution().contribution_amount(), "1");
    // The crane's help goes to the town hall without any card, and a single point is all that it
    // adds.
    EXPECT_EQ(Town().town_hall().contributed(), before + 1);
    EXPECT_NE(collect().result(), 1);

    build("treasury", 2);
    // Level 2 makes 300 altogether, in whatever resources. Unlike the crane, the treasury has
    // something ready without a harvest before it.
    EXPECT_EQ(ResourceTotal(collect().rewards().currencies()), 300);
    EXPECT_NE(collect().result(), 1);

    build("tithe-barn", 3);
    // This building pays along with the harvest instead of being collected from. Its share is the
    // second entry of the reply, after that of the tiles.
    const auto given = harvest().settlement_rewards(1).building_rewards(0).loot_package().currencies();
    EXPECT_EQ(given.wool(), 24);
    // The same amount of each of the five resources, 120 together.
    EXPECT_EQ(ResourceTotal(given), 5 * 24);
}

TEST_F(RulesTest, NewcomerBuildsOnTheFirstDay) {
    // Looks in the cards the player already has, since the test is about what a newcomer is given.
    // Without such a card the id is empty, and the call that gets it should fail.
    const auto uid = [&](const std::string& card) {
        const auto cards = player.All<CardItemProto>();
        const auto held = std::ranges::find(cards, card, &CardItemProto::id);
        return held == cards.end() ? "" : (*held)->uid();
    };
    const auto solo = Ask<Method::PLACE_SOLO_SETTLEMENT>(
        [&](auto& request) { request.set_card_uid(uid(Known::Cards.SoloSettlement)); });
    // Hides the town of the fixture: from here on it means the settlement just placed, as the
    // reply showed it.
    const auto& town = solo.solo_settlement().settlement();
    std::vector<Coordinates::HexVertIndexProto> plots;
    for (const auto& plot : town.plots())
        if (std::ranges::any_of(Touches(plot.value().index()), [&](const HexFaceIndex& tile) {
                // Plots beside a red tile of the innermost ring, as seen from the middle at 0, 0.
                return OrvexMath::CubeDistance(tile, {}) == 1 &&
                       HexGrid::CubeIndexToFaction(tile) == Faction::RED;
            }))
            plots.push_back(plot.value().index());
    // One plot for each of the three cards. The loop takes them from the end, and with fewer it
    // would read from an empty list.
    ASSERT_THAT(plots, SizeIs(3));
    for (const char* card : {Known::Cards.Monument, Known::Cards.StoreHouse, "sawmill-card"}) {
        const auto build = Ask<Method::BUILD_SOLO_PLOT>([&](auto& request) {
            *request.mutable_plot_id() = plots.back();
            request.set_card_uid(uid(card));
        });
        EXPECT_EQ(build.result(), build.SUCCESS) << card;
        plots.pop_back();
    }
    // A harvest on the first day has to bring at least one tile's worth of 100.
    const auto harvest =
        Ask<Method::HARVEST_SOLO_SETTLEMENT>([](auto& request) { request.set_dice_result(1); });
    EXPECT_GE(ResourceTotal(harvest.rewards().currencies()), 100);

    const HexVertIndex first = town.plots(0).value().index();
    RequestOf<Method::COLLECT_BUILDING_REWARD> request;
    request.set_poi_id(Solo::kId);
    *request.mutable_building_index() = ToProto(first);
    // Solo::Of finds the settlement by the request, whose place is Solo::kId instead of an id on
    // the map. The windmill is put there by hand and gives 100 grain at level 1.
    auto& plot = *FindPlot(Solo::Of(player, request), first);
    plot.set_building_id("windmill");
    plot.set_level(1);
    EXPECT_EQ(Ask<Method::COLLECT_BUILDING_REWARD>(request).rewards().currencies().grain(), 100);
}

TEST_F(RulesTest, OwnSettlementsAreFoundedAndGrow) {
    // Gives the player the card at once and returns the function that fills the request with it.
    // The uid is captured by value, as the local one is gone by the time it is used.
    const auto found = [&](const std::string& card) {
        const std::string uid = player.GiveCard(card);
        return [this, uid](auto& request) {
            request.set_card_uid(uid);
            request.set_lat_degrees(kHome.latitudeDeg);
            request.set_lon_degrees(kHome.longitudeDeg);
        };
    };
    const auto solo = Ask<Method::PLACE_SOLO_SETTLEMENT>(found(Known::Cards.SoloSettlement));
    EXPECT_THAT(solo.solo_settlement().settlement().plots(), SizeIs(9));
    const auto golden =
        Ask<Method::PLACE_PERSONAL_SETTLEMENT>(found(Known::Cards.Hometown)).personal_settlement();
    // The card decides what may be founded with it: a solo settlement's card doesn't found a
    // hometown.
    EXPECT_EQ(Ask<Method::PLACE_PERSONAL_SETTLEMENT>(found(Known::Cards.SoloSettlement)).result(),
              Rpc::PlacePersonalSettlementResponseProto::INVALID_CARD);

    const auto plot = golden.plots(0).value().index();
    // Works like found, for a card that goes onto a plot. Building and upgrading both take a card
    // of their own.
    const auto at = [&](const std::string& card) {
        const std::string uid = player.GiveCard(card);
        return [plot, uid](auto& request) {
            *request.mutable_plot_id() = plot;
            request.set_card_uid(uid);
        };
    };
    const int gold = Balances().gold();
    EXPECT_EQ(Ask<Method::BUILD_PERSONAL_PLOT>(at("windmill-card")).build_plot().building_id(), "windmill");
    EXPECT_EQ(Ask<Method::UPGRADE_PERSONAL_PLOT>(at("windmill-card")).plot().level(), 2);
    // Building on a plot costs 5 gold and the upgrade to level 2 another 15, on top of the cards.
    EXPECT_EQ(Balances().gold(), gold - 5 - 15);
    const auto collect = [&] {
        return Ask<Method::COLLECT_PERSONAL_PLOT_REWARD>(
            [&](auto& request) { *request.mutable_building_index() = plot; });
    };
    // Twice what a windmill of level 1 gives.
    EXPECT_EQ(collect().rewards().currencies().grain(), 200);
    EXPECT_NE(collect().result(), 1);
    // Six hours, after which the building is ready again. Its timestamp is kept under an id made
    // of the settlement's and the plot's, so a client can tell which building to wait for.
    now += 21'600'000;
    EXPECT_EQ(collect().building_rewards(0).building_timestamp_update().building_guid(),
              BuildingGuid(Golden::kId, plot));

    const auto tile = Ask<Method::PURCHASE_PERSONAL_TILE>();
    EXPECT_TRUE(tile.tile().purchased());
    // The first tile is open to a newcomer, the next one asks for a higher level. That is checked
    // although nothing else about the request has changed.
    EXPECT_EQ(Ask<Method::PURCHASE_PERSONAL_TILE>().result(), tile.PLAYER_LEVEL_TOO_LOW);
    // A seven arrives as 1, which no tile shows: the stars pay.
    const auto harvest =
        Ask<Method::HARVEST_PERSONAL_SETTLEMENT>([](auto& request) { request.set_dice_result(1); });
    EXPECT_THAT(harvest.settlement_rewards(0).building_rewards(), SizeIs(6));
    const auto destroy =
        Ask<Method::DESTROY_PERSONAL_BUILDING>([&](auto& request) { *request.mutable_plot_id() = plot; });
    // The card comes back when a building is torn down, and the plot remains, with nothing on it.
    EXPECT_EQ(destroy.returned_card_id(), "windmill-card");
    EXPECT_EQ(player.Own<Rpc::PersonalSettlementProto>()->plots(0).value().building_id(), "");
}

TEST_F(RulesTest, RoadsLeadBothWaysForAWhile) {
    // The order of the two towns is part of the test: the same road is asked for from both ends.
    const auto build = [&](const std::string& from, const std::string& to) {
        return Ask<Method::BUILD_ROAD>([&](auto& request) {
            request.set_poi_id1(from);
            request.set_poi_id2(to);
        });
    };
    using Reply = Settlement::BuildRoadResponseProto;
    EXPECT_EQ(build(town, "bluewater-0").result(), Reply::NOT_ENOUGH_RESOURCES);
    // Roads are paid for. The player has to get more of them, and lumber and brick too, before the
    // road can be renewed.
    player.Give(Resource::ROAD, 10);
    EXPECT_EQ(build(town, "bluewater-0").result(), Reply::SUCCESS);
    player.Give(Resource::ROAD, 10);
    player.Give(Resource::LUMBER, 2000);
    player.Give(Resource::BRICK, 2000);
    EXPECT_EQ(build("bluewater-0", town).result(), Reply::SUCCESS) << "whoever wants to renews it";
    EXPECT_EQ(build(town, "nowhere").result(), Reply::INVALID_SETTLEMENTS);
    // Built once and renewed from the other end, it is still one road.
    EXPECT_EQ(Ask<Method::GET_ROAD_COUNTS>().road_counts().road_counts().at("RED"), 1);
    // A road lasts seven days. After that the faction is still listed, with 0, as at() requires
    // the entry to exist.
    now += 604'800'000;
    EXPECT_EQ(Ask<Method::GET_ROAD_COUNTS>().road_counts().road_counts().at("RED"), 0);
}

TEST_F(RulesTest, BuildingsAreTracked) {
    const auto index = Town().plots(0).value().index();
    const auto plot = [&](auto& request) {
        request.set_settlement_id(town);
        *request.mutable_plot_id() = index;
    };
    Ask<Method::TRACK_BUILDING_PROGRESS>(plot);
    // Tracking the same building a second time changes nothing, so one entry is found below and
    // one call to untrack removes it.
    Ask<Method::TRACK_BUILDING_PROGRESS>(plot);
    const auto tracked = [&] {
        return Ask<Method::GET_PLAYER_TRACKED_BUILDINGS>(
            [&](auto& request) { request.set_settlement_id(town); });
    };
    EXPECT_THAT(tracked().tracked_building(), SizeIs(1));
    Ask<Method::UNTRACK_BUILDING_PROGRESS>(plot);
    EXPECT_THAT(tracked().tracked_building(), IsEmpty());
}

TEST_F(RulesTest, QuestIsAcceptedAndCompleted) {
    using Accepted = Quest::AcceptNpcQuestResponseProto;
    using Completed = Quest::CompleteQuestResponseProto;
    // Acceptance and completion both name the person as well as the quest, as the quest is theirs
    // to give and to reward.
    const auto accept = [&] {
        return Ask<Method::ACCEPT_NPC_QUEST>([](auto& request) {
            request.set_npc_id("rosalind");
            request.set_quest_id("bakers-dozen");
        });
    };
    const auto complete = [&] {
        return Ask<Method::COMPLETE_QUEST>([](auto& request) {
            request.set_npc_id("rosalind");
            request.set_quest_id("bakers-dozen");
        });
    };
    EXPECT_EQ(accept().result(), Accepted::SUCCESS);
    // A quest can't be held twice at the same time.
    EXPECT_EQ(accept().result(), Accepted::DUPLICATE);
    EXPECT_EQ(complete().result(), Completed::QUEST_NOT_COMPLETE);
    // The quest asks for grain. Before the player has it the quest stays open, and afterwards it
    // can be completed at once.
    player.Give(Resource::GRAIN, 500);
    EXPECT_EQ(complete().rewards().currencies().gold(), 3);
    // Completing takes the quest off the player's list, so a second attempt finds none. It may
    // then be accepted again from the beginning.
    EXPECT_EQ(complete().result(), Completed::QUEST_NOT_FOUND);
    EXPECT_EQ(accept().result(), Accepted::SUCCESS);
    const auto drop = Ask<Method::DROP_QUEST>([](auto& request) {
        request.set_npc_id("rosalind");
        request.set_quest_id("bakers-dozen");
    });
    EXPECT_EQ(drop.result(), drop.SUCCESS);
    // The main quest is the one that moves the story on, and so it can't be given up.
    EXPECT_EQ(Ask<Method::DROP_QUEST>([](auto& request) {
                  request.set_quest_id(MainQuestIds.EXPLORER_TRAINING);
              }).result(),
              drop.CANNOT_DROP);
}

TEST_F(RulesTest, TwoDailyQuestsToChooseFrom) {
    using Choice = Quest::GetDailyQuestResponseProto;
    const auto offer = Ask<Method::GET_DAILY_QUEST>();
    ASSERT_THAT(offer.quests(), SizeIs(2));
    for (const auto& quest : offer.quests()) EXPECT_TRUE(world.Rule<Quest::QuestProto>(quest.id()));
    // Asking again doesn't draw anew: the whole reply has to be the same to the last byte.
    EXPECT_EQ(MessageBytes(Ask<Method::GET_DAILY_QUEST>()), MessageBytes(offer));
    const int gold = Balances().gold();
    EXPECT_EQ(Ask<Method::GET_DAILY_QUEST>([](auto& request) { request.set_reroll(true); }).result(),
              Choice::SUCCESS);
    // A reroll is paid for with 5 gold.
    EXPECT_EQ(Balances().gold(), gold - 5);
    player.Give(Resource::GOLD, 500);
    for (int i = 0; i < 50; ++i) {  // what the story hasn't opened yet can't be done
        const auto other = Ask<Method::GET_DAILY_QUEST>([](auto& request) { request.set_reroll(true); });
        // With ASSERT, so that a reroll which fails or offers too little ends the test here and
        // not fifty times over.
        ASSERT_THAT(other.quests(), SizeIs(2));
        for (const auto& quest : other.quests())
            EXPECT_THAT(quest.id(), testing::Not(testing::AnyOf("daily-shrubs", "daily-tidying", "daily-land",
                                                                "daily-supplies", "daily-town-center")));
    }
    // The choice is made by position in the offer. One of the two becomes a quest, and the offer
    // is closed for the day.
    Ask<Method::ACCEPT_DAILY_QUEST>([](auto& request) { request.set_quest_index(1); });
    const auto quests = player.All<QuestStatusProto>();
    EXPECT_EQ(std::ranges::count_if(quests, &QuestStatusProto::daily), 1);
    EXPECT_EQ(Ask<Method::GET_DAILY_QUEST>().result(), Choice::ALREADY_CHOSEN);
}

TEST_F(RulesTest, ADailyQuestThatIsDoneWaitsForItsRewardUntilTheSameComesAgain) {
    const auto begin = [&] {
        // Clears the time of the last choice, so that several quests can be begun one after the
        // other without waiting for the next day.
        player.Change<DailyChoicesProto>().clear_last_redemption_time();
        EXPECT_EQ(Ask<Method::ACCEPT_DAILY_QUEST>([](auto& request) { request.set_quest_index(0); }).result(),
                  Quest::AcceptDailyQuestResponseProto::SUCCESS);
    };
    const auto quests = [&] {
        // Tells of each daily quest the player holds whether it is done; the map sorts them by id,
        // which the comparisons rely on.
        std::map<std::string, bool> done;
        for (const auto* quest : player.All<QuestStatusProto>())
            if (quest->daily()) done[quest->id()] = quest->completed();
        return done;
    };
    const auto offer = [&](const char* id) {
        // Overwrites the first quest on offer, so that the test decides what is accepted next and
        // not the draw.
        player.Change<DailyChoicesProto>().mutable_available_quests(0)->set_id(id);
    };
    Ask<Method::GET_DAILY_QUEST>();
    offer("daily-walk");
    begin();
    player.Change<QuestStatusProto>("daily-walk").set_completed(true);
    offer("daily-dice");
    begin();
    // The finished walk waits for its reward beside the new quest instead of being replaced by it.
    EXPECT_THAT(quests(),
                testing::ElementsAre(std::pair("daily-dice", false), std::pair("daily-walk", true)));
    const auto experience = player.Stats().experience_points();
    offer("daily-walk");
    begin();
    // The unfinished dice quest makes way for the new one, and the finished walk is paid out with
    // 15 experience and begun again, as a quest can be held only once.
    EXPECT_THAT(quests(), testing::ElementsAre(std::pair("daily-walk", false)));
    EXPECT_EQ(player.Stats().experience_points(), experience + 15) << "the same again: the first is paid";
}

TEST_F(RulesTest, AchievementsGrowAndBecomeBadges) {
    const auto wear = [&] {
        return Ask<Method::CUSTOMIZE_BANNER>(
            [](auto& request) { request.add_apply_badges()->set_achievement_status_id("high-roller"); });
    };
    // A badge can only be worn once its achievement has been reached.
    EXPECT_EQ(wear().result(), Badge::CustomizeBannerResponseProto::BADGE_NOT_FOUND);
    for (int i = 0; i < 5; ++i) player.Did<Quest::PlayDiceTossMinigamesObjective>();
    EXPECT_EQ(player.Find<AchievementStatusProto>("high-roller")->level_reached(), 1u);
    // The letter counts levels from 0, the player's record from 1: the first level is 0 here and 1
    // above.
    EXPECT_EQ(player.All<PrivateMessageProto>()[0]->additional_contents().achievement_reward().level(), 0u);
    EXPECT_EQ(wear().result(), Badge::CustomizeBannerResponseProto::SUCCESS);
}

TEST_F(RulesTest, EachDayInARowBringsAnotherDie) {
    using Reply = Iap::DailyDiceTossResponseProto;
    // Tosses the given number of dice, all showing wool. The multiplier goes to the first die
    // only, and the side to the special die, which is left out at 0.
    const auto toss = [&](int dice, int side = 0, const char* times = "") {
        return Ask<Method::DAILY_DICE_TOSS>([&](auto& request) {
            for (int i = 0; i < dice; ++i) request.add_dice_values()->set_resource(Resource::WOOL);
            if (dice) request.mutable_dice_values(0)->set_reward_multiplier_key(times);
            if (side) request.mutable_special_value()->set_side(side);
        });
    };
    // Room enough for the wool of all these days, so that none of it is kept back for lack of
    // space.
    player.Change<PlayerStatsProto>().mutable_limits()->set_resource_limit(1000);
    for (int day = 1; day <= 7; ++day) {
        const auto dice = Ask<Method::DAILY_DICE_CHECK>().dice_toss_info();
        EXPECT_TRUE(dice.can_roll());
        // One die more for each day in a row up to six; the seventh day brings a special die
        // instead of another normal one.
        EXPECT_EQ(dice.num_normal_rolls(), std::min(day, 6));
        EXPECT_EQ(dice.num_special_rolls(), day == 7);
        // One die too many. On the seventh day these are eight against six. The refusal must not
        // use up the day's toss, which is still made below.
        EXPECT_EQ(toss(day + 1).result(), Reply::TOO_MANY_ROLLS);
        if (day < 7) {
            EXPECT_EQ(toss(1, 0, "3x").result(), Reply::IMPOSSIBLE_ROLL);
        }
        const auto reply = toss(std::min(day, 6), day == 7 ? 3 : 0, "2x");
        ASSERT_EQ(reply.result(), Reply::SUCCESS);
        // The first die shows 100 wool, doubled by its multiplier.
        EXPECT_EQ(reply.dice_rewards(0).currencies().wool(), 200);
        EXPECT_EQ(reply.special_rewards().currencies().gold(), day == 7 ? 7 : 0);
        // The day's toss is used up, which the check that follows has to say as well.
        EXPECT_EQ(toss(1).result(), Reply::TOO_SOON);
        EXPECT_FALSE(Ask<Method::DAILY_DICE_CHECK>().dice_toss_info().can_roll());
        now += 86'400'000;
    }
    // The dice are looked at on the eighth day but not tossed, and then a day goes by.
    Ask<Method::DAILY_DICE_CHECK>();
    now += 86'400'000;
    EXPECT_EQ(toss(6, 3).result(), Reply::SUCCESS) << "they were in the player's hand when the day ended";
    // Seven is as far as the row is counted, even when it goes on.
    EXPECT_EQ(player.Stats().daily_dice_streak(), 7u);
    now += 2 * 86'400'000;  // one was left out
    EXPECT_EQ(Ask<Method::DAILY_DICE_CHECK>().dice_toss_info().num_normal_rolls(), 1);
}

TEST_F(RulesTest, DiceGameTakesWhatItsCardAllows) {
    const auto play = [&](int dice, Resource::ResourceType tile) {
        return Ask<Method::DICE_TOSS_MINIGAME>([&](auto& request) {
            // Every game gets a new card, as a card is good for one game. It also fixes the number
            // of dice.
            request.set_card_uid(player.GiveCard("dice-wool"));  // two dice
            for (int i = 0; i < dice; ++i) request.add_rolls()->add_resources(tile);
        });
    };
    EXPECT_EQ(play(2, Resource::WOOL).rewards().currencies().wool(), 200);
    // More dice than the card has are refused, while fewer, as in the next line, are accepted.
    EXPECT_EQ(play(3, Resource::WOOL).result(), Iap::DiceTossMinigameResponseProto::INCORRECT_NUMBER_OF_DICE);
    EXPECT_EQ(play(1, Resource::ORE).rewards().currencies().ore(), 100) << "others lie there as well";
    // Only resources that can lie on the board may be claimed, whatever the request says.
    EXPECT_EQ(play(1, Resource::TOTEM).result(), Iap::DiceTossMinigameResponseProto::FORBIDDEN);
    // Six golden dice use up what a day allows. The game after that still goes through but marks
    // that the limit was reached.
    for (int i = 0; i < 3; ++i) play(2, Resource::GOLD);
    EXPECT_TRUE(play(1, Resource::GOLD).rewards().gold_limit_reached());  // 50 a day
}

TEST_F(RulesTest, YesterdayAndTheSeasonAreRemembered) {
    // Taken before the clock moves on, so that it names the day on which the quests were
    // completed.
    const auto yesterday = uint64_t(world.Today());
    player.Did<Quest::CompleteQuestsObjective>(4);
    const auto collect = [&] {
        return Ask<Method::COLLECT_DAILY_RECAP_REWARD>(
            [&](auto& request) { request.set_recap_timestamp(yesterday); });
    };
    using Reply = Rpc::CollectDailyRecapRewardResponseProto;
    // A day has to be over before its recap can be paid.
    EXPECT_EQ(collect().result(), Reply::TOO_EARLY);
    now += 86'400'000;
    EXPECT_EQ(collect().rewards().currencies().gold(), 4);  // silver
    EXPECT_EQ(collect().result(), Reply::ALREADY_CLAIMED);

    const auto season = world.SeasonAfter().id();
    const auto stats =
        Ask<Method::GET_PLAYER_SEASON_STATS>([&](auto& request) { request.set_season_id(season); });
    // The four quests also count for the season, and with nobody better the player stands at 100
    // percent and on top of the list.
    EXPECT_EQ(stats.scores().at("QUESTS_COMPLETED"), 4u);
    EXPECT_EQ(EntryOf(stats.percentile(), "QUESTS_COMPLETED")->value(), 100);
    const auto best = Ask<Method::GET_PLAYER_SCORES>([](auto& request) {
        request.set_score_type(Leaderboard::QUESTS_COMPLETED);
        request.set_max_records(1);
    });
    EXPECT_EQ(best.player_scores(0).player_id(), "ada");

    // Whoever begins anew takes their points along.
    const auto points = [&] {
        const auto& scores = world.State().scores().at(season).faction_scores();
        return ValueOr(scores, Faction::FactionColor_Name(Faction::RED));
    };
    player.Edit(&Account::mutable_player).set_faction(Faction::RED);
    // Adds nothing, but goes the same way as the points below, so that the figure read next is a
    // fair starting point.
    player.GiveVictoryPoints(0);
    const auto before = points();
    player.GiveVictoryPoints(5);
    EXPECT_EQ(points(), before + 5);
    player.StartAnew();
    // The player's five points are taken out of the faction's score again. If they stayed,
    // beginning anew over and over would pile up points for a faction.
    EXPECT_EQ(points(), before);
    EXPECT_EQ(ValueOr(ValueOr(player.Account.tallies(), season).scores(), Leaderboard::VP_GAINED), 0);
}

TEST_F(RulesTest, ANewSeasonBeginsAnewInEveryTown) {
    const auto pointsIn = [&](const std::string& town) {
        const auto& place = world.State().map_objects().at(town).object().static_object();
        return ValueOr(place.settlement_info().faction_vp_amounts(), int(Faction::RED));
    };
    EXPECT_GT(pointsIn("oakbridge-0"), 0);
    // Moves the clock to the first second of the next season: the difference is in seconds, and
    // now counts milliseconds.
    now += 1000 * (world.SeasonAfter(1).start_time() - world.Seconds());
    LiveOn(world);
    EXPECT_EQ(pointsIn("oakbridge-0"), 0);
    Remember(player, "oakbridge-0", "", 5, 0);
    LiveOn(world);
    // Points earned in the new season survive the next turn. A town is cleared once when a season
    // begins, not each time that LiveOn runs.
    EXPECT_EQ(pointsIn("oakbridge-0"), 5) << "once";
}

TEST_F(RulesTest, NobodyBuildsForASeasonThatIsOver) {
    const auto plot =
        First(Town().plots(), [](const auto& entry) { return entry.faction() == Faction::RED; });
    const std::string card = player.GiveCard(Known::Cards.Monument);
    const auto build = [&] {
        return Ask<Method::BUILD_SETTLEMENT_PLOT>([&](auto& request) {
                   request.set_poi_id(town);
                   *request.mutable_plot_id() = plot.index();
                   request.set_card_uid(card);
               })
            .result();
    };
    using Reply = Settlement::BuildSettlementPlotResponseProto;
    // Two hours lie between the seasons. The current one ends in a second, and two seconds later
    // the clock stands inside the break.
    world.MutableRules().set_break_hours(2);
    world.EndSeasonIn(1);
    now += 2000;
    EXPECT_EQ(build(), Reply::NO_SEASON_FOUND);
    // The refusal leaves the card with the player, who uses the very same one when the next season
    // has begun.
    EXPECT_TRUE(player.Find<CardItemProto>(card));
    now += 1000 * (world.SeasonAfter(1).start_time() - world.Seconds());
    EXPECT_EQ(build(), Reply::SUCCESS);
}

TEST_F(RulesTest, TotemGoesWhereItIsSent) {
    // Without a place the totem goes to where the player stands.
    EXPECT_EQ(Ask<Method::PLACE_TOTEM>().totem().goal_location().lat_degrees(), kHome.latitudeDeg);
    const auto send = [&](const std::string& place) {
        return Ask<Method::PLACE_TOTEM>([&](auto& request) { request.set_poi_id(place); });
    };
    const auto totem = send(town).totem();
    EXPECT_EQ(totem.poi_id(), town);
    // Sending it where it already is isn't an error.
    EXPECT_EQ(send(town).totem().poi_id(), town);
    EXPECT_EQ(send("nowhere").result(), Totem::PlaceTotemResponseProto::NOT_FOUND);
    const auto access = [&](const std::string& place) {
        return Ask<Method::ACCESS_SETTLEMENT>([&](auto& request) { request.set_poi_id(place); }).result();
    };
    EXPECT_EQ(access(town), Iap::AccessSettlementResponseProto::SUCCESS);
    // Access is granted once to each place. It needs the totem there, which has just been sent to
    // the town.
    EXPECT_EQ(access(town), Iap::AccessSettlementResponseProto::ALREADY_HAS_ACCESS);
    const std::string hometown = "PERSONAL_SETTLEMENT";
    EXPECT_EQ(send(hometown).result(), Totem::PlaceTotemResponseProto::NOT_FOUND);
    // The hometown can be named as a goal only by a player who has one. An empty record is enough
    // for that.
    player.Change<Rpc::PersonalSettlementProto>();
    EXPECT_EQ(send(hometown).totem().poi_id(), hometown);
    EXPECT_EQ(access(hometown), Iap::AccessSettlementResponseProto::SUCCESS);
    Ask<Method::RETURN_TOTEM>();
    // A totem that was called back is gone, and its old id finds nothing.
    EXPECT_EQ(Ask<Method::GET_TOTEM>([&](auto& request) { request.set_totem_id(totem.id()); }).result(),
              Totem::GetTotemResponseProto::NOT_FOUND);
}

TEST_F(RulesTest, FriendsChatAndPlay) {
    Newcomer("bob", Faction::BLUE).Edit(&Account::mutable_player).set_nickname("Bob");
    Friendship& friendship = (*world.MutableState().mutable_friendships())["bob-ada"];
    // Bob comes first and ada second, so her place in the pair is 1 and the friend is found at 0.
    friendship.add_players("bob");
    friendship.add_players("ada");
    friendship.set_accepted(true);
    // One entry for each of the two, as the friend list reads the trades by the players' places.
    friendship.add_trades();
    friendship.add_trades();
    EXPECT_EQ(Ask<SocialAction::LIST_FRIENDS_V2>().friend_summary(0).profile().name(), "Bob");

    (*world.MutableState().mutable_chat())["home/0"].add_listeners("ada");
    Ask<ChatAction::POST_PUBLIC_GROUP_MESSAGE>([](auto& request) {
        request.set_channel_id("home/0");
        request.set_message("hi");
    });
    // Ada is the only listener and hears herself, so one message is pushed.
    ASSERT_THAT(client.pushed, SizeIs(1));
    Corvane::Chat::Protos::NotifyChatMessageResponse news;
    // What is pushed is wrapped in an Any, and unpacking it fails if the type inside is another
    // one.
    EXPECT_TRUE(ParseMessage<google::protobuf::Any>(client.pushed[0])->UnpackTo(&news));
    EXPECT_EQ(news.message().chat_message().content(), "hi");

    const auto game = Ask<Method::CREATE_PRIVATE_GAME>([&](auto& request) {
        request.set_name("Us");
        request.add_player_ids("bob");
        request.set_start_time(now / 1000);
        // Three whole days, in seconds, which lies within the limits for a private game.
        request.set_end_time(now / 1000 + 3 * 86400);
        request.set_max_players(2);
    });
    EXPECT_THAT(game.private_game().invited_players(), ElementsAre("bob"));
    // Bob is looked up anew from the world, so this sees what was stored for him and not what the
    // reply claims.
    EXPECT_EQ(Player(world, "bob").Find<PrivateGameStatusProto>(game.private_game().id())->status(),
              Event::INVITED);
    player.Did<Quest::UncoverPoisObjective>(2);
    const auto& record = world.State().private_games().at(game.private_game().id()).sorted_player_records(0);
    // What a player does while a game runs also counts in the game. The creator's record is the
    // first, as it was the only one added.
    EXPECT_EQ(record.pois_discovered(), 2);
}

TEST_F(RulesTest, PrivateGamesAreWonOnce) {
    Newcomer("bob", Faction::BLUE);
    Newcomer("eve", Faction::RED);
    for (const char* guest : {"bob", "eve"}) {
        Friendship& friendship = (*world.MutableState().mutable_friendships())[std::string(guest) + "-ada"];
        friendship.add_players(guest);
        friendship.add_players("ada");
        // Both are linked to ada, but only bob has accepted.
        friendship.set_accepted(guest == std::string("bob"));
    }
    using Created = Event::CreatePrivateGameResponseProto;
    using Joined = Event::JoinPrivateGameResponseProto;
    using Collected = Event::CollectPrivateGameRewardResponseProto;
    const auto create = [&](const char* guest, int hours, int players) {
        return Ask<Method::CREATE_PRIVATE_GAME>([&](auto& request) {
            request.set_name("Us");
            request.add_player_ids(guest);
            request.set_start_time(now / 1000);
            request.set_end_time(now / 1000 + hours * 3600);
            request.set_max_players(players);
        });
    };
    // 23 hours are 82800 seconds, and divided by 86400 they give 0 days.
    EXPECT_EQ(create("bob", 23, 20).result(), Created::TOO_SHORT);
    EXPECT_EQ(create("bob", 9 * 24, 20).result(), Created::TOO_LONG);
    EXPECT_EQ(create("bob", 48, 1).result(), Created::NOT_ENOUGH_PLAYERS);
    EXPECT_EQ(create("eve", 48, 20).result(), Created::FORBIDDEN) << "she isn't a friend yet";
    const auto game = create("bob", 48, 2).private_game();
    ASSERT_EQ(game.created_by(), "ada");

    // Another one costs gold, and nothing is taken when there is too little.
    player.Pay(Resource::GOLD, Balances().gold() - 49);
    EXPECT_EQ(create("bob", 48, 2).result(), Created::NOT_ENOUGH_GOLD);
    EXPECT_EQ(Balances().gold(), 49);
    // With the missing piece the same request goes through and takes all that is left.
    player.Give(Resource::GOLD, 1);
    EXPECT_EQ(create("bob", 48, 2).result(), Created::SUCCESS);
    EXPECT_EQ(Balances().gold(), 0);

    // Joins as somebody else, which Ask can't do, so the request is serialised and the answer
    // parsed by hand. The game is named either by its code or by its id.
    const auto join = [&](const char* who, bool byCode) {
        Player guest(world, who);
        RequestOf<Method::JOIN_PRIVATE_GAME> request;
        byCode ? request.set_private_game_code(game.code()) : request.set_private_game_id(game.id());
        ReplyOf<Method::JOIN_PRIVATE_GAME> reply;
        ParseMessage(*Answer(guest, Method::JOIN_PRIVATE_GAME, MessageBytes(request)), reply);
        return reply.result();
    };
    EXPECT_EQ(join("eve", false), Joined::NOT_INVITED);
    EXPECT_EQ(join("bob", false), Joined::SUCCESS);
    EXPECT_EQ(join("bob", true), Joined::ALREADY_JOINED);
    // With ada and bob the two places are taken. Eve wasn't invited, yet she is turned away for
    // lack of room only: the code stands in for an invitation.
    EXPECT_EQ(join("eve", true), Joined::TOO_MANY_PLAYERS);

    // Bob has nothing in this game, so five points are enough to win it.
    player.GiveVictoryPoints(5);
    const auto collect = [&] {
        return Ask<Method::COLLECT_PRIVATE_GAME_REWARD>(
            [&](auto& request) { request.set_private_game_id(game.id()); });
    };
    EXPECT_EQ(collect().result(), Collected::TOO_SOON);
    // The game lasts 48 hours, and an hour more puts the clock past its end.
    now += 49 * 3'600'000;
    EXPECT_EQ(collect().rewards().currencies().gold(), 50);
    EXPECT_EQ(collect().result(), Collected::ALREADY_COLLECTED);
    EXPECT_EQ(Balances().gold(), 50);
}

TEST_F(RulesTest, ResidentsLiveOn) {
    // Without habits nobody else acts, so whatever happens below is bob's doing.
    for (auto& [id, account] : *world.MutableState().mutable_accounts()) account.clear_habits();
    Newcomer("bob", Faction::BLUE);
    Habits& habits = *(*world.MutableState().mutable_accounts())["bob"].mutable_habits();
    habits.set_pause(10);
    habits.add_sayings("Hello!");
    // Not accepted yet: that is left for bob to do. Ada stands first and bob second, so the trade
    // he sends is entry 1.
    Friendship& friendship = (*world.MutableState().mutable_friendships())["ada-bob"];
    friendship.add_players("ada");
    friendship.add_players("bob");
    friendship.add_trades();
    friendship.add_trades();
    (*world.MutableState().mutable_chat())["home/0"].add_listeners("ada");
    Say(player, "home/0", "Anybody here?");
    // A minute in steps of ten seconds, the length of bob's pause, so that he has a turn for each
    // of the things checked below.
    for (int i = 0; i < 6; ++i) {
        LiveOn(world);
        now += 10'000;
    }
    EXPECT_TRUE(friendship.accepted());
    EXPECT_EQ(friendship.trades(1).trade_offer().trade_box().status(), TradeBoxProto::SENT);
    EXPECT_THAT(client.pushed, SizeIs(2));  // their own words and the answer
    EXPECT_GT(world.State().scores().at(world.SeasonAfter().id()).faction_scores().at("BLUE"), 0);

    // Invitations to harvests come only once the map with the settlements is open to the player.
    player.Change<ClientUiUnlockInventoryProto>("MAP_VIEW_SETTLEMENTS");
    for (int i = 0; i < 6; ++i) {
        LiveOn(world);
        now += 10'000;
    }
    ASSERT_THAT(player.Account.notifications(), SizeIs(1)) << "once to each harvest";
    EXPECT_EQ(player.Account.notifications(0).title_key(), "fabled_harvest_invite");

    // Whoever is waited for comes sooner, never later.
    habits.set_next_act(world.Seconds() + 100);
    // The second wake asks for 60 seconds when 3 are already set, and must not put bob off.
    for (const int seconds : {3, 60}) {
        world.Wake("bob", seconds);
        EXPECT_EQ(habits.next_act(), world.Seconds() + 3);
    }
    // Ada is played by somebody. Waking her must not give her habits, or the server would begin to
    // act for her.
    world.Wake("ada", 3);
    EXPECT_FALSE(player.Account.has_habits());

    // After a year every faction can still build in every town.
    for (int day = 0; day < 365; ++day) {
        now += 86'400'000;
        LiveOn(world);
    }
    for (const auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW})
        EXPECT_TRUE(std::ranges::any_of(Town().plots(), [&](const auto& plot) {
            return plot.value().faction() == faction && plot.value().building_id().empty();
        }));
}

// Welcomes the same name twice and expects one account: a returning visitor gets their old one
// back. The account is found by nickname, since its id is the server's choice.
TEST_F(RulesTest, OldHandsHaveEverythingOpen) {
    world.WelcomeOldHand("zoe");
    world.WelcomeOldHand("zoe");
    const auto& accounts = world.State().accounts();
    const auto named = [](const auto& entry) { return entry.second.player().nickname() == "zoe"; };
    ASSERT_EQ(std::ranges::count_if(accounts, named), 1);
    const Player zoe(world, std::ranges::find_if(accounts, named)->first);
    EXPECT_EQ(zoe.Stats().level(), 20);
    EXPECT_THAT(zoe.Stats().completed_tutorial_steps(), testing::Contains("INTRO_TUTORIAL_V2"));
    // The rewards of all those levels had room enough, so none of them is waiting to be collected.
    EXPECT_FALSE(zoe.Find<ForfeitingRewardsProto>());
    EXPECT_TRUE(zoe.Find<CatalogCardProto>("lighthouse-card"));
    EXPECT_FALSE(zoe.Find<CatalogCardProto>("harvest-hall_card")) << "which has to be won";
    EXPECT_THAT(zoe.All<PrivateMessageProto>(), testing::IsEmpty()) << "levels have paid";
    EXPECT_THAT(zoe.All<QuestStatusProto>(), testing::IsEmpty());
    // SideOf gives a player's place in a friendship, and below 0 for one they have no part in.
    EXPECT_EQ(std::ranges::count_if(world.State().friendships(),
                                    [&](const auto& entry) { return zoe.SideOf(entry.second) >= 0; }),
              4);
}

}  // namespace
}  // namespace Orvex::StandIns
