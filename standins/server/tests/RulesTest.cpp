#include <gmock/gmock.h>

#include "google/protobuf/any.pb.h"
#include "protocol/chat/ChatActionsCommon.pb.h"
#include "protocol/chat/ChatDownstreamActions.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Totem.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "standins/server/Actions.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Residents.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using testing::ElementsAre;

struct Client : GameClient {
    std::vector<std::string> pushed;
    void Push(int32_t, std::string payload) override { pushed.push_back(payload); }
    void PushSettings(std::string) override {}
    void PushAuthEvent(NativeChannelAuthEvent) override {}
};

// A newcomer of the red faction in a settled neighbourhood, and what they can ask of the server.
struct RulesTest : testing::Test {
    static constexpr ViewPoint kHome{8.5, 47.4, 500, 100};
    const std::string town = "oakbridge-0";
    int64_t now = 1'800'000'000'000;
    GameWorld world{"content", "", [this] { return now; }};
    Client client;
    Player player{Newcomer("ada", Faction::RED)};

    RulesTest() { Populate(world, kHome); }
    Player Newcomer(const std::string& id, Faction::FactionColor faction) {
        (*world.MutableState().mutable_accounts())[id].mutable_player()->set_player_id(id);
        world.Visitors[id] = {&client, kHome};
        Player player(world, id);
        player.StartAnew();
        player.Edit(&Account::mutable_player).set_faction(faction);
        return player;
    }

    template <auto Id>
    ReplyOf<Id> Ask(const std::function<void(RequestOf<Id>&)>& fill = {}) {
        RequestOf<Id> request;
        if (fill) fill(request);
        ReplyOf<Id> reply;
        EXPECT_TRUE(reply.ParseFromString(Answer(player, Id, MessageBytes(request)).value()));
        return reply;
    }
    std::string CardUid(const std::string& id) {
        for (const auto* card : player.All<CardItemProto>())
            if (card->id() == id) return card->uid();
        return "";
    }
    // Who asked first, and whether the other has accepted.
    Friendship& Befriend(const std::string& first, const std::string& second, bool accepted) {
        Friendship& friendship = (*world.MutableState().mutable_friendships())[first + "-" + second];
        friendship.add_players(first);
        friendship.add_players(second);
        friendship.set_accepted(accepted);
        friendship.add_trades();
        friendship.add_trades();
        return friendship;
    }
};

TEST_F(RulesTest, RefusalLeavesNoTrace) {
    player.Change<CatalogCardProto>("1b47e870").set_unlocked(true);
    const std::string before = MessageBytes(world.State());
    // Five can be paid, the sixth can't.
    const auto craft = Ask<Method::CRAFT_CARD>([](auto& request) {
        for (int i = 0; i < 6; ++i) request.add_card_ids("1b47e870");
    });
    EXPECT_EQ(craft.result(), craft.NOT_ENOUGH_RESOURCES);
    EXPECT_FALSE(craft.has_rewards());
    World after = world.State();
    after.set_last_id(ParseMessage<World>(before)->last_id());
    after.set_last_change(ParseMessage<World>(before)->last_change());
    EXPECT_EQ(MessageBytes(after), before);
}

TEST_F(RulesTest, CardsAreCraftedAndSalvaged) {
    const auto craft = [&] {
        return Ask<Method::CRAFT_CARD>([](auto& request) { request.add_card_ids("1b47e870"); });
    };
    EXPECT_EQ(craft().result(), Iap::CraftCardResponseProto::NOT_UNLOCKED);
    player.Change<CatalogCardProto>("1b47e870").set_unlocked(true);
    const int lumber = player.Account.balances().lumber();
    EXPECT_EQ(craft().rewards().dev_cards_size(), 1);
    EXPECT_EQ(player.Account.balances().lumber(), lumber - 100);
    const auto salvage =
        Ask<Method::SALVAGE_CARD>([&](auto& request) { request.add_card_uids(CardUid("1b47e870")); });
    EXPECT_EQ(salvage.rewards().currencies().research(), 2);
    EXPECT_EQ(CardUid("1b47e870"), "");
}

TEST_F(RulesTest, SettlementIsBuiltAndHarvested) {
    const auto index = world.Place(town)->object().static_object().settlement_info().plots(0).value().index();
    const auto build = Ask<Method::BUILD_SETTLEMENT_PLOT>([&](auto& request) {
        request.set_poi_id(town);
        *request.mutable_plot_id() = index;
        request.set_card_uid(CardUid("4fd5296e"));
    });
    EXPECT_EQ(build.result(), build.SUCCESS);
    EXPECT_EQ(build.rewards().vp(), 25);
    EXPECT_EQ(build.build_plot().required_contributions(), 5);

    const auto contribute = [&](const std::vector<std::string>& uids) {
        return Ask<Method::CONTRIBUTE_TO_BUILDING>([&](auto& request) {
            request.set_poi_id(town);
            *request.mutable_plot_id() = index;
            for (const std::string& uid : uids) request.add_card_uid(uid);
        });
    };
    player.GiveCard("4fd5296e");
    EXPECT_NE(contribute({CardUid("4fd5296e"), "none"}).result(), 1);
    EXPECT_EQ(contribute({CardUid("4fd5296e")}).build_plot().contributed(), 1);

    const auto harvest = [&] {
        return Ask<Method::HARVEST_SETTLEMENT>([&](auto& request) {
            request.set_poi_id(town);
            request.set_dice_result(6);
        });
    };
    const auto first = harvest();
    EXPECT_EQ(first.result(), first.SUCCESS);
    EXPECT_GT(first.settlement_rewards(0).building_rewards_size(), 0);
    EXPECT_TRUE(first.rewards().has_currencies());
    EXPECT_NE(harvest().result(), first.SUCCESS);

    player.World.EditPlace(town)
        ->mutable_object()
        ->mutable_static_object()
        ->mutable_settlement_info()
        ->mutable_plots(0)
        ->mutable_value()
        ->set_building_id("windmill");
    const auto collect = [&] {
        return Ask<Method::COLLECT_BUILDING_REWARD>([&](auto& request) {
            request.set_poi_id(town);
            *request.mutable_building_index() = index;
        });
    };
    EXPECT_EQ(collect().rewards().currencies().grain(), 100);
    EXPECT_NE(collect().result(), 1);
    now += 14400'000;
    EXPECT_EQ(collect().result(), 1);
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
    EXPECT_EQ(trade(100).result(), Reply::REJECTED);
    EXPECT_EQ(trade(300).rewards().currencies().grain(), 100);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(trade(100).result(), Reply::REJECTED);
    EXPECT_EQ(trade(100).result(), Reply::SHUTDOWN);
}

