/*
 * Plays the dice of the day in a whole game against a simulated server: the tests set the player's
 * stats there, open the screen, drag the dice by name and check both the screen and what the
 * server has stored. The game has to be logged in before the screen is opened. The promotion is
 * also run in a container of its own, with a sidebar that records what it is told. The first test
 * stands apart and covers the reading of hex maps.
 */
#include <gtest/gtest.h>

#include "minigames/daily/DailyDiceToss.h"
#include "minigames/daily/DailyDie.h"
#include "minigames/daily/SidebarDailyDicePromo.h"
#include "minigames/island/DiceStage.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "world/hud/BottomLockupController.h"
#include "world/hud/IQuestSidebar.h"

namespace Orvex::StandIns {
namespace {

TEST(HexMapTest, IsReadRowByRow) {
    const auto at = [](std::string_view text, int column, int row) {
        return HexMap::Parse(text).At(column, row);
    };
    EXPECT_EQ(at("Z1", 8, 0), HexCell::Main);
    EXPECT_EQ(at("1a2", 1, 0), HexCell::R1) << "what is no cell takes no place";
    EXPECT_EQ(at("ZX5", 0, 1), HexCell::R4);
    EXPECT_EQ(at("1", -1, 0), HexCell::Sea);
    EXPECT_EQ(HexMap::Parse(std::string(144, '1')).side, 12);
    // The side is the whole part of the square root: 11 times 11 is 121, which fits into 130,
    // while 12 times 12 would need 144.
    EXPECT_EQ(HexMap::Parse(std::string(130, '1')).side, 11);
    EXPECT_EQ(HexMap().Place(5, 5), glm::vec3(0, 0, 8.6f));
    EXPECT_EQ(HexMap().Place(0, 0), glm::vec3(-75, 0, 86));
}

class DailyDiceTest : public testing::Test {
protected:
    // As somebody who has got through everything.
    void LogInSettled() {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
    }
    void Open() { game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{kDailyDiceToss}); }
    std::vector<DailyDie*> Dice() { return game.game.loop.FindAll<DailyDie>(); }

