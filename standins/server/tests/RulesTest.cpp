#include <gmock/gmock.h>

#include <google/protobuf/text_format.h>

#include <chrono>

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
#include "protocol/server/World.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "services/quests/ObjectiveProgress.h"
#include "standins/server/Actions.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Residents.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {
using namespace Inventory;

struct Client : GameClient {
    std::vector<std::string> pushed;
    void Push(int32_t, std::string payload) override { pushed.push_back(payload); }
    void PushSettings(std::string) override {}
    void PushAuthEvent(NativeChannelAuthEvent) override {}
};

struct RulesTest : testing::Test {
    int64_t now = 1'800'000'000'000;
    GameWorld world{"content", "", [this] { return now; }};
    bool alone = (world.State().mutable_accounts()->clear(), true);
    Client client;
    ViewPoint home{8.5, 47.4, 500, 100};
    Player player{world, "1", (*world.State().mutable_accounts())["1"], &client, home};

    RulesTest() {
        player.Account.mutable_player()->set_faction(Faction::RED);
        player.StartAnew();
        player.Rewards->Clear();
        Populate(world, home);
    }
    template <auto Id>
    ReplyOf<Id> Ask(const std::function<void(RequestOf<Id>&)>& fill = {}) {
        RequestOf<Id> request;
        if (fill) fill(request);
        ReplyOf<Id> reply;
        for (const Actions& rules : {CardRules(), SettlementRules(), PeopleRules(), SocialRules(), SeasonRules()}) {
            const ActionRow* row = FindAction(rules, Id);
            if (row) reply.ParseFromString(row->answer(player, MessageBytes(request)).value());
        }
        return reply;
    }
    std::string CardUid(const std::string& id) {
        for (const auto* card : player.All<CardItemProto>())
            if (card->id() == id) return card->uid();
        return "";
    }
};

TEST_F(RulesTest, Cards) {
    auto craft = Ask<Method::CRAFT_CARD>([](auto& r) { r.add_card_ids("1b47e870"); });
    EXPECT_EQ(craft.result(), craft.NOT_UNLOCKED);
    player.Change<CatalogCardProto>("1b47e870").set_unlocked(true);
    // Three are too many for the balances: nothing is taken, nothing given.
    const int lumber = player.Account.balances().lumber();
    craft = Ask<Method::CRAFT_CARD>([](auto& r) { for (int i = 0; i < 9; ++i) r.add_card_ids("1b47e870"); });
    EXPECT_EQ(craft.result(), craft.NOT_ENOUGH_RESOURCES);
    EXPECT_EQ(craft.rewards().dev_cards_size(), 0);
    EXPECT_EQ(player.Account.balances().lumber(), lumber);
    EXPECT_EQ(CardUid("1b47e870"), "");
    craft = Ask<Method::CRAFT_CARD>([](auto& r) { r.add_card_ids("1b47e870"); });
    EXPECT_EQ(craft.rewards().dev_cards_size(), 1);
    EXPECT_EQ(player.Account.balances().lumber(), lumber - 100);
    auto salvage = Ask<Method::SALVAGE_CARD>([&](auto& r) { r.add_card_uids(CardUid("1b47e870")); });
    EXPECT_EQ(salvage.rewards().currencies().research(), 2);
    EXPECT_EQ(Ask<Method::BUY_CARD>([](auto& r) { r.set_card_id("sawmill-card"); }).result(), 1);
}

