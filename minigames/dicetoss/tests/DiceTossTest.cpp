/*
 * Plays card games from the tap on a card to the results, against a server that stands in for the
 * real one and can be cut off. It covers the verdicts, going on to a next card, throws that can't
 * be counted until the connection returns, and the taught first game. Cards are given on the
 * server, so PlayCard refreshes the inventory before it taps one. Tests that care about the order
 * of signals compare the single string a Listener writes, which starts with the moment Listen is
 * called.
 */
#include <gtest/gtest.h>

#include "app/settings/SettingsLogout.h"
#include "dice/ThrowController.h"
#include "economy/EconomySignals.h"
#include "guide/TutorialSignals.h"
#include "guide/TutorialSteps.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "minigames/dicetoss/TossCounts.h"
#include "minigames/island/DiceStage.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

TEST(TossCountsTest, TheVerdictKnowsWhereTheDiceLie) {
    using enum DiceMinigameResourceType;
    using Die = std::pair<int, std::vector<DiceMinigameResourceType>>;
    // Each pair is one die, its multiplier and the tiles below it; an empty list means the water.
    const auto verdict = [](const std::vector<Die>& dice) {
        TossCounts counts;
        for (const auto& [multiplier, tiles] : dice) counts.Add(multiplier, tiles);
        return std::string(counts.Verdict());
    };
    // Worth is 1 + 2 + 1 = 4 on three paying tiles, with no desert and no splash.
    EXPECT_EQ(verdict({{1, {Ore}}, {2, {Wool}}, {1, {Gold}}}), "A perfect throw!");
    // Worth is 2 + 2 + 1 = 5 for three dice, but the die in the water rules out a perfect throw.
    EXPECT_EQ(verdict({{2, {Ore, RP}}, {1, {Wool}}, {1, {}}}), "Great throw!");
    // A worth of 2 doesn't exceed two dice.
    EXPECT_EQ(verdict({{1, {Ore}}, {1, {Wool}}}), "Not bad!");
    // A doubled desert pays nothing, so no tile counts as paying.
    EXPECT_EQ(verdict({{2, {Desert}}, {1, {}}}), "Better luck next time!");
}

// Writes down what lessons and the reward display hear.
struct Listener : Service {
    // Each signal adds one word and a space, so a single comparison checks which came, how often
    // and in what order.
    void OnCreate() override {
        using namespace TutorialSignals;
        On<TutorialFirstDiceDragSignal>([this] { heard += "drag "; });
        On<TutorialNoRewardOceanSignal>([this] { heard += "ocean "; });
        On<TutorialTryAgainSignal>([this] { heard += "again "; });
        On<TutorialCompleteSignal>([this] { heard += "complete "; });
        On<RewardsCollectedSignal>([this] { heard += "rewards "; });
        On<TutorialEndGameSignal>([this] { heard += "end "; });
    }
    std::string heard;
};

class DiceTossTest : public testing::Test {
protected:
    // A newcomer keeps the account the game starts with; otherwise a player with some history is
    // set up before the login.
    void LogIn(bool asNewcomer) {
        if (!asNewcomer) {
            game.outside.server.World().WelcomeOldHand("zoe");
            game.outside.accounts.account = "zoe";
        }
        game.LogIn();
        game.With([&](Player& player) {
            // High limits keep a full backpack from hiding the next card.
            auto& limits = *player.Change<Inventory::PlayerStatsProto>().mutable_limits();
            limits.set_resource_limit(1000);
            limits.set_dev_card_limit(1000);
        });
    }
    PlayerInventoryUpdate& Holdings() { return game.game.Scene().Get<PlayerInventoryUpdate>(); }
    DiceTossGame& Table() { return *game.game.loop.FindAll<DiceTossGame>().at(0); }
    DiceStage& Stage() { return *game.game.loop.FindAll<DiceStage>().at(0); }

