#include "guide/TutorialSteps.h"
#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/PurchaseActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "standins/server/Settlement.h"
#include "standins/server/tests/SettledWorld.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;

// What a player does on the way through the story, by the calls of the client.
struct StoryTest : SettledWorld {
    StoryTest() {
        Newcomer("bob", Faction::BLUE);
        player.Change<PlayerStatsProto>().mutable_limits()->set_resource_limit(1000);
        player.Change<PlayerStatsProto>().mutable_limits()->set_dev_card_limit(1000);
    }

    template <auto Id, std::invocable<RequestOf<Id>&> Fill>
    ReplyOf<Id> Do(Fill fill) {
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
            request.set_card_uid(player.GiveCard("dice-wool"));
            request.add_rolls()->add_resources(Resource::WOOL);
        });
    }
    // On the first plot that takes it.
    template <auto Id>
    void Work(const char* card, auto plots) {
        const std::string uid = player.GiveCard(card);
        const bool isDone = std::ranges::any_of(plots, [&](const auto& plot) {
            return Ask<Id>([&](auto& request) {
                       *request.mutable_plot_id() = plot.value().index();
                       if constexpr (requires { request.set_poi_id(town); }) request.set_poi_id(town);
                       if constexpr (requires { request.add_card_uid(uid); })
                           request.add_card_uid(uid);
                       else
                           request.set_card_uid(uid);
                   }).result() == 1;
        });
        EXPECT_TRUE(isDone) << EnumText(Id);
    }
    auto OwnPlots() { return player.Own<Rpc::SoloSettlementProto>()->settlement().plots(); }
    void Build() { Work<Method::BUILD_SOLO_PLOT>(Known::Cards.Monument, OwnPlots()); }
    void Contribute(int times) {
        while (times--) Work<Method::CONTRIBUTE_TO_SOLO_BUILDING>(Known::Cards.Monument, OwnPlots());
    }
    void Research() {
        player.Give(Resource::RESEARCH_POINT, 100);
        Do<Method::UNLOCK_CARD>(
            [&](auto& request) { request.set_card_id(player.Stats().unlockable_cards(0)); });
    }
    void SearchShrubs(size_t count) {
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
        for (int way = 0; way <= metres; way += kStep) {
            world.Visitors["ada"].view.latitudeDeg += kStep / 111'000.;
            Player walker(world, "ada");
            Answer(walker, Method::UPDATE_PLAYER_POSITION, "");
        }
    }
    // Both send a box; each opens that of the other.
    void SwapBoxes() {
        Friendship& friendship = (*world.MutableState().mutable_friendships())["ada-bob"];
        for (const char* id : {"ada", "bob"}) {
            friendship.add_players(id);
            friendship.add_trades();
        }
        friendship.set_accepted(true);
        Player bob(world, "bob");
        const auto boxOf = [](Player& owner, Resource::ResourceType type) {
            owner.GiveTradeBox(type);
            return owner.All<TradeBoxProto>().back()->uid();
        };
        const std::string theirs = boxOf(bob, Resource::ORE);
        RequestOf<Method::SEND_TRADE> gift;
        gift.set_receiver_id("ada");
        gift.set_tradebox_uid(theirs);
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
        const auto about = [](auto& request) {
            request.set_npc_id("rosalind");
            request.set_quest_id("bakers-dozen");
        };
        Do<Method::ACCEPT_NPC_QUEST>(about);
        player.Give(Resource::GRAIN, 500);
        Do<Method::COMPLETE_QUEST>(about);
    }
    // Where the player stands, with a card that the story has given them.
    auto Here(const char* card) {
        const auto cards = player.All<CardItemProto>();
        const auto held = std::ranges::find(cards, card, &CardItemProto::id);
        const std::string uid = held == cards.end() ? "" : (*held)->uid();
        return [uid](auto& request) {
            request.set_card_uid(uid);
            request.set_lat_degrees(kHome.latitudeDeg);
            request.set_lon_degrees(kHome.longitudeDeg);
        };
    }
};