TEST_F(RulesTest, Settlements) {
    const std::string town = "oakbridge-0";
    const Rpc::BuildPlotProto plot = world.State().map_objects().at(town).object().static_object().settlement_info().plots(0).value();
    const auto build = Ask<Method::BUILD_SETTLEMENT_PLOT>([&](auto& r) {
        r.set_poi_id(town);
        *r.mutable_plot_id() = plot.index();
        r.set_card_uid(CardUid("4fd5296e"));
    });
    EXPECT_EQ(build.result(), 1);
    EXPECT_EQ(build.rewards().vp(), 25);
    EXPECT_EQ(build.build_plot().required_contributions(), 5);
    const auto contribute = [&](std::vector<std::string> uids) {
        return Ask<Method::CONTRIBUTE_TO_BUILDING>([&](auto& r) {
            r.set_poi_id(town);
            *r.mutable_plot_id() = plot.index();
            for (auto& uid : uids) r.add_card_uid(uid);
        });
    };
    player.GiveCard("4fd5296e");
    EXPECT_EQ(contribute({CardUid("4fd5296e"), "none"}).result(), 2);  // the first card was not lost
    EXPECT_EQ(contribute({CardUid("4fd5296e")}).build_plot().contributed(), 1);

    const auto harvest = [&] {
        return Ask<Method::HARVEST_SETTLEMENT>([&](auto& r) { r.set_poi_id(town); r.set_dice_result(6); });
    };
    const auto first = harvest();
    EXPECT_EQ(first.result(), 1);
    EXPECT_GT(first.settlement_rewards(0).building_rewards_size(), 0);
    EXPECT_TRUE(first.rewards().has_currencies());
    EXPECT_EQ(harvest().result(), 2);

    world.EditPlace(town)->mutable_object()->mutable_static_object()->mutable_settlement_info()->mutable_plots(0)->mutable_value()->set_building_id("windmill");
    const auto collect = [&] {
        return Ask<Method::COLLECT_BUILDING_REWARD>([&](auto& r) { r.set_poi_id(town); *r.mutable_building_index() = plot.index(); });
    };
    EXPECT_EQ(collect().rewards().currencies().grain(), 100);
    EXPECT_EQ(collect().result(), 2);
    now += 14400'000;
    EXPECT_EQ(collect().result(), 1);
}

TEST_F(RulesTest, People) {
    const auto trade = [&](int grain) {
        return Ask<Method::TRADE_NPC_OFFER>([&](auto& r) {
            r.set_npc_id("rosalind"); r.set_offer_id("wants-grain"); r.set_amount_to(100);
            r.mutable_currencies_from()->mutable_resource_bundle()->set_wool(grain);
        });
    };
    EXPECT_EQ(trade(100).result(), 6);
    EXPECT_EQ(trade(300).rewards().currencies().grain(), 100);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(trade(100).result(), 6);
    EXPECT_EQ(trade(100).result(), 7);

    const auto accept = [&] { return Ask<Method::ACCEPT_NPC_QUEST>([](auto& r) { r.set_npc_id("rosalind"); r.set_quest_id("bakers-dozen"); }).result(); };
    const auto complete = [&] { return Ask<Method::COMPLETE_QUEST>([](auto& r) { r.set_npc_id("rosalind"); r.set_quest_id("bakers-dozen"); }); };
    EXPECT_EQ(accept(), 1);
    EXPECT_EQ(accept(), 6);
    EXPECT_EQ(complete().result(), 4);
    player.Give(Resource::GRAIN, 500);
    EXPECT_EQ(complete().rewards().currencies().gold(), 3);
    EXPECT_EQ(complete().result(), 3);
}