    // The task is held until it is done, because the client learns of cards given on the server
    // through this request.
    void Refresh() {
        const auto known = Holdings().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return known.Done(); });
    }
    void PlayCard(const std::string& uid) {
        Refresh();
        // A copy, since the pointer leads into holdings that change as the card is played. The
        // card has to be held, as the result of Find isn't checked.
        const Inventory::CardItemProto card = *Holdings().Held().Find<Inventory::CardItemProto>(uid);
        game.game.Scene().SignalsFor<DevCardTappedSignal<CardUse::Play>>().Fire(
            DevCardTappedSignal<CardUse::Play>{card});
        game.WaitFor("DiceTossGame");
    }
    // Onto land that grows something, or far out.
    void Throw(size_t index, bool intoTheSea = false) {
        game.Run(2);
        const auto die = Table().Dice().at(index);
        // This relies on the order of the enum, in which the tiles that grow something come up to
        // Ore. The search takes for granted that the island has one.
        const auto grows = [](const auto& tile) { return tile->HexType() <= DiceMinigameResourceType::Ore; };
        const Node& land = (*std::ranges::find_if(Stage().Land(), grows))->Host();
        // The same spot serves both cases; 200 further out lies the sea. As the drag throws at
        // once, the target comes first.
        Stage().Hand().ForceTarget(land.Position() + glm::vec3(0, 2, intoTheSea ? 200 : 0));
        game.ui.Drag(die->Host().Name(), {0, 350});
        // The die may be gone by the end, so an empty reference also counts as done.
        game.WaitUntil([&] { return !die || die->IsDone(); }, 20);
    }

    // The listener lives in a container of its own on top of the scene. The returned string keeps
    // growing as signals come in, and the reference is valid until that container is reset.
    const std::string& Listen() {
        beside.emplace(game.game.loop, &game.game.Scene());
        beside->Single<Listener>();
        return beside->Get<Listener>().heard;
    }

    PlayedGame game;
    // Declared after the game and so destroyed before it, because the container refers to the
    // game's scene.
    std::optional<Container> beside;
};

TEST_F(DiceTossTest, ACardIsPlayedAndTheNextOneOffered) {
    LogIn(false);
    std::string played;
    // Two cards of the same kind: one to play and one to be offered afterwards.
    game.With([&](Player& player) {
        played = player.GiveCard("dice-wool");
        player.GiveCard("dice-wool");
    });
    PlayCard(played);
    const int before = ResourceTotal(Holdings().Balances());
    ASSERT_EQ(Table().Dice().size(), 2u);
    Throw(0);
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{kSettings});
    game.Run(1);
    game.ui.Back();
    game.Run(1);
    EXPECT_TRUE(Table().Dice()[0]->IsThrown());  // it goes on where it was
    Throw(1);
    game.WaitFor("nextButton");
    EXPECT_GT(ResourceTotal(Holdings().Balances()), before);
    // The played card is used up once its throws have been counted.
    EXPECT_FALSE(Holdings().Held().Find<Inventory::CardItemProto>(played));

    game.ui.Press("nextButton");
    // The hint shows that the table is laid again; its two dice must be new ones and not those
    // already thrown.
    game.WaitFor("hint");
    game.Run(1);
    ASSERT_EQ(Table().Dice().size(), 2u);
    EXPECT_FALSE(Table().Dice()[0]->IsThrown());
    Throw(0), Throw(1);
    game.WaitFor("quitButton");
    // Listening starts only now, so the string holds just what leaving brings: the rewards first,
    // then the end.
    const std::string& heard = Listen();
    game.ui.Back();
    game.WaitUntil([&] { return heard == "rewards end "; });
    game.Run(2);
    // Leaving has to take the stage down and give the clock its normal speed back.
    EXPECT_TRUE(game.game.loop.FindAll<DiceStage>().empty());
    EXPECT_EQ(game.game.loop.clock.scale, 1);
}

