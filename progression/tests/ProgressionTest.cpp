#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "avatar/PersonRow.h"
#include "economy/cards/DevCardCollection.h"
#include "guide/QuestChainController.h"
#include "progression/levels/LevelUpWatch.h"
#include "progression/profile/AchievementsTabUI.h"
#include "progression/profile/BannerEditorUI.h"
#include "progression/recap/DailyRecapWatch.h"
#include "progression/season/BetweenSeasonsUi.h"
#include "progression/season/SeasonStatusController.h"
#include "progression/season/StatCell.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Badge.pb.h"
#include "protocol/progression/Leaderboard.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/quests/Event.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/season/DailyRecapUtility.h"
#include "services/season/SeasonSignals.h"
#include "services/season/SeasonUtility.h"
#include "standins/server/Player.h"
#include "world/hud/HudSignals.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

struct ProgressionTest : PlayedWorld {
    template <class T>
    T& Get() {
        return game->game.Scene().Get<T>();
    }
    std::string Screen() { return Get<ScreenHistoryManager>().CurrentScreenId(); }
    const Inventory::PlayerStatsProto& Stats() {
        return Get<PlayerInventoryUpdate>().Held().Get<Inventory::PlayerStatsProto>();
    }
    void Give(const std::function<void(StandIns::Player&)>& gift) {
        game->With(gift);
        const auto read = Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game->WaitUntil([&] { return read.Done(); });
    }
    // As if the world had begun so long ago that its season ends then.
    void LogInBeforeTheEnd(int seconds) {
        LogIn();
        game->outside.server.World().EndSeasonIn(seconds);
        const auto season = Get<PlayerApi>().GetCurrentSeason();
        const auto next = Get<PlayerApi>().GetNextSeason();
        game->WaitUntil([&] { return season.Success() && next.Success(); });
    }
};

TEST_F(ProgressionTest, ASeasonEndsAndTheNextOneBegins) {
    LogInBeforeTheEnd(20);
    auto& season = Get<SeasonUtility>();
    Give([](auto& player) { player.GiveVictoryPoints(340); });
    EXPECT_TRUE(season.IsJoined());
    const std::string ended = season.Current().id();
    int joined = 0;
    Owner listener;
    game->game.device.SignalsFor<SeasonJoined>().Handlers<SeasonJoined>().Add(listener, [&] { ++joined; });

    Fire(OpenScreenSignal{kInbox});
    game->Run(25);
    EXPECT_FALSE(season.IsJoined());
    EXPECT_EQ(Screen(), kInbox) << "nobody is torn from what they do";
    game->ui.Back();
    game->WaitUntil([&] { return Screen() == kBetweenSeasons; });
    game->WaitFor("joinButton");

    // The server is away: nothing is lost, and the player can try again.
    game->outside.plugin.Misbehave(StandIns::Fault::ServerError);
    game->WaitUntil([&] { return game->ui.CanPress("joinButton"); });
    game->ui.Press("joinButton");
    game->Run(1);
    game->outside.plugin.Misbehave(StandIns::Fault::None);
    game->WaitFor("notice");
    EXPECT_EQ(joined, 0);
    game->WaitUntil([&] { return game->ui.CanPress("joinButton"); });
    game->ui.Press("joinButton");
    game->WaitUntil([&] { return Screen() != kBetweenSeasons; });
    EXPECT_EQ(joined, 1);
    EXPECT_TRUE(season.IsJoined());
    EXPECT_NE(season.Current().id(), ended);
    game->WaitUntil([&] { return !season.HasUnclaimedReward(); });
    EXPECT_THAT(Stats().season_end_reward_collected(), testing::ElementsAre(ended));
    listener.EndOwned();
}