TEST_F(RulesTest, QuestIsAcceptedAndCompleted) {
    using Accepted = Quest::AcceptNpcQuestResponseProto;
    using Completed = Quest::CompleteQuestResponseProto;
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
    EXPECT_EQ(accept().result(), Accepted::DUPLICATE);
    EXPECT_EQ(complete().result(), Completed::QUEST_NOT_COMPLETE);
    player.Give(Resource::GRAIN, 500);
    EXPECT_EQ(complete().rewards().currencies().gold(), 3);
    EXPECT_EQ(complete().result(), Completed::QUEST_NOT_FOUND);
}

TEST_F(RulesTest, TotemGoesWhereItIsSent) {
    EXPECT_EQ(Ask<Method::PLACE_TOTEM>().totem().goal_location().lat_degrees(), kHome.latitudeDeg);
    EXPECT_EQ(Ask<Method::PLACE_TOTEM>([&](auto& request) { request.set_poi_id(town); }).totem().poi_id(),
              town);
    EXPECT_EQ(Ask<Method::PLACE_TOTEM>([](auto& request) { request.set_poi_id("nowhere"); }).result(),
              Totem::PlaceTotemResponseProto::NOT_FOUND);
}

TEST_F(RulesTest, DailyDiceRollOnceADay) {
    EXPECT_TRUE(Ask<Method::DAILY_DICE_CHECK>().dice_toss_info().can_roll());
    const auto toss = [&] {
        return Ask<Method::DAILY_DICE_TOSS>([](auto& request) {
            request.add_dice_values()->set_resource(Resource::ORE);
            request.add_dice_values()->set_resource(Resource::WOOL);
            request.mutable_special_value();
        });
    };
    const auto first = toss();
    EXPECT_EQ(first.dice_rewards(1).currencies().wool(), 100);
    EXPECT_EQ(first.special_rewards().currencies().gold(), 3);
    EXPECT_EQ(first.rewards().currencies().ore(), 100);
    EXPECT_EQ(toss().result(), first.TOO_SOON);
    EXPECT_FALSE(Ask<Method::DAILY_DICE_CHECK>().dice_toss_info().can_roll());
}

TEST_F(RulesTest, FriendsChatAndPlay) {
    Newcomer("bob", Faction::BLUE).Edit(&Account::mutable_player).set_nickname("Bob");
    Befriend("bob", "ada", true);
    EXPECT_EQ(Ask<SocialAction::LIST_FRIENDS_V2>().friend_summary(0).profile().name(), "Bob");

    (*world.MutableState().mutable_chat())["home"].add_listeners("ada");
    Ask<ChatAction::POST_PUBLIC_GROUP_MESSAGE>([](auto& request) {
        request.set_channel_id("home");
        request.set_message("hi");
    });
    ASSERT_EQ(client.pushed.size(), 1u);
    Corvane::Chat::Protos::NotifyChatMessageResponse news;
    EXPECT_TRUE(ParseMessage<google::protobuf::Any>(client.pushed[0])->UnpackTo(&news));
    EXPECT_EQ(news.message().chat_message().content(), "hi");

    const auto game = Ask<Method::CREATE_PRIVATE_GAME>([&](auto& request) {
        request.set_name("Us");
        request.add_player_ids("bob");
        request.set_start_time(now / 1000);
        request.set_end_time(now / 1000 + 3 * 86400);
    });
    EXPECT_THAT(game.private_game().invited_players(), ElementsAre("bob"));
    EXPECT_EQ(Player(world, "bob").Find<PrivateGameStatusProto>(game.private_game().id())->status(),
              Event::INVITED);
}

TEST_F(RulesTest, ResidentsLiveOn) {
    world.MutableState().mutable_accounts()->erase("bob");
    for (auto& [id, account] : *world.MutableState().mutable_accounts()) account.clear_habits();
    Newcomer("bob", Faction::BLUE);
    Habits& habits = *(*world.MutableState().mutable_accounts())["bob"].mutable_habits();
    habits.set_pause(10);
    habits.add_sayings("Hello!");
    const Friendship& friendship = Befriend("ada", "bob", false);
    (*world.MutableState().mutable_chat())["home"].add_listeners("ada");
    Say(player, "home", "Anybody here?");
    for (int i = 0; i < 6; ++i) {
        LiveOn(world);
        now += 10'000;
    }
    EXPECT_TRUE(friendship.accepted());
    EXPECT_EQ(friendship.trades(1).trade_offer().trade_box().status(), TradeBoxProto::SENT);
    EXPECT_EQ(client.pushed.size(), 2u);  // their own words and the answer
    EXPECT_GT(world.State().scores().at(world.SeasonAfter().id()).faction_scores().at("BLUE"), 0);
}

}  // namespace
}  // namespace Orvex::StandIns