    PlayedGame game;
};

TEST_F(DailyDiceTest, SevenDaysInARowBringAGoldenDie) {
    LogInSettled();
    int64_t yesterday = 0;
    game.With([&](Player& player) {
        auto& stats = player.Change<Inventory::PlayerStatsProto>();
        // Six days so far and a last roll one second before today began make this the seventh day,
        // hence seven dice.
        stats.set_daily_dice_streak(6);
        stats.set_last_dice_roll(yesterday = player.World.Today() - 1);
        stats.mutable_limits()->set_resource_limit(1000);
    });
    Open();
    game.WaitFor("startButton");
    game.ui.Press("startButton");
    game.Run(1);
    ASSERT_EQ(Dice().size(), 7u);
    const std::vector<DailyDie*> dice = Dice();
    for (size_t i = 0; i < dice.size(); ++i) {
        game.WaitUntil([&] { return dice[i]->Now() == ThrownDie::State::Waiting; });
        game.Run(1.2);
        game.ui.Drag("Die" + std::to_string(i), {0, 350});
        game.WaitUntil([&] { return dice[i]->IsThrown(); }, 5);
    }
    game.WaitUntil([&] { return std::ranges::all_of(dice, &DailyDie::IsDone); }, 20);
    for (const DailyDie* die : dice)
        EXPECT_EQ(die->Now(), ThrownDie::State::Settled) << "none leaves the island";
    game.WaitFor("doneButton");
    game.With([&](Player& player) {
        EXPECT_EQ(player.Stats().daily_dice_streak(), 7u);
        EXPECT_GT(player.Stats().last_dice_roll(), yesterday);
    });
    game.ui.Press("doneButton");
    game.Run(2);
    // Leaving has to take the stage away and give the clock its normal speed back, or the rest of
    // the game would run at the wrong pace.
    EXPECT_TRUE(game.game.loop.FindAll<DiceStage>().empty());
    EXPECT_EQ(game.game.loop.clock.scale, 1);

    Open();
    game.WaitFor("doneButton");  // there are none until tomorrow
}

TEST_F(DailyDiceTest, OnlyTheSeventhDieIsGolden) {
    game.LogIn();
    // Special rolls don't make a golden die, the total does: 5 and 2 make 7, as do 7 and 0, but 2
    // and 1 make 3 and bring none.
    constexpr struct { int normal, special, golden; } kCases[] = {{5, 2, 1}, {7, 0, 1}, {2, 1, 0}};
    for (const auto& one : kCases) {
        Resource::DailyDiceTossProto status;
        status.set_can_roll(true);
        status.set_num_normal_rolls(one.normal);
        status.set_num_special_rolls(one.special);
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(kDailyDiceToss.With(status));
        game.WaitFor("startButton");
        EXPECT_EQ(std::ranges::count_if(Dice(), &DailyDie::IsGolden), one.golden) << one.normal;
        game.ui.Press("closeButton");
        // Dice() searches the whole loop, so the dice of this round have to be gone before the
        // next one is counted.
        game.WaitUntil([&] { return game.game.loop.FindAll<DiceStage>().empty(); });
    }
}

TEST_F(DailyDiceTest, DiceThatDontCountCanBeLeftBehind) {
    LogInSettled();
    const auto leave = [this](const char* offer, const std::function<void()>& way) {
        Open();
        game.WaitFor("startButton");
        game.ui.Press("startButton");
        game.Run(2.2);
        game.ui.Drag("Die0", {0, 350});
        game.WaitFor(offer);
        way();
        game.WaitUntil([&] { return game.game.loop.FindAll<DiceStage>().empty(); });
    };
    auto& outcomes = game.outside.server.World().Outcomes;
    outcomes["DailyDiceTossResponseProto"] = Iap::DailyDiceTossResponseProto::INVALID_RESOURCE;
    // Nothing is pressed here: after a reply of INVALID_RESOURCE the stage has to go by itself.
    leave("doneButton", [] {});  // it would be refused again
    // Now the server refuses the call as such, which brings up the retry button; both the leave
    // button and the back key must lead out from there.
    game.outside.server.refused.insert(int(Method::DAILY_DICE_TOSS));
    leave("retryButton", [this] { game.ui.Press("leaveButton"); });
    leave("retryButton", [this] { game.ui.Back(); });
}

// The two dice of the second day are still unthrown when the day ends, and the connection drops
// right after the last throw. The streak must come out as 2: not back at 1 because of the late
// hour, and not 3 because of the repeated request.
TEST_F(DailyDiceTest, DiceInTheHandOutliveTheDayAndALostAnswer) {
    LogInSettled();
    double untilTomorrow = 0;
    game.With([&](Player& player) {
        auto& stats = player.Change<Inventory::PlayerStatsProto>();
        stats.set_daily_dice_streak(1);
        stats.set_last_dice_roll(player.World.Today() - 1);
        // Today() is the start of the day in seconds: at 20:00, which is 72000 seconds in, 14400
        // are left.
        untilTomorrow = double(player.World.Today() + 86400 - player.World.Seconds());
    });
    Open();
    game.WaitFor("startButton");
    game.ui.Press("startButton");
    game.Run(2.2);
    game.Sleep(untilTomorrow + 10);
    game.ui.Drag("Die0", {0, 350});
    game.Run(6);
    game.ui.Drag("Die1", {0, 350});
    game.outside.plugin.isOnline = false;
    game.Run(15);
    game.outside.plugin.isOnline = true;
    game.WaitFor("retryButton");
    game.ui.Press("retryButton");
    game.WaitFor("doneButton");
    game.With([](Player& player) {
        EXPECT_EQ(player.Stats().daily_dice_streak(), 2u);
        // Today() is read again after the sleep, so this demands the new day and not the one on
        // which the dice were dealt.
        EXPECT_GE(player.Stats().last_dice_roll(), player.World.Today());
    });
}

TEST_F(DailyDiceTest, PlayersOfTheOldStoryAreOfferedThemFromTheSecondLevelOn) {
    game.LogIn({"INTRO_TUTORIAL_V2"});
    const auto isOffered = [&] {
        return game.game.loop.FindAll<BottomLockupController>().at(0)->GetQuestBubbleObj("dailydice");
    };
    // The first look comes after 3 seconds, so after 10 a missing bubble can't be put down to that
    // delay.
    game.Run(10);
    EXPECT_FALSE(isOffered());

    game.With([](Player& player) { player.Change<Inventory::PlayerStatsProto>().set_level(2); });
    // The level was changed on the server, and the client learns of it by asking for the
    // inventory.
    game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game.WaitUntil([&] {
        for (const char* button : {"laterButton", "openButton"})  // of the new level
            if (game.ui.CanPress(button)) game.ui.Press(button);
        return isOffered() != nullptr;
    });
}

// A sidebar that only remembers.
struct Sidebar : IQuestSidebar {
    void SetGlobalNotificationsOnly(bool) override {}
    Node* GetQuestBubbleObj(std::string_view) override { return nullptr; }
    void AddPromotion(PromotionData promotion) override { shown = promotion; }
    void RemovePromotion(std::string_view id) override {
        // The id is compared so that removing one bubble can't wipe out another that has taken its
        // place.
        if (shown.id == id) shown = {};
    }
    void ShakeBubble(std::string_view) override { ++shaken; }
    void QueueFlyout(std::string_view, std::string) override {}

    PromotionData shown;
    int shaken = 0;
};

TEST_F(DailyDiceTest, ThePromotionWaitsForRoom) {
    LogInSettled();
    const auto limit = [&](int cards) {
        game.With([&](Player& player) {
            player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(cards);
            player.Change<Inventory::ClientUiUnlockInventoryProto>("MAP_VIEW_DAILY_DICE");
        });
        const auto known = game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return known.Done(); });
    };
    // With a limit of 0 the storage counts as full even without a card.
    limit(0);
    // Declared before the container, so it is destroyed after it and outlives the service that
    // refers to it.
    Sidebar sidebar;
    Container beside(game.game.loop, &game.game.Scene());
    beside.Instance<Sidebar, IQuestSidebar>(sidebar);
    beside.Eager<SidebarDailyDicePromo>();
    beside.CreateEager();
    game.WaitUntil([&] { return sidebar.shown.id == "dailydicedisabled"; });
    sidebar.shown.callback();
    game.Run(0.2);
    EXPECT_EQ(sidebar.shaken, 1);

    limit(1000);
    // No tap is needed: the change of room alone swaps the bubble.
    game.WaitUntil([&] { return sidebar.shown.id == "dailydice"; });
    sidebar.shown.callback();
    game.WaitFor("startButton");
    EXPECT_EQ(sidebar.shown.id, "");
    game.ui.Press("closeButton");
    game.WaitUntil([&] { return sidebar.shown.id == "dailydice"; });  // they haven't been thrown
}

}  // namespace
}  // namespace Orvex::StandIns