TEST_F(DiceTossTest, ACardWhoseThrowIsStillToBeCountedIsNotPlayedAgain) {
    LogIn(false);
    std::string played;
    game.With([&](Player& player) {
        // Cards of this kind that the player already has are taken away, so that the one given
        // next is the only one.
        for (const auto* card : player.All<Inventory::CardItemProto>())
            if (card->id() == "dice-wool") player.Remove<Inventory::CardItemProto>(card->uid());
        played = player.GiveCard("dice-wool");
    });
    PlayCard(played);
    Throw(0);
    // The connection goes before the last throw, so the game can be finished but not counted.
    game.outside.SetOnline(false);
    Throw(1);
    auto& scene = game.game.Scene();
    scene.SignalsFor<GoBackScreenSignal>().Fire(GoBackScreenSignal{});
    game.WaitUntil([&] { return !game.ui.Visible("DiceTossGame"); });
    // Without an answer from the server the card is still in the inventory, which is what makes a
    // second tap possible.
    const auto* held = Holdings().Held().Find<Inventory::CardItemProto>(played);
    ASSERT_TRUE(held);
    scene.SignalsFor<DevCardTappedSignal<CardUse::Play>>().Fire(DevCardTappedSignal<CardUse::Play>{*held});
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("DiceTossGame"));
    // Once back online the waiting throw is counted by itself and the card disappears without
    // another game.
    game.outside.SetOnline(true);
    game.WaitUntil([&] { return !Holdings().Held().Find<Inventory::CardItemProto>(played); });
}

TEST_F(DiceTossTest, AThrowThatIsStillToBeCountedBelongsToThePlayer) {
    LogIn(false);
    std::string played;
    game.With([&](Player& player) { played = player.GiveCard("dice-wool"); });
    PlayCard(played);
    Throw(0);
    game.outside.SetOnline(false);
    Throw(1);
    game.Run(1);
    const auto changeTo = [&](const char* account) {
        // The first change of account logs out while still offline, so the waiting throw can't be
        // sent in between.
        game.game.Scene().Get<SettingsLogout>().Logout();
        game.outside.SetOnline(true);
        game.outside.accounts.account = account;
        game.WaitFor("newButton");
        game.LogIn();
    };
    changeTo("bob");
    const std::string& heard = Listen();
    // Twenty seconds online as another player must bring no reward and no end of a game.
    game.Run(20);
    EXPECT_EQ(heard, "");
    // The listener belongs to the scene of this login and has to go before the next one; its
    // string must not be read after this.
    beside.reset();
    changeTo("zoe");
    // The throw has been kept for the player who made it and is counted on her return.
    game.WaitUntil([&] { return !Holdings().Held().Find<Inventory::CardItemProto>(played); });
}

TEST_F(DiceTossTest, TheFirstGameIsTaughtUntilItBringsSomething) {
    LogIn(true);
    std::string card;
    game.With([&](Player& player) { card = player.GiveCard("dice-wool"); });
    // Listening starts before the card is played, so that the first drag is part of the string.
    const std::string& heard = Listen();
    PlayCard(card);
    EXPECT_FALSE(game.ui.Visible("closeButton"));
    game.game.Scene().SignalsFor<TutorialSignals::DiceTossMinigameTutorialSignal>().Fire(
        TutorialSignals::DiceTossMinigameTutorialSignal{});
    // Both dice miss the island and bring nothing, which is what leads to another try. Two drags
    // and two splashes are told once each.
    Throw(0, true), Throw(1, true);
    game.WaitUntil([&] { return heard == "drag ocean again "; });
    // The further try has one die where the card began with two.
    ASSERT_EQ(Table().Dice().size(), 1u);
    Throw(0);
    game.WaitFor("verdict");
    EXPECT_EQ(heard, "drag ocean again complete ");
    game.WaitFor("continueButton");
    game.Run(3);
    game.ui.Press("continueButton");
    // Only the ending is compared, because other signals may come before it.
    game.WaitUntil([&] { return heard.ends_with("end "); });
    game.Run(1);
    game.With([&](Player& player) {
        // Both steps have to have reached the server, not just the client, or the lesson could
        // count as undone.
        for (const char* step : {"FIRST_MINIGAME_PLAYED", MainTutorialSteps::CORE_FTUE})
            EXPECT_TRUE(std::ranges::count(player.Stats().completed_tutorial_steps(), step)) << step;
        EXPECT_FALSE(player.Find<Inventory::CardItemProto>(card));
    });
}

}  // namespace
}  // namespace Orvex::StandIns