TEST_F(StoryTest, EachQuestCountsWhatItAsksForAndTheLastOneLeavesNothingClosed) {
    const struct {
        const char* quest;
        std::function<void()> play;
        std::vector<const char*> needed;  // what has to be open for it
    } story[] = {
        {MainQuestIds.EXPLORER_TRAINING,
         [&] {
             Do<Method::PLACE_SOLO_SETTLEMENT>(Here(Known::Cards.SoloSettlement));
             Learn({MainTutorialSteps::CORE_FTUE, MainTutorialSteps::SOLO_SETTLEMENT_INTRO,
                    MainTutorialSteps::PLAY_DICE_MINIGAME});
         }},
        {MainQuestIds.GET_ROLLING, [&] { Toss(), Toss(), Toss(); }},
        {MainQuestIds.HARVEST_DICE,
         [&] { Do<Method::HARVEST_SOLO_SETTLEMENT>([](auto& request) { request.set_dice_result(8); }); },
         {"PERSONAL_SETTLEMENT_HARVEST_DICE"}},
        {MainQuestIds.RESOURCE_GARDENS,
         [&] {
             Do<Method::PLACE_PERSONAL_PARK_PLAY_TILES>([&](auto& request) {
                 const auto cards = player.All<CardItemProto>();
                 *request.add_locations() = player.Here();
                 request.add_card_uids(
                     (*std::ranges::find(cards, Known::Cards.Garden, &CardItemProto::id))->uid());
             });
         },
         {"MAP_VIEW"}},
        {MainQuestIds.CRAFTING_CARDS,
         [&] { Do<Method::CRAFT_CARD>([](auto& request) { request.add_card_ids(Known::Cards.Monument); }); },
         {"BACKPACK_CRAFT_TAB"}},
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
        {MainQuestIds.CONTRIBUTE_GROW,
         [&] {
             Work<Method::BUILD_SETTLEMENT_PLOT>(Known::Cards.Monument, Town().plots());
             for (int i = 0; i < 3; ++i)
                 Work<Method::CONTRIBUTE_TO_BUILDING>(Known::Cards.Monument, Town().plots());
         },
         {"SETTLEMENT_GROW"}},
        {MainQuestIds.SETTLEMENT_UPGRADE_CARD, [&] { Contribute(5); }},
        {MainQuestIds.RESOURCE_GARDENS_4, [&] { Walk(1000); }, {"SHOP_EXPLORER_POINTS"}},
        {MainQuestIds.WENDRA_TRADE,
         [&] {
             player.Give(Resource::WOOL, 400);
             Do<Method::EXCHANGE_CURRENCY>([](auto& request) {
                 request.mutable_currencies_from()->set_wool(400);
                 request.set_type_to(Resource::GRAIN);
             });
         },
         {"WENDRA_TRADE"}},
        {MainQuestIds.NPC_INTRO,
         [&] {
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
        {MainQuestIds.GOLDEN_SETTLEMENTS,
         [&] {
             player.GiveLoot(Known::Loot.FirstHometown);  // the guide does
             Do<Method::PLACE_PERSONAL_SETTLEMENT>(Here(Known::Cards.Hometown));
         },
         {"GOLDEN_SETTLEMENT"}},
        {MainQuestIds.GOLDEN_SETTLEMENTS_2,
         [&] {
             Work<Method::BUILD_PERSONAL_PLOT>("sawmill-card",
                                               player.Own<Rpc::PersonalSettlementProto>()->plots());
         },
         {"GOLDEN_SETTLEMENT_BUILD"}},
        {MainQuestIds.GOLDEN_SETTLEMENTS_3,
         [&] { Do<Method::PURCHASE_PERSONAL_TILE>([](auto&) {}); },
         {"GOLDEN_SETTLEMENT_GROW"}},
    };
    for (const auto& [quest, play, needed] : story) {
        const auto isDone = [&] {
            const auto* held = player.Find<QuestStatusProto>(quest);
            return held && held->completed();
        };
        ASSERT_TRUE(player.Find<QuestStatusProto>(quest)) << quest << " wasn't handed out";
        EXPECT_FALSE(isDone()) << quest;
        for (const char* unlock : needed)
            EXPECT_TRUE(player.Find<ClientUiUnlockInventoryProto>(unlock)) << quest << " needs " << unlock;
        play();
        ASSERT_TRUE(isDone()) << player.Find<QuestStatusProto>(quest)->ShortDebugString();
        Do<Method::COMPLETE_QUEST>([&](auto& request) { request.set_quest_id(quest); });
    }
    EXPECT_THAT(player.All<QuestStatusProto>(), testing::IsEmpty());
    for (const auto& settings : world.Rules().settings())
        EXPECT_TRUE(!settings.has_client_ui_unlock() ||
                    player.Find<ClientUiUnlockInventoryProto>(settings.client_ui_unlock().id()))
            << settings.template_id();
}

TEST_F(StoryTest, WhatAQuestOpensComesToThoseWhoDidItLongAgo) {
    const auto* quest = world.Rule<Quest::QuestProto>(MainQuestIds.HARVEST_DICE);
    player.FinishQuest(*quest);
    player.Remove<ClientUiUnlockInventoryProto>("MAP_VIEW");
    Ask<Method::GET_OR_CREATE_PLAYER>([](auto&) {});
    EXPECT_TRUE(player.Find<ClientUiUnlockInventoryProto>("MAP_VIEW"));
    EXPECT_FALSE(player.Find<ClientUiUnlockInventoryProto>("SHOP_VIEW"));
}

}  // namespace
}  // namespace Orvex::StandIns