TEST_F(ProgressionTest, BetweenSeasonsPlayersChooseWhatTheyTakeAlong) {
    LogIn();
    auto& world = game->outside.server.World();
    world.MutableRules().set_break_hours(1);
    world.EndSeasonIn(5);
    const auto current = Get<PlayerApi>().GetCurrentSeason();
    const auto next = Get<PlayerApi>().GetNextSeason();
    game->WaitUntil([&] { return current.Success() && next.Success(); });
    Give([](auto& player) {
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("SEASON_UNLOCKED");
    });
    game->WaitUntil([&] { return Screen() == kBetweenSeasons; });
    game->WaitUntil([&] { return game->ui.CanPress("continueButton"); });
    game->ui.Press("continueButton");
    game->Run(2);
    EXPECT_FALSE(game->ui.CanPress("joinButton"));
    game->Sleep(3600);
    game->WaitUntil([&] { return game->ui.CanPress("cardsButton"); });
    game->ui.Press("cardsButton");
    game->WaitFor("selectionCount");
    game->Run(1);
    const std::string chosen = game->ui.Read("frame/title");
    game->ui.Press("categories/frame");
    game->Run(0.5);
    EXPECT_EQ(game->ui.Read("selectionCount"), "1 / 5");
    game->ui.Press("joinButton");
    game->WaitFor("primaryButton");  // there is room for more
    game->Run(0.5);
    game->ui.Press("primaryButton");
    game->WaitUntil([&] { return Screen() == kWorldView; });
    EXPECT_TRUE(Get<SeasonUtility>().IsJoined());
    const auto& cards = Get<CardApi>().CardList();
    const auto card = std::ranges::find(cards, chosen, &Card::CardProto::title);
    ASSERT_NE(card, cards.end());
    EXPECT_GT(Get<DevCardCollection>().CountHeld(card->id()), 0);
}

TEST_F(ProgressionTest, EachDayOfASeasonBringsAGift) {
    LogIn();
    const auto days = [&] {
        return Get<PlayerInventoryUpdate>().Held().Get<Inventory::SeasonalLoginsProto>().login_days_size();
    };
    for (int day = 1; day <= 2; ++day) {
        Fire(OpenScreenSignal{kSeasonRewards});
        game->WaitUntil([&] { return game->ui.CanPress("collectButton"); });
        game->ui.Press("collectButton");
        game->WaitUntil([&] { return days() == day; });
        EXPECT_FALSE(Get<SeasonUtility>().HasDailyReward());
        Fire(OpenScreenSignal{kWorldView});
        game->Run(1);
        game->Sleep(86400);
    }
}

TEST_F(ProgressionTest, ANewLevelComesWithAChest) {
    LogIn();
    const int level = Stats().level();
    Fire(OpenScreenSignal{kInbox});
    Give([](auto& player) {
        const auto& stats = player.Stats();
        player.GiveExperience(stats.limits().next_level_exp() - stats.experience_points());
    });
    game->Run(2);
    EXPECT_EQ(Screen(), kInbox);
    game->ui.Back();
    game->WaitUntil([&] { return Screen() == kLevelUp; });
    EXPECT_EQ(Stats().level(), level + 1);
    game->WaitFor("openButton");
    game->ui.Press("openButton");
    game->Run(0.5);
    game->WaitUntil([&] { return game->ui.CanPress("openButton"); });
    for (const auto& letter : Get<PlayerInventoryUpdate>().Held().All<Inventory::PrivateMessageProto>())
        if (letter.additional_contents().has_level()) {
            EXPECT_EQ(letter.read_status(), Event::REDEEMED);
        }
    game->ui.Press("openButton");
    game->WaitUntil([&] { return Screen() == kWorldView; });
    game->Run(3);
    EXPECT_EQ(Screen(), kWorldView) << "once";
}

TEST_F(ProgressionTest, ABannerTakesTheBadgesOfWhatWasReached) {
    LogIn();
    std::string first;
    Give([&](auto& player) {
        player.template Change<Badge::BannerProto>().set_available_badge_slots(1);
        for (const char* id : {"wanderer", "builder"})
            player.template Change<Inventory::AchievementStatusProto>(id).set_level_reached(1);
    });
    game->ui.Press("profileButton");
    game->WaitFor("bannerButton");
    game->Run(1);
    game->ui.Press("bannerButton");
    game->WaitFor("saveButton");
    game->Run(1);
    game->ui.Press("achievements/button");
    game->Run(0.5);
    EXPECT_EQ(game->ui.Read("slots"), "1 / 1");
    game->ui.Press("saveButton");
    game->WaitUntil([&] { return Screen() == kPlayerProfile; });
    const auto banner = [&]() -> const auto& {
        return Get<PlayerInventoryUpdate>().Held().Get<Badge::BannerProto>();
    };
    EXPECT_EQ(banner().badges_size(), 1);

    // A pattern can be tried on before it is bought.
    Give([](auto& player) { player.Give(Resource::GOLD, 100); });
    game->ui.Press("bannerButton");
    game->Run(1);  // what is for sale comes first
    game->ui.Press("patterns/button");
    game->Run(0.5);
    EXPECT_NE(banner().active_pattern_id(), "waves");
    game->ui.Press("saveButton");
    game->WaitUntil([&] { return Screen() == kPlayerProfile; });
    EXPECT_EQ(banner().active_pattern_id(), "waves");
    EXPECT_EQ(banner().badges_size(), 1);
}