TEST_F(RulesTest, Others) {
    auto totem = Ask<Method::PLACE_TOTEM>();
    EXPECT_EQ(totem.result(), 1);
    EXPECT_EQ(totem.totem().goal_location().lat_degrees(), 47.4);
    totem = Ask<Method::PLACE_TOTEM>([](auto& r) { r.set_poi_id("oakbridge-0"); });
    EXPECT_EQ(totem.totem().poi_id(), "oakbridge-0");
    EXPECT_EQ(Ask<Method::PLACE_TOTEM>([](auto& r) { r.set_poi_id("nowhere"); }).result(), 4);

    (*world.State().mutable_accounts())["2"].mutable_player()->set_nickname("Bob");
    auto& friendship = (*world.State().mutable_friendships())["1-2"];
    friendship.add_players("2");
    friendship.add_players("1");
    friendship.set_accepted(true);
    friendship.add_trades();
    friendship.add_trades();
    EXPECT_EQ(Ask<SocialAction::LIST_FRIENDS_V2>().friend_summary(0).profile().name(), "Bob");

    world.Visitors["1"].client = &client;
    (*world.State().mutable_chat())["home"].add_listeners("1");
    EXPECT_EQ(Ask<ChatAction::POST_PUBLIC_GROUP_MESSAGE>([](auto& r) { r.set_channel_id("home"); r.set_message("hi"); }).moderation_status(), 1);
    ASSERT_EQ(client.pushed.size(), 1u);

    const auto game = Ask<Method::CREATE_PRIVATE_GAME>([&](auto& r) {
        r.set_name("Us"); r.add_player_ids("2"); r.set_start_time(now / 1000); r.set_end_time(now / 1000 + 3 * 86400);
    });
    EXPECT_EQ(game.private_game().invited_players(0), "2");
    EXPECT_EQ(Player(world, "2", world.State().mutable_accounts()->at("2"), nullptr, {}).All<PrivateGameStatusProto>().size(), 1u);

    EXPECT_TRUE(Ask<Method::DAILY_DICE_CHECK>().dice_toss_info().can_roll());
    const auto dice = [&] { return Ask<Method::DAILY_DICE_TOSS>([](auto& r) {
        r.add_dice_values()->set_resource(Resource::ORE); r.add_dice_values()->set_resource(Resource::WOOL); r.mutable_special_value(); }); };
    const auto toss = dice();
    EXPECT_EQ(toss.dice_rewards(1).currencies().wool(), 100);
    EXPECT_EQ(toss.special_rewards().currencies().gold(), 3);
    EXPECT_EQ(toss.rewards().currencies().ore(), 100);
    EXPECT_EQ(dice().result(), 4);
}

TEST_F(RulesTest, ResidentsLiveOn) {
    auto& bob = (*world.State().mutable_accounts())["2"];
    bob.mutable_player()->set_nickname("Bob");
    bob.mutable_player()->set_faction(Faction::BLUE);
    bob.mutable_habits()->set_pause(10);
    bob.mutable_habits()->add_sayings("Hello!");
    auto& friendship = (*world.State().mutable_friendships())["1-2"];
    friendship.add_players("1");
    friendship.add_players("2");
    friendship.add_trades();
    friendship.add_trades();
    world.Visitors["1"].client = &client;
    (*world.State().mutable_chat())["home"].add_listeners("1");
    Say(player, "home", "Anybody here?");
    const int points = world.State().scores().size();
    for (int i = 0; i < 6; ++i) {
        LiveOn(world);
        now += 10'000;
    }
    EXPECT_TRUE(friendship.accepted());
    EXPECT_EQ(friendship.trades(1).trade_offer().trade_box().status(), TradeBoxProto::SENT);
    ASSERT_EQ(client.pushed.size(), 2u);
    EXPECT_EQ(points, 0);
    EXPECT_GT(world.State().scores().begin()->second.faction_scores().at("BLUE"), 0);
}

TEST_F(RulesTest, FirstAchievementShows) {
    for (const auto* status : player.All<AchievementStatusProto>())
        printf("%s: goal %d\n", status->achievement_status_id().c_str(), ProgressOf(*status).Goal);
}

TEST_F(RulesTest, Costs) {
    for (int i = 0; i < 2000; ++i) player.Change<HarvestedPoiProto>("poi-" + std::to_string(i)).set_num_harvests(1);
    for (int i = 0; i < 100; ++i) player.GiveCard("4fd5296e");
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 1000; ++i) Ask<Method::DAILY_DICE_CHECK>();
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    printf("an action with 2,100 holdings: %.3f ms; account %zu bytes\n", took.count() / 1000, player.Account.ByteSizeLong());
    const auto save = std::chrono::steady_clock::now();
    std::string text;
    google::protobuf::TextFormat::PrintToString(world.State(), &text);
    const std::chrono::duration<double, std::milli> printed = std::chrono::steady_clock::now() - save;
    printf("saving %zu bytes: %.1f ms\n", text.size(), printed.count());
}
}  // namespace
}  // namespace Orvex::StandIns