TEST_F(ProgressionTest, AnAchievementTellsOfItselfAndGoesOnTheBanner) {
    LogIn();
    Give([&](auto& player) {
        player.template Change<Badge::BannerProto>().set_available_badge_slots(1);
        player.template Change<Inventory::AchievementStatusProto>("builder").set_level_reached(1);
    });
    Fire(kAchievement.With({"builder"}));
    const auto worn = [&] {
        return IsWorn(Get<PlayerInventoryUpdate>().Held().Get<Badge::BannerProto>(), "builder");
    };
    for (const bool isWorn : {true, false}) {
        game->WaitUntil([&] { return game->ui.CanPress("actionButton"); });
        game->ui.Press("actionButton");
        game->WaitUntil([&] { return worn() == isWorn; });
    }
}

TEST_F(ProgressionTest, TheProfileShowsTheWayToFriends) {
    LogIn();
    Give([](auto& player) {
        player.GiveQuest(*player.World.template Rule<Quest::QuestProto>(MainQuestIds.TRADE_WITH_FRIEND));
    });
    auto& chain = Get<QuestChainController>();
    const auto started = chain.StartTutorialStep(MainTutorialSteps::TRADE_WITH_FRIEND);
    game->WaitUntil([&] { return started.Done(); });
    Fire(kPlayerProfile.With(std::string()));
    game->WaitUntil([&] { return game->ui.CanPress("friendsButton"); });
    game->Run(1);
    game->ui.Press("friendsButton");
    game->WaitUntil([&] { return game->ui.CanPress("continueButton"); });
    EXPECT_EQ(Screen(), kFriends);
    EXPECT_FALSE(chain.CanTutorialStepStart(MainTutorialSteps::TRADE_WITH_FRIEND));
}

TEST_F(ProgressionTest, ADayEndsWithAMedal) {
    LogIn();
    Give([](auto& player) {
        player.template Change<Inventory::ClientUiUnlockInventoryProto>("MAP_VIEW_DAILY_RECAP");
        player.Score(Leaderboard::MAP_OBJECT_REVEALED, 40);
    });
    auto& recap = Get<DailyRecapUtility>();
    EXPECT_FALSE(recap.IsDailyRecapAvailable()) << "the first day";
    game->Sleep(24 * 3600);
    Give([](auto&) {});
    EXPECT_TRUE(recap.IsMedalDue());
    EXPECT_TRUE(recap.IsGiftDue());
    game->WaitUntil([&] { return Screen() == kDailyRecap; });
    const auto next = [&] {
        game->Run(4);
        game->WaitUntil([&] { return game->ui.CanPress("nextButton"); });
        game->ui.Press("nextButton");
    };
    for (int page = 0; page < 3; ++page) next();
    game->WaitUntil([&] { return !recap.IsMedalDue(); });
    game->Run(3);
    game->ui.Press("choices/face");
    next();
    game->WaitUntil([&] { return Screen() == kWorldView; });
    EXPECT_FALSE(recap.IsDailyRecapAvailable());
}

TEST(StatCellTest, RanksBeginWithTheBetterHalf) {
    const std::tuple<double, int, bool> cases[] = {{95, 5, true},  {90, 10, true},  {89, 11, true},
                                                   {50, 50, true}, {49, 51, false}, {100, 1, true},
                                                   {-3, 99, false}};
    for (const auto& [percentile, top, hasMedal] : cases) {
        EXPECT_EQ(Rank::Of(percentile).top, top) << percentile;
        EXPECT_EQ(*Rank::Of(percentile).name != 0, hasMedal) << percentile;
    }
}

TEST(StatCellTest, ResourcesCountInWholeCards) {
    Rpc::GetPlayerSeasonStatsResponseProto stats;
    (*stats.mutable_scores())["GRAIN_COLLECTED"] = 250;
    (*stats.mutable_scores())["ORE_COLLECTED"] = 150;
    (*stats.mutable_scores())["PACE_WALKED"] = 1500;
    auto& place = *stats.add_percentile();
    place.set_key("PACE_WALKED");
    place.set_value(80);
    const auto results = StatCell::Of(stats);
    ASSERT_EQ(results.size(), 2u);
    EXPECT_EQ(results[0].amount, "1.5 km");
    EXPECT_EQ(results[1].amount, "3");
}

}  // namespace
}  // namespace Orvex
